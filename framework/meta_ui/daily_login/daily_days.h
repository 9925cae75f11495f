#pragma once
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/meta_ui/daily_login/daily_reward_view.h"
#include "framework/meta_ui/tracks/track_card.h"
#include "framework/meta_ui/tracks/track_list.h"

namespace Tovaru::GameCore::Features::DailyLogin {

class DailyLoginPanel;

// The card of a day. Today's has one button to take it, a missed day's another.
class StageElementController final : public Tracks::TrackCard {
 public:
  void SetData(DailyLoginPanel& owner, int32_t ownDay);
  void UpdateView();

  static void Fields(auto& self, auto& field) {
    TrackCard::Fields(self, field);
    field("lastRewardColor", self.lastRewardColor);
    field("dayText", self.dayText, {.optional = true});
    field("takeText", self.takeText);
    field("takenImage", self.takenImage);
    field("adsTakeButton", self.adsTakeButton);
    field("adsIcon", self.adsIcon);
    field("adsProIcon", self.adsProIcon);
    field("adsButtonText", self.adsButtonText);
    field("loader", self.loader);
  }

 private:
  DailyLoginFeature& Logins() const;
  void UpdateGraphics();
  void TakeReward(bool forAds);
  static engine::Task<> TakeRewardForAds(engine::Ref<StageElementController> self);
  void OnFullButtonClicked();
  void LoadAds();
  void ShowAdsLoading(bool on) const;

  engine::Color lastRewardColor = engine::kWhite;
  engine::Ref<engine::Object> takeText, adsIcon, adsProIcon, adsButtonText;
  engine::Ref<engine::ui::Label> dayText;  // where no button is; may be none
  engine::Ref<engine::ui::Image> takenImage;
  engine::Ref<engine::ui::Button> adsTakeButton;
  engine::Ref<CircleLoader> loader;
  DailyLoginPanel* panel = nullptr;  // above it
  int32_t day = 0;
};

// The number of a day on the track of the daily login.
class StageDayController final : public Tracks::TrackMarker {
 public:
  void UpdateView(int32_t day, const DailyLoginFeature& logins);

  static void Fields(auto& self, auto& field) {
    TrackMarker::Fields(self, field);
    field("unlockedAdsView", self.unlockedAdsView);
  }

 private:
  engine::Ref<engine::Object> unlockedAdsView;  // of a missed day
};

class StageItemController final : public engine::Component {
 public:
  void SetData(DailyLoginPanel& panel, int32_t ownDay);
  void UpdateView(const DailyLoginFeature& logins) const;
  int32_t Day() const { return day; }

  static void Fields(auto& self, auto& field) {
    field("card", self.element);
    field("marker", self.dayView);
  }

 private:
  engine::Ref<StageElementController> element;
  engine::Ref<StageDayController> dayView;
  int32_t day = 0;
};

// The line from the first day's marker to the last one's, on the object of its slider.
class DayProgress : public engine::Component {
 public:
  virtual void UpdateViews(const DailyLoginFeature& logins) = 0;

  static void Fields(auto& self, auto& field) { field("animationTime", self.animationTime, {.min = 0}); }

 protected:
  engine::ui::Slider& Slider() const { return GetObject().Get<engine::ui::Slider>(); }

  float animationTime = 1;
};

// Of the upright panel: it fills up once, and jumps afterwards.
class ProgressStageController final : public DayProgress {
 public:
  void UpdateViews(const DailyLoginFeature& logins) override;

 private:
  Tracks::FillingBar bar;
};

// Of the wide one: it fills up anew each time, after a moment.
class ProgressLineController final : public DayProgress {
 public:
  void UpdateViews(const DailyLoginFeature& logins) override;

 private:
  engine::Tween filling;
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
