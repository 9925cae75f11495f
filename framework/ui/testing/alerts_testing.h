#pragma once
#include "engine/platform/links.h"
#include "engine/render/world.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/ui/testing/screens_testing.h"

namespace Tovaru::GameCore {

struct NotedLinks final : engine::Links {
  bool Open(std::string_view address) override { return opened.emplace_back(address), true; }
  std::vector<std::string> opened;
};

// Says what the test tells it to. Files that it has not been given are those of the game.
struct ToldBackend final : FakeFeature<IBackend, IRemoteFiles> {
  ToldBackend() : FakeFeature(FeatureDependencyType::PELXFiles) {}
  std::string CurrentLocale() const override { return "us"; }
  bool NeedForceUpdate() const override { return needsUpdate; }
  bool RatingEnabled() const override { return allowsRating; }
  int64_t DayXTimestamp() const override { return dayX; }
  std::string TextByName(const std::string& name) const override {
    return files.contains(name) ? files.at(name) : IncludedText(name);
  }

  bool needsUpdate = false, allowsRating = true;
  int64_t dayX = 0;
  std::map<std::string, std::string> files;
};

// The same as ScreensTest, with the queue of alerts and the game's templates for them.
class ScreensWithAlertsTest : public ScreensTest {
 protected:
  ScreensWithAlertsTest() {
    engine::DeclareWorldComponents();                   // for the particles
    engine::Object& root = canvas->AddChild("Alerts");  // below the toasts
    root.GetOrAddRect().Fill();
    alerts.SetRoot(&root);
  }

  const GCConfig configs = GCConfig::FromContent();
  ToldBackend& backend = Add<ToldBackend>();
  Features::Alerts::AlertsFeature& alerts =
      Add<Features::Alerts::AlertsFeature>(configs.Read<Features::Alerts::AlertsFeatureConfig>("alerts"));
  NotedLinks& links = static_cast<NotedLinks&>(context.Put<engine::Links>(std::make_unique<NotedLinks>()));
};

}  // namespace Tovaru::GameCore
