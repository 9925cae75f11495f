#pragma once
#include "framework/meta_ui/drops/drop_items.h"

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

struct DailyLoginDropItemData final : Drops::DropItemData {
  static constexpr const char* kTag = "core";

  DailyLoginDropItemData(DailyLoginDropItemType type, engine::Vec3 start, int32_t resourceId = 0)
      : dropType(type), resourceId(resourceId) {
    dropTag = kTag;
    globalPos = start;
    if (type == DailyLoginDropItemType::RandomArtifact) return;  // it flies alone
    minItemsCount = 5;
    maxItemsCount = 10;
  }

  DailyLoginDropItemType dropType;
  int32_t resourceId;  // of Resources
};

class DailyLoginDropItemReceiver final : public Drops::DropItemReceiver {
 public:
  const std::string& DropTag() const override { return dropTag; }
  bool TypeEquals(const Drops::DropItemData& request) const override {
    const auto* own = dynamic_cast<const DailyLoginDropItemData*>(&request);
    return own && own->dropType == dropType;
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    DropItemReceiver::Fields(self, field);
    field("dropType", self.dropType);
    field("dropTag", self.dropTag);
  }

 private:
  DailyLoginDropItemType dropType = DailyLoginDropItemType::SoftCurrency;
  std::string dropTag = DailyLoginDropItemData::kTag;
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
