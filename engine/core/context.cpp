#include "engine/core/context.h"

#include "engine/core/log.h"

namespace engine {

namespace {
Context* current = nullptr;
}

Context::Context() : previous(current) {
  current = this;
  Get<Log>();  // first in, so that all others can still write to it while they end
}

Context::~Context() {
  for (Ending stage : {Ending::Work, Ending::Scenes, Ending::Services}) {
    for (size_t i = endings.size(); i-- > 0;) {
      if (endings[i].first == stage && endings[i].second) std::exchange(endings[i].second, nullptr)();
    }
  }
  while (!inOrder.empty()) {
    auto [index, owner] = std::move(inOrder.back());
    inOrder.pop_back();
    owner.reset();
    byIndex[index] = nullptr;
  }
  current = previous;
}

Context& Context::Current() {
  if (!current) throw std::logic_error("No application is running: make an engine::Context first");
  return *current;
}

bool Context::Exists() { return current != nullptr; }

size_t Context::NextIndex() {
  static size_t next = 0;
  return next++;
}

void Context::Keep(size_t index, void* service, std::shared_ptr<void> owner) {
  if (Find(index))
    throw std::logic_error("This context has such a service already: put it in before its first use");
  if (index >= byIndex.size()) byIndex.resize(index + 1, nullptr);
  byIndex[index] = service;
  inOrder.emplace_back(index, std::move(owner));
}

void Context::Missing(size_t) {
  throw std::logic_error("A service was asked for that the application has not put into its context");
}

void Context::AtEnd(Ending stage, std::function<void()> action) {
  endings.emplace_back(stage, std::move(action));
}

}  // namespace engine
