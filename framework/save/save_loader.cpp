#include "framework/save/save_loader.h"

#include "framework/alerts/alerts_feature.h"
#include "framework/core/question.h"
#include "framework/core/tqgc.h"

using engine::Task;

namespace Tovaru::GameCore::Features::Save {

namespace {

// None when the service has no good one, whatever the reason.
Task<SavePtr> TryLoad(ISaveService* service, std::string playerId) {
  AsyncResultOf<SavePtr> loaded = co_await service->Load(std::move(playerId));
  if (!loaded.Success() || !IsValid(loaded.Result)) co_return nullptr;
  co_return std::move(loaded.Result);
}

// Or whoever restores it from the cloud would be asked about the cloud again.
SavePtr WithCloudRead(const SavePtr& save) {
  std::optional<SaveMetaInfo> meta = save->MetaInfo();
  if (!meta || !std::exchange(meta->CloudUnread, false)) return save;
  return std::make_shared<const Save>(save->Data(), *meta);
}

Task<SaveLoadResult> Resolve(SavePtr localSave, ISaveService* service, SaveCodecPtr codec) {
  const SaveSelectionType choice = co_await service->Resolve(localSave);
  SaveLoadResult result{localSave, SaveStatus::Valid, choice};
  if (choice == SaveSelectionType::UserSelectedLocal) {
    service->Save(std::make_shared<EncodedSave>(WithCloudRead(localSave), codec), false).Forget();
  } else if (choice == SaveSelectionType::UserSelectedService) {
    if (SavePtr chosen = co_await TryLoad(service, localSave->PlayerId())) {
      service->Settle();
      result.Save = std::move(chosen);
    }
  }
  co_return result;
}

// With a save found where this device has none. When nobody can be asked, it counts.
Task<SaveLoadResult> OfferRestore(SavePtr found, ISaveService* service) {
  std::optional<bool> restore;
  if (auto* alerts = FindThe<Alerts::AlertsFeature>()) {
    Question<bool> question;
    alerts->AddAlert<Alerts::SaveRestoreAlert>(question.Answer(true), question.Answer(false));
    restore = co_await question.Wait();
  }
  service->Settle();
  if (restore.value_or(true)) co_return SaveLoadResult{found, SaveStatus::Valid};
  co_return SaveLoadResult{nullptr, SaveStatus::Discarded};
}

}  // namespace

Task<SaveLoadResult> ChooseSave(SavePtr localSave, std::vector<ISaveService*> services, SaveCodecPtr codec) {
  const bool isLocalValid = IsValid(localSave);
  for (ISaveService* service : services) {
    if (!service->Active()) continue;
    if (isLocalValid && service->CanResolve()) {
      co_return co_await Resolve(localSave, service, codec);
    }
    if (isLocalValid && !service->PreferOverLocal()) continue;

    SavePtr found = co_await TryLoad(service, isLocalValid ? localSave->PlayerId() : "");
    if (!found) continue;
    if (!isLocalValid && service->SupportsReset()) {
      co_return co_await OfferRestore(found, service);
    }
    service->Settle();
    co_return SaveLoadResult{found, SaveStatus::Valid};
  }
  if (!localSave) co_return SaveLoadResult{};
  // With no good copy anywhere, a save with a wrong digest still holds more than a new game.
  co_return SaveLoadResult{localSave, localSave->IsReadable() ? SaveStatus::Valid : SaveStatus::Corrupted};
}

}  // namespace Tovaru::GameCore::Features::Save
