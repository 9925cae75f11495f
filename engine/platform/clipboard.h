#pragma once
#include "engine/core/context.h"

namespace engine {

// What the player copied last. The window puts the desktop's own clipboard in this one's place.
class Clipboard {
 public:
  virtual ~Clipboard() = default;
  virtual std::string Text() const { return text; }
  virtual void SetText(std::string value) { text = std::move(value); }

 private:
  std::string text;
};

}  // namespace engine
