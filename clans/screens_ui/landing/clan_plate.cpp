/*
 * Fills the plate that sums up the player's clan and runs the small moving parts around it.
 * Validate is the plate's way in: it reads the state, shows the objects for a member or an
 * outsider, and for a member goes on to one of two layouts by orientation. The upright one hands
 * the number of applicants to ClanRequestController, which slides the plate when that number
 * leaves or reaches zero. The one on its side shows counters at once and asks the server for two
 * places, which arrive later. The remaining components each keep their own state.
 */
#include "clans/screens_ui/landing/clan_plate.h"

#include "clans/core/localization_keys.h"
#include "clans/widgets/clan_screens.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/render/rich_text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/ui_tweens.h"
#include "framework/backend/game_server/server_connection.h"

using engine::Tween;

namespace Tovaru::Clans {

// ---- The plate ----

namespace {

// A moment after its answer, so that it does not change while the panel still arrives.
engine::Task<> ShowTopPlace(engine::Ref<engine::ui::Label> label, int64_t place) {
  co_await engine::DelayUnscaled(Screens::Fragment::LoaderDelay);
  // The label may have been destroyed during the wait, hence the test. Places count from 1, so 0
  // gives "-" and 5 gives "5".
  if (label) label->SetText(place < 1 ? "-" : std::to_string(place));
}

}  // namespace

void ClanInfoPlate::OnCreated() {
  ShowMembership(false);
  // The question marks stay if a request fails, since the loaders write only after a success.
  playerTopText->SetText("?");
  placeText->SetText("?");
}

void ClanInfoPlate::ShowMembership(bool isMember) {
  // Upright the whole plate comes and goes with membership. On its side it stays, and two lists of
  // objects change places within it.
  if (!InLandscapeOrientation()) return GetObject().SetActive(isMember);
  for (const auto& object : noClanObjects) object->SetActive(!isMember);
  for (const auto& object : clanObjects) object->SetActive(isMember);
}

void ClanInfoPlate::Validate() {
  const IState& state = Core()->State();
  ShowMembership(IsClanMember(state.Role()));
  // Leaving here keeps the code below from reading a clan that an outsider does not have.
  if (!IsClanMember(state.Role())) return;
  const std::string& title = state.Clan()->Title;
  nameText->SetText(engine::Literal(InLandscapeOrientation() ? engine::ToUpper(title) : title));
  if (scoreText) scoreText->SetText(engine::Format("{0}", state.Clan()->Score));
  if (scoreImage) scoreImage->SetSpritePack(&Core()->FullSettings().scoreIconPack);
  InLandscapeOrientation() ? ShowOnItsSide(state) : ShowUpright(state);
}

void ClanInfoPlate::ShowUpright(const IState& state) {
  const Clan& clan = *state.Clan();
  if (placeChangeIcon) placeChangeIcon->SetActive(clan.IsRideHigherInTop());
  playerPlaceText->SetKey(LocalizationKeys::playerLocalFromTotalPlace, clan.GetUserPlace(state.User()->Id),
                          clan.Amount);
  if (clanRequestController)
    clanRequestController->SetRequests(clan.JoinRequests(), IsModerator(state.Role()));
}

void ClanInfoPlate::ShowOnItsSide(const IState& state) {
  const int32_t requests = state.JoinRequestsCount();
  const int64_t unread = state.GlobalChatUnreadMessageCount();
  // On its side this label holds the bare amount; upright the same label also tells the player's
  // own place.
  playerPlaceText->SetText(std::to_string(state.Clan()->Amount));
  // The two blocks exclude each other: 3 requests show requestsBlock with "+3" and hide
  // placeBlock, while 0 does the reverse. The chat blocks below work alike.
  requestsBlock->SetActive(requests > 0);
  placeBlock->SetActive(requests <= 0);
  requestCountText->SetText(engine::Format("+{0}", requests));
  newMessagesBlock->SetActive(unread > 0);
  chatBlock->SetActive(unread <= 0);
  // The cut is above 100, so 100 is still written as "100" and 101 becomes "100+".
  chatNewMessagesText->SetText(unread > 100 ? "100+" : std::to_string(unread));
  // Neither answer is waited for, so they may come in either order. The loaders are static and get
  // only their label, so they never touch the plate after a wait.
  LoadPlayerPlace(playerTopText).Forget();
  LoadClanPlace(placeText).Forget();
}

engine::Task<> ClanInfoPlate::LoadPlayerPlace(Label label) {
  const auto top = co_await Core()->GetUsersTop(-1, "all_time", "");
  if (top.Success()) co_await ShowTopPlace(label, top.Result.LocalUserInfo.Place);
}

engine::Task<> ClanInfoPlate::LoadClanPlace(Label label) {
  const auto top = co_await Core()->GetTimeTop(-1, "all_time", "");
  if (top.Success())
    co_await ShowTopPlace(label, top.Result.UserClan ? top.Result.UserClan->TimeTopPlace : 0);
}

// ---- The applicants ----

void ClanRequestController::SetRequests(int32_t count, bool canShow) {
  count = std::max(count, 0);
  // Validate calls this every time it runs upright, so an unchanged pair must not start another
  // delayed update.
  if (count == requestsCount && canShow == canShowRequests) return;
  requestsCount = count;
  canShowRequests = canShow;
  // UpdateView reads the fields when it runs, not now. If the count goes from 1 to 4 within the
  // 0.4 seconds, the first update already shows 4.
  Tween::After(0.4f, [this] { UpdateView(); }).SetRealTime().SetTarget(*this);
}

void ClanRequestController::UpdateView() {
  if (!canShowRequests) return;
  // Only crossing zero moves the plate; going from 2 to 5 requests changes nothing but the text.
  if (moved != CanShowRequests()) {
    moved = !moved;
    slide.Complete();  // it moves by steps, so each has to be whole
    // The move is relative: a shift of 60 goes by -60 when requests appear and by +60 when they
    // are gone, back to where it began.
    const auto way = float(moved ? -buttonHorizontalShift : buttonHorizontalShift);
    slide = Tween::MoveAnchoredX(*clanInfoRect, way, 0.2f)
                .SetRelative()
                .SetEase(engine::Ease::InOutQuad)
                .SetRealTime();
  }
  ShowLook();
}

void ClanRequestController::ShowLook() {
  backgroundImage->SetColor(moved ? hasRequestsColor : noRequestsColor);
  animationImage->SetActive(moved);
  requestCountText->GetObject().SetActive(moved);
  requestCountText->SetText(moved ? std::to_string(requestsCount) : "");
}

void JoinRequestsGlareController::OnStarted() {
  GetObject().Rect().SetAnchoredPosition(from);
  engine::Sequence()
      .Append(Tween::MoveAnchored(GetObject(), to, animateTime))
      .Wait(std::max(0.0f, period - animateTime))
      .SetDelay(period)
      .SetLoops(engine::kEndless)
      .SetRealTime();
}

// ---- Small ones ----

void ClanPlateDataFoldController::MoveToOrigin(float origin) {
  // A return that is still running would overwrite the position set next.
  Tween::KillAll(GetObject());
  // The share is held to 0 to 1 and counted from the place kept at the start: with x at 10, a
  // width of 200 and an origin of 0.25, the object lands at 60.
  Rect().SetAnchoredPosition({start.x + Rect().Size().x * std::clamp(origin, 0.0f, 1.0f), start.y});
}

void ClanPlateDataFoldController::ResetToStart() {
  Tween::KillAll(GetObject());
  Tween::MoveAnchored(GetObject(), start, 0.2f).SetRealTime();
}

void FixedCloseKeyboardButton::OnFrame() {
  const auto& keyboard = engine::The<engine::ui::ScreenKeyboard>();
  const bool isSeen = keyboard.IsPresent() && keyboard.HeightRatio() > 0;
  // Stores the new value and compares the old one, so the buttons are switched only in the frame
  // where the keyboard comes or goes. Until it first comes, both stay as the layout has them.
  if (std::exchange(keyboardOpened, isSeen) == isSeen) return;
  closeButton->SetActive(!isSeen);
  closeKeyboardButton->SetActive(isSeen);
}

void FloatingCloseKeyboardButton::UpdatePosition(float verticalOffset) {
  // A pending appearance has to be dropped first, or it would bring the button back after it was
  // hidden below.
  appearing.Kill();
  if (!(verticalOffset > 0)) return GetObject().SetActive(false);
  container->Rect().SetAnchoredPosition({container->Rect().AnchoredPosition().x, -verticalOffset});
  // Every call with a positive offset starts the wait anew, so a hidden button appears only once
  // the offset has rested for appearTime.
  appearing =
      Tween::After(appearTime, [this] { GetObject().SetActive(true); }).SetRealTime().SetTarget(*this);
}

void ProfileIconView::OnStarted() {
  // No change may outlast a pause, or it would run into the opposite one. By default the gear
  // comes at 2 seconds and the icon returns at 4.
  const float fade = std::min(switchTime, pauseTime), turn = std::min(gearTime, pauseTime);
  iconGroup->SetAlpha(1);
  gearGroup->SetAlpha(0);
  engine::Sequence()
      .Insert(pauseTime, engine::ui::Fade(*iconGroup, 0, fade))
      .Insert(pauseTime, engine::ui::Fade(*gearGroup, 1, fade))
      .Insert(pauseTime, Tween::Turn(gearGroup->GetObject(), -90, turn).SetEase(engine::Ease::OutBack))
      .Insert(2 * pauseTime, engine::ui::Fade(*iconGroup, 1, fade))
      .Insert(2 * pauseTime, engine::ui::Fade(*gearGroup, 0, fade))
      .SetLoops(engine::kEndless)
      .SetRealTime()
      .SetTarget(*this);
}

}  // namespace Tovaru::Clans
