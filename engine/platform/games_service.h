#pragma once
#include "engine/core/task.h"
#include "engine/data/record_file.h"

namespace engine {

enum class GamesStatus : int32_t { Success, Failed, TimedOut, NotSignedIn };

// A saved game in the cloud, without its data.
struct CloudSlot {
  std::string name;
  std::string description;
  int64_t playedSeconds = 0;
};

template <class T>
struct GamesAnswer {
  GamesStatus status = GamesStatus::Success;
  T value{};
  bool IsDone() const { return status == GamesStatus::Success; }
};

// The player's account with the platform's games service, and the saved games it keeps. This one keeps them
// in the data folder and answers at once, so that also a save on the way out arrives.
class GamesService {
 public:
  struct SignInAnswer {
    bool success = false;
    std::string state;  // in the service's own words
  };

  GamesService();
  virtual ~GamesService() = default;

  virtual bool IsSignedIn() const { return signedIn; }
  virtual Task<SignInAnswer> SignIn();

  virtual Task<GamesAnswer<std::vector<CloudSlot>>> List();
  // Where several devices left different versions, the longest played one stays. A slot that is not there yet
  // opens empty, and comes to be with its first Commit.
  virtual Task<GamesAnswer<CloudSlot>> Open(std::string name);
  virtual Task<GamesAnswer<std::string>> Read(CloudSlot slot);
  virtual Task<GamesStatus> Commit(CloudSlot slot, std::string data);
  virtual Task<GamesStatus> Delete(CloudSlot slot);

  // For tests and the debug screen.
  void SignOut() { signedIn = false; }
  void RefuseSignIn(std::string state) { refusal = std::move(state); }  // "" accepts again
  void Fail(GamesStatus status) { failure = status; }                   // every call, until Success is given
  void CommitElsewhere(CloudSlot slot, std::string data);               // as if by another device meanwhile

  static constexpr const char* kCancelled = "Authentication canceled";  // the state when the player said no

 private:
  struct Version {
    std::string description;
    int64_t playedSeconds = 0;
    std::string data;  // in Base64

    static void Fields(auto& self, auto& field) {
      field("description", self.description);
      field("played_seconds", self.playedSeconds);
      field("data", self.data);
    }
  };
  struct Cloud {
    std::map<std::string, std::vector<Version>> slots;  // our own version first, then those of other devices

    static void Fields(auto& self, auto& field) { field("slots", self.slots); }
  };
  GamesStatus Status() const;

  RecordFile<Cloud> cloud;
  bool signedIn = false;
  std::string refusal;
  GamesStatus failure = GamesStatus::Success;
};

}  // namespace engine
