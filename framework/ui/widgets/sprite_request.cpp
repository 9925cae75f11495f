/*
 * Loads pictures for widgets and drops the answers that have become stale. Each load gets a fresh
 * token, owned by the request and held only weakly by the coroutine, so a newer load or a Cancel
 * makes it expire. Names are looked up in the core atlas, both when loading and when a template is
 * read.
 */
#include "framework/ui/widgets/sprite_request.h"

#include "foundation/base/logger.h"
#include "framework/ui/scaling/atlas.h"

using engine::Task;

namespace Tovaru::GameCore {

namespace {

using Sprite = SpriteRequest::Sprite;

Scaling::UICache::Atlas CoreAtlas() { return engine::The<Scaling::UICache>().TakeAtlas("core"); }

Task<Sprite> LoadFromAtlas(Scaling::UICache::Atlas atlas, std::string name) {
  Sprite sprite = co_await atlas->Get(name);
  // Thrown so that AnswerRequest logs it and still answers, with an empty picture.
  if (!sprite) throw std::runtime_error("The core atlas has no picture \"" + name + "\"");
  co_return sprite;
}

Task<> AnswerRequest(engine::Ref<engine::Component> widget, std::weak_ptr<Null> request, Task<Sprite> loading,
                     Block<Sprite> show) {
  Sprite sprite;
  try {
    sprite = co_await loading;
  } catch (const std::exception& error) {
    Logger::Error("Sprites", error.what());
  }
  // Tested after the wait, since the widget or the token may have gone meanwhile. A failed load
  // passes here too.
  if (widget && !request.expired()) show(std::move(sprite));
}

}  // namespace

bool HasCoreAtlas() { return CoreAtlas() != nullptr; }

Task<> SpriteRequest::Load(engine::Component& widget, Task<Sprite> loading, Block<Sprite> show) {
  newest = std::make_shared<Null>();
  return AnswerRequest(&widget, newest, std::move(loading), std::move(show));
}

void SpriteRequest::Load(engine::Component& widget, const CoreSpriteName& sprite, Block<Sprite> show) {
  // Without the atlas, show is not called and an earlier request stays the newest.
  if (auto atlas = CoreAtlas()) Load(widget, LoadFromAtlas(atlas, sprite.name), std::move(show)).Forget();
}

}  // namespace Tovaru::GameCore

void engine::Codec<Tovaru::GameCore::CoreSpriteName>::Read(const Json& json,
                                                           Tovaru::GameCore::CoreSpriteName& value,
                                                           Reading& reading) {
  value.name = json.AsText();
  const auto atlas = Tovaru::GameCore::CoreAtlas();
  // The name is kept in any case; a missing picture fails only a strict reading that has an atlas
  // to ask.
  if (!reading.IsStrict() || value.IsEmpty() || !atlas || atlas->GetAddressableSprite(value.name).Exists())
    return;
  reading.Fail(json, "the core atlas has no picture \"" + value.name + "\"");
}
