#pragma once
#include "engine/data/record_file.h"

namespace engine {

// One change of the player's profile.
struct ProfileChange {
  enum class Kind : int32_t { Set, Add };  // Add counts up

  Kind kind = Kind::Set;
  std::string name;
  Json value;
};

// Tells the makers what players do. This one tells nobody: events stay in memory, the profile in the data
// folder.
class Analytics {
 public:
  struct Report {
    std::string name;
    Json details;
  };

  Analytics();
  virtual ~Analytics() = default;

  virtual void Send(std::string name, Json parameters = Json::Object());
  // Sales, and links that brought the player here: kinds such as "purchase", "revenue" or "referral".
  virtual void SendSpecial(std::string kind, Json details);
  virtual void SendProfile(const std::vector<ProfileChange>& changes);
  virtual void SetProfileId(std::string id);

  const std::vector<Report>& Events() const { return events; }      // the latest two hundred
  const std::vector<Report>& Specials() const { return specials; }  // likewise
  const Json& Profile() const { return kept->profile; }

 private:
  struct Kept {
    std::string profileId;
    Json profile = Json::Object();

    static void Fields(auto& self, auto& field) {
      field("profile_id", self.profileId);
      field("profile", self.profile);
    }
  };
  RecordFile<Kept> kept;
  std::vector<Report> events, specials;
};

}  // namespace engine
