#include "game/ui/hub/debug/report_panels.h"

#include "engine/platform/app_platform.h"
#include "engine/platform/clipboard.h"
#include "framework/analytics/split_testing/split_testing_feature.h"
#include "framework/core/purchaser_segment.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "game/battle/flow/locations/hell_mode_location_generator.h"
#include "game/core/configs/shop_config.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

namespace SplitTesting = GameCore::Features::SplitTesting;

namespace {

void CopyToClipboard(std::string text) { The<engine::Clipboard>().SetText(std::move(text)); }

std::vector<const ShopItemData*> GoldPacks() {
  std::vector<const ShopItemData*> packs;
  for (const ShopItemData& item : The<ShopConfig>().shopItems) {
    if (item.name.find("SOFT_") != std::string::npos) packs.push_back(&item);
  }
  return packs;
}

// By its first award of gold; none without one.
std::optional<double> GoldIn(const ShopItemData& pack, int32_t location) {
  for (const RewardPtr& award : pack.awards) {
    if (const auto* gold = dynamic_cast<const SoftCurrencyReward*>(award.get()))
      return The<MetaCurrencyManager>().GetSoftValueByHard(gold->hardCoefficient, gold->amount, location);
  }
  return std::nullopt;
}

std::string GoldPacksTable() {
  std::string table;
  const auto& locations = The<MapsDataConfig>().locations;
  for (int32_t index = 0; index < std::ssize(locations); ++index) {
    table += locations[size_t(index)].id;
    for (const ShopItemData* pack : GoldPacks()) {
      if (const auto gold = GoldIn(*pack, index)) table += "," + engine::ToText(*gold);
    }
    table += '\n';
  }
  return table;
}

std::string StepColumns(const StepData& step) {
  constexpr int32_t kFirstClass = 1, kLastClass = 5;
  std::string columns = engine::ToText(step.duration);
  for (int32_t type = kFirstClass; type <= kLastClass; ++type) {
    const UnitsCount* units = FindBy(step.units, &UnitsCount::type, ClassType(type));
    columns += "," + engine::ToText(units ? units->count : 0);
  }
  return columns;
}

std::string HellWavesTable(int32_t start, int32_t end) {
  constexpr size_t kSteps = 2;
  const LocationData location = HellModeLocationGenerator(The<HellModeConfig>()).GenerateLocation();
  std::string table;
  for (int32_t number = std::max(start, 1); number < end && size_t(number) <= location.waves.size();
       ++number) {
    const std::vector<StepData>& steps = location.waves[size_t(number - 1)].steps;
    for (size_t step = 0; step < std::min(kSteps, steps.size()); ++step)
      table += engine::Format("{0},{1},{2}\n", number - 1, int32_t(step), StepColumns(steps[step]));
  }
  return table;
}

}  // namespace

void DebugAppPlatformToken::Bind() {
  OnTap("CopyToken", [this] {
    if (!input->Text().empty()) CopyToClipboard(input->Text());
  });
  LoadToken().Forget();
}

engine::Task<> DebugAppPlatformToken::LoadToken() {
  const engine::Ref<DebugAppPlatformToken> self = this;
  const std::string token = co_await The<engine::AppPlatform>().InstallationToken();
  if (self) input->SetText(token);
}

void DebugPELXContainer::Bind() {
  const auto* backend = FindThe<PELX::IPurchaserSegment>();
  ShowResult(backend ? engine::NameOf(backend->GetPurchaserType()) : GameCore::Localize("DEBUG_NONE"));
}

void DebugIconSelectContainer::Bind() {
  OnTap("SetIcon", [this] { The<engine::AppPlatform>().SetIcon(input->Text()); });
  OnTap("UsualIcon", [] { The<engine::AppPlatform>().SetIcon({}); });
}

void DebugHardToSoftController::Bind() {
  List(*secondChoice, The<MapsDataConfig>().locations, &LocationData::id);
  OnChosen("Calculate", GoldPacks(), &ShopItemData::name, [this](const ShopItemData* pack) {
    if (const auto gold = GoldIn(*pack, secondChoice->Value()))
      ShowResult(engine::Format("Результат расчета = {0}", *gold));
  });
  OnTap("CopyPacks", [] { CopyToClipboard(GoldPacksTable()); });
}

void DebugHellModeContainer::Bind() {
  OnTap("CopyWaves", [this] {
    const auto start = NumberIn(input), end = NumberIn(secondInput);
    if (start && end) CopyToClipboard(HellWavesTable(*start, *end));
  });
}

void DebugExperimentController::Init(const SplitTesting::SplitTestingExperiment& experiment,
                                     const SplitTesting::ConfigValues& remoteValues) const {
  std::string values;
  for (const auto& [key, value] : remoteValues) {
    if (key != experiment.ExperimentName && key != experiment.GroupName) values += "\n" + key + ": " + value;
  }
  GetObject().Get<engine::ui::Label>().SetKey("DEBUG_EXPERIMENT", experiment.Id, experiment.ExperimentName,
                                              experiment.GroupName, values);
}

void DebugSplitTestingContainer::Bind() {
  OnTap("ListExperiments", [this] { ListExperiments(); });
}

void DebugSplitTestingContainer::ListExperiments() {
  rows.Clear();
  const auto* tests = FindThe<SplitTesting::SplitTestingFeature>();
  if (!tests || !tests->HasExperiments()) return ShowResult(GameCore::Localize("DEBUG_NONE"));
  ShowResult({});
  for (const auto& experiment : tests->Module()->Experiments())
    rows.Add().Init(experiment, tests->Module()->Data());
}

}  // namespace Tovaru::Game
