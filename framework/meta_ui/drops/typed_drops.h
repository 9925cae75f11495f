#pragma once
#include "framework/meta_ui/drops/drop_items.h"

// The flights of the framework's own screens. They share one tag, and each screen tells its kinds of icons
// apart by an enumeration of its own.
namespace Tovaru::GameCore::Features::Drops {

inline const std::string kCoreDropTag = "core";

// Five to nine icons.
template <class Type>
struct TypedDropItemData : DropItemData {
  TypedDropItemData(Type type, engine::Vec3 start, engine::Camera* camera = nullptr) : dropType(type) {
    dropTag = kCoreDropTag;
    globalPos = start;
    targetCamera = camera;
    minItemsCount = 5;
    maxItemsCount = 10;
  }

  Type dropType;
};

template <class Type>
class TypedDropItemReceiver final : public DropItemReceiver {
 public:
  const std::string& DropTag() const override { return dropTag; }
  bool TypeEquals(const DropItemData& request) const override {
    const auto* own = dynamic_cast<const TypedDropItemData<Type>*>(&request);
    return own && own->dropType == dropType;
  }

  static void Fields(auto& self, auto& field) {
    DropItemReceiver::Fields(self, field);
    field("dropType", self.dropType);
    field("dropTag", self.dropTag);
  }

 private:
  Type dropType{};
  std::string dropTag = kCoreDropTag;
};

}  // namespace Tovaru::GameCore::Features::Drops
