/*
 * Turns the JSON of a promo code into changes of the game. CodesManager registers itself with the
 * backend and hands each code to its adapters in turn; those defined here read the one member that
 * their key names and pass when the code lacks it. Bad entries in lists of levels or amounts are
 * logged and skipped, so that the rest of the code still counts. What the adapters report as
 * granted is summed for the caller.
 */
#include "game/meta/codes/codes_manager.h"

#include "engine/core/numbers.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/local_save.h"
#include "framework/save/save_exchange_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {

using engine::Json;
using PELX::BonusCode;
using PELX::BonusData;

namespace {

void SkipInCode(const std::string& what) {
  DebugUtils::Warning("CodesManager", "A promo code names " + what);
}

// Looks after one member of a code, and does nothing when that is missing.
class MemberCodeAdapter : public PELX::ICodesAdapter {
 public:
  // Only the pointer is kept, so the key must outlive the adapter; the literals passed here do.
  explicit MemberCodeAdapter(const char* key) : key(key) {}

  bool RequiresRestart(const BonusCode& code) const final {
    return !code.Data[key].IsNothing() && NeedsRestart(code.Data[key]);
  }
  BonusData ApplyCode(const BonusCode& code) final {
    BonusData granted;
    if (!code.Data[key].IsNothing()) Apply(code.Data[key], granted);
    return granted;
  }

 private:
  virtual bool NeedsRestart(const Json&) const { return false; }
  virtual void Apply(const Json& value, BonusData& granted) = 0;
  const char* key;
};

// For a list of { "id", "level" }. It is a gift: whoever is further already loses nothing by it.
class LevelsCodeAdapter : public MemberCodeAdapter {
 public:
  using MemberCodeAdapter::MemberCodeAdapter;

 private:
  void Apply(const Json& levels, BonusData&) final {
    for (const Json& each : levels.AsList()) {
      if (!SetLevel(each["id"].AsText(), each["level"].AsInt()))
        SkipInCode("something unknown: " + each.Write());
    }
  }
  virtual bool SetLevel(const std::string& id, int32_t level) = 0;  // false when there is no such thing
};

class SaveCodeAdapter final : public MemberCodeAdapter {
 public:
  SaveCodeAdapter() : MemberCodeAdapter("save") {}

 private:
  using Exchange = GameCore::Features::SaveExchange::SaveExchangeFeature;

  void Apply(const Json& value, BonusData&) override {
    // The task is let go: ApplyCode does not wait for its end, and its outcome is not part of the
    // granted bonus.
    if (auto* exchange = FindThe<Exchange>())
      Run(exchange, value["export_save"]["save_name"], value["import_save"]["save_name"]).Forget();
  }

  // The import ends the game, and what was not exported by then would be gone for good.
  static engine::Task<> Run(Exchange* exchange, Json exportName, Json importName) {
    // Stays true when no export is asked for, so that a code with only an import goes ahead. The
    // names are taken by value, because the coroutine can outlive the code they came from.
    bool isSafe = true;
    if (!exportName.IsNothing()) isSafe = co_await Export(exchange, exportName.AsText());
    // An export alone ends here, failed or not, without a toast.
    if (importName.IsNothing()) co_return;
    if (isSafe) {
      co_await exchange->ImportSave(importName.AsText());
    } else {
      GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("CODE_EXPORT_FAILED"));
    }
  }
  static engine::Task<bool> Export(Exchange* exchange, std::string name) {
    // Exports what the save file on disk holds; when it cannot be read, that counts as a failed
    // export and stops the import.
    const std::optional<std::string> bytes = engine::ReadFile(
        The<engine::DataFolder>().Path(GameCore::Features::Save::LocalSaveService::kFileName));
    if (!bytes) co_return false;
    const AsyncResult result = co_await exchange->ExportEncodedSave(*bytes, std::move(name));
    co_return result.Success();
  }
};

class CurrencyCodeAdapter final : public MemberCodeAdapter {
 public:
  CurrencyCodeAdapter() : MemberCodeAdapter("currency") {}

 private:
  void Apply(const Json& value, BonusData& granted) override {
    // Additions go first, so a replacement of the same currency has the last word: add 100 and
    // replace with 50 leaves 50, while both amounts are reported.
    for (const bool replaces : {false, true}) {
      const Json& entries = value[replaces ? "replace" : "add"];
      for (const Json& entry : entries.AsList()) granted += Change(entry, replaces);
      // Entries may stand in a list or as members of an object, whose names are ignored.
      for (const auto& [name, entry] : entries.AsObject()) granted += Change(entry, replaces);
    }
  }

  static BonusData Change(const Json& entry, bool replaces) {
    const auto type = CurrencyType(entry["id"].AsInt());
    const std::optional<int64_t> amount = engine::ParseNumber<int64_t>(entry["value"].AsText());
    // The cast above takes any number, so the range is checked before the type is used.
    const bool isKnown = type >= CurrencyType::Soft && type <= CurrencyType::VersusStars;
    // Replacing with 0 is allowed and empties the currency; adding needs at least 1. Text that is
    // no whole number leaves no amount.
    if (!isKnown || !amount || *amount < (replaces ? 0 : 1)) {
      SkipInCode("an amount that cannot be given: " + entry.Write());
      return {};
    }
    auto& money = The<MetaCurrencyManager>();
    // The result of AddCurrency is cast away, as both branches of the conditional must be void.
    replaces ? money.ReplaceCurrency(type, double(*amount)) : void(money.AddCurrency(type, double(*amount)));
    return {0, std::to_string(int32_t(type)), *amount, true};
  }
};

class DebugCodeAdapter final : public MemberCodeAdapter {
 public:
  DebugCodeAdapter() : MemberCodeAdapter("debug_mode") {}

 private:
  void Apply(const Json& value, BonusData&) override {
    // The setting changes even when no debug mode service is there to be told.
    const bool isOn = The<MainConfig>().debugMode = value.AsBool();
    if (auto* mode = FindThe<GameCore::IDebugMode>())
      isOn ? mode->ActivateDebugMode() : mode->DeactivateDebugMode();
  }
};

class LocationCodeAdapter final : public MemberCodeAdapter {
 public:
  LocationCodeAdapter() : MemberCodeAdapter("location") {}

 private:
  void Apply(const Json& value, BonusData&) override {
    if (!The<ActivitiesState>().Storyline().SetPassedLocation(value.AsInt(-1), true))
      SkipInCode("an unknown location: " + value.Write());
  }
};

class TutorialCodeAdapter final : public MemberCodeAdapter {
 public:
  TutorialCodeAdapter() : MemberCodeAdapter("skip_tutorial") {}

 private:
  // Only skipping asks for a restart; false marks the tutorial as not complete and asks for none.
  bool NeedsRestart(const Json& value) const override { return value.AsBool(); }
  void Apply(const Json& value, BonusData&) override { The<TutorialState>().SetComplete(value.AsBool()); }
};

class HeroesCodeAdapter final : public LevelsCodeAdapter {
 public:
  HeroesCodeAdapter() : LevelsCodeAdapter("heroes") {}

 private:
  bool SetLevel(const std::string& id, int32_t level) override {
    HeroesManager& heroes = The<HeroesManager>();
    const bool isKnown = heroes.State().IsKnown(id);
    if (isKnown) heroes.RaiseToLevel(id, level);
    return isKnown;
  }
};

class PropertyCodeAdapter final : public LevelsCodeAdapter {
 public:
  PropertyCodeAdapter() : LevelsCodeAdapter("property") {}

 private:
  // Whatever the list holds, its presence alone calls for a restart.
  bool NeedsRestart(const Json&) const override { return true; }
  bool SetLevel(const std::string& id, int32_t level) override {
    const auto property = The<MetaUpgradeManager>().GetProperty(UnitPropertyKey(id));
    // Levels only go up: with level 5 reached, a code for 3 changes nothing and still counts as
    // known.
    if (property && property->Level() < level) property->SetLevel(level);
    return property != nullptr;
  }
};

class CategoryCodeAdapter final : public LevelsCodeAdapter {
 public:
  CategoryCodeAdapter() : LevelsCodeAdapter("category") {}

 private:
  bool NeedsRestart(const Json&) const override { return true; }
  bool SetLevel(const std::string& id, int32_t level) override {
    PropertyUpgradeCategory* category = The<MetaUpgradeManager>().GetCategory(UnitPropertyCategoryKey(id));
    if (category && category->Level() < level) category->SetLevel(level);
    return category != nullptr;
  }
};

}  // namespace

// The adapter passed in must not be null, as every code goes through each entry of the list. The
// subscription comes last, when the list is complete.
CodesManager::CodesManager(std::unique_ptr<PELX::ICodesAdapter> labs)
    : backend(FindThe<PELX::PELXFeature>()) {
  adapters.push_back(std::make_unique<SaveCodeAdapter>());
  adapters.push_back(std::make_unique<CurrencyCodeAdapter>());
  adapters.push_back(std::make_unique<DebugCodeAdapter>());
  adapters.push_back(std::make_unique<LocationCodeAdapter>());
  adapters.push_back(std::make_unique<TutorialCodeAdapter>());
  adapters.push_back(std::make_unique<HeroesCodeAdapter>());
  adapters.push_back(std::make_unique<PropertyCodeAdapter>());
  adapters.push_back(std::make_unique<CategoryCodeAdapter>());
  adapters.push_back(std::move(labs));
  if (backend) backend->SubscribeForBonusData(*this);
}

CodesManager::~CodesManager() {
  // The backend was given this object and must not call it once it is gone.
  if (backend) backend->UnsubscribeForBonusData();
}

bool CodesManager::RequiresRestart(const BonusCode& code) const {
  // A code can ask for the restart itself; otherwise one adapter that needs it is enough.
  return code.Data["restart"].AsBool() || std::any_of(adapters.begin(), adapters.end(), [&](auto& each) {
           return each->RequiresRestart(code);
         });
}

BonusData CodesManager::ApplyCode(const BonusCode& code) {
  BonusData granted;
  // The order is that of the constructor, with the laboratories' adapter last.
  for (const auto& adapter : adapters) granted += PELX::ApplyGuarded(*adapter, code);
  return granted;
}

}  // namespace Tovaru::Game
