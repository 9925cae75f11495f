#pragma once
#include "framework/meta_ui/drops/typed_drops.h"

// Flights for a game whose reward views have none of their own.
namespace Tovaru::GameCore::Features::DailyLogin {

enum class DailyLoginDropItemType : int32_t {
  SoftCurrency,
  HardCurrency,
  Resources,
  AutoPlayTries,
  RandomArtifact
};

inline engine::NameTable<DailyLoginDropItemType> EnumNames(DailyLoginDropItemType) {
  using enum DailyLoginDropItemType;
  return {{"SoftCurrency", SoftCurrency},
          {"HardCurrency", HardCurrency},
          {"Resources", Resources},
          {"AutoPlayTries", AutoPlayTries},
          {"RandomArtifact", RandomArtifact}};
}

struct DailyLoginDropItemData final : Drops::TypedDropItemData<DailyLoginDropItemType> {
  DailyLoginDropItemData(DailyLoginDropItemType type, engine::Vec3 start, int32_t resourceId = 0)
      : TypedDropItemData(type, start), resourceId(resourceId) {
    if (type == DailyLoginDropItemType::RandomArtifact) minItemsCount = maxItemsCount = 1;
  }

  int32_t resourceId;  // of Resources
};

// Icons of the daily login's things fly here.
using DailyLoginDropItemReceiver = Drops::TypedDropItemReceiver<DailyLoginDropItemType>;

}  // namespace Tovaru::GameCore::Features::DailyLogin
