/*
 * Plays life after life of one player on the same data folder, and lets each new life check what
 * the lives before it had paid for. A life runs in a child process, which dies by SIGKILL at a
 * counted step of writing to disk or at the end of its play; the parent judges by how it ended.
 * The data and the witness's journal outlive the child, so the comparison comes right after a
 * start, before anything more is bought. One last life goes unkilled and has to end by itself.
 */
#include "tests/soak/kills.h"

#include <sys/wait.h>

#include <csignal>
#include <cstdio>
#include <filesystem>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/platform/store.h"
#include "tests/disk/disk_steps.h"
#include "tests/soak/child.h"
#include "tests/soak/restless_player.h"
#include "tests/soak/witness.h"

namespace app {

using namespace engine;

namespace {

// SurvivesKills casts the index of a drawn share to this, so the order has to match its shares.
// Never has no share and is set for the last life.
enum class Moment : int32_t { Start, Anywhere, Save, Purchase, Deal, Never };

// What he buys beside the store's packs, or is given once: a screen, and the buttons on it.
struct Deal {
  const char* sample;
  std::vector<std::string_view> buttons;
  const char* text = nullptr;  // to write after the first
};
const Deal kDeals[] = {
    {"shop.ShopGoldMadness", {"/Gold/Items/Card1/Price"}},
    {"shop.ShopChests", {"/Chests/Card3/Price"}},
    {"shop.ShopChests", {"/Keys/Items/Card1/Price"}},
    {"shop.ShopChests", {"/Speed/Items/Item2/Price"}},
    {"shop.Roulette", {"/Buttons/Paid", "/ConfirmPanel/Panel/Answers/Price", "/Buttons/Stop"}},
    {"passes.StageSkip", {"/Answers/PurchaseButton"}},
    {"passes.Pass", {"/Buttons/PurchaseButton", "/LocalStore/Panel/Answers/Buy"}},
    {"versus.VersusResults", {"/Ended/Take"}},
    {"panels.Coupon", {"/Entry/Input", "/ApplyButton"}, "WELCOME"},
    {"panels.Coupon", {"/Entry/Input", "/ApplyButton"}, "TREASURY"}};

struct Run {
  std::string player, script, data, journal;
  uint64_t seed = 0;
  Moment moment = Moment::Never;
};

void ExpectAllThatWasPaid(ScriptedGame& game) {
  auto isSettled = [] { return The<Witness>().HasSeenTheSave() && The<Store>().Open().empty(); };
  for (const double end = game.Seconds() + 30; !isSettled(); game.Play("wait 0.1")) {
    if (game.Seconds() > end)
      throw std::runtime_error("The game does not start, or leaves a purchase open. On the screen: " +
                               Join(game.Driver().Texts(), " | "));
  }
  // Compared once the store has nothing open, so a purchase still on its way is not taken for a
  // loss. More granted than paid fails as well: that would be a purchase given twice.
  const Witness& witness = The<Witness>();
  if (witness.Granted() != witness.Paid())
    throw std::runtime_error(
        Format("{0} purchases were paid, and {1} are there", witness.Paid(), witness.Granted()));
}

void Buy(ScriptedGame& game, RestlessPlayer& player, std::optional<int32_t> stepsToTheKill) {
  if (ScriptedGame::IsInTutorial()) return;
  player.GoHome();
  if (!player.OpenStore()) return;
  // Starts counting with the store's window already open, so that the steps are spent on the
  // payment. With 0 the very first step kills; with 3 three pass and the fourth does.
  if (stepsToTheKill) disk::KillAfter(*stepsToTheKill);
  player.Pay();
  game.Play("wait 1");
}

void Trade(ScriptedGame& game, RestlessPlayer& player, Random& random) {
  if (ScriptedGame::IsInTutorial()) return;
  const Deal& deal = kDeals[random.Range(0, int32_t(std::size(kDeals)))];
  player.GoHome();
  game.Play(std::string("open ") + deal.sample);
  game.Play("away 5");  // and so it is saved
  // Noted after the save and before the countdown, so that the countdown cannot cut the note
  // short.
  The<Witness>().NoteDeal();
  disk::KillAfter(random.Range(0, 20));
  for (const std::string_view button : deal.buttons) {
    for (int32_t tries = 0; tries < 5 && !player.TapOneOf({button}); ++tries) {
      game.Play("wheel 360 640 -4");
      game.Play("wait 0.33");
    }
    if (deal.text && button == deal.buttons[0]) game.Play("write " + Json(deal.text).Write());
    game.Play("wait 0.33");
  }
  game.Play("away 60");  // and saved again, if he lives
}

void PlayUntilKilled(const Run& run) {
  Random random(run.seed);
  // The witness has to be there before the game starts, and so has the countdown if the start
  // itself is to be cut short.
  ScriptedGame game({.script = run.script, .data = run.data, .beforeStart = [&] {
                       Context::Current().Put(std::make_unique<Witness>(run.journal));
                       if (run.moment == Moment::Start) disk::KillAfter(random.Range(0, 30));
                     }});
  game.Play(Format("begin {0} {1}", run.player, run.seed));
  ExpectAllThatWasPaid(game);
  The<Witness>().CheckDeal();
  RestlessPlayer player(game, run.seed);
  player.KeepOutOfDebugMode();  // where he could throw his progress away
  if (run.moment == Moment::Never) return player.Play(1);

  if (random.Chance(0.5)) Buy(game, player, {});
  for (int32_t left = random.Range(0, 60); left > 0; --left) player.TakeStep();
  if (run.moment == Moment::Purchase) Buy(game, player, random.Range(0, 20));
  if (run.moment == Moment::Deal) Trade(game, player, random);
  if (run.moment == Moment::Save) {
    disk::KillAfter(random.Range(0, 8));
    game.Play("away 60");
  }
  // Ends Anywhere as planned, and the others when fewer steps were taken than their countdown had.
  raise(SIGKILL);
}

}  // namespace

bool SurvivesKills(uint64_t seed, int32_t kills, const std::string& scripts) {
  const TemporaryFolder data;
  Run run{.player = RestlessPlayer::KindOf(seed),
          .script = Format("{0}kills_{1}.txt", scripts, seed),
          .data = data.Path(),
          .journal = Format("{0}kills_{1}.journal", scripts, seed)};
  // Entries of an earlier run would count as paid, while the data folder starts out empty.
  std::filesystem::remove(run.journal);
  Random random(seed);
  for (int32_t done = 0; done <= kills; ++done) {
    run.seed = seed * 1000 + uint64_t(done);
    const float shares[] = {2, 1, 2, 5, 4};
    run.moment = done == kills ? Moment::Never : Moment(*random.Weighted(shares));
    const int status = RunInChild([&] { PlayUntilKilled(run); });
    // Any other signal is a failure too, such as SIGSEGV from a crash or SIGALRM from a game that
    // hangs.
    if (done == kills ? status == 0 : WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) continue;
    std::printf("FAILED after %d kills, in %s. This repeats it: ./check soak --seed %d --kills %d\n", done,
                run.script.c_str(), int(seed), kills);
    return false;
  }
  auto count = [&](const char* what) { return Split(ReadFile(run.journal).value_or(""), what).size() - 1; };
  std::printf("ok seed %d, killed %d times, with %zu purchases in the store and %zu others\n", int(seed),
              kills, count("paid "), count("deal "));
  return true;
}

}  // namespace app
