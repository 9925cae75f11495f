#pragma once
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "game/core/configs/rewards.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::Game {

// On the topmost object of what stands behind an offer's card. It is made anew for each showing.
class OfferAlertBackgroundController : public engine::Component {
 public:
  virtual void SetViewRewards(std::span<const RewardPtr> rewards) = 0;
  virtual void OnHide() {}  // it is destroyed right afterwards
};

// The offer's currencies pop in, one after the other, before a shape that turns.
class StandardBackgroundController final : public OfferAlertBackgroundController {
 public:
  void SetViewRewards(std::span<const RewardPtr> rewards) override;

  static void Fields(auto& self, auto& field) {
    field("entityList", self.entityList);
    field("listOfCurrencyViews", self.listOfCurrencyViews);
    field("shapeImage", self.shapeImage);
  }

 private:
  struct Slot {
    engine::Ref<engine::ui::Image> image;
    engine::Ref<engine::ParticleEmitter> particleSystem;

    static void Fields(auto& self, auto& field) {
      field("image", self.image);
      field("particleSystem", self.particleSystem);
    }
  };
  struct CurrencyPicture {
    CurrencyType currencyType = CurrencyType::Soft;
    std::string sprite;

    static void Fields(auto& self, auto& field) {
      field("currencyType", self.currencyType, {.required = true});
      field("sprite", self.sprite, {.required = true});
    }
  };
  static void PopIn(const Slot& slot, const CurrencyPicture* picture, float seconds);

  std::vector<Slot> entityList;
  std::vector<CurrencyPicture> listOfCurrencyViews;
  engine::Ref<engine::Object> shapeImage;
};

// Takes a hero's figure through some of his moves, again and again, in real time.
class HeroParade {
 public:
  struct Move {
    AnimationType type;
    std::optional<float> seconds;  // in a loop; without them it is played once
  };
  ~HeroParade() { Stop(); }

  // Nothing happens for a hero without a look.
  void Start(RigContainer& figure, std::string_view heroKey, std::vector<Move> moves);
  void Stop();

 private:
  engine::Task<> Run(engine::Ref<RigContainer> figure, std::string look, std::vector<Move> moves,
                     engine::CancelToken stop);

  engine::CancelSource loading;
  engine::Tween loop;
};

// The offer's first hero stands, runs and strikes.
class RigUnitBackgroundController final : public OfferAlertBackgroundController {
 public:
  void SetViewRewards(std::span<const RewardPtr> rewards) override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) { field("rigContainer", self.rigContainer); }

 private:
  engine::Ref<RigContainer> rigContainer;
  HeroParade parade;
};

// The hero of a running offer before a shape that turns, for any view of it. Without a hero it hides.
class OfferUnitPreviewController final : public engine::Component {
 public:
  void Init(std::string_view offerId);
  void OnHide();

  static void Fields(auto& self, auto& field) {
    field("rigContainer", self.rigContainer);
    field("shapeImage", self.shapeImage);
  }

 private:
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::Object> shapeImage;
  engine::Tween turning;
  HeroParade parade;
};

}  // namespace Tovaru::Game
