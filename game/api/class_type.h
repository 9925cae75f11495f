#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Game::Components {

// How a unit fights. Waves count their units by it.
enum class ClassType : int32_t {
  None = -1,
  Castle = 0,
  Meele = 1,
  Fast = 2,
  Tank = 3,
  Ranger = 4,
  Boss = 5,
  Equip = 6
};
inline engine::NameTable<ClassType> EnumNames(ClassType) {
  return {{"None", ClassType::None}, {"Castle", ClassType::Castle}, {"Meele", ClassType::Meele},
          {"Fast", ClassType::Fast}, {"Tank", ClassType::Tank},     {"Ranger", ClassType::Ranger},
          {"Boss", ClassType::Boss}, {"Equip", ClassType::Equip}};
}

}  // namespace Tovaru::Game::Components
