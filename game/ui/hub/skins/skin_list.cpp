/*
 * Fills the row of skin cards, scrolls it to the skin of interest and shows the bonus of the worn
 * one. Cards are made on the first Init that finds a collection and then reused, while
 * subscriptions and the delayed bonus start afresh each time. Clicks on a card come back through
 * its model's OnScrollSelect event.
 */
#include "game/ui/hub/skins/skin_list.h"

#include "engine/core/wait.h"
#include "game/meta/skins/unit_skin_manager.h"

namespace Tovaru::Game {

namespace {

constexpr float kBonusDelay = 0.8f;  // the camera is on its way to the castle
constexpr float kScrollDelay = 0.1f, kScrollSeconds = 0.3f;

}  // namespace

void CastleSkinsContainer::Init() {
  // Clears what an earlier Init left, so that nothing is subscribed twice.
  Disable();
  if (const SkinCollection* collection = FindSkinCollection(); collection && cards.empty()) {
    for (const SkinViewItem& skin : collection->viewItems) MakeCard(skin);
  }
  for (const Card& card : cards) {
    card.view->Init(card.model);
    disp += card.model->OnScrollSelect().Subscribe([this](const std::string& id) { ScrollTo(id); });
  }
  // A change of skin shows its bonus at once, even before the delay below has passed.
  disp += The<UnitSkinManager>().OnUpdateSkin().Subscribe([this](const std::string&) { ShowWornBonus(); });
  bonusDelay = engine::Tween::After(kBonusDelay, [this] { ShowWornBonus(); }).SetTarget(*this);
  ScrollToSelected().Forget();
}

void CastleSkinsContainer::Disable() {
  for (const Card& card : cards) card.view->Disable();
  bonusDelay.Kill();
  SetShown(wornBonus, false);
  disp.Clear();
}

void CastleSkinsContainer::MakeCard(const SkinViewItem& skin) {
  // The id identifies a card, so a second skin with the same id is skipped, as is one without a
  // template.
  if (skin.cardTemplate.empty() || FindCard(skin.idAction)) return;
  try {
    engine::Object& object = engine::Instantiate(skin.cardTemplate, rootItems.Get());
    object.SetName(skin.idAction);
    cards.push_back(
        {std::make_shared<CastleSkinItemViewModel>(skin.idAction), &object.Get<CastleSkinViewItem>()});
  } catch (...) {
    engine::LogCaught("The skin " + skin.idAction + " has no card");
  }
}

const CastleSkinsContainer::Card* CastleSkinsContainer::FindCard(std::string_view commandId) const {
  const auto card =
      std::ranges::find_if(cards, [&](const Card& each) { return each.model->CommandId() == commandId; });
  return card == cards.end() ? nullptr : &*card;
}

void CastleSkinsContainer::ShowWornBonus() const {
  const Card* worn = FindCard(The<UnitSkinManager>().Invoker().LastCommandId());
  const auto bonuses = worn ? KnownBonusesOf(*worn->model) : std::vector<KnownSkinBonus>();
  SetShown(wornBonus, !bonuses.empty());
  // There is room for one bonus, so the first known one stands for the skin.
  if (!bonuses.empty()) wornBonus->Show(bonuses.front());
}

engine::Task<> CastleSkinsContainer::ScrollToSelected() {
  // The container may be destroyed during the waits. The reference then turns null, which ends the
  // first wait and stops the task before it touches a member.
  const engine::Ref<CastleSkinsContainer> self = this;
  co_await engine::Until([self] { return !self || self->IsActive(); });
  co_await engine::NextFrame();  // by then the cards have their places
  if (!self) co_return;
  const auto worn = std::ranges::find_if(cards, [](const Card& each) {
    return each.view->GetObject().IsSwitchedOn() && each.model->IsSelected();
  });
  if (worn != cards.end()) ScrollTo(worn->model->CommandId());
}

void CastleSkinsContainer::ScrollTo(std::string_view commandId) {
  const float seen = rootItems->Parent()->Rect().Size().x, whole = rootItems->Rect().Size().x;
  // The id must belong to a card. With 1000 units seen of 3000, a card at 1400 gives 500 - 1400 =
  // -900 and is centred; one at 200 gives 300, cut to 0; one at 2900 gives -2400, cut to -2000.
  const float centred = seen / 2 - FindCard(commandId)->view->GetObject().Rect().AnchoredPosition().x;
  const float target = std::max(std::min(centred, 0.0f), seen - whole);  // the bounds cross in a short row
  // A scroll still under way is stopped first, or two tweens would move the row at once.
  scrolling.Kill();
  scrolling =
      engine::Tween::MoveAnchoredX(*rootItems, target, kScrollSeconds).SetDelay(kScrollDelay).SetRealTime();
}

}  // namespace Tovaru::Game
