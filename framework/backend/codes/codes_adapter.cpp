/*
 * Builds and adds up what codes have granted, and shields the caller from adapters that throw.
 */
#include "framework/backend/codes/codes_adapter.h"

#include "engine/core/log.h"

namespace Tovaru::PELX {

namespace {

// A text goes over unchanged and other JSON is written out, so the number 5 becomes "5".
void AppendAsTexts(const RewardDataContainer& from, RewardDataContainer& to) {
  for (const auto& [key, entries] : from.All()) {
    for (const engine::Json& entry : entries.Data)
      to.AddData(key, entry.IsText() ? entry.Text() : entry.Write());
  }
}

}  // namespace

BonusData::BonusData(int64_t currency, const std::string& key, engine::Json node, bool hasOtherStuff)
    : BonusData(currency, RewardDataContainer(), hasOtherStuff) {
  if (!key.empty() && !node.IsNothing()) DataContainer->AddData(key, std::move(node));
}

BonusData& BonusData::operator+=(const BonusData& more) {
  Currency += more.Currency;
  // Currency is already the sum here: 0 with other stuff plus 50 without gives 50 and false.
  HasOtherStuff = (HasOtherStuff || more.HasOtherStuff) && Currency == 0;
  // Only a merge of two containers turns entries into texts; a container that meets none keeps its
  // JSON as it is.
  if (DataContainer && more.DataContainer) {
    RewardDataContainer merged;
    AppendAsTexts(*DataContainer, merged);
    AppendAsTexts(*more.DataContainer, merged);
    DataContainer = std::move(merged);
  } else if (more.DataContainer) {
    DataContainer = more.DataContainer;
  }
  return *this;
}

BonusData ApplyGuarded(ICodesAdapter& adapter, const BonusCode& code) {
  try {
    return adapter.ApplyCode(code);
  } catch (...) {
    engine::LogCaught("A part of a promo code cannot be applied");
    // An empty result adds nothing to the caller's sum, so the other adapters' shares still count.
    return {};
  }
}

}  // namespace Tovaru::PELX
