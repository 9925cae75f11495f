/*
 * Keeps a container of icons and the one chosen from it, and moves through the container by -1 or
 * +1 when asked. The change event carries no value, so a listener reads the icon back through the
 * getter.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "foundation/assets/icons.h"

namespace Tovaru::GameCore {

// Lets the player choose an icon: the one before, the next one, or any.
class IconEditController final : public engine::Component {
 public:
  void Inject(PredefinedIconsContainer next) { container = std::move(next); }
  void SetIcon(GameCore::Icon next);
  // Before an icon is set this answers a default-constructed one, so a caller can't tell "none
  // yet" from that icon.
  GameCore::Icon Icon() const { return icon.value_or(GameCore::Icon()); }
  const engine::Event<>& OnIconChange() const { return iconChanged; }

  void SelectPrevious() { Step(-1); }
  void SelectNext() { Step(1); }
  void SelectRandom();

  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("previousButton", self.previousButton);
    field("nextButton", self.nextButton);
    field("randomButton", self.randomButton);
    field("iconImage", self.iconImage);
  }

 private:
  void Step(int32_t by);
  static engine::Task<> Draw(engine::Ref<IconEditController> self);

  engine::Ref<engine::ui::Button> previousButton, nextButton, randomButton;
  engine::Ref<engine::ui::Image> iconImage;
  PredefinedIconsContainer container;
  std::optional<GameCore::Icon> icon;
  engine::EventSource<> iconChanged;
};

}  // namespace Tovaru::GameCore
