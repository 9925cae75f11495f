/*
 * Turns an icon id into a picture: the container gives the pack for that index, or its default,
 * and useBigIcon chooses between its two sizes.
 */
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::GameServer {

void PredefinedIconView::SetIcon(std::optional<GameCore::Icon> icon,
                                 const GameCore::PredefinedIconsContainer* container) {
  if (!icon || !container) return Clear();
  const GameCore::SpritePack& pack = container->GetIconByIndexOrDefault(icon->id);
  SetSprite(useBigIcon ? pack.bigIcon : pack.smallIcon).Forget();
}

}  // namespace Tovaru::GameServer
