#pragma once
#include "clans/core/clan_core.h"
#include "framework/time/moment.h"

namespace Tovaru::Clans {

// Why a gift failed. The first two are this device's, the others the server's.
namespace GiveResourceRequestError {
constexpr int64_t NotEnoughResource = -2, Other = -1;
constexpr int64_t NonExistentRequest = 9, ExpiredRequest = 12, DonationLimit = 13;
}  // namespace GiveResourceRequestError

// Members ask for a resource in the chat, and the others give in fixed shares. Gifts wait on the server until
// a validation fetches them, and then here until the player takes them. Times are the game's total time.
class Warehouse final : public ClanModule {
 public:
  using GameResource = GameCore::Adapters::Resources::GameResource;
  static constexpr size_t MaxIncomeDonationGrab = 90;  // fetched with one command

  explicit Warehouse(ClanCore& core);
  const WarehouseConfig& Config() const { return core.Params().warehouse; }

  // ---- The game's resources ----
  std::vector<GameResource> GenerateAvailableResourcesList() const;
  std::optional<GameResource> GetResourceWithTypeById(int32_t type, int64_t id) const;
  bool IsAvailableResource(int32_t type, int64_t id) const;
  double GetRequestingAmountOfResources(const GameResource& resource) const;  // what one request asks for
  double GetCurrentAmountOfResources(const GameResource& resource) const;

  // ---- Asking ----
  int64_t RequestBlockingTime() const { return saved.requestBlockingTime; }  // no request before it
  bool IsRequestAvailableByTime() const;
  Outcome RequestResource(GameResource resource, double amount);
  const engine::Event<>& OnResourceRequested() const { return requested; }

  // ---- Giving ----
  struct Gift {
    ResourceTransition transition;
    int64_t reward = 0;  // soft currency that the giver has got
  };
  bool CanDonate(const std::string& requestId) const;
  double CalculateGiveDonationAmount(const ClanChatFeedInfo& request) const;
  Reply<Gift> SendResource(ClanChatFeedInfo request);

  // ---- Taking ----
  bool IsNeedValidation() const;
  Outcome ValidateWithServer();       // whoever asks while one runs waits for that one
  Outcome TryToValidateWithServer();  // refused unless it is due
  const engine::Event<>& OnValidate() const { return validated; }

  // The oldest first.
  const std::vector<IncomingDonation>& IncomingDonations() const { return saved.incoming; }
  bool HasIncomingDonations() const { return !saved.incoming.empty(); }
  bool HasIncomingDonation(const std::string& donationId) const;
  void ValidateIncomingDonations();  // forgets those that have waited too long
  // One that the game refuses goes on waiting.
  bool SendIncomingDonationToGame(std::string donationId);
  void SendAllIncomingDonationsToGame();
  const engine::Event<>& OnIncomingDonationsEmpty() const { return emptied; }  // by taking the last

  std::string SaveKey() const override { return "wrhs"; }
  engine::Json ToJson() const override { return engine::Write(saved); }
  void FromJson(const engine::Json& section) override;

 private:
  // The player's gifts to one request.
  struct OutcomingDonation {
    std::string requestId;
    int32_t count = 0;
    Chronometer::Moment requestTime;  // of the last

    static void Fields(auto& self, auto& field) {
      field("req_id", self.requestId);
      field("count", self.count);
      field("request_time", self.requestTime);
    }
  };
  struct Saved {
    Chronometer::Moment requestBlockingTime;
    std::string latestRequest;
    int32_t requestsCount = 0;
    std::vector<OutcomingDonation> outcoming;
    std::vector<IncomingDonation> incoming;
    std::vector<IncomingDonation> asked;  // by an earlier version, without an answer

    static void Fields(auto& self, auto& field) {
      field("rqst_blck_tm", self.requestBlockingTime);
      field("ltst_rqst", self.latestRequest);
      field("rqsts_cnt", self.requestsCount);
      field("out_dnts", self.outcoming);
      field("in_dnts", self.incoming);
      field("askd_dnts", self.asked);
    }
  };

  int32_t GiftsTo(const std::string& requestId) const;
  void NoteGifts(OutcomingDonation gifts);
  Reply<Gift> Give(ClanChatFeedInfo request, engine::Json terms);
  int64_t PayGift(const Deal& deal);
  Outcome Fetch();
  Outcome Grab(std::vector<IncomingDonation> donations);
  void IncomeDonationsGrabbed(const std::vector<IncomingDonation>& donations);

  ClanCore& core;
  Saved saved;
  // By type and id: what the server has not confirmed yet. It cannot be given a second time.
  std::map<std::pair<int32_t, int64_t>, double> givenAway;
  int64_t invalidateTime = 0;  // when a validation is due
  Outcome validation;
  bool isAsking = false;  // from the tap to the server's answer
  engine::EventSource<> requested, validated, emptied;
};

}  // namespace Tovaru::Clans
