/*
 * Picks the save that the game starts with from the local one and those of the services, which are
 * asked in the order of the list. Services that are inactive, yield to a valid local save or have
 * no good one are passed over. Resolve handles a service that can compare itself with a valid
 * local save, and OfferRestore a save found where the local one is not valid. If no service
 * decides, the local save comes back with its status.
 */
#include "framework/features/save_loader.h"

#include "framework/features/alerts_feature.h"
#include "framework/features/question.h"
#include "framework/features/tqgc.h"

using engine::Task;

namespace Tovaru::GameCore::Features::Save {

namespace {

// None when the service has no good one, whatever the reason.
Task<SavePtr> TryLoad(ISaveService* service, std::string playerId) {
  Task<AsyncResultOf<SavePtr>> loading = service->Load(std::move(playerId));
  AsyncResultOf<SavePtr> loaded = co_await loading;
  if (!loaded.Success() || !IsValid(loaded.Result)) co_return nullptr;
  co_return std::move(loaded.Result);
}

Task<SaveLoadResult> Resolve(SavePtr localSave, ISaveService* service, SaveCodecPtr codec) {
  Task<SaveSelectionType> resolving = service->Resolve(localSave);
  const SaveSelectionType choice = co_await resolving;
  SaveLoadResult result{localSave, SaveStatus::Valid, choice};
  if (choice == SaveSelectionType::UserSelectedLocal) {
    // The upload is not awaited, so the choice is not delayed by it and a failure is not seen
    // here.
    service->Save(std::make_shared<EncodedSave>(localSave, codec), false).Forget();
  } else if (choice == SaveSelectionType::UserSelectedService) {
    Task<SavePtr> loading = TryLoad(service, localSave->PlayerId());
    // If loading fails, the local save stays in the result and the service stays unsettled.
    if (SavePtr chosen = co_await loading) {
      service->Settle();
      result.Save = std::move(chosen);
    }
  }
  co_return result;
}

// With a save found where this device has none. When nobody can be asked, it counts.
Task<SaveLoadResult> OfferRestore(SavePtr found, ISaveService* service) {
  std::optional<bool> restore;
  if (auto* alerts = TQGC::GetFeature<Alerts::AlertsFeature>()) {
    Question<bool> question;
    alerts->AddAlert<Alerts::SaveRestoreAlert>(question.Answer(true), question.Answer(false));
    Task<std::optional<bool>> answering = question.Wait();
    restore = co_await answering;
  }
  // The service settles whatever the answer, even when the player declines.
  service->Settle();
  if (restore.value_or(true)) co_return SaveLoadResult{found, SaveStatus::Valid};
  co_return SaveLoadResult{nullptr, SaveStatus::Discarded};
}

}  // namespace

Task<SaveLoadResult> ChooseSave(SavePtr localSave, std::vector<ISaveService*> services, SaveCodecPtr codec) {
  const bool isLocalValid = IsValid(localSave);
  for (ISaveService* service : services) {
    if (!service->Active()) continue;
    // What Resolve returns is final, even with a choice of None: later services are not asked.
    if (isLocalValid && service->CanResolve()) {
      Task<SaveLoadResult> resolving = Resolve(localSave, service, codec);
      co_return co_await resolving;
    }
    if (isLocalValid && !service->PreferOverLocal()) continue;

    // An invalid local save may be null, so the player id is read only from a valid one.
    Task<SavePtr> loading = TryLoad(service, isLocalValid ? localSave->PlayerId() : "");
    SavePtr found = co_await loading;
    if (!found) continue;
    if (!isLocalValid && service->SupportsReset()) {
      Task<SaveLoadResult> offering = OfferRestore(found, service);
      co_return co_await offering;
    }
    service->Settle();
    co_return SaveLoadResult{found, SaveStatus::Valid};
  }
  if (!localSave) co_return SaveLoadResult{};
  // An invalid save is still handed back, marked as Corrupted; a null one gives the default result
  // above.
  co_return SaveLoadResult{localSave, isLocalValid ? SaveStatus::Valid : SaveStatus::Corrupted};
}

}  // namespace Tovaru::GameCore::Features::Save
