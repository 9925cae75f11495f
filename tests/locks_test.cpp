/*
 * Opens a page as a given kind of player, taps whatever is locked there, from top to bottom, and
 * compares the toasts that appear with the expected sentences. LockedThings finds the targets by
 * what is on the screen, not from a list, so a new lock without a sentence makes the test of its
 * page fail.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/testing/sight.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace app {
namespace {

using namespace engine;
using Tovaru::GameCore::Features::Notifications::NotificationsFeature;

bool ShowsLock(const Object& object) {
  const auto* image = object.Find<ui::Image>();
  return image && image->GetSprite() && image->GetSprite()->name == "icons/lock";
}

// Gives the control that a tap on the middle of the picture would reach. That also serves as the
// identity of a locked thing, since a lock and the button under it lead to the same control.
Object* ControlBelow(const Object* picture) {
  return sight::ControlOf(The<ui::Canvases>().ObjectAt(sight::AreaOf(*picture).Center()));
}

// Accepts null, which stands for a picture with no control below it.
bool HasPrice(const Object* control) {
  const auto* button = control ? control->Find<ui::Button>() : nullptr;
  return button && button->Meaning().effect == ui::TapEffect::Costs;
}

// All that is locked on the page, each once: whatever shows a lock, and what is switched off. What has a
// price says that.
std::vector<Object*> LockedThings() {
  std::vector<Object*> found;
  for (Object* each : sight::ActiveObjects()) {
    const bool isLocked = ShowsLock(*each) || (sight::IsControl(*each) && sight::IsSwitchedOff(*each));
    if (!isLocked || !sight::IsSeen(*each) || HasPrice(ControlBelow(each))) continue;
    // Compares the controls and not the objects: a switched-off button with a lock on it is found
    // twice by the loop but kept once, as whichever came first.
    if (std::ranges::count(found, ControlBelow(each), ControlBelow) == 0) found.push_back(each);
  }
  // The objects come in no promised order, while the expected words are listed as they are read on
  // the page.
  sight::SortAsRead(found);
  return found;
}

struct LockedPage {
  const char* name;
  TestPlayer player;
  std::vector<const char*> way;    // from the home page
  std::vector<const char*> words;  // from top to bottom, as the locks stand there
};

// GoogleTest finds this overload by itself and prints the name in its messages instead of the
// bytes of the struct.
void PrintTo(const LockedPage& page, std::ostream* out) { *out << page.name; }

// None of them is silent.
class LockedThingsOf : public testing::TestWithParam<LockedPage> {};

constexpr const char *kHeroes = "Find your first hero in a chest to unlock heroes",
                     *kClans = "Complete location 1 to unlock clans",
                     *kSlot = "Buy this slot with the button below it",
                     *kHero = "Look for this hero in chests", *kCard = "Buy cards to find this one";

// The name of a page becomes part of the test's name, so it has to be unique and made of letters
// and digits. A sentence is repeated as often as its lock appears: six cards need six entries.
INSTANTIATE_TEST_SUITE_P(
    ThatAPlayerSees, LockedThingsOf,
    testing::Values(
        LockedPage{"Home",
                   TestPlayer::Fresh,
                   {},
                   {"Complete location 1 to unlock the Battle Pass", "Complete location 1 to unlock quests",
                    "Complete location 1 and join a clan to unlock events",
                    "Unlock “Sharp eyes” in the castle to open the lab", "Complete location 1 to go on",
                    kHeroes, kClans}},
        LockedPage{"HomeWithoutAClan",
                   TestPlayer::Late,
                   {},
                   {"Join a clan to unlock events", "Complete location 3 to go on"}},
        LockedPage{"Shop", TestPlayer::Fresh, {"ShopTab"}, {"Complete location 1", kHeroes, kClans}},
        LockedPage{"Heroes",
                   TestPlayer::Late,
                   {"HeroesTab"},
                   {kSlot, kHero, "Look for this hero in the Battle Pass", kHero, kHero}},
        LockedPage{"Cards",
                   TestPlayer::Fresh,
                   {"CastleTab", "CardsButton"},
                   {kCard, kCard, kCard, kCard, kCard, kCard}}),
    [](const auto& each) { return each.param.name; });

TEST_P(LockedThingsOf, SayWhatOpensThem) {
  PlayedGame game({.player = GetParam().player});
  Driver& driver = *game.driver;
  game.WaitForHome();
  driver.Wait(1);
  for (const char* step : GetParam().way) {
    driver.Tap(step);
    driver.Wait(2);
  }
  const auto& toasts = The<NotificationsFeature>().Queue();
  std::vector<std::string> said;
  // The list is made once, before the first tap, so the taps must not rebuild the page.
  for (Object* thing : LockedThings()) {
    driver.TapAt(sight::AreaOf(*thing).Center());
    // A thing without a toast puts its path into the list, so the failed comparison names the
    // culprit.
    said.push_back(toasts.empty() ? thing->Path() + " is silent" : toasts.front().message);
    // The next tap has to find an empty queue, or it would read the message of this one.
    driver.WaitUntil([&] { return toasts.empty(); }, "the end of the toast");
  }
  // Checks number and order too: one lock more or less on the page fails, even if the other
  // sentences are right.
  EXPECT_THAT(said, testing::ElementsAreArray(GetParam().words));
}

}  // namespace
}  // namespace app
