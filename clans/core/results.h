#pragma once
#include "foundation/base/awaited.h"
#include "foundation/net/lost_answer.h"

namespace Tovaru::GameCore {
struct Deal;
}

namespace Tovaru::Clans {

using GameCore::Deal;

// Whatever asks a server is a task that ends in one result. It may be over before the call returns, and it
// goes on when nobody waits for it:
//
//   const AsyncResult joined = co_await core.JoinClan(clan);
//   if (!self) co_return;
//   if (joined.ErrorCode == ClanErrorCodes::JoinClanNoSlotsErrorCode) ...
using Outcome = engine::Task<AsyncResult>;
template <class T>
using Reply = engine::Task<AsyncResultOf<T>>;

// Of a command that says yes or no. A no is an answer too, and no failure.
using Confirmation = Reply<bool>;

// Codes of the server that callers act on. What this device refuses itself is kLocalFailure, or kUnsavedDeal.
namespace ClanErrorCodes {
constexpr int64_t KickFromClanLimitReachedErrorCode = 9;
constexpr int64_t StateOutOfDateErrorCode = 9;  // from a chat
constexpr int64_t JoinClanNoSlotsErrorCode = 10;
constexpr int64_t UserNotInClanErrorCode = 99;
}  // namespace ClanErrorCodes

// A failure, passed on as that of something else.
template <class T>
AsyncResultOf<T> Failed(const AsyncResult& failure = Refusal()) {
  return {failure.ErrorCodeOrDefault(), failure.ErrorMessage};
}

template <class T>
Outcome WithoutResult(Reply<T> reply) {
  co_return co_await reply;
}

}  // namespace Tovaru::Clans
