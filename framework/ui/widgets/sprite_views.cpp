/*
 * Shows loaded pictures on images, and progress as a row of them. SetSprite starts the load,
 * empties the view and gives the load to its request, which ends in Show with a picture or with
 * none. The notch row copies a template view for each notch it lacks and uses the copies again.
 */
#include "framework/ui/widgets/sprite_views.h"

#include "foundation/base/logger.h"

using engine::Task;

namespace Tovaru::GameCore {

namespace {

struct SpriteViewLoads {
  std::shared_ptr<Null> underWay = std::make_shared<Null>();  // each load holds a copy
};

Task<SpriteRequest::Sprite> CountedLoad(AddressableSprites::AddressableSprite sprite) {
  // A local of the coroutine, so the count also falls when the load throws.
  const std::shared_ptr<Null> counted = engine::The<SpriteViewLoads>().underWay;
  co_return co_await sprite.LoadAsync();
}

}  // namespace

bool AddressableSpriteView::IsActiveLoading() {
  // One owner is the shared holder itself: 1 means that nothing loads, and two loads make 3.
  return engine::The<SpriteViewLoads>().underWay.use_count() > 1;
}

void AddressableSpriteView::OnCreated() {
  if (!defaultAlpha) defaultAlpha = Image().GetColor().a;
  if (!Image().GetSprite()) Image().SetEnabled(false);
}

Task<> AddressableSpriteView::SetSprite(const AddressableSprites::AddressableSprite& sprite) {
  if (HasEnded()) return {};
  // Asked for first, so that a picture which is shown already is not unloaded in between.
  Task<SpriteRequest::Sprite> loading = CountedLoad(sprite);
  Clear();
  if (!sprite.Exists()) {
    // An empty address counts as a wish for no picture, so only a named one that is missing is
    // logged.
    if (!sprite.Address().empty())
      Logger::Warning("Sprites", "There is no picture \"" + sprite.Address() + "\"");
    return {};
  }
  if (!defaultAlpha) defaultAlpha = Image().GetColor().a;  // it may never have been switched on
  // This has to follow Clear, whose Show puts the default alpha back.
  if (presetImageTransparency) Image().SetAlpha(0);
  return request.Load(*this, loading, [this](SpriteRequest::Sprite loaded) { Show(std::move(loaded)); });
}

void AddressableSpriteView::Clear() {
  if (HasEnded()) return;
  request.Cancel();
  Show(nullptr);
}

void AddressableSpriteView::Show(SpriteRequest::Sprite sprite) {
  engine::ui::Image& image = Image();
  image.SetSprite(sprite);
  image.SetEnabled(sprite != nullptr);  // it would be a plain area of its colour
  if (presetImageTransparency && defaultAlpha) image.SetAlpha(*defaultAlpha);
  if (!sprite) return;
  if (setNativeSize) image.UseNativeSize();
  // A picture of 200 by 100 gives a ratio of 2; one without height is skipped, as it would divide
  // by zero.
  if (Fitter() && sprite->size.y > 0) Fitter()->SetRatio(sprite->size.x / sprite->size.y);
}

void SpritePackView::SetSpritePack(const SpritePack* pack) {
  if (!pack) return Clear();
  SetSprite(bigImage ? pack->bigIcon : pack->smallIcon).Forget();
}

void NotchProgressView::UpdateNotches(int32_t totalNotches, int32_t activeNotches) {
  ShowNotches(active, activeNotches, activeSprite);
  // A total of 5 with 2 active gives 2 and 3. A negative active count is taken as 0 here, so the
  // inactive ones never outnumber the total. With 7 active of 5 the count is -2, and no inactive
  // notch is shown.
  ShowNotches(inactive, totalNotches - std::max(0, activeNotches), inactiveSprite);
}

void NotchProgressView::ShowNotches(Notches& notches, int32_t count,
                                    const AddressableSprites::AddressableSprite& sprite) {
  // The counts are signed and the size is not; a plain comparison would turn -2 into a huge number
  // and go on copying.
  while (std::cmp_less(notches.size(), count)) {
    engine::Object& notch = engine::Copy(itemTemplate->GetObject(), &GetObject());
    // The picture is set only when a notch is made; later calls just switch the notch on or off.
    notch.Get<AddressableSpriteView>().SetSprite(sprite).Forget();
    notches.emplace_back(&notch);
  }
  for (size_t i = 0; i < notches.size(); ++i) {
    notches[i]->SetActive(std::cmp_less(i, count));
    // Each notch goes to the end in turn, and the inactive ones are handled second, so they stay
    // behind the active ones whichever were copied last.
    notches[i]->SetSiblingIndex(GetObject().Children().size());
  }
}

}  // namespace Tovaru::GameCore
