/*
 * Drives alerts through the screen as a player would, with taps, keys and waiting, and checks what
 * is left on it and which callbacks ran. A fake clan source supplies texts and pictures and
 * records the badge that was put on. The cases cover closing during an entrance, blockers,
 * purchases that must be answered exactly once, and a consent that fails at first.
 */
#include "framework/alerts/notices.h"

#include "framework/alerts/clan_alerts.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Alerts {
namespace {

struct FakeClans final : FakeFeature<IClanAlertSource> {
  FakeClans() : FakeFeature(FeatureDependencyType::Clans) {}
  Sprite GetLargeBadgeIcon(const NewPlayerBadgeAlert&) const override { return Sprite("crests/oak"); }
  std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const override {
    return "For " + badge.BadgeId;
  }
  void ShowPlayerWithBadge(Object&, const NewPlayerBadgeAlert&) override {}
  // Keeps id and level as one text, so badge "valour" of level 2 is recorded as "valour 2".
  void SetActiveBadge(const std::string& id, int32_t level) override { worn = Format("{0} {1}", id, level); }
  Subscription HoldStickers(Block<>) override { return {}; }
  Sprite GetStickerPicture(const std::string&) const override { return {}; }
  Sprite GetPerkPointIcon() const override { return Sprite("coin"); }
  std::string worn;
};

class NoticesTest : public ScreensWithAlertsTest {
 protected:
  NoticesTest() { Begin(); }
  // Member initializers run before the body of the constructor, so the fake is added before
  // Begin() is called.
  FakeClans& clans = Add<FakeClans>();
};

TEST_F(NoticesTest, ABadgeCannotBeClosedDuringItsEntrance) {
  alerts.AddAlert<ClanBadgeAlert>(IClanAlertSource::Sprite("crests/oak"), "For valour", true);
  // The first key comes at 1.2 s, within the entrance of 1.3 s, and is ignored. The second comes
  // at about 1.45 s and closes the alert.
  driver.Wait(1.2f);
  driver.Key("Escape");
  driver.Wait(0.25f);
  EXPECT_TRUE(alerts.IsHasAnyAlert());
  driver.Key("Escape");
  driver.Step();
  EXPECT_FALSE(alerts.IsHasAnyAlert());
}

TEST_F(NoticesTest, ABadgeWaitsForItsBlockerAndCanBeWorn) {
  engine::Subscription blocker = alerts.AddBlocker(AlertKinds::Badge);
  alerts.AddAlert<NewPlayerBadgeAlert>("valour", 2, 0, true);
  // Two seconds are more than the entrance takes, so a missing text means that the blocker holds
  // the alert back.
  driver.Wait(2);
  EXPECT_FALSE(driver.SeesText("For valour"));
  blocker.End();
  driver.WaitForText("For valour");
  driver.Tap("ConfirmButton");
  EXPECT_EQ(clans.worn, "valour 2");
}

TEST_F(NoticesTest, APurchaseGetsOneAnswer) {
  for (const auto& [button, expected] :
       {std::pair("ConfirmButton", "yes "), {"Cancel", "-199 "}, {"Close", "-199 "}}) {
    std::string answers;
    alerts.AddAlert<PurchaseConfirmationAlert>(
        50, [&] { answers += "yes "; },
        [&](int64_t code, const ErrorMessage&) { answers += Format("{0} ", code); });
    driver.Tap(button);
    // A second tap where the confirm button is, right after the first answer. It must add nothing:
    // a "yes " after "-199 " would fail the comparison.
    driver.TapAt(driver.Center("ConfirmButton"));
    driver.WaitForNo("ConfirmButton");
    EXPECT_EQ(answers, expected);
  }
}

TEST_F(NoticesTest, OnlyAConsentThatArrivesClosesItsAlert) {
  int32_t attempts = 0;
  alerts.AddAlert<GDPRAlert>(
      [&](Block<> succeed, FailBlock fail) { ++attempts == 1 ? fail(-1, {}) : succeed(); });
  driver.Tap("TermsButton");
  EXPECT_EQ(links.opened.size(), 1);
  // Escape must leave the alert open, or the tap on the button below would find nothing.
  driver.Key("Escape");
  driver.Tap("SignUpButton");
  driver.WaitForText(Translate("TQGC_GDPR_SIGN_UP_ERROR"));
  driver.Tap("SignUpButton");
  driver.WaitForNo("SignUpButton");
  EXPECT_EQ(attempts, 2);
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Alerts
