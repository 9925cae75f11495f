/*
 * Checks the offers configuration against the rest of the game's content and gathers a sentence
 * for what does not fit. FindOfferFaults makes one OfferCheck and runs it once. Run builds each
 * offer through the factory, checks the result together with its raw triggers, and then looks for
 * names used twice in whole lists. The walk over the triggers fills saveIds, so the check that
 * save ids are unique has to come after that loop. A failed check does not end the walk, so one
 * run can report several faults.
 */
#include "game/core/configs/content_check.h"
#include "game/meta/content_rules/meta_rules.h"
#include "game/meta/offers/offer_factory.h"

namespace Tovaru::Game {

namespace {

class OfferCheck : ContentCheck {
 public:
  explicit OfferCheck(const MetaContent& meta) : ContentCheck(meta), meta(meta) {}

  std::vector<std::string> Run() {
    // Declared before the loop, so it outlives each offer that the factory makes with it.
    OffersState state;
    for (const engine::Json& data : meta.offers["offers"].AsList()) {
      const std::unique_ptr<Offer> offer = OfferFactory(state).Create(data);
      const std::string where = "offers_defaults: " + offer->Id;
      CheckOffer(static_cast<const MixedOffer&>(*offer), where);
      for (const engine::Json& trigger : data["triggers"].AsList()) CheckTrigger(trigger, where);
    }
    ExpectUnique(Members(meta.offers["offers"], "id"), std::identity(), "offers_defaults");
    ExpectUnique(Members(meta.offers["iaps"], "name"), std::identity(), "offers_defaults: iaps");
    ExpectUnique(saveIds, std::identity(), "offers_defaults: save ids");
    CheckProducts();
    // Moves the list out of the object, so Run is good for one call on each OfferCheck.
    return std::move(faults);
  }

 private:
  // Entries whose text is empty are left out. Two items without the field are therefore no
  // duplicates, and IsListed never finds an empty value.
  static std::vector<std::string> Members(const engine::Json& list, const char* name) {
    std::vector<std::string> texts;
    for (const engine::Json& each : list.AsList()) {
      if (!each[name].Text().empty()) texts.push_back(each[name].Text());
    }
    return texts;
  }
  bool IsListed(const char* list, const char* name, const std::string& value) const {
    const std::vector<std::string> all = Members(meta.offers[list], name);
    return std::find(all.begin(), all.end(), value) != all.end();
  }

  void CheckOffer(const MixedOffer& offer, const std::string& where) {
    for (const std::string& key : {offer.Name, offer.Description})
      Expect(content.texts.contains(key), "{0}: there is no text \"{1}\"", where, key);
    Expect(offer.GetItemByUserType({}), "{0}: it has no item for everybody", where);
    for (const auto& item : offer.Items()) {
      Expect(IsListed("iaps", "name", item->ShopItemName), "{0}: \"{1}\" is not among the iaps", where,
             item->ShopItemName);
      CheckRewards(RewardsOf(item.get()), where);
      ExpectTiles(RewardsOf(item.get()), where);
    }
    for (const auto& fallback : offer.Fallbacks())
      Expect(IsListed("offers", "id", fallback.OfferId), "{0}: there is no offer \"{1}\"", where,
             fallback.OfferId);
    CheckStyles(offer, where);
  }

  // Nobody pays for what he cannot see.
  void ExpectTiles(std::span<const RewardPtr> rewards, const std::string& where) {
    using enum RewardType;
    for (const RewardPtr& reward : rewards) {
      // A null reward counts as Currency, which is an allowed kind, so it adds no fault here and
      // its kind is not read through a null pointer.
      const RewardType kind = reward ? reward->Type() : Currency;
      Expect(
          kind != BattleSpeed && kind != BattlePassExperience && kind != GoldBonus && kind != TemporaryHero,
          "{0}: an offer cannot show rewards of the kind {1}", where, engine::NameOf(kind));
    }
  }

  void CheckStyles(const MixedOffer& offer, const std::string& where) {
    const auto* looks = meta.ui.shopConfig.GetInstance(Shop::UI::ItemType::Shop);
    // Without a shop config both lookups give null, so the mini style and the style are each
    // reported as missing.
    const auto* mini = looks ? looks->GetMiniOfferStyleConfig(offer.MiniStyleId) : nullptr;
    Expect(mini, "{0}: there is no mini style \"{1}\"", where, offer.MiniStyleId);
    if (mini) ExpectTemplate(mini->offerStyleTemplate, where);
    const auto* style = looks ? looks->GetOfferStyleConfig(offer.StyleId) : nullptr;
    Expect(style, "{0}: there is no style \"{1}\"", where, offer.StyleId);
    // The checks below read fields of the style. A missing mini style does not stop the method, so
    // both styles are looked at in one run.
    if (!style) return;
    ExpectTemplate(style->alertBackgroundContainer, where);
    Expect(meta.pictures.contains(style->backgroundImage.Address()), "{0}: its style has no picture", where);
    // The description is optional: an empty key passes, while a key that is set must have a text.
    Expect(style->descriptionKey.IsEmpty() || content.texts.contains(style->descriptionKey),
           "{0}: there is no text \"{1}\"", where, style->descriptionKey.Text());
  }

  void ExpectTemplate(const std::string& name, const std::string& where) {
    Expect(meta.templates.contains(name), "{0}: there is no template \"{1}\"", where, name);
  }

  void CheckTrigger(const engine::Json& trigger, const std::string& where) {
    using enum OfferTriggerType;
    switch (OfferTriggerType(trigger["type"].AsInt())) {
      case BuyPackOfStats:
        return Expect(meta.definitions.GetPropertyGroup(trigger["group_id"].Text()),
                      "{0}: there is no group {1}", where, trigger["group_id"].Write());
      case LocationPassed:
        return ExpectLocation(trigger["location_index"].AsInt(), where);
      case WavePassed:
        return ExpectWave(trigger["location_index"].AsInt(), trigger["wave_index"].AsInt(), where);
      case PropertyLevelUp:
        return ExpectProperty(trigger["property_id"].Text(), where);
      case SlotLevelUp:
        // A negative index turns into a huge size_t and fails the same comparison. With 6 slots, 0
        // to 5 pass, and 6 and -1 are faults.
        return Expect(size_t(trigger["slot_index"].AsInt()) < size_t(content.slots.countSlots),
                      "{0}: there is no slot {1}", where, trigger["slot_index"].AsInt());
      case Linear:
        // Inner triggers go through the same checks, nested Linear ones too, and their save ids
        // join the same list. The outer trigger then falls through, as it needs a save_id of its
        // own.
        for (const engine::Json& inner : trigger["inner"].AsList()) CheckTrigger(inner, where);
        [[fallthrough]];
      case ChestOpen:
      case BattleStart:
      case VersusEvent:
        // The id is stored before it is tested, so an empty one also reaches the uniqueness check
        // in Run.
        saveIds.push_back(trigger["save_id"].Text());
        return Expect(!saveIds.back().empty(), "{0}: a trigger needs a \"save_id\"", where);
    }
    // Each case above returns, so only a number without a case gets here. A new trigger type needs
    // its own case, or its offers are reported as faulty.
    Expect(false, "{0}: the game has no trigger of the type {1}", where, trigger["type"].AsInt());
  }

  // The last wave is never told: the location is passed with it.
  void ExpectWave(int32_t location, int32_t wave, const std::string& where) {
    const auto& locations = content.maps.locations;
    // With 10 waves, indexes 0 to 8 pass and 9, the last, is a fault. The test for wave >= 0 is
    // needed: size_t(-1) + 1 wraps to 0 and would pass. A negative location needs no such test,
    // since its cast alone is too large.
    Expect(size_t(location) < locations.size() && wave >= 0 &&
               size_t(wave) + 1 < locations[size_t(location)].waves.size(),
           "{0}: location {1} has no wave {2} with another behind it", where, location, wave);
  }

  // The store tells purchases apart by these names alone.
  void CheckProducts() {
    // The shop is a typed config while the other two lists are raw JSON, so it is written out as
    // JSON to let Members read all three alike.
    const engine::Json shop = engine::Write(content.shop);
    std::vector<std::string> products;
    for (const engine::Json* list :
         {&shop["shopItems"], &meta.offers["iaps"], &meta.passes["pass_shop_items"]}) {
      for (std::string& name : Members(*list, "iap")) products.push_back(std::move(name));
    }
    ExpectUnique(products, std::identity(), "the store");
  }

  const MetaContent& meta;
  std::vector<std::string> saveIds;
};

}  // namespace

std::vector<std::string> FindOfferFaults(const MetaContent& content) { return OfferCheck(content).Run(); }

}  // namespace Tovaru::Game
