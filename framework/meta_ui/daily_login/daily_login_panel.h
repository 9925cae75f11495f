/*
 * Declares the panel that owns the day items and gives them access to the feature, the drop
 * receivers and a redraw of all days. It can turn invisible without closing, so a reward's screen
 * can take its place and the panel can come back as it was.
 */
#pragma once
#include "engine/ui/toggle.h"
#include "framework/meta_ui/daily_login/daily_days.h"
#include "framework/ui/panels/core_panel.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::DailyLogin {

// The days of the calendar that was started last, with the time that it has left.
class DailyLoginPanel final : public Screens::CorePanel {
 public:
  // Valid only once InjectFinished has found the feature; before that the pointer is null.
  DailyLoginFeature& Logins() const { return *logins; }
  std::span<const engine::Ref<Drops::DropItemReceiver>> DropItemReceivers() const {
    return dropItemReceivers;
  }
  void UpdateDays() const;

  // At once, and it stays open: it makes way for a screen about a reward.
  using CorePanel::Hide, CorePanel::Show;
  // Besides making the panel transparent and deaf to touches, this completes the flights, so that
  // no icons stay in the air over the next screen.
  void Hide();
  void Show() { SetSeen(true); }

  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    CorePanel::Fields(self, field);
    field("bgView", self.bgView);
    field("closeButtons", self.closeButtons);
    field("canvasGroup", self.canvasGroup);
    field("title", self.title);
    field("description", self.description);
    field("timer", self.timer);
    field("timerIcon", self.timerIcon);
    field("pushToggle", self.pushToggle);
    field("pushText", self.pushText);
    field("pushContainer", self.pushContainer);
    field("list", self.list);
    field("line", self.line, {.optional = true});
    field("dropItemReceivers", self.dropItemReceivers);
  }

 private:
  void InjectFinished() override;
  void ShowTexts(const DailyLoginElementConfig& calendar) const;
  void UpdateViews();
  void UpdateTimer();
  void SetSeen(bool on) const;
  engine::Routine ScrollToCurrentDay();

  engine::Ref<AddressableSpriteView> bgView;
  std::vector<engine::Ref<engine::ui::Button>> closeButtons;
  engine::Ref<engine::ui::Group> canvasGroup;
  engine::Ref<engine::ui::Label> title, description, timer, pushText;
  engine::Ref<engine::Object> timerIcon, pushContainer;
  engine::Ref<engine::ui::Toggle> pushToggle;
  engine::Ref<Tracks::TrackList> list;
  // Optional in the template, so UpdateViews tests it before use.
  engine::Ref<DayProgress> line;
  std::vector<engine::Ref<Drops::DropItemReceiver>> dropItemReceivers;

  DailyLoginFeature* logins = nullptr;
  // One item per reward, in the calendar's order; ScrollToCurrentDay searches by Day(), not by
  // index.
  std::vector<engine::Ref<StageItemController>> days;
  // The day last drawn, which OnFrame compares with the feature's current day.
  int32_t shownDay = 0;
  // Empty until the timer is first drawn; a negative value means that the calendar has ended.
  std::optional<int64_t> shownSeconds;
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
