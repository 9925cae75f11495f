#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/battle/ui/field/field_layer.h"

namespace Tovaru::CustomPool {
class PoolManager;
}

namespace Tovaru::Game {

class BattlePreloadManager;

// A number, or a word, that rises from whoever was hit.
struct DamageInfoItem final : engine::Component {
  engine::Ref<engine::ui::Label> valueText;
  std::string wordKey;  // what it says when it is given no value

  static void Fields(auto& self, auto& field) {
    field("valueText", self.valueText);
    field("wordKey", self.wordKey);
  }
};

class IDamageInfoItem {
 public:
  virtual ~IDamageInfoItem() = default;
  virtual engine::Object& SceneObject() = 0;
  virtual void SetValue(std::string_view value) = 0;
  virtual void StartAnimation(float rise, float seconds) = 0;
};

// A sign of a critical hit that rises, fades and goes back to its pool by itself.
class CriticalViewItem final : public engine::Component, public IDamageInfoItem {
 public:
  engine::Object& SceneObject() override { return GetObject(); }
  void SetValue(std::string_view) override {}  // the sign shows no number
  void StartAnimation(float rise, float seconds) override;
  void OnCreated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("effect", self.effect);
    field("background", self.background);
    field("text", self.text);
  }

 private:
  engine::Ref<engine::Object> effect;
  engine::Ref<engine::ui::Image> background;
  engine::Ref<engine::ui::Label> text;
  engine::Color textColor, backgroundColor;
  engine::Tween animation;
  LazyInject<CustomPool::PoolManager> pools;
};

// The numbers that rise from those who are hurt or healed. Those of one unit follow each other.
class DamageInfoContainer final : public FieldLayer, public IDamageInfoContainer {
 public:
  void Init();
  void Disable();  // all go at once
  // Without a value the template's own text is shown.
  void ShowInfo(const DamageInfoKey& key, Entity entity, std::optional<float> value) override;

  void OnLateFrame() override;
  void OnDestroyed() override { Disable(); }

 private:
  struct Request {
    Entity entity;
    DamageInfoKey key;
    std::optional<float> value;
  };
  struct Number {
    Entity entity;
    engine::Ref<engine::Object> object;
    engine::Tween sequence;
  };
  void Show(const Request& request);
  void Release(engine::Ref<engine::Object> object);

  std::vector<Request> requests;
  std::vector<Number> numbers;
  LazyInject<CustomPool::PoolManager> pools;
  LazyInject<BattlePreloadManager> preload;
  engine::Subscription offer;
};

}  // namespace Tovaru::Game
