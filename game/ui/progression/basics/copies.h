#pragma once
#include "engine/scene/templates.h"

namespace Tovaru::Game {

// Another one like the pattern, which lies switched off in its screen's template.
template <class T>
T& ShownCopy(const T& pattern, engine::Object& parent) {
  engine::Object& copy = engine::Copy(pattern.GetObject(), &parent);
  copy.SetActive(true);
  return copy.Get<T>();
}

}  // namespace Tovaru::Game
