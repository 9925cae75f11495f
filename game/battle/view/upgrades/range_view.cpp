#include "engine/render/world.h"
#include "engine/tween/tween.h"
#include "framework/router/rout_container.h"
#include "framework/router/router.h"
#include "game/api/hub_enemies.h"
#include "game/api/routes.h"
#include "game/battle/view/units/unit_controller.h"
#include "game/battle/view/upgrades/declare.h"
#include "game/battle/view/upgrades/followed_property.h"

namespace Tovaru::Game {
namespace {

using engine::Tween;

// A ripple that runs outward from the edge of the circle.
class RangeEffectItem final : public engine::Component {
 public:
  void OnCreated() override { Show({}, 0); }
  void PlayAnimation(Vec2 scale) {
    constexpr float kSeconds = 0.6f, kEndScaleFactor = 2;
    ripple.Kill();
    Show(scale, 1);
    ripple = Tween::Value(0.0f, 1, kSeconds, [this, scale](float share) {
               Show(engine::Lerp(scale, scale * kEndScaleFactor, share), 1 - share);
             }).SetTarget(*this);
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("images", self.images, {.required = true});
  }

 private:
  void Show(Vec2 scale, float opacity) const {
    for (const auto& image : images) {
      image->GetObject().SetScale({scale, 1});
      image->SetOpacity(opacity);
    }
  }

  std::vector<engine::Ref<engine::SpriteRenderer>> images;
  Tween ripple;
};

// The circle that shows how far the castle shoots. It is always seen in a battle; in the hub on the castle's
// page, and it makes way for the enemies there.
class RangeViewController final : public engine::Component, public Controllers::IRangeView {
 public:
  void Init(Entity) override {
    Dispose();
    lastEffectIndex = 0;
    while (int32_t(ripples.size()) < effectMaxCount) ripples.emplace_back(&MakeRipple());
    GetObject().SetActive(true);
    if (!battles || !battles->IsBattle()) FollowHub();
    range.Follow(propertyKey, [this] { UpdateInfo(true); });
    UpdateInfo(false);
  }
  void Dispose() override {
    hub.Clear();
    range.End();
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("circle", self.circle, {.required = true});
    field("propertyKey", self.propertyKey, {.required = true});
    field("scale", self.scale);
    field("container", self.container);
    field("template", self.pattern, {.required = true});
    field("effectMaxCount", self.effectMaxCount, {.min = 0});
  }

 private:
  RangeEffectItem& MakeRipple() const {
    engine::Object& made = engine::Copy(pattern->GetObject(), container ? container.Get() : &GetObject());
    made.SetActive(true);
    return made.Get<RangeEffectItem>();
  }

  void FollowHub() {
    GetObject().SetActive(IsCastleScreen());
    if (router)
      hub +=
          router->CurrentRout().Subscribe([this](const auto&) { GetObject().SetActive(IsCastleScreen()); });
    if (!enemies) return;
    hub += enemies->OnStartSpawnHubEnemy().Subscribe([this] { GetObject().SetActive(false); });
    hub += enemies->OnEndSpawnHubEnemy().Subscribe([this] { GetObject().SetActive(true); });
  }

  bool IsCastleScreen() const {
    const auto* screen = router ? router->CurrentRout().Get().Get() : nullptr;
    return screen && screen->Data() &&
           screen->Data()->identifier == Managers::Router::RoutKeys::Hub::hubCastlePage.Text();
  }

  void UpdateInfo(bool playAnimation) {
    constexpr float kSeconds = 0.1f;
    const Vec2 end = scale * range.CalcValue().value_or(0);
    resize.Kill();
    engine::Sequence steps;
    steps.Append(Tween::Scale(*circle, {end, 1}, kSeconds));
    if (!ripples.empty()) {
      lastEffectIndex = (lastEffectIndex + 1) % ripples.size();
      if (playAnimation)
        steps.Wait(kSeconds).Call([item = ripples[lastEffectIndex], end] { item->PlayAnimation(end); });
    }
    resize = steps.SetTarget(*this);
  }

  engine::Ref<engine::Object> circle;
  UnitPropertyKey propertyKey;
  Vec2 scale{0.021f, 0.021f};             // of the circle, for each unit of range
  engine::Ref<engine::Object> container;  // of the ripples; its own object when none is named
  engine::Ref<RangeEffectItem> pattern;
  int32_t effectMaxCount = 0;

  FollowedProperty range;
  std::vector<engine::Ref<RangeEffectItem>> ripples;  // used in turn
  size_t lastEffectIndex = 0;
  Tween resize;
  engine::Bag hub;
  LazyInject<IBattleManager> battles;
  LazyInject<IHubEnemies> enemies;
  LazyInject<Managers::Router::IRouter> router;
};

}  // namespace

void DeclareRangeView() {
  The<engine::ComponentTypes>().Add<RangeEffectItem>("RangeEffectItem");
  The<engine::ComponentTypes>().Add<RangeViewController>("RangeViewController");
}

}  // namespace Tovaru::Game
