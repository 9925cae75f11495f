/*
 * Sets up a game with other features by queuing functions in GCConfigChanges, so the call itself
 * changes no configuration: each function works on the GCConfig it is handed later. ChangeFeature
 * is the general way, and the other helpers build on it or queue their own change. The framework
 * quests also need a factory in the FeatureCatalogue.
 */
#pragma once
#include "framework/app/root_scene.h"
#include "framework/meta/quests/quests_feature.h"
#include "framework/meta/testing/sample_quests.h"

// For `beforeStart`: what this game has switched off, as another one would have it.

namespace app {

// Changes a file of content/config/features for this run, or adds one.
inline void ChangeFeature(std::string name, std::function<void(engine::Json&)> change) {
  // Captured by copy, as the queued function outlives this call and its arguments.
  engine::The<Tovaru::GameCore::GCConfigChanges>().all.push_back([=](Tovaru::GameCore::GCConfig& config) {
    auto& content = engine::The<engine::Content>();
    const std::string path = "config/features/" + name + ".json";
    // The record starts from the content, not from what an earlier change of the same name has set
    // in config.
    engine::Json record = content.Has(path) ? content.ReadJson(path) : engine::Json::Object();
    change(record);
    config.Set(name, std::move(record));
  });
}

inline void SwitchOn(std::string name) {
  ChangeFeature(std::move(name), [](engine::Json& record) { record.Set("enabled", true); });
}

inline void TurnOnItsSide() {
  engine::The<Tovaru::GameCore::GCConfigChanges>().all.push_back([](Tovaru::GameCore::GCConfig& config) {
    config.ApplicationSettings.Screen.TargetOrientation = engine::Orientation::LandscapeLeft;
  });
}

inline void UseLandscapeCalendar() {
  TurnOnItsSide();
  ChangeFeature("screens", [](engine::Json& record) {
    record.At("coreScreens").At("coreFragments").Set("events", "events/calendar_landscape");
  });
}

inline void UseFrameworkQuests() {
  using namespace Tovaru::GameCore;
  using namespace Features::Quests;
  SwitchOn("quests");
  engine::The<FeatureCatalogue>().Add<QuestsFeatureConfig>(FeatureDependencyType::Quests, [](auto config) {
    auto feature = std::make_unique<QuestsFeature>(std::move(config));
    // The sample quests go in before the catalogue gets the feature.
    feature->InitializeServices(std::make_shared<SampleQuests>());
    return feature;
  });
}

}  // namespace app
