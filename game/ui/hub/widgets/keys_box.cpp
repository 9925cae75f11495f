/*
 * Plays the panel of the keys box in two cases: keys were added by a battle, or the box was
 * emptied through its alert. For the first, watchers note the count when a battle starts and set a
 * flag when it closes, and PlayAddKeysBox uses up that flag. For the second, OpenAlert compares
 * the player's keys before and after the alert. Both count through Present, which slides the panel
 * in and out.
 */
#include "game/ui/hub/widgets/keys_box.h"

#include "engine/core/wait.h"
#include "framework/router/rout_container.h"
#include "game/api/battle_flow.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"

namespace Tovaru::Game {

using engine::Tween;
using namespace Managers::Router;

namespace {

constexpr float kBoxMoveSeconds = 0.4f;

void DropKeys(const engine::Object& from, engine::Ref<IconReceiver> to) {
  DropIcons(CurrencyType::Keys, {from.Position().x, from.Position().y}, {3, 5}, to.Get()).Forget();
}

const KeysBoxInfo& TheKeysBox() { return The<ShopState>().KeysBox(); }
double KeysOfThePlayer() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Keys); }

}  // namespace

void KeysBoxContainer::InitOnHome(engine::Bag&) {
  title->SetText(engine::ToText(TheKeysBox().Config().maxKeys));
  // These subscriptions are made once and outlive the page, as battles start and close while it is
  // away.
  if (battles.IsEmpty()) WatchBattles();
}

void KeysBoxContainer::WatchBattles() {
  const IBattleFlow& flow = The<IBattleFlow>();
  // The two start events may pass different arguments, so it takes and ignores whatever comes.
  const auto forget = [this](auto...) {
    isAfterBattle = false;
    countBefore = TheKeysBox().Count();
  };
  battles += flow.OnStartBattle().Subscribe(forget);
  battles += flow.OnStartCustomBattle().Subscribe(forget);
  battles += flow.OnCloseBattle().Subscribe([this](int32_t) { isAfterBattle = true; });
}

void KeysBoxContainer::DisableOnHome() {
  alertClosing.End();
  removeDrop.Kill();
  // The end of the sequence is the closed, transparent panel, so nothing stays half open. The drop
  // is a tween of its own and has to be killed separately.
  sequence.SkipToEnd();
}

bool KeysBoxContainer::ShowKeysBoxAlerts() {
  const bool isDue = TheKeysBox().IsAlertDue();
  if (isDue) OpenAlert().Forget();
  return isDue;
}

engine::Task<> KeysBoxContainer::OpenAlert() {
  const engine::Ref<KeysBoxContainer> self = this;
  // Taken before the alert opens, so that keys gained in it show up as a difference.
  const double before = KeysOfThePlayer();
  IRouter& router = The<IRouter>();
  const RoutRef alert = co_await router.GoToAsync(RoutKeys::Hub::keysBoxAlert);
  if (!self || !alert) co_return;
  // However it is closed, it then counts as left.
  alertClosing = router.CurrentRout().SubscribeToChanges([this, alert, before](const RoutRef&) {
    // A change of route while the alert is still active, such as a screen above it, does not count
    // as closing.
    if (alert && !alert->IsDeactive()) return;
    if (KeysOfThePlayer() > before) PlayRemoveKeysBox();
    // Comes last, since the captures used above belong to this subscription.
    alertClosing.End();
  });
}

engine::Task<> KeysBoxContainer::PlayAddKeysBoxAsync() {
  const engine::Ref<KeysBoxContainer> self = this;
  // Also ends when the container is gone, which is why self is checked again afterwards.
  co_await engine::Until([self] { return !self || !The<IRouter>().IsLoadingActive(); });
  if (self) PlayAddKeysBox();
}

void KeysBoxContainer::PlayAddKeysBox() {
  // Clearing the flag while reading it makes a second call do nothing until another battle closes.
  if (!std::exchange(isAfterBattle, false)) return;
  const int32_t count = TheKeysBox().Count();
  if (count <= countBefore) return;  // it was full, or the keys that fly in come from elsewhere
  DropKeys(*addKeysStartPos, addReceiver);
  // From 3 to 5 keys the whole show takes 3 seconds: four moves of 0.4, the count of 0.4, and
  // pauses of 0.2 and 0.8.
  Present(0.2f, Count(float(countBefore), float(count), 0.4f), 0.8f);
}

void KeysBoxContainer::PlayRemoveKeysBox() {
  Present(0.4f, Count(float(TheKeysBox().Config().maxKeys), 0, 0.3f), 0.6f);
  // The keys fly out at 0.6 seconds, while the panel still slides in; the number starts to fall at
  // 1.2.
  removeDrop = Tween::After(0.6f, [this] { DropKeys(*removeKeysStartPos, removeReceiver); })
                   .SetRealTime()
                   .SetTarget(*this);
}

// Comes in, shows the change between two pauses, and leaves.
void KeysBoxContainer::Present(float before, const Tween& change, float after) {
  using engine::ui::Group;
  const auto fade = [&](float to) {
    return Tween::Change(content->Get<Group>(), &Group::Alpha, &Group::SetAlpha, to, kBoxMoveSeconds);
  };
  const auto slide = [&](const engine::Object& to) {
    return Tween::MoveAnchoredX(*content, to.Rect().AnchoredPosition().x, kBoxMoveSeconds);
  };
  // A show that is cut short may leave the panel anywhere, so the next starts from the closed
  // place and alpha 0.
  sequence.Kill();
  content->Get<Group>().SetAlpha(0);
  content->Rect().SetAnchoredPosition({closePos->Rect().AnchoredPosition().x, 0});
  sequence = engine::Sequence()
                 .Append(fade(1))
                 .Append(slide(*openPos))
                 .Wait(before)
                 .Append(change)
                 .Wait(after)
                 .Append(slide(*closePos))
                 .Append(fade(0))
                 .SetRealTime()
                 .SetTarget(*this);
}

Tween KeysBoxContainer::Count(float from, float to, float seconds) {
  // Written at once, because the tween gets its turn only after the panel has come in; until then
  // the old number would be seen.
  SetProgress(from);
  return Tween::Value(from, to, seconds, [this](float keys) { SetProgress(keys); });
}

void KeysBoxContainer::SetProgress(float keys) const {
  const int32_t most = TheKeysBox().Config().maxKeys;
  // A box without a limit set would divide by zero.
  progressBar->SetShare(most > 0 ? keys / float(most) : 0);
  // The fraction is cut off, so 4.7 still reads 4 and a number appears only when it is reached.
  // The bar and the mark for a full box replace each other.
  progressText->SetText(engine::Format("{0}/{1}", int32_t(keys), most));
  fullContainer->SetActive(keys >= float(most));
  progressBar->GetObject().SetActive(keys < float(most));
}

}  // namespace Tovaru::Game
