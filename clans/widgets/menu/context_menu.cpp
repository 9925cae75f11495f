/*
 * Fills a box with a menu's entries, places it at a point and closes it again. ContextController
 * uses isOpen to admit one menu at a time, lets MenuController build the entries, and only then
 * places the box, since its size depends on them. A click on an entry comes back through onChosen,
 * which closes the menu and then runs the entry's action.
 */
#include "clans/widgets/menu/context_menu.h"

#include "engine/core/text.h"
#include "engine/render/rich_text.h"
#include "engine/ui/touch_helpers.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/widgets/loaders.h"

using engine::Vec2;

namespace Tovaru::Clans {

// ---- The entries ----

void IconTextMenuItemController::Show(const MenuItemPreferences& look) {
  const std::string words = GameCore::Localize(look.text);
  text->SetText(toUpper ? engine::ToUpper(words) : words);
  text->SetColor(look.textColor);
  icon->SetSprite(look.icon).Forget();
  icon->Image().SetColor(look.iconColor);
}

void ProfileMenuItemController::Inject(GameServer::PlayerProfileCache& cache,
                                       const GameCore::PredefinedIconsContainer& icons) {
  // Only the addresses are kept, so cache and icons must outlive this item. Show needs both.
  profileCache = &cache;
  profileIcons = &icons;
}

void ProfileMenuItemController::Show(const std::string& playerId) {
  const GameServer::ProfilePtr profile = profileCache->GetCachedPlayer(playerId);
  nicknameText->SetText(engine::Literal(profile->ShownName()));
  profile->Nickname().empty() ? icon->ClearIcon() : icon->SetIcon(profile->Icon(), profileIcons);
}

void MenuController::Show(const Menu& menu, const Block<Block<>>& onChosen) {
  // Entries are reused from one menu to the next, so the old click handlers must go first, or a
  // button would run its earlier action too.
  choices.Clear();
  auto offer = [&](const engine::Component& entry, const Block<>& action) {
    entry.GetObject().SetActive(true);
    // Captures copies, as the handler runs after this call, when the menu may be gone.
    choices += entry.GetObject().Get<engine::ui::Button>().OnClick().Subscribe([=] { onChosen(action); });
  };
  profileItem->GetObject().SetActive(false);
  if (menu.header) {
    offer(*profileItem, menu.header->onSelect);
    profileItem->Show(menu.header->playerId);
  }
  // Fits the number of entries to the menu: with five at hand and three wanted, two are destroyed.
  // Where there are too few, the loop below copies the pattern.
  for (; entries.size() > menu.items.size(); entries.pop_back()) entries.back()->GetObject().Destroy();
  for (size_t i = 0; i < menu.items.size(); ++i) {
    const engine::Object& pattern = iconTextItem->GetObject();
    if (i == entries.size())
      entries.emplace_back(&engine::Copy(pattern, pattern.Parent()).Get<IconTextMenuItemController>());
    offer(*entries[i], menu.items[i].onSelect);
    entries[i]->Show(menu.items[i].look);
  }
}

// ---- The overlay ----

void ContextController::Inject(GameServer::PlayerProfileCache& cache,
                               const GameCore::PredefinedIconsContainer& icons) {
  menuController->Header().Inject(cache, icons);
}

void ContextController::ShowContextMenu(const Menu& menu) {
  ShowContextMenu(menu, engine::ui::FakePointerEventData::Generate().point);
}

void ContextController::ShowContextMenu(const Menu& menu, Vec2 point) {
  if (std::exchange(isOpen, true)) return;
  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetAlpha(0);
  group.SetBlocksTouches(true);
  GameCore::FadeIn(group);  // which ends the closing of the last one
  menuController->Show(menu, [this](const Block<>& action) {
    // Closing first resets isOpen, so a menu asked for by the action is not ignored.
    Close();
    DelegateUtils::SafeInvoke(action);
  });
  Place(point);
  if (auto* backPress = FindThe<GameCore::Features::BackPress::BackPressFeature>())
    backKey = backPress->AddListener([this] { return IsActive() && (Close(), true); });
}

void ContextController::Place(Vec2 point) {
  engine::Object& box = menuController->GetObject();
  The<engine::ui::Layouts>().FinishNow(box);
  const engine::Rect area = GetObject().Rect().Local();
  const Vec2 at = GetObject().ToWorld().Inverse().Apply(point) - Vec2{area.x, area.y};
  // A point in the left half takes the box's left edge as pivot, one in the right half its right
  // edge, and likewise for the height.
  const Vec2 pivot{at.x < area.width / 2 ? 0.0f : 1.0f, at.y < area.height / 2 ? 0.0f : 1.0f};
  const Vec2 size = box.Rect().Size();
  auto fit = [](float place, float length, float share, float room) {
    // Keeps the box inside: with a room of 1000, a length of 700 and share 0, a place of 400
    // becomes 300, so the box spans 300 to 1000. A box longer than the room starts at 0 and runs
    // over the far end.
    return std::max(length * share, std::min(place, room - length * (1 - share)));
  };
  box.Rect().SetAnchors({}, {});
  box.Rect().SetPivot(pivot);
  box.Rect().SetAnchoredPosition(
      {fit(at.x, size.x, pivot.x, area.width), fit(at.y, size.y, pivot.y, area.height)});
}

void ContextController::Close() {
  if (!std::exchange(isOpen, false)) return;
  backKey.End();
  auto& group = GetObject().Get<engine::ui::Group>();
  group.SetBlocksTouches(false);
  GameCore::FadeOut(group);
}

}  // namespace Tovaru::Clans
