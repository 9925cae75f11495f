/*
 * Tracks the current Context and carries out its start and its end. Contexts nest: each remembers
 * the one before it and makes that current again when it ends, so they have to end in reverse
 * order. A type's index is the same in all contexts of the process.
 */
#include "engine/core/context.h"

#include "engine/core/log.h"

namespace engine {

namespace {
Context* current = nullptr;
}

void ThrowMissing(std::string_view signature) {
  // Cuts "engine::Log" out of a signature that ends in "[T = engine::Log]".
  const size_t from = signature.find("T = ") + 4;
  const std::string name(signature.substr(from, signature.rfind(']') - from));
  throw std::logic_error("The service " + name + " is used, but nobody offers it");
}

Context::Context() : previous(current) {
  current = this;
  Get<Log>();  // first in, so that all others can still write to it while they end
}

Context::~Context() {
  for (Ending stage : {Ending::Work, Ending::Scenes, Ending::Services}) {
    for (size_t i = endings.size(); i-- > 0;) {
      // The action leaves its slot before it runs, so it may add others: one for a later stage
      // still gets its turn.
      if (endings[i].first == stage && endings[i].second) std::exchange(endings[i].second, nullptr)();
    }
  }
  // A service can still be found while its destructor runs. Whatever that makes anew joins the
  // list and ends in this loop too.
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

ServiceKeeper::ServiceKeeper() { Context::Current().keepers.push_back(this); }
ServiceKeeper::~ServiceKeeper() { std::erase(Context::Current().keepers, this); }

void* Context::FindKept(const Wanted& service) const {
  for (const ServiceKeeper* keeper : keepers) {
    if (void* found = keeper->Find(service)) return found;
  }
  return nullptr;
}

void Context::Keep(size_t index, void* service, std::shared_ptr<void> owner) {
  if (At(index))
    throw std::logic_error("This context has such a service already: put it in before its first use");
  if (index >= byIndex.size()) byIndex.resize(index + 1, nullptr);
  byIndex[index] = service;
  inOrder.emplace_back(index, std::move(owner));
}

void Context::AtEnd(Ending stage, std::function<void()> action) {
  endings.emplace_back(stage, std::move(action));
}

}  // namespace engine
