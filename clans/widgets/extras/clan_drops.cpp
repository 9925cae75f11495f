/*
 * Supplies the icons for flying clan items, and switches their builder on once the clans feature
 * is initialised.
 */
#include "clans/widgets/extras/clan_drops.h"

#include "clans/core/clans_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans {

// Loaded one after the other; until both are there, TakeItem returns null for either currency.
engine::Routine ClanDropItemViewBuilder::LoadIcons() {
  if (!Core()) co_return;
  soft = co_await Core()->FullSettings().softCurPack.smallIcon.LoadAsync();
  hard = co_await Core()->FullSettings().hardCurPack.smallIcon.LoadAsync();
}

Drops::DropViewPtr ClanDropItemViewBuilder::TakeItem(const Drops::DropItemData& request,
                                                     engine::Object& parent) {
  const auto* item = dynamic_cast<const ClanDropItemData*>(&request);
  // The star is a required field of the component, so it does not wait for the currency icons.
  if (item && item->dropType == ClanDropItemType::VersusEventStar) return TakeIcon(star, parent, 56);
  if (!item || !soft || !hard) return nullptr;
  return TakeIcon(item->dropType == ClanDropItemType::HardCurrency ? hard : soft, parent, 56);
}

void ClanDropItemSystemInstaller::PostInstall() {
  const auto* clans = FindThe<ClansFeature>();
  if (!clans) return Destroy();
  // The installer removes itself after its single use, or at once when there is no clans feature.
  auto begin = [this] {
    viewBuilder->GetObject().SetActive(true);
    Destroy();
  };
  if (clans->IsInitialized()) return begin();
  bag += clans->FeatureInitialized().Subscribe(begin);
}

}  // namespace Tovaru::Clans
