/*
 * Fills chat rows with feed items and keeps rows that are free for reuse. MessageStorage hands out
 * a waiting row of the item's type or builds one from its template; the row then needs Inject
 * before SetData, because drawing relies on the handler and the padding taken there. SetData binds
 * an item and redraws, while player names and pictures follow once a profile has loaded. The row's
 * binding number ties such late answers to their item: Clear raises it, so an answer meant for the
 * previous item does nothing.
 */
#include "clans/chat_ui/rows/message.h"

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/core/model/validate_helper.h"
#include "clans/widgets/parts/player_info.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/ui/scaling/atlas.h"

namespace Tovaru::Clans {

using AddressableSprites::AddressableSprite;
using GameServer::IPlayerProfile;

namespace {

// Without a picture it takes no room.
void ShowOrHide(GameCore::AddressableSpriteView* view, const AddressableSprite& picture) {
  if (!view) return;
  view->GetObject().SetActive(picture.Exists());
  view->SetSprite(picture).Forget();
}

// The id and the action are taken by value, so the coroutine has its own copies after the wait,
// when the caller's may be gone.
engine::Task<> ShowLoaded(GameServer::PlayerProfileCache* profiles, std::string playerId,
                          Block<const IPlayerProfile&> show) {
  co_await profiles->GetPlayerAsync(playerId);
  show(*profiles->GetCachedPlayer(playerId));
}

}  // namespace

AddressableSprite CoreSprite(const std::string& name) {
  const auto atlas = engine::The<GameCore::Scaling::UICache>().TakeAtlas("core");
  return atlas && !name.empty() ? atlas->GetAddressableSprite(name) : AddressableSprite();
}

// ---- Players ----

void PlayerSlot::ShowUnknown(const std::string& playerId) const {
  name->SetText(GameServer::PlayerValidationHelper::PlayerIdToTempNick(playerId));
  // A reused row still carries the previous player's pictures, so they go now instead of when the
  // profile arrives.
  if (icon) icon->ClearIcon();
  ShowOrHide(badge.Get(), {});
}

void PlayerSlot::Show(const IPlayerProfile& profile, const ClanCore& core) const {
  name->SetText(profile.ShownName());
  if (icon) icon->SetIcon(profile.Icon(), &core.ProfileIcons());
  ShowOrHide(badge.Get(), WornBadgeIcon(profile));
}

void FeedMessageRoleViewer::ApplyDefaultViews() {
  if (!nicknameText) return;
  // Stored once, before any role colour is applied; read later, it could be the colour of the last
  // administrator shown.
  if (!defaultNickColor) defaultNickColor = nicknameText->GetColor();
  Apply(*defaultNickColor, "");
}

void FeedMessageRoleViewer::UpdateViews(const std::string& playerId, const ClanCore& core) {
  ApplyDefaultViews();
  if (!nicknameText || keepsDefaultLook || !core.State().IsUserInClan()) return;
  const ChatRoleParams& looks = core.Configuration().chatRoleConfiguration;
  const ClanRole role = core.State().Clan()->GetUserClanRole(playerId);
  if (role == ClanRole::Administrator) Apply(looks.adminNickColor, looks.roleAdminSpriteName);
  if (role == ClanRole::Moderator) Apply(looks.moderatorNickColor, looks.roleModeratorSpriteName);
}

void FeedMessageRoleViewer::Apply(engine::Color color, const std::string& iconName) const {
  nicknameText->SetColor(color);
  ShowOrHide(roleIcon.Get(), CoreSprite(iconName));
}

// ---- A row ----

ChatCommandHandler& Message::Commands() const { return *commands; }
const ClanCore& Message::Core() const { return commands->Core(); }

void Message::Inject(ChatCommandHandler& handler) {
  // With a handler already set, the new one replaces it and the rest is skipped, so a reused row
  // doesn't repeat the subscriptions a subclass makes in OnFirstInject.
  if (std::exchange(commands, &handler)) return;
  if (engine::ui::LayoutGroup* layout = Layout()) {
    engine::ui::Padding padding = layout->GetPadding();
    // Must be read here, before UpdateViews can overwrite the template's top padding with
    // kWithoutHeadPadding.
    withHeadPadding = padding.top;
    if (InLandscapeOrientation()) padding.left = landscapeLeftPadding, padding.right = landscapeRightPadding;
    layout->SetPadding(padding);
  }
  OnFirstInject();
}

// The item must not be null. Binding the same item again skips Clear, so profiles still loading
// for it are shown when they come.
void Message::SetData(FeedItemPtr next, bool groupHead, bool playerMessage) {
  if (item && next != item) Clear();
  item = std::move(next);
  // An answer gets the header and the full top padding even in the middle of a group.
  isGroupHead = groupHead || item->IsAnswerMessage() || item->IsAnswerMessageDeleted();
  isPlayerMessage = playerMessage;
  roleView.ApplyDefaultViews();
  if (dateText) dateText->SetText(ValidateHelper::ToMessageDate(item->date));
  UpdateViews();
}

void Message::Clear() {
  // An action wrapped at binding 4 finds 5 here and is dropped.
  ++binding;
  item = nullptr;
  inputBlocked = false;
  interactable = true;
}

void Message::SetInteractable(bool on) {
  interactable = on;
  UpdateInteractableViews();
}

void Message::UpdateViews() {
  using engine::ui::Alignment;
  if (engine::ui::LayoutGroup* layout = Layout()) {
    engine::ui::Padding padding = layout->GetPadding();
    padding.top = isGroupHead ? withHeadPadding : kWithoutHeadPadding;
    layout->SetPadding(padding);
    if (ownStandsRight) layout->SetAlignment(isPlayerMessage ? Alignment::TopRight : Alignment::TopLeft);
  }
  if (playerMessageMark) playerMessageMark->SetActive(isPlayerMessage);
  for (const auto& mark : othersMarks) mark->SetActive(!isPlayerMessage);
  for (const auto& part : header) part->SetActive(isGroupHead);
  UpdateInteractableViews();
}

void Message::OnTap(const engine::ui::Button& button, Block<> action) {
  bag += button.OnClick().Subscribe([this, action] {
    // Checked at the time of the tap; a row without an item counts as blocked, so the action can
    // rely on Item().
    if (!InputBlocked()) action();
  });
}

void Message::GetProfile(const std::string& playerId, Block<const IPlayerProfile&> show) {
  ShowLoaded(State().ProfileCache(), playerId, WhileBound(std::move(show))).Forget();
}

void Message::ShowPlayer(const PlayerSlot& slot, const std::string& playerId,
                         Block<const IPlayerProfile&> then) {
  slot.ShowUnknown(playerId);
  GetProfile(playerId, [this, &slot, then](const IPlayerProfile& profile) {
    if (profile.Nickname().empty()) return;
    slot.Show(profile, Core());
    if (then) then(profile);
  });
}

void Message::ShowAuthor(const PlayerSlot& slot) {
  ShowPlayer(slot, item->playerId, [this](const IPlayerProfile&) { ShowRoleOf(item->playerId); });
}

// ---- The pool ----

MessageTemplates TemplatesOf(const ClanChatMessagePrefabsContainer& rows) {
  using Type = ClanChatFeedItemType;
  return {{int32_t(Type::UserKicked), rows.userKickedMessage},
          {int32_t(Type::JoinConfirmed), rows.joinConfirmedMessage},
          {int32_t(Type::ResourceRequest), rows.resourceRequestMessage},
          {int32_t(Type::UserPromoted), rows.userPromotedMessage},
          {int32_t(Type::UserDemoted), rows.userDemotedMessage},
          {int32_t(Type::Message), rows.textMessage},
          {int32_t(Type::UserLeft), rows.userLeftMessage},
          {int32_t(Type::UserAccepted), rows.userAcceptedMessage},
          {int32_t(Type::AdministrationMessage), rows.administrationMessage},
          {int32_t(Type::NewLeader), rows.newLeaderMessage},
          {int32_t(Type::PVPBattleMessage), rows.pvpBattleMessage},
          {int32_t(Type::StickerMessage), rows.stickerMessage},
          {int32_t(Type::SpendPerk), rows.spendPerk},
          {int32_t(Type::SpentPerk), rows.spentPerk},
          {int32_t(Type::PlayerBadge), rows.playerBadge},
          {int32_t(Type::ClanBadge), rows.clanBadge}};
}

MessageTemplates TemplatesOf(const GlobalChatMessagePrefabsContainer& rows) {
  return {{int32_t(GlobalChatFeedItemType::GlobalMessage), rows.globalMessage},
          {int32_t(GlobalChatFeedItemType::ClanMessage), rows.clanMessage}};
}

// A reused row comes back switched off and under its earlier parent; `parent` matters for new rows
// only. A type with neither a waiting row nor a usable template gives nullptr.
Message* MessageStorage::PrepareMessageForFeedItem(const FeedItem& item, engine::Object& parent) {
  if (auto& waiting = free[item.type]; !waiting.empty()) {
    Message* row = waiting.back().Get();
    waiting.pop_back();
    return row;
  }
  const auto address = templates.find(item.type);
  if (address == templates.end() || !Screens::IsScreenTemplate(address->second)) return nullptr;
  engine::Object& made = engine::Instantiate(address->second, &parent);
  Message* row = made.Find<Message>();
  // ReturnMessage files rows by MessageType, so a mismatched one would later be handed out for the
  // wrong type.
  if (row && row->MessageType() == item.type) return row;
  made.Destroy();
  return nullptr;
}

// Return a row once per use: a second entry in the list would let two items share it.
void MessageStorage::ReturnMessage(Message& message) {
  free[message.MessageType()].emplace_back(&message);
  message.Clear();
  message.GetObject().SetActive(false);
}

void MessageStorage::ClearCache() {
  // The list is emptied before its rows are destroyed, so none can be handed out again. Rows in
  // use are untouched.
  for (const auto& [type, rows] : std::exchange(free, {})) {
    for (const auto& row : rows) row->GetObject().Destroy();
  }
}

}  // namespace Tovaru::Clans
