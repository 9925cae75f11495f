/*
 * Runs the strip of cards and the cards that need code of their own. The list controller gathers
 * cards at injection or when they are added later, and after each scroll or mark change it looks
 * for marked cards beyond either edge, which decides the two arrows. GamesCardsSetup waits for the
 * banners, makes a card for each one in its range, reports it to the list and destroys itself.
 * Inject must come before OnCardAdded, which hands the stored panel to the card.
 */
#include "clans/screens_ui/cards/cards.h"

#include "engine/ui/ui_tweens.h"
#include "foundation/base/native_utils.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans {

using GameCore::TQGC;
using GameCore::Features::Settings::IGameBanners;

// ---- The strip ----

void CardsListController::Inject(ClanPanel& owner) {
  panel = &owner;
  bag += scroll->OnMoved().Subscribe([this](engine::Vec2) { FindHiddenMarks(); });
  bag += movePrevButton->OnClick().Subscribe([this] { MoveTo(previous); });
  bag += moveNextButton->OnClick().Subscribe([this] { MoveTo(next); });
  for (PanelLink* card : GetObject().AllBelow<PanelLink>(true)) OnCardAdded(*card);
}

void CardsListController::OnCardAdded(PanelLink& card) {
  // A card that is already known is ignored, so it is not injected or subscribed to twice.
  if (std::any_of(cards.begin(), cards.end(), [&](auto& each) { return each.Get() == &card; })) return;
  cards.emplace_back(&card);
  card.Inject(*panel);
  if (card.Mark()) bag += card.Mark()->OnActivityChange().Subscribe([this] { FindHiddenMarks(); });
  FindHiddenMarks();
}

void CardsListController::UpdateCards() {
  for (const auto& card : cards) card->Validate();
}

float CardsListController::LeftEdge(const engine::Object& card) const {
  // The anchored position is that of the pivot, so the width to the left of it is taken off: x
  // 300, pivot 0.5 and width 200 give 200.
  return card.Rect().AnchoredPosition().x - card.Rect().Pivot().x * card.Rect().Size().x;
}

// The nearest card on each side depends on the cards coming from left to right: previous is
// overwritten up to the last match, while next keeps the first. In a view 600 wide with offset
// -400, a card at 100 that is 200 wide spans -300 to -100 and becomes previous; one at 1100 starts
// at 700 and becomes next. A card that is partly in view is neither.
void CardsListController::FindHiddenMarks() {
  const float offset = scroll->Content()->Rect().AnchoredPosition().x, width = scroll->Rect().Size().x;
  previous = next = nullptr;
  for (const ActivityMark* mark : scroll->Content()->AllBelow<ActivityMark>()) {
    if (!mark->MarkActive()) continue;
    engine::Object& card = mark->GetObject();
    const float left = LeftEdge(card) + offset;
    if (left + card.Rect().Size().x < 0) previous = &card;
    if (left > width && !next) next = &card;
  }
  movePrevButton->GetObject().SetActive(bool(previous));
  moveNextButton->GetObject().SetActive(bool(next));
}

void CardsListController::MoveTo(const engine::Ref<engine::Object>& card) {
  // The card may have gone since the arrow was shown, so the search is made again.
  if (!card) return FindHiddenMarks();
  const engine::RectTransform& content = scroll->Content()->Rect();
  const float wanted = scroll->Content()->Get<engine::ui::RowLayout>().Spacing() / 2 - LeftEdge(*card);
  // Keeps the content from leaving a gap at either end. With a view of 600, content of 1500 and
  // spacing 20, a card at 1100 wants -1090 but gets -900. Content narrower than the view stays at
  // 0.
  const float x = std::min(0.0f, std::max(wanted, scroll->Rect().Size().x - content.Size().x));
  scroll->MoveTo({x, content.AnchoredPosition().y}, 0.2f, engine::Ease::InOutQuad);
}

// ---- The cards ----

engine::Task<> FriendsCard::CountRewards(engine::Ref<FriendsCard> self) {
  const auto* feature = FindThe<Referrals::ReferralsFeature>();
  if (!feature || !feature->Referrals()) co_return;
  const std::string player = self->State().ProfileCache()->LocalPlayer()->Id();
  const auto rewards = co_await feature->Referrals()->LoadRewardInformation(player);
  // The card may have ended during the load, hence the test. A failed load clears the count to 0.
  if (self) self->SetCount(rewards.Success() ? rewards.Result->NotTakenCount() : 0);
}

void StorePageCard::OnClick() {
  NativeUtils::OpenStore(The<GameCore::Features::CoreDefaults::CoreDefaultsFeature>().Params().DevStoreId);
}

void GameCard::SetData(IGameBanners& banners, int32_t index) {
  games = &banners;
  banner = index;
  // The count serves as a flag here: 1 marks the card and 0 clears it.
  SetCount(banners.IsSeen(index) ? 0 : 1);
  auto show = [this](GameCore::SpriteRequest::Sprite sprite) {
    if (!sprite) return;
    icon->SetSprite(std::move(sprite));
    // The loader fades only after the icon is fully shown, so the card is never without both.
    engine::ui::Fade(*icon, 1, 0.2f).SetRealTime().OnDone([this] { GameCore::FadeOut(*loader); });
  };
  request.Load(*this, banners.LoadBanner(index), show).Forget();
}

void GameCard::OnClick() {
  if (!games) return;
  games->MarkSeen(banner);
  SetCount(0);
  NativeUtils::OpenApplicationStore(games->Banner(banner).link);
}

void GamesCardsSetup::OnStarted() {
  IGameBanners* games = FindThe<IGameBanners>();
  if (!games) return GetObject().SetActive(false);
  if (games->DataLoaded()) return SetUp(*games);
  bag += games->OnBannersLoaded([this, games] { SetUp(*games); });
}

void GamesCardsSetup::SetUp(IGameBanners& games) {
  // SetUp destroys this object at its end, so another load event must not make the cards again.
  if (HasEnded()) return;
  // With startIndex 2, count 3 and 4 banners the end is 4, which gives cards 2 and 3.
  const int32_t end = count < 0 ? games.BannersCount() : std::min(startIndex + count, games.BannersCount());
  for (int32_t index = startIndex; index < end; ++index) {
    engine::Object& made = engine::Instantiate(cardTemplate, GetObject().Parent());
    // Each card goes directly behind this object and pushes the earlier ones on, so banners 0, 1,
    // 2 stand as 2, 1, 0.
    made.SetSiblingIndex(GetObject().SiblingIndex() + 1);
    made.Get<GameCard>().SetData(games, index);
    listController->OnCardAdded(made.Get<GameCard>());
  }
  GetObject().Destroy();
}

void DeclareClanCards() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<CardsListController>("CardsListController");
  types.Add<FriendsCard>("FriendsCard");
  // Needs no class of its own, as the fragment kind is all that sets it apart.
  types.Add<ScreenLink<ClanFragmentKind::Support>>("SupportCard");  // leads to the support
  types.Add<StorePageCard>("StorePageCard");
  types.Add<GamesServiceCard>("GamesServiceCard");
  types.Add<GameCard>("GameCard");
  types.Add<GamesCardsSetup>("GamesCardsSetup");
}

}  // namespace Tovaru::Clans
