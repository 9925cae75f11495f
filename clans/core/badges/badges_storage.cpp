/*
 * Registers the badges that a configuration brings and answers what views ask about them. Register
 * fills both the list of goals and the container of pictures and texts, and a description then
 * joins a goal from the first with text keys from the second. The file also installs the factories
 * for the storages of clans and players.
 */
#include "clans/core/badges/badges_storage.h"

#include "clans/core/badges/clan_badges.h"
#include "clans/core/badges/player_badges.h"
#include "clans/core/extensions.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans::Badges {

const IGameBadgeConfiguration* IBadgesStorage::FindGameBadgeById(const std::string& id) const {
  // An empty id finds nothing, even if a row has one.
  const auto found = std::ranges::find(gameBadges, id, &GameBadge::Id);
  return id.empty() || found == gameBadges.end() ? nullptr : found->get();
}

void IBadgesStorage::Register(const IBadgeConfigurationRepository* config) {
  if (!config) return;
  for (const IBadgeConfiguration* row : config->BadgeConfigurations()) {
    if (FindGameBadgeById(row->Id())) {
      Logger::Warning("Badges", "There are two badges \"" + row->Id() + "\": the first one counts");
    } else {
      gameBadges.push_back(row->AsGameBadge());
    }
  }
  container.AddConfig(*config);
}

std::string IBadgesStorage::GetLocalizedDescription(const std::string& id, BadgeOffsetType offset,
                                                    int32_t badgeLevel) const {
  const GameBadge* definition = FindGameBadgeById(id);
  if (!definition) return {};
  const int32_t index = LevelIndex(badgeLevel, offset);
  const double value = definition->GetUpgradeValue(index);
  const std::string unit = container.GetValueUnitKey(id, index).Text();
  std::string valueText;
  // Beyond the last level the goal is infinite, and the text gets an empty value instead of a
  // number.
  if (std::isfinite(value))
    valueText =
        unit.empty() ? engine::ToText(value) : GameCore::Localize(unit, {engine::Json(value).AsLong()});
  return GameCore::Localize(container.GetDescriptionKey(id).Text(), {valueText});
}

std::vector<int32_t> ShownLevels(const IGameBadgeConfiguration& definition, const IBadge* badge) {
  // A level above the maximum is cut to it; no badge counts as level 0 and gives an empty list.
  const int32_t reached = badge ? std::min(badge->Level, definition.MaxLevel()) : 0;
  std::vector<int32_t> levels;
  for (int32_t level = 1; level <= reached; ++level) {
    // At level 3 a split badge gives 1, 2, 3 and any other just 3.
    if (definition.ShouldSplitLevels() || level == reached) levels.push_back(level);
  }
  return levels;
}

void DeclareBadges() {
  auto& extensions = engine::The<ClanExtensions>();
  // Only factories are stored here; each storage is made when its factory is called with a core.
  extensions.clanBadges = [](ClanCore& core) { return std::make_unique<ClanBadgesStorage>(core); };
  extensions.playerBadges = [](ClanCore& core) { return std::make_unique<PlayerBadgesStorage>(core); };
}

}  // namespace Tovaru::Clans::Badges
