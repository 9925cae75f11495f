#pragma once
#include "engine/scene/templates.h"

namespace Tovaru::Game {

// One instance of each template, to make copies of. They are never switched on, so nothing in them runs.
class TemplateShelf {
 public:
  explicit TemplateShelf(engine::Object& container);
  engine::Object& Root() const { return *root; }

  // All who ask meanwhile share one load. When it fails they all fail, and the next one tries again.
  engine::Task<engine::Ref<engine::Object>> Load(const std::string& address);

 private:
  static engine::Task<engine::Ref<engine::Object>> Make(std::string address,
                                                        engine::Ref<engine::Object> root);

  engine::Ref<engine::Object> root;
  std::map<std::string, engine::Task<engine::Ref<engine::Object>>> loads;
};

}  // namespace Tovaru::Game
