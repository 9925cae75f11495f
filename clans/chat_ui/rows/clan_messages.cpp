/*
 * Fills the rows of a clan's chat from their feed items and turns taps and swipes on them into
 * chat commands. A row's UpdateViews mostly lets its base class go first, then writes its own
 * texts and pictures and asks for the profiles of the players it names. Badges, perks and stickers
 * come from modules that may be absent, and the rows then show nothing in their place. TextMessage
 * adds the swipe that answers a message. DeclareClanMessages registers the components by name.
 */
#include "clans/chat_ui/rows/clan_messages.h"

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/chat_ui/rows/resource_request_message.h"
#include "clans/core/analytics.h"
#include "clans/core/badges/clan_badges.h"
#include "clans/core/badges/player_badges.h"
#include "clans/core/modules/stickers.h"
#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

using engine::ui::PointerEvent;

namespace {

// Shared by the icon and the description of a badge, so that both speak of the same level.
constexpr auto kReachedLevel = GameCore::Adapters::BadgeOffsetType::CurrentIcon;

AddressableSprites::AddressableSprite BadgeOf(const Badges::IBadgesStorage* badges,
                                              const ClanChatFeedInfo& info) {
  // Without the badge module the sprite is an empty one.
  if (!badges) return {};
  return badges->BadgeDataContainer().GetMediumIcon(info.badgeId, info.badgeLevel, kReachedLevel);
}

void TellOfBadge(const Badges::IBadgesStorage* badges, const ClanChatFeedInfo& info) {
  if (badges) badges->ShowBadgeAlert(info.badgeId, info.badgeLevel);
}

}  // namespace

// ---- Texts ----

void TextMessage::UpdateViews() {
  Message::UpdateViews();
  ShowAnswer();
  // Checked because a row of a derived type may have no text of its own.
  if (messageText) messageText->SetText(Info().message);
  ShowAuthor(author);
}

void TextMessage::ShowAnswer() {
  const bool answers = Item()->IsAnswerMessage(), answersDeleted = Item()->IsAnswerMessageDeleted();
  answerContainer->SetActive(answers || answersDeleted);
  if (answers) {
    auto quote = [this](const std::string& name) {
      answerText->SetText(name + ": " + Info().mentionedMessage);
    };
    // A name made from the id stands in until the profile comes, so the quote is never without a
    // name. The second call writes the whole line again with the shown name.
    quote(GameServer::PlayerValidationHelper::PlayerIdToTempNick(Info().mentionedPlayerId));
    GetProfile(Info().mentionedPlayerId, [quote](const auto& profile) { quote(profile.ShownName()); });
  } else if (answersDeleted) {
    answerText->SetText(GameCore::Localize("CLAN_CHAT_ANSWER_DELETED"));
  }
}

void TextMessage::Clear() {
  Message::Clear();
  // The way back is killed before the row is reset, or it would go on shifting the row under its
  // next message.
  returning.Kill();
  if (dragPercent > 0) Swipe(0);
}

// A badge or a perk has no words to quote: the answer to it would say that they were deleted.
bool TextMessage::CanInteract() const {
  // Item() is checked first, since a row may hold no message. The player's own messages cannot be
  // answered.
  return Item() && Item()->IsCanAnswerOnMessage() && Item()->playerId != Commands().CurrentPlayerId();
}

void TextMessage::OnBeginDrag(const PointerEvent& event) {
  // Blocks the taps for as long as the finger drags, as the tap handlers ask InputBlocked() first.
  // It also marks the drag as belonging to the message now shown.
  inputBlocked = true;
  returning.Kill();
  // Measured in the row's own space, the same in which fullDragDistance counts, so the scale of
  // the screen does not matter.
  dragStart = GetObject().ToWorld().Inverse().Apply(event.point).x;
}

void TextMessage::OnDrag(const PointerEvent& event) {
  if (!inputBlocked) return;  // it has been bound anew under the finger
  // A swipe to the left counts: with a full distance of 200, a finger 50 to the left gives 0.25.
  // One to the right is clamped to 0.
  Swipe(
      engine::Clamp01((dragStart - GetObject().ToWorld().Inverse().Apply(event.point).x) / fullDragDistance));
}

void TextMessage::OnEndDrag(const PointerEvent&) {
  // If the flag is already down, the drag began on another message, and the one shown now must not
  // be answered.
  if (!std::exchange(inputBlocked, false)) return;
  // Decided before the way back starts, because Swipe changes dragPercent.
  const bool answers = dragPercent >= answerTriggerPercent && IsActive();
  // The time shrinks with the distance, so the row returns at the same average speed from
  // anywhere: from half way it takes half of backAnimationTime.
  returning = engine::Tween::Value(dragPercent, 0, backAnimationTime * dragPercent,
                                   [this](float share) { Swipe(share); })
                  .SetRealTime()
                  .SetTarget(*this);
  if (answers) Commands().AnswerToPlayer(Item()->id, Item()->playerId, Info().message);
}

// The row is laid out here and alone, so that a swipe does not cost the layout of the whole feed.
void TextMessage::Swipe(float share) {
  // Each position is cut to a whole number before the two are subtracted, so no rounding piles up.
  // With a full distance of 100, going from 0.255 to 0.258 moves nothing and going on to 0.262
  // moves 1. Back at 0 the steps add up to nothing and the paddings are the old ones.
  const int32_t step = int32_t(fullDragDistance * share) - int32_t(fullDragDistance * dragPercent);
  dragPercent = share;
  answerIcon->SetAlpha(share);
  engine::ui::Padding padding = Layout()->GetPadding();
  // What one side loses the other gains, so the content moves to the left and keeps its width.
  padding.left -= step;
  padding.right += step;
  Layout()->SetPadding(padding);
  engine::The<engine::ui::Layouts>().FinishNow(GetObject());
}

void PlayerGotBadgeMessage::OnFirstInject() {
  // The module is looked up at the tap, so nothing of it is kept in the handler.
  OnTap(*badgeAlertButton,
        [this] { TellOfBadge(State().Modules().Find<Badges::PlayerBadgesStorage>(), Info()); });
}

void PlayerGotBadgeMessage::UpdateViews() {
  TextMessage::UpdateViews();
  badgeImage->SetSprite(BadgeOf(State().Modules().Find<Badges::PlayerBadgesStorage>(), Info())).Forget();
}

void SpentPerkMessage::UpdateViews() {
  TextMessage::UpdateViews();
  const PerksStorage* perks = State().PerksStorage();
  const PerkData* perk = perks ? perks->PerkCache().FindById(Info().perkId) : nullptr;
  // Hidden both without the perks module and for a perk that its cache does not know.
  perkView->GetObject().SetActive(perk != nullptr);
  if (perk) perkView->SetData({Info().perkId, Info().perkLevel}, *perk);
}

void StickerMessage::UpdateViews() {
  Message::UpdateViews();
  const StickersStorage* stickers = State().StickersStorage();
  const StickerData* sticker = stickers ? stickers->GetStickerData(Info().stickerId) : nullptr;
  // Cleared when the sticker is unknown, or a row used again would keep its former picture.
  sticker ? stickerImage->SetSprite(sticker->Picture).Forget() : stickerImage->Clear();
  ShowAuthor(author);
}

void PhotoMessage::OnFirstInject() {
  OnTap(*photoButton, [this] { Commands().ShowPhoto(); });
}

// ---- Who has come and gone ----

void AdminPlayerMessage::UpdateViews() {
  Message::UpdateViews();
  ShowPlayer(player, Item()->playerId);
  // The moderator's slot may have no name label, and then he is not asked for. His role is shown
  // after his profile has come.
  if (moderator.name)
    ShowPlayer(moderator, Info().moderatorId, [this](const auto&) { ShowRoleOf(Info().moderatorId); });
}

void JoinRequestMessage::OnFirstInject() {
  OnTap(*acceptButton, [this] { Commands().PlayerAccept(*this); });
  OnTap(*denyButton, [this] { Commands().PlayerDeny(*this); });
}

// ---- News ----

void AdministrationMessage::UpdateViews() {
  Message::UpdateViews();
  message->SetText(Info().message);
}

void NewLeaderMessage::OnFirstInject() {
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->scoreImage->SetSpritePack(&Core().FullSettings().scoreIconPack);
    // The handler keeps the place, not the player, and reads the score list at the tap. The place
    // exists there as long as the line is shown, since UpdateViews hides the lines beyond the
    // list.
    OnTap(lines[i]->GetObject().Get<engine::ui::Button>(),
          [this, i] { Commands().OpenPlayerProfile(Info().playerScores.at(i).id, State().Clan()); });
  }
}

void NewLeaderMessage::UpdateViews() {
  const std::vector<PlayerScore>& leaders = Info().playerScores;
  for (size_t i = 0; i < lines.size(); ++i) {
    // The number of lines is fixed by the layout. With three lines and two leaders the third is
    // hidden, with five leaders the last two are left out.
    lines[i]->GetObject().SetActive(i < leaders.size());
    if (i >= leaders.size()) continue;
    lines[i]->scoreText->SetText(engine::Format("{0}", leaders[i].score));
    ShowPlayer(lines[i]->player, leaders[i].id);
  }
}

void ClanGotBadgeMessage::OnFirstInject() {
  OnTap(*badgeAlertButton,
        [this] { TellOfBadge(State().Modules().Find<Badges::ClanBadgesStorage>(), Info()); });
}

void ClanGotBadgeMessage::UpdateViews() {
  Message::UpdateViews();
  const auto* badges = State().Modules().Find<Badges::ClanBadgesStorage>();
  badgeImage->SetSprite(BadgeOf(badges, Info())).Forget();
  badgeDescriptionText->SetText(
      badges ? badges->GetLocalizedDescription(Info().badgeId, kReachedLevel, Info().badgeLevel) : "");
}

void SpendPerkMessage::OnFirstInject() {
  perkPointIcon->SetSpritePack(&Core().Configuration().perksConfig.pointPack);
  OnTap(*button, [this] { Commands().OpenClanUpgrades(); });
}

void SpendPerkMessage::UpdateViews() {
  Message::UpdateViews();
  pointsCountText->SetText(std::to_string(Info().availablePoints));
  // The role is read as the row is filled, so a later change shows when the row is updated again.
  button->GetObject().SetActive(IsModerator(State().Role()));
}

void PVPBattleMessageInfoController::SetData(bool win, int32_t level, float health, float maximum) {
  player.name->SetColor(win ? winNameColor : defeatNameColor);
  winWaveLevelContainer->SetActive(win);
  waveLevelText->SetText(std::to_string(level));
  // Health of 300 out of 1200 fills a quarter. A maximum of 0 gives an empty bar instead of a
  // division by zero.
  progress->SetFill(maximum > 0 ? engine::Clamp01(health / maximum) : 0);
  // The fraction is cut off, not rounded, so 12.9 shows as 12. Saturate keeps a huge value within
  // the range of the integer.
  healthAmountText->SetText(std::to_string(engine::Saturate<int64_t>(double(std::trunc(health)))));
}

void PVPBattleMessage::UpdateViews() {
  if (!ChatItem().battle) return;
  const PVPBattleFeedInfo& duel = *ChatItem().battle;
  bgContainer->SetRotation(engine::Vec3{0, duel.localPlayerWin ? leftWinBGRotation : rightWinBGRotation, 0});
  left->SetData(duel.localPlayerWin, duel.localPlayerTowerLevel, duel.localPlayerTowerHealth,
                duel.localPlayerMaxTowerHealth);
  // The right side wins whenever the left does not, so there is no draw here.
  right->SetData(!duel.localPlayerWin, duel.enemyPlayerTowerLevel, duel.enemyPlayerTowerHealth,
                 duel.enemyPlayerMaxTowerHealth);
  // The left side belongs to the player who stands as the author of the message, and the feed
  // calls his values local.
  ShowPlayer(left->Player(), Item()->playerId);
  ShowPlayer(right->Player(), duel.enemyPlayerId);
}

// ---- Taps ----

void NicknameClickHandler::OnCreated() {
  bag += GetObject().Get<engine::ui::Button>().OnClick().Subscribe([this] { OnButtonClicked(); });
}

void NicknameClickHandler::OnButtonClicked() const {
  // The row is looked for among the objects above at each tap, so the handler can sit at any depth
  // within it. Outside a row a tap does nothing.
  const auto* row = GetObject().FindAbove<ClanChatMessage>();
  if (!row || row->InputBlocked()) return;
  ChatCommandHandler& commands = row->Commands();
  const IState& state = commands.Core().State();
  AnalyticsExtension::ReportChatNickTapped(state.Analytics(), row->Item()->type);
  // One handler serves both names of a row. With adminNick set it stands for the moderator,
  // otherwise for the author.
  const std::string playerId = adminNick ? row->Info().moderatorId : row->Item()->playerId;
  // The player's own name leads straight to his profile, without a menu.
  if (playerId == commands.CurrentPlayerId()) return commands.OpenPlayerProfile(playerId, state.Clan());
  commands.TryShowContextMenu(row->ChatItem(), playerId);
}

void MessageWithContextMenu::OnCreated() {
  bag += contextMenuButton->OnClick().Subscribe([this] {
    // Unlike the nickname, this needs the message on its own object, and its menu is for the
    // author.
    const auto& row = GetObject().Get<ClanChatMessage>();
    if (!row.InputBlocked()) row.Commands().TryShowContextMenu(row.ChatItem(), row.Item()->playerId);
  });
}

// Gives the component types their names. A new kind of row needs its own line here to be known by
// name.
void DeclareClanMessages() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<TextMessage>("TextMessage");
  types.Add<PlayerGotBadgeMessage>("PlayerGotBadgeMessage");
  types.Add<SpentPerkMessage>("SpentPerkMessage");
  types.Add<StickerMessage>("StickerMessage");
  types.Add<PhotoMessage>("PhotoMessage");
  types.Add<ResourceRequestMessage>("ResourceRequestMessage");
  types.Add<JoinConfirmedMessage>("JoinConfirmedMessage");
  types.Add<UserLeftMessage>("UserLeftMessage");
  types.Add<UserAcceptedMessage>("UserAcceptedMessage");
  types.Add<UserPromotedMessage>("UserPromotedMessage");
  types.Add<UserDemotedMessage>("UserDemotedMessage");
  types.Add<UserKickedMessage>("UserKickedMessage");
  types.Add<JoinRequestMessage>("JoinRequestMessage");
  types.Add<RatingRiseMessage>("RatingRiseMessage");
  types.Add<AdministrationMessage>("AdministrationMessage");
  // Not a row but a part of NewLeaderMessage. It is a component of its own and so needs a name
  // too.
  types.Add<LeaderLine>("LeaderLine");
  types.Add<NewLeaderMessage>("NewLeaderMessage");
  types.Add<ClanGotBadgeMessage>("ClanGotBadgeMessage");
  types.Add<SpendPerkMessage>("SpendPerkMessage");
  types.Add<PVPBattleMessageInfoController>("PVPBattleMessageInfoController");
  types.Add<PVPBattleMessage>("PVPBattleMessage");
  types.Add<NicknameClickHandler>("NicknameClickHandler");
  types.Add<MessageWithContextMenu>("MessageWithContextMenu");
}

}  // namespace Tovaru::Clans
