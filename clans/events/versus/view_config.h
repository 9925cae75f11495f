/*
 * Holds the settings that decide how the versus screens look: templates, colours, ribbons,
 * tutorial pages and the delay between updates. Each struct names its JSON members in Fields, and
 * the Find methods search the loaded lists from the front for an exact key. A miss comes back as
 * an empty text, a null pointer or an empty optional, so the caller has to decide what to show
 * then.
 */
#pragma once
#include "foundation/assets/addressable_sprite.h"

namespace Tovaru::Clans {

// Templates, each for one type or place. Of two for the same the first counts.
template <class Key>
struct TemplatesBy {
  struct Entry {
    Key key{};
    std::string address;

    static void Fields(auto& self, auto& field) {
      // The key's type picks its name in the JSON: chestObjects, keyed by int32_t, reads "place",
      // while pointObjects, keyed by text, reads "type".
      field(std::is_integral_v<Key> ? "place" : "type", self.key, {.required = true});
      field("template", self.address, {.required = true});
    }
  };
  std::vector<Entry> entries;

  std::string Find(const Key& key) const {  // or ""
    const auto at = std::ranges::find(entries, key, &Entry::key);
    return at == entries.end() ? "" : at->address;
  }
};

struct VersusEventTutorialViewElementConfig {
  AddressableSprites::AddressableSprite icon;
  std::string headerLocalizationKey, descriptionLocalizationKey;

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("headerLocalizationKey", self.headerLocalizationKey, {.required = true});
    field("descriptionLocalizationKey", self.descriptionLocalizationKey, {.required = true});
  }
};

struct VersusEventMapRibbonElement {
  int32_t difficulty = 0;  // the score of the points that wear it
  engine::Color mainColor = engine::kWhite, decorColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    // Not required, unlike mainColor: defaultRibbon stands outside the list that FindRibbon
    // searches, so its difficulty is not compared there.
    field("difficulty", self.difficulty);
    field("mainColor", self.mainColor, {.required = true});
    field("decorColor", self.decorColor);
  }
};

struct VersusEventClanColorsElement {
  int32_t id = 0;
  engine::Color mainColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("mainColor", self.mainColor, {.required = true});
  }
};

// How the versus screens look.
struct VersusEventViewConfig {
  std::string mapController;         // a template
  std::vector<int32_t> mapPointIds;  // those that it has
  AddressableSprites::AddressableSprite chestsBackground, chestBackground;
  std::vector<VersusEventTutorialViewElementConfig> tutorialElements;
  VersusEventMapRibbonElement defaultRibbon;  // of a locked point
  std::vector<VersusEventMapRibbonElement> ribbons;
  std::vector<VersusEventClanColorsElement> clanColors;
  TemplatesBy<std::string> pointObjects, subMenus;  // by the type of a point
  TemplatesBy<int32_t> chestObjects;
  TemplatesBy<std::string> awards;  // by the type of a reward
  // Fields accepts 0 here, but UpdateInfoDelay raises whatever is below 1 to 1: 0.5 gives 1, while
  // 5 stays 5.
  float updateInfoDelay = 0;

  // Seconds between two requests that a screen makes by itself.
  float UpdateInfoDelay() const { return std::max(updateInfoDelay, 1.0f); }
  // The result points into ribbons and is valid only while that list is unchanged. Scores are not
  // matched to the nearest: with ribbons for 1 and 3, score 2 finds none.
  const VersusEventMapRibbonElement* FindRibbon(int32_t score) const {  // or none
    const auto at = std::ranges::find(ribbons, score, &VersusEventMapRibbonElement::difficulty);
    return at == ribbons.end() ? nullptr : &*at;
  }
  std::optional<engine::Color> FindClanColor(int32_t colorId) const {
    const auto at = std::ranges::find(clanColors, colorId, &VersusEventClanColorsElement::id);
    return at == clanColors.end() ? std::nullopt : std::optional(at->mainColor);
  }

  static void Fields(auto& self, auto& field) {
    field("mapController", self.mapController, {.required = true});
    field("mapPointIds", self.mapPointIds, {.required = true});
    field("chestsBackground", self.chestsBackground);
    field("chestBackground", self.chestBackground);
    field("tutorialElements", self.tutorialElements);
    field("defaultRibbon", self.defaultRibbon);
    field("ribbons", self.ribbons);
    field("clanColors", self.clanColors);
    // The entries are bound directly, so the JSON has the list itself under this name, with no
    // object around it.
    field("pointObjects", self.pointObjects.entries);
    field("chestObjects", self.chestObjects.entries);
    field("subMenus", self.subMenus.entries);
    field("awards", self.awards.entries);
    field("updateInfoDelay", self.updateInfoDelay, {.min = 0});
  }
};

}  // namespace Tovaru::Clans
