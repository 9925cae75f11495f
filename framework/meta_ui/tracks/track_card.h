/*
 * Gives derived cards and markers protected steps for showing their state, while the objects
 * behind them stay private. A card calls ShowPresence for whether there is a reward at all,
 * ShowReward to make its view and ShowState for shadow and sparkle. A marker passes a whole Face
 * to Show and may pop once in its life.
 */
#pragma once
#include "engine/render/particles.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/meta/rewards/track_reward_look.h"
#include "framework/meta_ui/tracks/reward_view.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::GameCore::Features::Tracks {

// One reward: still ahead, ready to be taken, or taken.
class TrackCard : public engine::Component {
 public:
  // `self` is a template parameter, so a derived class can pass itself on here and then add fields
  // of its own.
  static void Fields(auto& self, auto& field) {
    field("rewardContainer", self.rewardContainer);
    field("noRewardContainer", self.noRewardContainer);
    field("customViewRewardContainer", self.customViewRewardContainer);
    field("rewardTakenContainer", self.rewardTakenContainer);
    field("background", self.background);
    field("shine", self.shine);
    field("rewardNameText", self.rewardNameText);
    field("fullButton", self.fullButton);
    field("takeButton", self.takeButton);
    field("shadowFader", self.shadowFader);
    field("particle", self.particle);
    field("takenAlpha", self.takenAlpha, {.min = 0, .max = 1});
    field("futureAlpha", self.futureAlpha, {.min = 0, .max = 1});
  }

 protected:
  // Gives the view that it makes.
  engine::Object& ShowReward(const TrackRewardLook& look, engine::Color ground, engine::Color name);
  // Exactly one of the two containers is active afterwards.
  void ShowPresence(bool hasReward) const;
  void ShowState(bool isTaken, bool isReached);

  // Searches the current view at each call, and also gives null when that view has no IRewardView.
  // The card keeps the view, so don't hold the pointer past the next ShowReward.
  IRewardView* FindView() const {  // none for a reward without a look
    return view.Get() ? view.Get()->Find<IRewardView>() : nullptr;
  }
  // With `onlyOwnTag` the icons look for a receiver with their own tag, otherwise they take the
  // first one that is set.
  void LetIconsFly(std::span<const engine::Ref<Drops::DropItemReceiver>> receivers, bool onlyOwnTag) const;

  engine::Ref<engine::ui::Label> rewardNameText;
  engine::Ref<engine::ui::Button> fullButton, takeButton;

 private:
  engine::Ref<engine::Object> rewardContainer, noRewardContainer, customViewRewardContainer;
  engine::Ref<engine::Object> rewardTakenContainer, shine;
  engine::Ref<engine::ui::Image> background;
  engine::Ref<engine::ui::Group> shadowFader;
  engine::Ref<engine::ParticleEmitter> particle;
  // How strong the shadow is. By default a taken card is covered more heavily than one still
  // ahead.
  float takenAlpha = 0.7f, futureAlpha = 0.2f;
  engine::Instance view;
  // Active while the sparkle runs, which ShowState checks before it starts another.
  engine::Tween sparkling;
};

// The numbered dot of a stage or a day.
class TrackMarker : public engine::Component {
 public:
  static void Fields(auto& self, auto& field) {
    field("defaultView", self.defaultView);
    field("unlockedView", self.unlockedView);
    field("markObject", self.markObject);
    field("number", self.number);
    field("defaultTextColor", self.defaultTextColor);
    field("unlockedTextColor", self.unlockedTextColor);
    field("shineController", self.shineController, {.optional = true});
  }

 protected:
  // Show applies every member, so one left at its default switches its part off: a Face with only
  // a number set shows the default view, without mark or number.
  struct Face {
    int32_t number = 0;
    bool isUnlocked = false, isMarked = false, showsNumber = false;
  };
  // The two times don't depend on each other. Growing ends 1.1 seconds after the call, so a
  // smaller `backAt` starts the way back before the full scale is reached.
  struct Pop {
    float scale = 1;
    float shineAt = 0, backAt = 0;  // seconds from the call
  };

  void Show(const Face& face) const;
  void PopOnce(const Pop& pop);

 private:
  engine::Ref<engine::Object> defaultView, unlockedView, markObject;
  engine::Ref<engine::ui::Label> number;
  engine::Color defaultTextColor = engine::kWhite, unlockedTextColor = engine::kWhite;
  // Optional, but without it PopOnce does nothing at all, not even the scaling.
  engine::Ref<ButtonShineAnimationController> shineController;
  // Never goes back to false, so showing another Face does not allow a second pop.
  bool hasPopped = false;
};

void CompleteFlights();  // all icons land now

}  // namespace Tovaru::GameCore::Features::Tracks
