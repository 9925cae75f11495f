#pragma once
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/meta_ui/drops/typed_drops.h"

// The icons that fly on the clans' screens:
//
//   if (auto* drops = Drops::FindDropSystem())
//     drops->DropItem(SoftCurrencyClanDropItemData(button.Position()));

namespace Tovaru::Clans {

namespace Drops = GameCore::Features::Drops;

enum class ClanDropItemType : int32_t { SoftCurrency, HardCurrency, VersusEventStar };
inline engine::NameTable<ClanDropItemType> EnumNames(ClanDropItemType) {
  return {{"softCurrency", ClanDropItemType::SoftCurrency},
          {"hardCurrency", ClanDropItemType::HardCurrency},
          {"versusEventStar", ClanDropItemType::VersusEventStar}};
}

using ClanDropItemData = Drops::TypedDropItemData<ClanDropItemType>;
// Icons of the clan's things fly here.
using ClanDropItemReceiver = Drops::TypedDropItemReceiver<ClanDropItemType>;

struct SoftCurrencyClanDropItemData final : ClanDropItemData {
  explicit SoftCurrencyClanDropItemData(engine::Vec3 position, engine::Camera* camera = nullptr)
      : ClanDropItemData(ClanDropItemType::SoftCurrency, position, camera) {}
};

struct HardCurrencyClanDropItemData final : ClanDropItemData {
  explicit HardCurrencyClanDropItemData(engine::Vec3 position, engine::Camera* camera = nullptr)
      : ClanDropItemData(ClanDropItemType::HardCurrency, position, camera) {}
};

struct VersusEventStarGameDropItemData final : ClanDropItemData {
  explicit VersusEventStarGameDropItemData(engine::Vec3 position, engine::Camera* camera = nullptr)
      : ClanDropItemData(ClanDropItemType::VersusEventStar, position, camera) {}
};

// Draws the two currencies and the star, below its own object.
class ClanDropItemViewBuilder final : public Drops::DropItemViewBuilder {
 public:
  const std::string& DropTag() const override { return Drops::kCoreDropTag; }
  engine::Object& Parent() const override { return GetObject(); }
  Drops::DropViewPtr TakeItem(const Drops::DropItemData& request, engine::Object& parent) override;
  void OnStarted() override { StartRoutine(LoadIcons()); }

  static void Fields(auto& self, auto& field) {
    DropItemViewBuilder::Fields(self, field);
    field("star", self.star, {.required = true});
  }

 private:
  engine::Routine LoadIcons();
  engine::Asset<engine::Sprite> soft, hard, star;
};

// Keeps its builder off until the clans have started.
class ClanDropItemSystemInstaller final : public Drops::DropItemSystemInstaller {
 public:
  static void Fields(auto& self, auto& field) {
    DropItemSystemInstaller::Fields(self, field);
    field("viewBuilder", self.viewBuilder);
  }

 private:
  void PostInstall() override;
  engine::Ref<ClanDropItemViewBuilder> viewBuilder;  // on an object that is switched off
};

}  // namespace Tovaru::Clans
