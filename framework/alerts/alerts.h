#pragma once
#include "foundation/base/callbacks.h"

// What alerts say, apart from how they look. Texts are keys of the localisation unless it is said here.

namespace Tovaru::GameCore::Features::AppTracking {
struct AppTrackingAlertQuery;  // known to whoever asks
}

namespace Tovaru::GameCore::Features::Alerts {

// Flags, by which alerts can be held back.
enum class AlertKinds : int32_t { None = 0, Default = 1, Badge = 2, Prize = 2 };
constexpr AlertKinds operator|(AlertKinds a, AlertKinds b) { return AlertKinds(int32_t(a) | int32_t(b)); }
constexpr bool Overlap(AlertKinds a, AlertKinds b) { return (int32_t(a) & int32_t(b)) != 0; }

class Alert {
 public:
  virtual ~Alert() = default;
  virtual AlertKinds Kind() const { return AlertKinds::Default; }
};

// An alert of the game itself: one of the game's own factories makes its view.
class GameAlert : public Alert {};

enum class AlertType : int32_t { Positive, Negative, Destructive, UserBuyBadge };  // how a question looks

struct YesNoAlert final : Alert {
  AlertType Type = AlertType::Positive;
  std::string Header, Message, ActionButtonText, CancelButtonText;
  Block<> ActionHandler, CancelHandler;

  YesNoAlert(AlertType type, std::string header, std::string message, std::string action, std::string cancel,
             Block<> onAction, Block<> onCancel = {})
      : Type(type),
        Header(std::move(header)),
        Message(std::move(message)),
        ActionButtonText(std::move(action)),
        CancelButtonText(std::move(cancel)),
        ActionHandler(std::move(onAction)),
        CancelHandler(std::move(onCancel)) {}
};

// Its texts are shown as they are.
struct ErrorAlert final : Alert {
  std::string Title, Desc, Button;
  Block<> AcceptHandler;

  ErrorAlert(std::string title, std::string description, std::string button, Block<> onAccept,
             int64_t code = 0)
      : Title(std::move(title)),
        Desc(std::move(description)),
        Button(std::move(button)),
        AcceptHandler(std::move(onAccept)) {
    if (code != 0) Desc += "\n\n(Error: " + std::to_string(code) + ")";
  }
};

// Two saves differ: which one goes on? Times are seconds played.
struct SaveSelectAlert final : Alert {
  int64_t LocalSaveTime = 0, CloudSaveTime = 0;
  Block<> LocalSelectedHandler, CloudSelectedHandler;

  SaveSelectAlert(int64_t localTime, int64_t cloudTime, Block<> onLocal, Block<> onCloud)
      : LocalSaveTime(localTime),
        CloudSaveTime(cloudTime),
        LocalSelectedHandler(std::move(onLocal)),
        CloudSelectedHandler(std::move(onCloud)) {}
};

// A save was found: go on with it, or start over?
struct SaveRestoreAlert final : Alert {
  Block<> AcceptHandler, CancelHandler;

  SaveRestoreAlert(Block<> onAccept, Block<> onCancel)
      : AcceptHandler(std::move(onAccept)), CancelHandler(std::move(onCancel)) {}
};

// May the device be tracked? Both answers are given the query.
struct AppTrackingAlert final : Alert {
  using Query = std::shared_ptr<AppTracking::AppTrackingAlertQuery>;
  Query HandlerSubject;
  Block<Query> ApproveHandler, DecisionDelayHandler;

  AppTrackingAlert(Query query, Block<Query> onApprove, Block<Query> onDelay)
      : HandlerSubject(std::move(query)),
        ApproveHandler(std::move(onApprove)),
        DecisionDelayHandler(std::move(onDelay)) {}
};

// The game is too old to go on. It stays until the player has left for the store.
struct AppUpdateAlert final : Alert {
  static std::shared_ptr<AppUpdateAlert> Instance();  // the one that everybody shows
};

}  // namespace Tovaru::GameCore::Features::Alerts
