/*
 * Fills the rows of the global chat: a player's text with his flag and clan, and the advert of a
 * clan that looks for members. OnFirstInject binds the taps and sets the widths. UpdateViews
 * writes what the message itself holds, empties what comes later, and then asks for the profile or
 * the clan whose arrival fills the rest. An advert goes through its clan cell in two steps,
 * ClearViews at once and SetData when the clan cache answers.
 */
#include "clans/chat_ui/global/global_messages.h"

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/core/clan_cache.h"
#include "clans/core/model/validate_helper.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::Clans {

namespace {

// A failure ends in the log and show is not called, so the cell keeps the dashes that ClearViews
// has put there.
engine::Task<> LoadAdvertised(Reply<ClanPtr> loading, Block<ClanPtr> show) {
  const AsyncResultOf<ClanPtr> loaded = co_await loading;
  if (loaded.Success()) co_return show(loaded.Result);
  engine::LogInfo("ClanNotLoaded " + loaded.ErrorMessage.value_or(""));
}

}  // namespace

// ---- Texts ----

std::string GlobalMessage::AuthorsClanId() const {
  return ChatItem().UserInClan() ? std::to_string(ChatItem().clanId) : "";
}

void GlobalMessage::OnFirstInject() {
  // The button is optional. Its handler reads Item() at the time of the tap, so it opens the
  // author of the message that the row holds then.
  if (playerProfileButton)
    OnTap(*playerProfileButton, [this] { Commands().OpenPlayerProfile(Item()->playerId, AuthorsClanId()); });
  const bool isWide = InLandscapeOrientation();
  layoutElement->SetPreferred({isWide ? landscapePreferredWidth : portraitPreferredWidth, -1});
  if (!isWide) layoutElement->SetFlexible({1, layoutElement->Flexible().y});
  contentLayoutElement->SetPreferred(
      {isWide ? landscapeContentPreferredWidth : portraitContentPreferredWidth, -1});
}

void GlobalMessage::UpdateViews() {
  Message::UpdateViews();
  messageText->SetText(ChatItem().feedInfo.message);
  // The icon is for portrait and the container for landscape, so at most one of the two is on, and
  // neither for an author without a clan.
  clanIconView->GetObject().SetActive(ChatItem().UserInClan() && !InLandscapeOrientation());
  landscapeClanContainer->SetActive(ChatItem().UserInClan() && InLandscapeOrientation());
  // These are filled by ShowOrigin, which waits for the profile. Without clearing them first, a
  // row used again would show the flag and clan of its former message in the meantime.
  countryImage->Clear();
  clanIconView->ClearIcon();
  clanIconViewLandscape->ClearIcon();
  clanNameLandscape->SetText("");
  ShowRoleOf(Item()->playerId);
  ShowPlayer(author, Item()->playerId, [this](const auto& profile) { ShowOrigin(profile); });
}

void GlobalMessage::ShowOrigin(const GameServer::IPlayerProfile& profile) {
  countryImage->SetSprite(engine::The<GameCore::CountriesContainer>().Flag(profile.Country())).Forget();
  if (!ChatItem().UserInClan()) return;
  for (const auto& view : {clanIconView, clanIconViewLandscape})
    view->SetIcon(ChatItem().clanIcon, &Core().ClanIcons());
  clanNameLandscape->SetText(ChatItem().clanTitle);
}

// ---- Adverts ----

void GlobalChatClanCell::ClearViews() {
  // With no clan held, a tap on the join button does nothing until SetData has run.
  clan = nullptr;
  for (const auto& label : {countryText, titleText, placeText, scoreText, userAmountText})
    label->SetText("-");
  for (const auto& part : {privacyMarker, requirementGraphics, noRequirementGraphics}) part->SetActive(false);
  scoreImage->Clear();
  iconView->ClearIcon();
}

void GlobalChatClanCell::SetData(const GlobalChatFeedInfo& advert, ClanPtr loaded, const ClanCore& core) {
  clan = std::move(loaded);
  for (const auto& view : {scoreImage, requirementImage})
    view->SetSpritePack(&core.FullSettings().scoreIconPack);
  iconView->SetIcon(advert.clanIcon, &core.ClanIcons());
  titleText->SetText(advert.clanTitle);
  countryText->SetText(GameCore::Localize(ValidateHelper::ValidateCountry(advert.clanCountry)));
  placeText->SetText(ValidateHelper::PlaceToString(advert.clanLocalPlace));
  scoreText->SetText(engine::Format("{0}", clan->Score));
  // The count is the advert's and the capacity the loaded clan's: 12 users in the advert and a
  // capacity of 50 now give "12/50". The clan is dereferenced here, so it must not be null.
  userAmountText->SetText(engine::Format("{0}/{1}", advert.clanAmountUsers, clan->Capacity));
  privacyMarker->SetActive(!clan->IsPublic);

  const auto required = double(advert.clanJoinRequirement);
  // A requirement of 0 is met without asking the game for a score. Otherwise an equal score is
  // enough: 500 meets 500, 499 does not.
  const bool isMet = required == 0 || core.State().Game()->Score() >= required;
  noRequirementGraphics->SetActive(isMet);
  requirementGraphics->SetActive(!isMet);
  requirementText->SetText(Utils::AmountUtils::ToPrettyString(required));
  if (clanBlockMarkController) clanBlockMarkController->UpdateViews();
}

void GlobalClanMessage::OnFirstInject() {
  GlobalMessage::OnFirstInject();
  OnTap(clanView->JoinClanButton(), [this] {
    if (clanView->Clan()) Commands().OpenClanInfo(clanView->Clan());
  });
}

void GlobalClanMessage::UpdateViews() {
  GlobalMessage::UpdateViews();
  clanView->ClearViews();
  // The callback reads ChatItem() when the clan arrives, so it must run only while the row still
  // holds the advert that asked. Otherwise one advert would be paired with the clan of another.
  LoadAdvertised(
      State().ClanCache()->LoadClanAsync(std::to_string(ChatItem().feedInfo.clanId)),
      WhileBound([this](const ClanPtr& clan) { clanView->SetData(ChatItem().feedInfo, clan, Core()); }))
      .Forget();
}

// ---- Small ones ----

void GlobalMessageWithContextMenu::OnPointerClick(const engine::ui::PointerEvent&) {
  // Looks on its own object, so this component has to sit beside a GlobalMessage or a type derived
  // from it.
  const auto& row = GetObject().Get<GlobalMessage>();
  if (!row.InputBlocked()) row.Commands().TryShowGlobalContextMenu(row.Item()->playerId, row.AuthorsClanId());
}

void LandscapeLayoutChanger::OnCreated() {
  // The orientation is read here, at creation. In portrait, or without the clans core, the
  // paddings stay as the layout has them.
  if (!Clans::Core() || !InLandscapeOrientation()) return;
  auto& layout = GetObject().Get<engine::ui::LayoutGroup>();
  layout.SetPadding({leftOffset, layout.GetPadding().bottom, rightOffset, layout.GetPadding().top});
}

}  // namespace Tovaru::Clans
