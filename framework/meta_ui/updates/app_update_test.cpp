/*
 * Checks that a needed update stops the start and that a failed search for one does not. GetsReady
 * sets up the backend and the next search result before it tries to start, so both are in place by
 * then, and returns whether the start came through.
 */
#include "engine/platform/app_updates.h"
#include "framework/meta_ui/updates/app_update_feature.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::AppUpdate {
namespace {

class ForcedUpdateTest : public ScreensWithAlertsTest {
 protected:
  bool GetsReady(AppUpdates::Found found) {
    Add<AppUpdateFeature>(AppUpdateFeatureConfig{.autoStartUpdate = true});
    backend.needsUpdate = true;
    The<AppUpdates>().FindNext(found);
    return TryToStart().has_value();
  }
};

TEST_F(ForcedUpdateTest, HoldsTheStartAndBeginsTheUpdate) {
  EXPECT_FALSE(GetsReady(AppUpdates::Found::Update));
  EXPECT_TRUE(driver.SeesText(Translate("TQGC_UPDATE_TITLE")));
  EXPECT_TRUE(The<AppUpdates>().WasStarted());
}

TEST_F(ForcedUpdateTest, LetsThePlayerInWhenNoUpdateCanBeFound) {
  EXPECT_TRUE(GetsReady(AppUpdates::Found::Failed));
  EXPECT_FALSE(alerts.IsHasAnyAlert());
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::AppUpdate
