/*
 * Gets the picture caches ready and publishes their atlases. A cache registers its atlas on
 * creation, before anything is loaded; Initialize() then asks the selector with the same key for a
 * scale and hands it to Load(). Problems thrown on the way end up as text in the result and as a
 * failed state.
 */
#include "framework/ui/scaling/resource_cache.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/scene/object.h"
#include "foundation/base/logger.h"

using engine::Asset;
using engine::Format;
using engine::Ref;
using engine::Task;
using engine::The;

namespace Tovaru::GameCore::Scaling {

void ResourceCache::OnCreated() {
  atlas = MakeAtlas();
  The<UICache>().RegisterAtlas(key, atlas);
}

void ResourceCache::OnDestroyed() { The<UICache>().UnregisterAtlas(key, atlas); }

Task<std::string> ResourceCache::Initialize() {
  // Callers during a run share its task. After a failure the next call tries again; after success
  // the finished task is returned.
  if (running.IsDone() && state != CacheState::Initialized) running = Run(this);
  return running;
}

Task<std::string> ResourceCache::Run(Ref<ResourceCache> self) {
  self->state = CacheState::Initialising;
  std::string problem;
  try {
    const auto* selector = The<UICache>().TakeSelector(self->key);
    if (!selector)
      throw std::runtime_error(Format("The root scene has no scaler with the key \"{0}\"", self->key));
    co_await self->Load(selector->GraphicScale());
  } catch (const std::exception& error) {
    problem = error.what();
  }
  // The cache may have been destroyed during the wait, and then there is no state to write.
  if (!self) co_return problem;
  self->errorMessage = problem;
  self->state = problem.empty() ? CacheState::Initialized : CacheState::InitializeFailed;
  co_return problem;
}

std::shared_ptr<Resolutor::Atlas> CoreCache::MakeAtlas() {
  return std::make_shared<Resolutor::AddressableAtlas>(pathTemplate);
}

// ---- Pictures out of a bundle ----

Task<> GameCache::Load(Resolutor::Scale scale) {
  if (storage.empty()) throw std::runtime_error("The cache of the game's pictures names no bundle");
  auto item = std::find_if(storage.begin(), storage.end(), [&](auto& each) { return each.scale == scale; });
  // The folder below follows the item chosen here, not the scale asked for, so a fallback still
  // finds its own files.
  if (item == storage.end()) item = storage.begin();
  return Fill(this, item->info, Format(atlasPathTemplate, FolderName(item->scale)));
}

Task<> GameCache::Fill(Ref<GameCache> self, Bundler::BundleInfo info, std::string folder) {
  const Asset<engine::Bundle> bundle = co_await Bundler::LoadBundle(info);
  const std::string beginning = engine::ToLower("art/" + folder), ending = ".svg";
  for (auto& [file, bytes] : bundle->GetFiles()) {
    if (!file.starts_with(beginning) || !file.ends_with(ending)) {
      Logger::Warning("ResourceCache", Format("Undefined asset with name '{0}' in ResourceCache", file));
      continue;
    }
    // For the folder "atlases/x3/", the file "art/atlases/x3/coin.svg" gets the name "coin" and is
    // loaded from "atlases/x3/coin".
    const std::string name = file.substr(beginning.size(), file.size() - beginning.size() - ending.size());
    Asset<engine::Sprite> sprite = co_await AddressableSprites::AddressableSprite(folder + name).LoadAsync();
    if (!self) co_return;
    self->atlas->AddSprite(name, std::move(sprite));
  }
  self->bundle = bundle;
}

}  // namespace Tovaru::GameCore::Scaling
