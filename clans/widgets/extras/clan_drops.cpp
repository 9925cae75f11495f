#include "clans/widgets/extras/clan_drops.h"

#include "clans/core/clans_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans {

ClanDropItemData::ClanDropItemData(ClanDropItemType type, engine::Vec3 position, engine::Camera* camera)
    : DropType(type) {
  dropTag = kClanDropTag;
  globalPos = position;
  targetCamera = camera;
  minItemsCount = 5;
  maxItemsCount = 10;
}

bool ClanDropItemReceiver::TypeEquals(const Drops::DropItemData& request) const {
  const auto* item = dynamic_cast<const ClanDropItemData*>(&request);
  return item && item->DropType == dropType;
}

engine::Routine ClanDropItemViewBuilder::LoadIcons() {
  if (!Core()) co_return;
  soft = co_await Core()->FullSettings().softCurPack.smallIcon.LoadAsync();
  hard = co_await Core()->FullSettings().hardCurPack.smallIcon.LoadAsync();
}

Drops::DropViewPtr ClanDropItemViewBuilder::TakeItem(const Drops::DropItemData& request,
                                                     engine::Object& parent) {
  const auto* item = dynamic_cast<const ClanDropItemData*>(&request);
  if (item && item->DropType == ClanDropItemType::VersusEventStar) return TakeIcon(star, parent, 56);
  if (!item || !soft || !hard) return nullptr;
  return TakeIcon(item->DropType == ClanDropItemType::HardCurrency ? hard : soft, parent, 56);
}

void ClanDropItemSystemInstaller::PostInstall() {
  const auto* clans = GameCore::TQGC::GetFeature<ClansFeature>();
  if (!clans) return Destroy();
  auto begin = [this] {
    viewBuilder->GetObject().SetActive(true);
    Destroy();
  };
  if (clans->IsInitialized()) return begin();
  bag += clans->FeatureInitialized().Subscribe(begin);
}

}  // namespace Tovaru::Clans
