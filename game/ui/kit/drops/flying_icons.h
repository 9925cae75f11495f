#pragma once
#include "framework/meta_ui/drops/drop_system.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

namespace Drops = GameCore::Features::Drops;

namespace DropSystemTags {
inline const std::string CurrencySoftReceiver = "SoftReceiver", CurrencyBattleReceiver = "CurrBattleReceiver",
                         CurrencyScrollReceiver = "CurrScrollReceiver",
                         CurrencyHardReceiver = "CurrHardReceiver", CurrencyKeysReceiver = "CurrKeysReceiver",
                         CurrencyStarsReceiver = "CurrStarsReceiver",
                         BattlePassExpReceiver = "BattlePassExpReceiver";

std::string Of(CurrencyType currency);  // empty for one that never flies
}  // namespace DropSystemTags

// Hub and battle share the tags. A builder serves only its own family.
enum class DropFamily : int32_t { Hub, Battle };
inline engine::NameTable<DropFamily> EnumNames(DropFamily) {
  return {{"Hub", DropFamily::Hub}, {"Battle", DropFamily::Battle}};
}

struct IconCount {
  int32_t min = 1, max = 1;  // the maximum itself is never drawn, unless both are equal

  static void Fields(auto& self, auto& field) {
    field("min", self.min, {.required = true, .min = 0});
    field("max", self.max, {.required = true, .min = 0});
  }
};

// Icons that fly from a place of the interface.
struct IconDropItem final : Drops::DropItemData {
  IconDropItem(DropFamily family, std::string tag, engine::Asset<engine::Sprite> icon, engine::Vec2 start,
               IconCount count);

  DropFamily family;
  engine::Asset<engine::Sprite> icon;
};

// Of the hub: gold, crystals, scrolls and keys. None for other currencies.
std::optional<IconDropItem> CreateDropItem(CurrencyType currency, engine::Asset<engine::Sprite> icon,
                                           engine::Vec2 start, IconCount count);
// Of the battle: those and its own money. Scrolls and keys come as 3 or 4 icons, the others as one.
std::optional<IconDropItem> CreateBattleDropItem(CurrencyType currency, engine::Asset<engine::Sprite> icon,
                                                 engine::Vec2 start);

// Load the currency's icon and let it fly; without a receiver to the one registered last for it.
engine::Task<> DropIcons(CurrencyType currency, engine::Vec2 start, IconCount count,
                         engine::Ref<Drops::DropItemReceiver> receiver = {}, engine::CancelToken token = {},
                         engine::Ref<engine::Object> parent = {});
engine::Task<> DropBattleIcons(CurrencyType currency, engine::Vec2 start,
                               engine::Ref<Drops::DropItemReceiver> receiver = {});
void CompleteFlyingIcons();  // all land now
bool AreIconsFlying();

// Where the icons of a tag land:  "dropReceiver": "CurrKeysReceiver"
class IconReceiver final : public Drops::DropItemReceiver {
 public:
  const std::string& DropTag() const override { return tag; }
  void SetDropTag(std::string next) { tag = std::move(next); }
  bool TypeEquals(const Drops::DropItemData& request) const override { return request.dropTag == tag; }

  static void Fields(auto& self, auto& field) {
    DropItemReceiver::Fields(self, field);
    field("tag", self.tag, {.required = true});
  }

 private:
  std::string tag;
};

// Makes the object, which then pulses at each landing, the currency's receiver; none for one without a tag.
IconReceiver* AddReceiver(CurrencyType currency, engine::Object& object);

// Makes the icons of a tag, below its own object.
class IconBuilder final : public Drops::DropItemViewBuilder {
 public:
  const std::string& DropTag() const override { return tag; }
  engine::Object& Parent() const override { return GetObject(); }
  Drops::DropViewPtr TakeItem(const Drops::DropItemData& request, engine::Object& parent) override;
  // None for another family.
  engine::Asset<engine::Sprite> TakeSprite(const Drops::DropItemData& request) const;

  static void Fields(auto& self, auto& field) {
    DropItemViewBuilder::Fields(self, field);
    field("tag", self.tag, {.required = true});
    field("family", self.family);
    field("size", self.size, {.min = 1});
  }

 private:
  std::string tag;
  DropFamily family = DropFamily::Hub;
  float size = 56;  // whatever size the picture was drawn in
};

// The layer that a screen switches on for its drops, with the builders that it may hold.
class DropContainer final : public engine::Component {
 public:
  void Init() { GetObject().SetActive(true); }
  void Disable();  // all icons in the air land
};

}  // namespace Tovaru::Game
