/*
 * Holds the settings of alerts as nested records, with AlertsFeatureConfig at the top. Each record
 * lists its JSON names in a static Fields method, which takes `self` by auto& and so can serve
 * const and changeable records alike. The lookups ViewDataByType and GetData return pointers into
 * the vectors, so a result must not be kept once the config is changed or gone.
 */
#pragma once
#include "engine/data/fields.h"
#include "foundation/assets/addressable_sprite.h"
#include "framework/alerts/alerts.h"

// How alerts look: content/config/features/alerts.json.

namespace Tovaru::GameCore::Features::Alerts {

// The spellings by which the config names a type; a new AlertType needs a row here before a look
// can be given to it.
inline engine::NameTable<AlertType> EnumNames(AlertType) {
  return {{"positive", AlertType::Positive},
          {"negative", AlertType::Negative},
          {"destructive", AlertType::Destructive},
          {"userBuyBadge", AlertType::UserBuyBadge}};
}

// The look of one kind of question.
struct YesNoAlertViewData {
  AlertType alertType = AlertType::Positive;
  engine::Color headerColor = engine::kWhite, textColor = engine::kWhite;
  engine::Color okButtonTextColor = engine::kWhite, cancelButtonTextColor = engine::kWhite;
  engine::Color backgroundColor = engine::kWhite;
  std::string buttonSpriteName;  // in the atlas "core"

  static void Fields(auto& self, auto& field) {
    field("alertType", self.alertType);
    field("headerColor", self.headerColor);
    field("textColor", self.textColor);
    field("okButtonTextColor", self.okButtonTextColor);
    field("cancelButtonTextColor", self.cancelButtonTextColor);
    field("backgroundColor", self.backgroundColor);
    field("buttonSpriteName", self.buttonSpriteName);
  }
};

struct YesNoAlertViewDataParams {
  std::vector<YesNoAlertViewData> viewsData;

  static void Fields(auto& self, auto& field) { field("viewsData", self.viewsData); }
};

struct CoreAlertsParams {
  // AlertViews::Template looks names up here and throws when one is absent.
  std::map<std::string, std::string> templates;  // "errorAlertTemplate" -> "alerts/error"
  YesNoAlertViewDataParams yesNoAlertViewDataParams;

  // The first look serves all types that have none of their own; none when there is no look at all.
  const YesNoAlertViewData* ViewDataByType(AlertType type) const {
    const auto& all = yesNoAlertViewDataParams.viewsData;
    // If two looks name the same type, the earlier one is taken.
    auto own = std::find_if(all.begin(), all.end(), [&](auto& each) { return each.alertType == type; });
    // With looks for negative and positive, in that order, a destructive question gets the
    // negative one.
    return own != all.end() ? &*own : all.empty() ? nullptr : &all.front();
  }

  static void Fields(auto& self, auto& field) {
    field("templates", self.templates);
    field("yesNoAlertViewDataParams", self.yesNoAlertViewDataParams);
  }
};

struct AppTrackingAlertParams {
  std::string appNameKey;  // "": the application's name as the texts have it
  AddressableSprites::AddressableSprite iconSprite;

  static void Fields(auto& self, auto& field) {
    field("appNameKey", self.appNameKey);
    field("iconSprite", self.iconSprite);
  }
};

struct AwardData {
  std::string id;
  std::string view;  // a template with a BaseAwardObject

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    // The JSON name differs from the member's, because `template` is a keyword in C++.
    field("template", self.view);
  }
};

// Which rewards of a code are shown, in their order.
struct AwardsConfig {
  AddressableSprites::AddressableSprite backgroundImage;
  std::vector<AwardData> awardsDataList;

  // Null means that the id is not listed, so callers have to check. If an id is listed twice, the
  // first entry counts.
  const AwardData* GetData(std::string_view id) const {
    auto at =
        std::find_if(awardsDataList.begin(), awardsDataList.end(), [&](auto& each) { return each.id == id; });
    return at == awardsDataList.end() ? nullptr : &*at;
  }

  static void Fields(auto& self, auto& field) {
    field("backgroundImage", self.backgroundImage);
    field("awardsDataList", self.awardsDataList);
  }
};

struct AlertsFeatureConfig {
  CoreAlertsParams alertsParams;
  AppTrackingAlertParams appTrackingAlertParams;
  AwardsConfig awardsConfig;

  static void Fields(auto& self, auto& field) {
    field("alertsParams", self.alertsParams);
    field("appTrackingAlertParams", self.appTrackingAlertParams);
    field("awardsConfig", self.awardsConfig);
  }
};

}  // namespace Tovaru::GameCore::Features::Alerts
