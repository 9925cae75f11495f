#pragma once
#include "framework/meta/offers/offer.h"

// What the offers keep in the save. Times are game seconds.
namespace Tovaru::GameCore::Features::Offers {

// One run of an offer.
struct OfferActivation {
  std::string Id;                                   // of the offer
  OfferUserType UserType = OfferUserType::Default;  // chooses its item
  int64_t StartTime = 0;
  bool DurationOn = false;
  int64_t Duration = 0;
  int32_t ViewCount = 0;  // for a game's own use: the history counts the views

  int64_t EndTime() const { return StartTime + Duration; }
  void IncrementViewCount() { ++ViewCount; }
  bool IsSameRun(const OfferActivation& other) const {
    return Id == other.Id && StartTime == other.StartTime;
  }

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("strt_tm", self.StartTime);
    field("drtn_on", self.DurationOn);
    field("drtn", self.Duration);
    field("usr_tp", self.UserType);
    field("vw_cnt", self.ViewCount);
  }
};

// All runs of an offer.
struct OfferActivationHistory {
  std::string Id;
  int32_t ActivationCount = 0, ViewCount = 0, PurchaseCount = 0;
  int64_t RecentEndTime = 0;

  void IncrementActivationCount() { ++ActivationCount; }
  void IncrementViewCount() { ++ViewCount; }
  void IncrementPurchaseCount() { ++PurchaseCount; }

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("actvtn_cnt", self.ActivationCount);
    field("vw_cnt", self.ViewCount);
    field("prchs_cnt", self.PurchaseCount);
    field("rcnt_end_tm", self.RecentEndTime);
  }
};

struct OfferStorageState {
  int32_t Version = 0;
  std::vector<OfferActivation> Activations;  // in the order in which they began
  std::vector<OfferActivationHistory> Histories;

  // What these answer holds until the state changes.
  const OfferActivation* GetActivationById(std::string_view id) const;
  const OfferActivationHistory* GetHistoryById(std::string_view id) const;
  OfferActivationHistory& EnsureHistoryExistence(const std::string& id);

  void AddActivation(OfferActivation activation);  // throws when its offer runs
  OfferActivationHistory& EndActivation(const std::string& id, int64_t now);

  static void Fields(auto& self, auto& field) {
    field("vrsn", self.Version);
    field("actvtns", self.Activations);
    field("actvtn_hstrs", self.Histories);
  }
};

}  // namespace Tovaru::GameCore::Features::Offers
