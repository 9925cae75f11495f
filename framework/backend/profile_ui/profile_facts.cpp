/*
 * Fills the labels and images about one player from his profile. The time in the game is the
 * distance from the registration date to the present, turned into a localization key and a count.
 */
#include "framework/backend/profile_ui/profile_facts.h"

#include "engine/core/format.h"
#include "foundation/base/dates.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::GameServer {

void ProfileFacts::Show(const IPlayerProfile& profile, double score,
                        const GameCore::PredefinedIconsContainer& icons) {
  if (const auto* defaults = FindThe<GameCore::Features::CoreDefaults::CoreDefaultsFeature>()) {
    for (const auto& image : scoreImages) image->SetSpritePack(&defaults->Config().scoreIconPack);
  }
  // A name is the player's own text, so it goes in as a literal; country and time are set as keys.
  nicknameText->SetText(engine::Literal(profile.ShownName()));
  scoreText->SetText(engine::ToText(score, "0"));
  const std::string country = profile.Country();
  // Without a country the whole container is hidden, and its text and flag are left as they were.
  countryContainer->SetActive(!country.empty());
  if (!country.empty()) {
    countryText->SetKey(country);
    countryImage->SetSprite(The<GameCore::CountriesContainer>().Flag(country)).Forget();
  }
  // A little over a minute at least, also for one whom the server does not know.
  const int64_t now = The<Chronometer::TimeModule>().ActualTime();
  // A negative date counts as no time played. Someone registered 30 seconds ago is shown as 60.6
  // seconds, one registered 7200 seconds ago as 7200.
  const int64_t played = profile.RegisterDate() < 0 ? 0 : now - profile.RegisterDate();
  const Utils::TimedMessage time = Utils::DateUtils::SecondsToTimedMessage(std::max(double(played), 60.6));
  inGameText->SetKey(time.key, time.valueCount);
  for (const auto& view : playerIconView) view->SetIcon(profile.Icon(), &icons);
}

}  // namespace Tovaru::GameServer
