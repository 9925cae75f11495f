/*
 * Runs a dropdown menu, ties such a menu to one setting and uses that for the choice of pushes. A
 * tap on an option only calls the handler's SetStatus; the marks move when the handler raises its
 * event, and again before each opening. Opening and closing both pass through SetOpen, which drops
 * calls while a fade is active.
 */
#include "clans/chat_ui/filters/custom_dropdown.h"

#include "clans/core/localization_keys.h"
#include "clans/widgets/clan_screens.h"
#include "engine/ui/ui_tweens.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

// ShowStatus compares with this id, so it has to be set before a mark is drawn.
void CustomDropdownItem::SetData(std::string text, bool isRadio, int32_t itsId) {
  id = itsId;
  optionText->SetText(std::move(text));
  radioButtonObject->SetActive(isRadio);
  boxButtonObject->SetActive(!isRadio);
}

// ---- The menu ----

void CustomDropdown::OnCreated() {
  bag += dropdownButton->OnClick().Subscribe([this] { SetOpen(true); });
  bag += blockerButton->OnClick().Subscribe([this] { SetOpen(false); });
}

void CustomDropdown::OnDeactivated() {
  if (HasEnded()) return;
  // SetOpen ignores calls during a fade, so without this a menu that is switched off while it
  // opens would remain open.
  animation.Complete();
  SetOpen(false);
}

CustomDropdownItem& CustomDropdown::AddItem(std::string text, bool isRadio, int32_t id, Block<> onClick) {
  engine::Object& made = engine::Copy(*dropdownItem, dropdownItem->Parent());
  made.SetActive(true);
  // The subscription lives as long as the menu, so whatever onClick refers to must live as long
  // too.
  bag += made.Get<engine::ui::Button>().OnClick().Subscribe(std::move(onClick));
  auto& item = made.Get<CustomDropdownItem>();
  item.SetData(std::move(text), isRadio, id);
  return item;
}

void CustomDropdown::AddDivider() { engine::Copy(*divider, divider->Parent()).SetActive(true); }

void CustomDropdown::SetOpen(bool on) {
  // BeforeOpening comes last, so it is asked only for an opening that would really happen; if it
  // is not set, the menu may open. With a fade of 0.15 s, a tap after 0.05 s is dropped, not
  // queued.
  if (animation.IsActive() || on == isOpen || (on && BeforeOpening && !BeforeOpening())) return;
  isOpen = on;
  backKey.End();
  auto* backPress = FindThe<GameCore::Features::BackPress::BackPressFeature>();
  // The comma makes the listener return true even when SetOpen ignores the call because of a
  // running fade.
  if (on && backPress) backKey = backPress->AddListener([this] { return SetOpen(false), true; });
  // The group must be active before it fades in; on the way out it is switched off only once the
  // fade is done.
  if (on) fade->GetObject().SetActive(true);
  icon->SetColor(on ? openedStateColor : closedStateColor);
  animation = Fade(*fade, on ? 1 : 0, animationTime).SetEase(easeType).SetRealTime().OnDone([this] {
    fade->GetObject().SetActive(isOpen);
  });
}

// ---- One setting ----

UniversalCustomDropdown::UniversalCustomDropdown(CustomDropdown& menu, BaseCheckHandler& handler,
                                                 const std::vector<Option>& options,
                                                 std::function<bool()> canOpen) {
  for (const Option& option : options) {
    // Dividers stand only between options: three options get two.
    if (!items.empty()) menu.AddDivider();
    // The index is copied because option ends with the loop, while the handler is kept by
    // reference and must outlive the clicks.
    items.emplace_back(&menu.AddItem(GameCore::Localize(option.optionKey), true, option.index,
                                     [&handler, index = option.index] { handler.SetStatus(index); }));
  }
  updates = handler.OnStatusUpdated().Subscribe([this](int32_t status) { UpdateItems(status); });
  // Replaces any earlier condition of the menu. It captures this, so the object must stay where it
  // was built.
  menu.BeforeOpening = [this, &handler, canOpen] {
    UpdateItems(handler.Status());
    return canOpen();
  };
}

void UniversalCustomDropdown::UpdateItems(int32_t status) const {
  for (const auto& item : items) {
    if (item) item->ShowStatus(status);
  }
}

// ---- Pushes ----

namespace {

// Keeps no status of its own: what is marked is read from the clan state each time.
class PushesCheckHandler final : public BaseCheckHandler {
 public:
  explicit PushesCheckHandler(ClanCore& core) : core(core) {}
  int32_t Status() const override { return int32_t(core.State().PushesStatus()); }
  void SetStatus(int32_t next) override { Switch(this, PushType(next)).Forget(); }

 private:
  // Static, with a Ref to the handler, because the handler may be gone by the time the answer
  // arrives.
  static engine::Task<> Switch(engine::Ref<PushesCheckHandler> self, PushType next) {
    const AsyncResult switched = co_await self->core.SwitchPushes(next);
    if (!switched.Success() && !co_await HasLostHisClan(switched))
      ReportFailure("SwitchPushes", switched, LocalizationKeys::ErrorCommonDescription);
    // Raised after a failure too. If option 2 was tapped and the state still says 1, the event
    // carries 1 and the mark stays there.
    if (self) self->updated.Raise(self->Status());
  }
  ClanCore& core;
};

}  // namespace

void PushSettingsController::UpdateView(ClanCore& core) {
  GetObject().SetActive(core.PushToggleEnabled() && IsClanMember(core.State().Role()));
  // Visibility is updated at each call, but the menu is filled once; a second pass would add all
  // options again.
  if (dropdown) return;
  std::vector<UniversalCustomDropdown::Option> options;
  for (const PushConfig::Option& option : core.Configuration().pushConfiguration.options)
    options.push_back({int32_t(option.index), option.optionKey});
  // The dropdown keeps a reference to the handler, so the handler is made first.
  handler = std::make_unique<PushesCheckHandler>(core);
  dropdown.emplace(GetObject().Get<CustomDropdown>(), *handler, options,
                   [&core] { return IsClanMember(core.State().Role()); });
}

}  // namespace Tovaru::Clans
