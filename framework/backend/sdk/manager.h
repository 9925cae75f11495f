#pragma once
#include "framework/backend/codes/codes_module.h"
#include "framework/backend/files/files_module.h"
#include "framework/backend/sdk/network_behaviour.h"
#include "framework/backend/sdk/privacy.h"
#include "framework/backend/sdk/sdk_state.h"
#include "framework/backend/shop/segments.h"

namespace Tovaru::PELX {

// One start of the back end's client, with its modules. The feature owns it.
class Manager final : public Saving::ISavable {
 public:
  Manager(Configuration configuration, std::shared_ptr<const INativeAdapter> device,
          const NetworkBehaviour::Session* session, std::vector<Saving::Save> saved);

  void Start(PelxDefaults defaults);
  engine::Task<AsyncResult> VersionCheck();  // done when the remote files are the newest
  void OnPauseApplication();
  void OnResumeApplication();

  const State& GetState() const { return state; }
  Saving::SaveManager& Saves() { return saves; }
  FilesModule& Files() { return files; }
  CodesModule& Codes() { return codes; }
  GDPRModule& Privacy() { return privacy; }
  PurchaserSegments& Segments() { return segments; }

  Saving::Save ToSave() const override;

 private:
  static constexpr const char* kSaveKey = "state";

  engine::Json SavedBy(std::string_view module) const;
  engine::Task<AsyncResult> Launch();
  engine::Task<AsyncResult> ProcessReply(engine::Json reply);
  engine::Task<> SendAppInfo();
  AsyncResult GoOffline(AsyncResult failure);

  Saving::SaveManager saves;
  State state;
  NetworkBehaviour network;
  FilesModule files;
  CodesModule codes;
  GDPRModule privacy;
  const std::array<Module*, 3> modules{&files, &codes, &privacy};
  PurchaserSegments segments;
  bool isLaunchProcessed = false;
  engine::Subscription purchases;
};

}  // namespace Tovaru::PELX
