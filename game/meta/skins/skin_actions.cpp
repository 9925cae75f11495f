/*
 * Adds a worn skin's bonus to a property and takes it off by adding the same amount with the
 * opposite sign.
 */
#include "game/meta/skins/skin_actions.h"

#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

void BonusSkinAction::SetApplied(bool isOn) {
  // When no property is found the flag stays, so a later call can still apply.
  const auto property = isOn != isApplied && meta ? meta->PropertiesInfo()->Find(propertyKey) : nullptr;
  if (!property) return;
  isApplied = isOn;
  AddTo(*property, isOn ? 1 : -1);
}

void SetAbsBonusPropertySkinAction::AddTo(IUpgradeProperty& property, float sign) const {
  property.SetAbsBuffWithoutHero(sign * percent / 100);
}

void SetBonusPropertySkinAction::AddTo(IUpgradeProperty& property, float sign) const {
  // 20 percent at ratio 0.5 adds 0.1.
  property.SetBuffWithoutHero((isDecrease ? -sign : sign) * percent * invisibleRatio / 100);
}

}  // namespace Tovaru::Game
