/*
 * Fills rows with buttons for other games and fits them to the screen. GameButtonSpawnController
 * first lays out waiting buttons, then Fill gives them banners once these have loaded or the tries
 * have run out, turns the spare ones into placeholders and destroys the controller's object. A
 * button sets its title at once and its icon when the sprite arrives. The remaining components set
 * the scale of the content and the line of description.
 */
#include "framework/ui/settings/game_buttons.h"

#include "engine/core/text.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/base/native_utils.h"
#include "framework/core/orientation.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::GameCore::Features::Settings {

// ---- One game ----

void BaseGameButton::OnCreated() {
  bag += button->OnClick().Subscribe([this] {
    // The link is empty until SetData has run, so a tap on a waiting button does nothing.
    if (link) NativeUtils::OpenApplicationStore(*link);
  });
}

std::string BaseGameButton::TitleOf(std::string name) const {
  // Parts go in the order of the list, and trimming comes last: "Farm - Free" without "- Free"
  // leaves "Farm".
  for (const std::string& part : titleSubstringsToRemove) {
    if (!part.empty()) name = engine::Replace(name, part, "");
  }
  return std::string(engine::Trim(name));
}

void BaseGameButton::SetData(IGameBanners& games, int32_t index) {
  const GameBanner banner = games.Banner(index);
  link = banner.link;
  title->SetText(TitleOf(banner.name));
  request
      .Load(*this, games.LoadBanner(index),
            [this](SpriteRequest::Sprite sprite) { ShowIcon(std::move(sprite)); })
      .Forget();
}

// An empty sprite means that there is no icon; SetAsPlaceholder uses the same path to end the
// loader.
void BaseGameButton::ShowIcon(SpriteRequest::Sprite sprite) {
  FadeOut(*loader);
  if (!sprite) return placeholderImage->SetActive(true);
  icon->SetSprite(std::move(sprite));
  engine::ui::Fade(*icon, 1, kFadeSeconds).SetRealTime();
}

void BaseGameButton::SetAsPlaceholder() {
  ShowIcon(nullptr);
  button->SetInteractable(false);
}

std::string GameButton::TitleOf(std::string name) const {
  // Upper case comes after the removal, so the parts to remove are written as they stand in the
  // banner's name.
  return engine::ToUpper(BaseGameButton::TitleOf(std::move(name)));
}

void GameButton::SetAsPlaceholder() {
  BaseGameButton::SetAsPlaceholder();
  placeholderTextContainer->SetActive(true);
}

void GameButton::OnStarted() {
  const float size = InLandscapeOrientation() ? landscapeIconSize : portraitIconSize;
  if (useOrientationSize) buttonRect->Rect().SetSize({size, size});
}

void GameDownloadButton::OnStarted() {
  const auto height = float(InLandscapeOrientation() ? landscapeHeight : portraitHeight);
  auto& wishes = GetObject().GetOrAdd<engine::ui::LayoutElement>();
  // Keeps the preferred width and changes the height alone; the rect below gets the same height
  // directly.
  wishes.SetPreferred({wishes.Preferred().x, height});
  engine::ui::SetLength(GetObject().Rect(), engine::ui::Axis::Vertical, height);
}

// ---- A row ----

void GameButtonSpawnController::OnStarted() {
  games = TQGC::IsInternalInitiated() ? FindThe<IGameBanners>() : nullptr;
  // Without the service there is nothing to wait for, so the whole section goes, or just this
  // object if no section is set.
  if (!games) return (section ? *section : GetObject()).SetActive(false);
  for (int32_t i = 0; i < placeholdersCount; ++i) {
    waiting.emplace_back(&Spawn());
    // The size already counts the new button: a controller at index 2 puts its buttons at 3, 4 and
    // 5, right behind itself.
    waiting.back()->GetObject().SetSiblingIndex(GetObject().SiblingIndex() + waiting.size());
  }
  if (games->DataLoaded() || !games->TryCountLeft()) return Fill();
  bag += games->OnBannersLoaded([this] { Fill(); });
}

void GameButtonSpawnController::OnFrame() {
  // Running out of tries is noticed by asking in each frame; Fill then works with the banners that
  // there are, perhaps none.
  if (games && !games->TryCountLeft()) Fill();
}

BaseGameButton& GameButtonSpawnController::Spawn() {
  engine::Object& view = engine::Copy(buttonTemplate->GetObject(), spawnRoot.Get());
  view.SetActive(true);
  return view.Get<BaseGameButton>();
}

void GameButtonSpawnController::Fill() {
  // Both the event and OnFrame lead here, and the object is destroyed at the end, so a later call
  // must do nothing.
  if (HasEnded()) return;
  // With 10 banners and a startIndex of 4 there are 6 left. A count of 4 shows 4 of them, a count
  // of -1 all 6. With 3 waiting buttons and 4 to show, the fourth is spawned now.
  const int32_t there = std::max(0, games->BannersCount() - startIndex);
  const int32_t shown = count < 0 ? there : std::min(count, there);
  for (int32_t i = 0; i < shown; ++i) {
    BaseGameButton& button = i < placeholdersCount ? *waiting[size_t(i)] : Spawn();
    button.GetObject().SetSiblingIndex(size_t(startIndex + i));
    button.SetData(*games, startIndex + i);
  }
  for (int32_t i = shown; i < placeholdersCount; ++i) waiting[size_t(i)]->SetAsPlaceholder();
  if (scrollRect && shown > placeholdersCount) {
    // With the pivot at the left edge the row grows to the right. The layout has to be finished
    // before the scroll position is set, as that position depends on the final width.
    spawnRoot->Rect().SetPivot({0, spawnRoot->Rect().Pivot().y});
    The<engine::ui::Layouts>().FinishNow(*spawnRoot);
    scrollRect->SetNormalizedPosition({0, scrollRect->NormalizedPosition().y});
  }
  GetObject().Destroy();
}

engine::Routine GamesContentScaler::Scale() {
  co_await engine::NextFrame();  // it has been laid out then
  if (HasEnded()) co_return;
  float scale = 1;
  for (const ScaleByWidth& entry : scales) {
    // The largest fitting scale wins, whatever the order of the entries, and it is never below 1.
    // With 1.2 above 1000 and 1.5 above 1400, a width of 1500 gives 1.5 and a width of exactly
    // 1000 gives 1.
    if (GetObject().Rect().Size().x > entry.targetWidth) scale = std::max(scale, entry.scale);
  }
  GetObject().SetScale(scale);
}

void GamesDescriptionView::OnCreated() {
  auto show = [this] {
    using enum Localization::Modificator;
    descriptionText->SetText(Localize(GetLocalizationKey(), {}, toUpper ? ToUpper : DontModify));
  };
  // The same block runs now and after each change of the translations, so the line follows the
  // language.
  bag += The<engine::Translations>().OnChanged().Subscribe(show);
  show();
}

}  // namespace Tovaru::GameCore::Features::Settings
