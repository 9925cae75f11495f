/*
 * Keeps the player's stock of messages, the time of his next one and his counters in one saved
 * record. Buying and the introduction add to the stock, a sent message starts the wait, and
 * listeners hear of both.
 */
#include "clans/core/modules/global_chat.h"

#include "clans/core/analytics.h"
#include "clans/core/services.h"
#include "engine/core/numbers.h"

namespace Tovaru::Clans {

void GlobalChat::SetIntroduced() {
  // The exchange sets the mark and returns the old one, so a second call gives nothing.
  if (std::exchange(saved.introduced, true)) return;
  AddMessages(Config().introduceFreeMessages);
  SaveNow();  // so that he is never asked again
}

Outcome GlobalChat::TryBuyMessages() {
  const AsyncResult canPay = co_await core.PrepareHardCurrencySpending(Config().buyMessagesPrice, true);
  if (!canPay.Success()) co_return canPay;
  // Reported before the spending, so the amount is the one he had before he paid.
  AnalyticsExtension::OnBoughtMessagesForChat(core.State().Analytics(),
                                              core.State().Game()->CurrencyAmount());
  core.SpendHardCurrency(Config().buyMessagesPrice,
                         GameCore::Adapters::PlaceOfSpendResources::BuyGlobalMessages);
  AddMessages(Config().buyMessagesCount);
  co_return {};
}

void GlobalChat::AddMessages(int32_t count) {
  // Added in 64 bits and then clamped: 2147483647 plus 1 stays at 2147483647 and does not turn
  // negative.
  saved.messagesCount = engine::Saturate<int32_t>(int64_t(saved.messagesCount) + count);
  if (count != 0) countChanged.Raise(saved.messagesCount);
}

int64_t GlobalChat::TimeTillNextMessage() const { return saved.nextMessageTime - TotalTime(); }

void GlobalChat::BeginWait() {
  const int64_t next = TotalTime() + Config().sendMessageInterval;
  // Two messages at the same total time give the same end of the wait, and the event is raised
  // once.
  if (std::exchange(saved.nextMessageTime, next) != next) timeChanged.Raise();
}

void GlobalChat::OnTextSent() {
  BeginWait();
  AnalyticsExtension::AddGlobalMessagesCountToUserProfile(core.State().Analytics(),
                                                          ++saved.textMessagesSentCount);
}

void GlobalChat::OnClanSent() {
  BeginWait();
  AnalyticsExtension::AddGlobalClanMessagesCountToUserProfile(core.State().Analytics(),
                                                              ++saved.clanMessagesSentCount);
}

}  // namespace Tovaru::Clans
