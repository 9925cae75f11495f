/*
 * Shows a player's unlocked badges as a row and lets one of them be picked. UpdateBadges turns a
 * profile into a fresh adapter with one item for each shown level, gives it to the list and starts
 * the paginator; each page selected there goes to Select, which repaints the focus and raises the
 * badge. The profile block and the edit view both drive this row. Either must inject the storage
 * first, because UpdateBadges does nothing without it.
 */
#include "clans/screens_ui/badges/profile_badges.h"

#include "clans/core/clan_core.h"
#include "clans/core/localization_keys.h"
#include "clans/screens_ui/badges/badge_views.h"
#include "engine/core/text.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans::Badges {

// A snapshot of the profile at the moment it is built, so a changed profile needs a new adapter.
// Focus size and opacities are read from the scroller at each use.
class PlayerBadgeCollectionAdapter final : public InfiniteScroll::InfiniteAdapter {
 public:
  struct Item {
    const IGameBadgeConfiguration* definition;
    int32_t level;
    bool isWorn;
  };

  PlayerBadgeCollectionAdapter(PlayerBadgeScroller& scroller, const GameServer::IPlayerProfile& profile)
      : scroller(scroller) {
    const ActiveBadge worn = profile.ActiveBadge();
    for (const PlayerBadge& badge : profile.UnlockedBadges()) {
      const IGameBadgeConfiguration* definition = scroller.storage->FindGameBadgeById(badge.Id);
      // A badge that the storage does not know is left out, so Count may differ from the number
      // unlocked.
      if (!definition) continue;
      // One badge may give several items, which is why the worn one is matched by id and level
      // together.
      for (int32_t level : ShownLevels(*definition, &badge))
        items.push_back({definition, level, worn.Id == badge.Id && worn.Level == level});
    }
  }

  const std::vector<Item>& Items() const { return items; }
  int32_t Count() const { return int32_t(items.size()); }

  // Only bound views are in the map. One that is bound later takes its opacity in BindItem.
  void Focus(int32_t index) {
    firstFocused = index;
    for (const auto& [at, view] : views) {
      if (view) view->SetOpacity(OpacityAt(at));
    }
  }

  bool IsValidIndex(int32_t index) const override {
    // Without badges the row still has cells: with a focusedItemCount of 6, indices 0 to 5 are
    // valid placeholders while Count stays 0.
    return index >= 0 && index < (items.empty() ? scroller.focusedItemCount : Count());
  }
  int32_t GetTypeByIndex(int32_t) const override { return items.empty() ? kPlaceholder : kBadge; }

  void BindItem(engine::Object& object, int32_t index, int32_t type) override {
    if (type != kBadge) return;
    const Item& item = items[size_t(index)];
    auto& view = object.Get<BaseBadgeController>();
    view.SetData(*scroller.storage, *item.definition, item.level);
    view.SetMarked(item.isWorn);
    view.SetOpacity(OpacityAt(index));
    if (scroller.isForChoosing) view.OnButtonClicked = [this, index] { Tap(index); };
    views[index] = &view;
  }
  void UnbindItem(engine::Object&, int32_t index, int32_t) override { views.erase(index); }

 private:
  enum : int32_t { kBadge, kPlaceholder };

  float OpacityAt(int32_t index) const {
    // The window is half open: from 2 with 6 focused, indices 2 to 7 are focused and 8 is not.
    const bool isFocused = index >= firstFocused && index < firstFocused + scroller.focusedItemCount;
    return isFocused ? scroller.focusedItemOpacity : scroller.unfocusedItemOpacity;
  }
  void Tap(int32_t index) {
    const Item& item = items[size_t(index)];
    // A tap on the selected badge opens its alert. Any other tap only turns the row, and the
    // selection is left to the paginator's event.
    if (index == firstFocused) return scroller.storage->ShowBadgeAlert(item.definition->Id(), item.level);
    scroller.paginator->MoveToIndex(index - scroller.paginator->IndexOffset(), false);
  }

  PlayerBadgeScroller& scroller;
  std::vector<Item> items;
  std::map<int32_t, engine::Ref<BaseBadgeController>> views;
  int32_t firstFocused = 0;
};

// ---- The row ----

int32_t PlayerBadgeScroller::BadgeCount() const { return adapter ? adapter->Count() : -1; }

void PlayerBadgeScroller::UpdateBadges(const GameServer::IPlayerProfile& profile) {
  if (!storage) return;
  adapter = std::make_shared<PlayerBadgeCollectionAdapter>(*this, profile);
  const auto& items = adapter->Items();
  const auto worn = std::ranges::find(items, true, &PlayerBadgeCollectionAdapter::Item::isWorn);
  // With items A1, A2, B1 and B1 worn, a row for choosing begins at 2. A plain row, or one with
  // nothing worn, begins at 0.
  const int32_t first = isForChoosing && worn != items.end() ? int32_t(worn - items.begin()) : 0;
  infiniteController->SetAdapter(adapter);
  // The list is initiated once; later profiles move the one that is already running.
  infiniteController->Initiated() ? infiniteController->ToIndex(first) : infiniteController->Initiate(first);
  infiniteController->Scroll().SetEnabled(!items.empty());
  // The last page is the one whose window ends at the last badge: 10 badges with 6 focused give
  // pages 0 to 4, and 6 or fewer give page 0 alone.
  paginator->SetPageRange(0, std::max(0, adapter->Count() - focusedItemCount));
  paginator->Restart(first);
  // Subscribed after Restart, so the first selection is made by the direct call below.
  pages = paginator->OnPageSelected().Subscribe([this](int32_t index) { Select(index); });
  Select(first);
}

void PlayerBadgeScroller::Select(int32_t index) {
  if (adapter->Count() == 0) return;
  // Keeps the index on an existing item: with 3 badges, 5 becomes 2. An empty row has returned
  // before this and raises nothing.
  index = std::clamp(index, 0, adapter->Count() - 1);
  adapter->Focus(index);
  const auto& item = adapter->Items()[size_t(index)];
  selected.Raise(ActiveBadge{item.definition->Id(), item.level});
}

// ---- In a profile ----

void ProfileBadgesController::Inject(const ClanCore& core,
                                     GameCore::Features::Screens::FragmentsSystem* fragments) {
  // A missing module means that badges are off; SetData then returns before it touches the
  // scroller.
  auto* storage = core.State().Modules().Find<PlayerBadgesStorage>();
  badgesEnabled = storage != nullptr;
  GetObject().SetActive(badgesEnabled);
  if (!badgesEnabled) return;
  scroller->Inject(*storage);
  bag += badgesFragmentButton->OnClick().Subscribe(
      [system = engine::Ref<GameCore::Features::Screens::FragmentsSystem>(fragments)] {
        // Tested at the click, since the system was passed as a pointer that may be null.
        if (system) system->ShowFragment(GameCore::Features::Screens::ClanFragmentKind::PlayerBadges);
      });
}

void ProfileBadgesController::SetData(const GameServer::IPlayerProfile& profile) {
  using namespace LocalizationKeys;
  if (!badgesEnabled) return;
  scroller->UpdateBadges(profile);
  const int32_t count = scroller->BadgeCount();
  titleText->SetText(engine::ToUpper(GameCore::Localize(count > 0 ? BadgeCountPlural : NoBadges, {count})));
  badgesFragmentButton->GetObject().SetActive(profile.IsLocal());
  badgesFragmentButtonText->SetText(engine::ToUpper(GameCore::Localize(count > 0 ? MyBadges : AllBadges)));
}

// ---- Where it is edited ----

void PlayerEditBadgeController::Initiate(GameServer::ProfilePtr profile) {
  // Without a core or the badge module the row gets no profile, and a row that never had one
  // reports a count of -1.
  const ClanCore* core = Core();
  storage = core ? core->State().Modules().Find<PlayerBadgesStorage>() : nullptr;
  if (!storage) return;
  scroller->Inject(*storage);
  scroller->UpdateBadges(*profile);
}

void PlayerEditBadgeController::SetActiveBadge(const Badge& badge) {
  if (storage) storage->SetActiveBadge(badge.Id, badge.Level);
}

}  // namespace Tovaru::Clans::Badges
