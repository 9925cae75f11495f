/*
 * Lets the player change an icon by stepping or by chance. Each choice ends in SetIcon, which
 * stores it, tells the listeners and then begins to load the picture.
 */
#include "framework/ui/widgets/icon_editor.h"

#include "engine/core/random.h"

using engine::Asset;
using engine::Sprite;
using engine::Task;

namespace Tovaru::GameCore {

void IconEditController::OnStarted() {
  bag += previousButton->OnClick().Subscribe([this] { SelectPrevious(); });
  bag += nextButton->OnClick().Subscribe([this] { SelectNext(); });
  bag += randomButton->OnClick().Subscribe([this] { SelectRandom(); });
  // An icon that was set before the start is kept.
  if (!icon) SelectRandom();
}

void IconEditController::SetIcon(GameCore::Icon next) {
  icon = next;
  iconChanged.Raise();
  Draw(this).Forget();
}

void IconEditController::Step(int32_t by) {
  const auto count = int32_t(container.icons.size());
  // Adding count keeps the remainder from going negative: from 0 of 5, a step of -1 gives 4.
  SetIcon(count == 0 ? Icon() : GameCore::Icon{(Icon().id + by + count) % count});
}

void IconEditController::SelectRandom() {
  const auto count = int32_t(container.icons.size());
  // Up to three draws look for another icon than the present one; after that the next in line is
  // taken.
  for (int32_t tries = 3; tries > 0 && count > 0; --tries) {
    const int32_t id = engine::The<engine::Random>().Range(0, count);
    if (id != Icon().id) return SetIcon({id});
  }
  SelectNext();
}

Task<> IconEditController::Draw(engine::Ref<IconEditController> self) {
  const GameCore::Icon shown = self->Icon();
  Asset<Sprite> sprite = co_await self->container.GetIconByIndexOrDefault(shown.id).bigIcon.LoadAsync();
  // While the sprite was loading, the component may have gone or another icon may have been
  // chosen. A late sprite is then dropped.
  if (self && self->iconImage && self->Icon() == shown) self->iconImage->SetSprite(std::move(sprite));
}

}  // namespace Tovaru::GameCore
