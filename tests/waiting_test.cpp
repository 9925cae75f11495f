// A player stays on a page while time passes: hours, days and the end of what he has begun. What he sees then
// is what he finds when he comes back to it.
#include <gmock/gmock.h>

#include <regex>

#include "app/testing/running_offers.h"
#include "engine/testing/sight.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/speed/battle_speed_info.h"

namespace app {
namespace {

using engine::The;
using namespace Tovaru::Game;

struct Page {
  const char* name;               // the end of its path, or of the part without what waits for him at home
  std::vector<const char*> taps;  // from home
  TestPlayer player = TestPlayer::Late;
};

void PrintTo(const Page& page, std::ostream* out) { *out << page.name; }

class WaitingTest : public testing::TestWithParam<Page> {
 protected:
  using Picture = std::set<std::string>;

  void GoHome() {
    for (int tries = 0; tries < 40 && !game.driver->CanTap("Home/Page/TabBar/Tabs/CastleTab"); ++tries) {
      const char* ways[] = {"BattleTab", "Alert/Panel/Answers/Take"};
      const auto way = std::ranges::find_if(ways, [this](auto* each) { return game.driver->CanTap(each); });
      way == std::end(ways) ? game.driver->Key("Escape") : game.driver->Tap(*way);
      game.driver->Wait(0.7f);
    }
    game.WaitForHome();
  }

  void Enter() {
    GoHome();
    for (const char* tap : GetParam().taps) game.driver->Tap(tap);
    game.driver->Wait(3);
  }

  // What ends by itself, at some time in the next hours.
  void BeginThings() {
    The<RewardsManager>().TakeReward(
        TemporaryHeroReward("paladin", 1, 7200, TypeOfCrystalsCoefficient::TemporaryHero, 0));
    The<GoldBonusState>().time = 3 * kHour;
    The<BattleSpeedInfo>().AddTimeValue(45 * kMinute);
    RunOffers({"starter", "wizard", "treasure"});
  }

  Picture Look() const {
    // The time that is left goes on by some seconds.
    static const std::regex times(R"(\d+:\d\d(:\d\d)?|\d+ (d|h|min|s)\b( \d+ (h|min|s)\b)?)");
    const engine::Object& page = game.driver->Get(GetParam().name);
    Picture seen;
    for (const engine::Object* each : engine::sight::ActiveObjects()) {
      if (!each->IsBelow(page)) continue;
      std::string line = each->Path();
      const auto* control = each->Find<engine::ui::Selectable>();
      if (control && !control->IsInteractable()) line += " is off";
      if (const auto* text = each->Find<engine::ui::IShowsText>())
        line += ": " + std::regex_replace(text->ShownText(), times, "TIME");
      seen.insert(line);
    }
    return seen;
  }

  static std::vector<std::string> Compare(const Picture& stayed, const Picture& found) {
    std::vector<std::string> changes;
    std::ranges::set_symmetric_difference(stayed, found, std::back_inserter(changes));
    return changes;
  }

  PlayedGame game{{.player = GetParam().player, .beforeStart = SkipPictures}};
};

TEST_P(WaitingTest, IsTheSameWhenHeComesBack) {
  GoHome();
  for (int visit = 0; visit < 30; ++visit) {
    if (visit % 6 == 0) BeginThings();
    Enter();
    The<engine::WallClock>().Advance(std::array{7.0, 1.3, 26.0}[size_t(visit) % 3] * kHour);
    game.driver->Skip(70);
    const Picture stayed = Look();
    Enter();
    ASSERT_THAT(Compare(stayed, Look()), testing::IsEmpty()) << "in visit " << visit;
  }
}

INSTANTIATE_TEST_SUITE_P(
    Pages, WaitingTest,
    testing::Values(Page{"Home/Page", {"HeroesTab", "BattleTab"}},
                    Page{"Home/Page", {"CastleTab", "BattleTab"}, TestPlayer::PastTutorial},
                    Page{"Mining/Page/Sheet", {"Home/Page/Mine"}}, Page{"Quests/Fader/Page", {"QuestButton"}},
                    Page{"GlobalBonuses/Panel", {"Home/Page/Left/Bonuses"}},
                    Page{"KeysAlert/Panel", {"KeysStorage/InfoButton"}},
                    Page{"HellMode/Container", {"Home/Page/HellMode"}}, Page{"Castle/Page", {"CastleTab"}},
                    Page{"Castle/Page", {"CastleTab", "LabTab/Button"}}, Page{"Heroes/Page", {"HeroesTab"}},
                    Page{"Shop/Page/Scroll", {"ShopTab"}}));

}  // namespace
}  // namespace app
