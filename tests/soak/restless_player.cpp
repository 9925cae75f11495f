/*
 * Picks what to do next by dice and by what has been tapped before, and turns it into lines for
 * ScriptedGame. Play alternates bouts of random steps with aimed detours, a fight or a sample
 * screen, and goes home after each bout. For a tap, Look gathers the controls with their paths, a
 * liking gives them weights, and Choose draws one that a tap would really reach. The promise kept
 * for each path steers later draws towards what is less known. Lines passed through Do count as
 * steps, while waits, notes and changes of the servers do not.
 */
#include "tests/soak/restless_player.h"

#include "app/testing/screen_kinds.h"
#include "engine/core/format.h"
#include "engine/net/answers.h"
#include "engine/scene/templates.h"
#include "engine/testing/sight.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"
#include "tests/screens/sample.h"

namespace app {

using namespace engine;

namespace {

constexpr double kWayHome = 60, kLongestFight = 150;  // seconds
constexpr size_t kTrail = 6, kLives = 50;
constexpr float kFading = 0.8f;  // of a promise, with each tap that it is further away

struct Traits {
  bool takesTaps = false, isScreen = false;
};

// Asked of every component at every step, and casts are slow.
Traits TraitsOf(const Component& component) {
  // The answers are kept by type, so they may depend on nothing but a component's type.
  static std::unordered_map<const std::type_info*, Traits> known;
  const auto [at, isNew] = known.try_emplace(&typeid(component));
  if (isNew) at->second = {IsOneOf<ui::Selectable, ui::IPointerClick>(component), MakesAScreen(component)};
  return at->second;
}

bool FillsTheWindow(const Object& object) {
  const Rect window = sight::WindowArea(), covered = Intersection(sight::AreaOf(object), window);
  return covered.width * covered.height > 0.999f * window.width * window.height;
}

bool IsWriting() { return bool(The<ui::Pointers>().Focus()); }
std::string Words(Vec2 point) { return Format("{0} {1}", int32_t(point.x), int32_t(point.y)); }

}  // namespace

std::string RestlessPlayer::KindOf(uint64_t seed) {
  constexpr const char* kKinds[] = {"warrior", "new", "middling", "late", "member"};
  return kKinds[seed % std::size(kKinds)];
}

void RestlessPlayer::Play(int32_t count) {
  while (steps < count) {
    const double dice = random.BelowOne();
    if (dice < (ScriptedGame::IsInTutorial() ? 0.4 : 0.1)) {
      FightToTheEnd();
    } else if (dice > 0.4 && game.IsAtHome() && !ScriptedGame::IsInTutorial()) {
      OpenSample();
    }
    for (int32_t left = random.Range(20, 400); left > 0 && steps < count; --left) TakeStep();
    GoHome();
    game.Play(std::string(kSteps) + std::to_string(steps));
  }
}

void RestlessPlayer::Do(const std::string& line) {
  ++steps;
  game.Play(line);
}

void RestlessPlayer::TakeStep() {
  if (--stepsOfServers < 0) ChangeServers();
  const double dice = random.BelowOne();
  if (IsWriting() && dice < 0.6) {
    Write();
  } else if (dice < 0.80) {
    TapSomethingNew();
  } else if (dice < 0.84) {
    Do("key Escape");
  } else if (dice < 0.88) {
    Do("tap " + AnyPoint());
  } else if (dice < 0.93) {
    const std::string from = AnyPoint();
    Do("drag " + from + " " + AnyPoint());
  } else if (dice < 0.98) {
    const std::string where = AnyPoint();
    Do(Format("wheel {0} {1}", where, OneOf({-30, -8, -4, -4, 4, 30})));
  } else {
    Upset();
  }
  Pause();
}

// Often too short for a screen to come to rest.
void RestlessPlayer::Pause() {
  LetServersAnswer();
  const float length = random.Chance(0.002) ? 20 : OneOf({0.0f, 0.0f, 0.1f, 0.33f, 0.33f, 0.33f, 0.66f});
  if (length > 0) game.Play(Format("wait {0}", length));
}

std::string RestlessPlayer::AnyPoint() {
  const Rect window = sight::WindowArea();
  return Words({random.Range(0.0f, window.width - 1), random.Range(0.0f, window.height - 1)});
}

// ---- Tapping ----

void RestlessPlayer::Look(Object& object, std::string& path, std::vector<Control>& controls) {
  if (!object.IsSwitchedOn() || object.HasEnded()) return;
  // The path is one buffer for the whole walk: each call adds its own name and cuts it off again
  // at the end, so that siblings start from their parent's path.
  const size_t length = path.size();
  path += '/';
  path += object.Name();
  bool takesTaps = false;
  for (const auto& component : object.Components()) {
    const Traits traits = TraitsOf(*component);
    takesTaps |= traits.takesTaps;
    if (!traits.isScreen) continue;
    const std::string screen = object.Name() + " " + The<ComponentTypes>().Of(*component)->name;
    if (screens.insert(screen).second) game.Play(std::string(kSees) + screen);
  }
  if (takesTaps) controls.push_back({&object, path});
  for (const auto& child : object.Children()) Look(*child, path, controls);
  path.resize(length);
}

// Whether a control can be reached takes long to find out, so only those are asked that he would tap.
std::optional<RestlessPlayer::Control> RestlessPlayer::Choose(const Liking& liking) {
  std::vector<Control> controls;
  std::string path;
  for (const auto& scene : The<Scenes>().All()) {
    for (const auto& root : scene->Roots()) Look(*root, path, controls);
  }
  std::vector<float> weights;
  for (const Control& control : controls) weights.push_back(liking(control));
  // A control that is drawn loses its weight, so it is tried once, and the loop ends when no
  // weight is left.
  while (const std::optional<size_t> index = random.Weighted(weights)) {
    weights[*index] = 0;
    Control& control = controls[*index];
    const Rect shown = Intersection(sight::AreaOf(*control.object), sight::ClipOf(*control.object));
    if (shown.IsEmpty() || sight::IsSwitchedOff(*control.object)) continue;
    const Vec2 share =
        FillsTheWindow(*control.object) ? Vec2{random.Value(), random.Value()} : Vec2{0.5f, 0.5f};
    const Vec2 point = shown.Low() + shown.Size() * share;
    // Rounded down before the test, as the script holds whole numbers: the point that is tested is
    // then the one that is tapped.
    control.point = {std::floor(point.x), std::floor(point.y)};
    const std::vector<Object*> there = The<ui::Canvases>().ObjectsAt(control.point);
    if (!there.empty() && sight::ControlOf(there.front()) == control.object) return control;

    // Something else lies in front. If an object that fills the window is among what lies here,
    // the controls drawn beneath it are struck out as well, which spares them the slow test. A
    // control that the cover itself lies below keeps its weight, since the cover may be a part of
    // it.
    const auto cover = std::ranges::find_if(there, [](const Object* each) { return FillsTheWindow(*each); });
    if (cover == there.end()) continue;
    for (size_t i = 0; i < controls.size(); ++i) {
      if (weights[i] > 0 && !(*cover)->IsBelow(*controls[i].object) &&
          sight::IsDrawnAbove(**cover, *controls[i].object))
        weights[i] = 0;
    }
  }
  return std::nullopt;
}

bool RestlessPlayer::Tap(const Liking& liking) {
  const std::optional<Control> control = Choose(liking);
  if (control) Do("tap " + Words(control->point) + "  # " + control->path);
  return control.has_value();
}

void RestlessPlayer::TapSomethingNew() {
  const std::optional<Control> control = Choose([this](const Control& each) {
    // The cube favours what is new: promise 1 weighs about 1, 0.5 about 0.125 and 0 just 0.0005,
    // so what is worn out is still tapped now and then. A path not met before starts at 1.
    const float promise = memories[each.path].promise;
    return promise * promise * promise + 0.0005f;
  });
  if (!control) return game.Play("wait 0.66");

  // What lay on the way here takes on some of this one's promise, and loses what was not kept.
  Memory& memory = memories[control->path];
  // Goes back along the trail. A control on it is worth the greater of 1 / (1 + taps) and 0.8 of
  // the promise behind it. Any of them rises to that worth at once, but only the latest can fall,
  // by three tenths of the way. Say the latest has 3 taps and promise 0.9, and the new one
  // promises 0.2: the worth is max(0.25, 0.16) = 0.25, and the promise becomes 0.9 - 0.3 * 0.65 =
  // 0.705.
  float behind = memory.promise;
  for (auto earlier = trail.rbegin(); earlier != trail.rend(); ++earlier) {
    Memory& way = **earlier;
    const float worth = std::max(1.0f / float(1 + way.taps), behind * kFading);
    behind = way.promise = std::max(worth, Lerp(way.promise, worth, earlier == trail.rbegin() ? 0.3f : 0));
  }
  ++memory.taps;
  // The pointer stays good as the map grows: an unordered_map does not move its elements, and none
  // is erased here.
  trail.push_back(&memory);
  if (trail.size() > kTrail) trail.erase(trail.begin());

  const int32_t restarts = game.Restarts();
  const std::string where = Words(control->point), why = "  # " + control->path;
  Do(random.Chance(0.05) ? "hold " + where + OneOf({" 0.1", " 0.1", " 1.5"}) + why : "tap " + where + why);
  while (random.Chance(0.08)) Do("tap " + where + why);
  if (game.Restarts() == restarts) return;
  // A control that restarts the game is left with the least weight there is, and the trail is
  // dropped so that nothing before it gains or loses by what comes after the start.
  memory = {.taps = 1000, .promise = 0};  // starts take long
  trail.clear();
}

bool RestlessPlayer::TapOneOf(std::initializer_list<std::string_view> ends) {
  return Tap([&](const Control& control) {
    return float(
        std::ranges::any_of(ends, [&](std::string_view end) { return control.path.ends_with(end); }));
  });
}

// ---- All else ----

void RestlessPlayer::Write() {
  if (random.Chance(0.35))
    return Do(std::string("key ") +
              OneOf({"Return", "Return", "Return", "Backspace", "Delete", "Left", "Home", "Up"}));
  std::string text = OneOf({"Sir Restless",
                            "Knights",
                            "a",
                            " ",
                            "0",
                            "-1",
                            "99999999999999999999",
                            "1e309",
                            "{0}",
                            "{",
                            "%s%n",
                            "<b><size=900>",
                            "</color>",
                            "<sprite=7>",
                            "'; DROP TABLE players;--",
                            "\"\\",
                            "../..",
                            "a&b=c#d",
                            "Привет, мир",
                            "漢字",
                            "שלום",
                            "😀👍🏽",
                            "e\u0301\u200D",
                            ":smile:",
                            "@Ann ",
                            "one\ntwo\t",
                            "http://a.b/c",
                            "WELCOME",
                            "TREASURY",
                            "SIR-KNIGHT",
                            "FOUR-LEAVES"});
  if (knowsDebugCode && random.Chance(0.02)) text = "WORKSHOP";
  for (int32_t doublings = random.Chance(0.1) ? random.Range(1, 8) : 0; doublings > 0; --doublings)
    text += text;
  // Written as Json, a text with a line break or quotes still takes one line of the script.
  Do("write " + Json(text).Write());
}

void RestlessPlayer::Upset() {
  const double dice = random.BelowOne();
  if (dice < 0.25) {
    Do(std::string("resize ") +
       OneOf({"720 1280", "720 1280", "720 1280", "540 1200", "1280 720", "320 320", "900 901"}));
  } else if (dice < 0.45) {
    Do(std::string("language ") + OneOf({"en", "ru"}));
  } else {
    const double length = OneOf({5.0, 5 * kMinute, kHour, 3 * kHour, 9 * kHour, 26 * kHour, 8 * kDay});
    Do(Format("{0} {1}", dice < 0.94 ? "away" : "restart", int32_t(length)));
  }
}

void RestlessPlayer::ChangeServers() {
  // Bad servers always turn well here, while good ones stay well 3 times in 10. So two bad spells
  // never follow each other directly, and one call is enough for OpenSample to have them well.
  areServersWell = !areServersWell || random.Chance(0.3);
  stepsOfServers = areServersWell ? random.Range(5, 200) : random.Range(2, 60);
  game.Play(std::string("servers ") +
            (areServersWell ? "well" : OneOf({"slow", "slow", "slow", "down", "broken", "refusing"})));
}

// In any order; some wait until the game has given up on them.
void RestlessPlayer::LetServersAnswer() {
  // One answer is let through with a chance of 1 in 4, then the next; at the first miss the rest
  // stay held until a later call.
  while (const auto held = int32_t(The<Answers>().Held(""))) {
    if (!random.Chance(0.25)) return;
    game.Play(Format("answer {0}", random.Range(0, held)));
  }
}

// ---- With an aim ----

// Or he would never see what a victory brings, nor the later lessons.
void RestlessPlayer::FightToTheEnd() {
  game.Play("# fights");
  TapOneOf({"/Home/Page/Battle", "/Target"});
  game.Play("wait 2");
  for (const double end = game.Seconds() + kLongestFight; game.Seconds() < end; game.Play("wait 3")) {
    LetServersAnswer();
    if (TapOneOf({"/Target", "/Row/Buy"})) continue;
    // Over when the battle screen is gone or shows its end. That also covers a battle that has not
    // begun.
    if (!game.Driver().Find("BattleScreen") || game.Driver().Find("EndBattle")) return;
  }
}

// Or he would never see what comes once in weeks, or only in other games. Each life opens others.
void RestlessPlayer::OpenSample() {
  if (!areServersWell) ChangeServers();
  // Starts at the seed and goes on by 50, wrapping round at the end: seed 3 takes samples 3, 53,
  // 103. Neighbouring seeds thus open different ones.
  const auto sample = std::next(AllSamples().begin(), nextSample % AllSamples().size());
  nextSample += kLives;
  // These wait for work that nobody would end, or for another version of the game.
  const std::string& screen = sample->second.screen;
  if (screen.starts_with("loading/") || sample->first == "panels.Languages") return;
  if (screen != "alerts/consent" && screen != "alerts/app_update") game.Play("open " + sample->first);
}

// As somebody would who has played for a while: by the back key, and the buttons that lead out.
void RestlessPlayer::GoHome() {
  game.Play("# goes home");
  const double end = game.Seconds() + kWayHome;
  // The buttons that lead out come first, then the back key. When none of them is found on every
  // fourth try, it is a closing button, or failing that whatever can be tapped, so that a screen
  // deaf to the back key does not hold him.
  for (int32_t tries = 0; !game.IsAtHome() && game.Seconds() < end; ++tries) {
    if (game.WaitsForServers()) game.Play("servers well");
    const bool hasTapped = TapOneOf({"/Target", "/GiveUp", "/EndBattle/Stage/Next", "/BattleTab"});
    if (!hasTapped && tries % 4 == 3) {
      if (!TapOneOf({"/Cancel", "/Exit", "/Close", "/Back", "/Ok", "/Take", "/Skip"}))
        Tap([](const Control&) { return 1.0f; });
      game.Play("wait 0.66");  // or his next key would come before the page is free, and ask him to leave
    } else if (!hasTapped) {
      Do("key Escape");
    }
    LetServersAnswer();
    game.Play("wait 0.33");
  }
  // Throws unless he has arrived, so running out of time above fails the run.
  game.Play("expect home");
}

bool RestlessPlayer::OpenStore() {
  TapOneOf({"/ShopTab"});
  // Up to 30 looks, about 10 game seconds: taps a pack if one is in reach, or else scrolls on to
  // find one.
  for (int32_t tries = 0; tries < 30; ++tries) {
    game.Play("wait 0.33");
    if (game.Driver().Find("LocalStore")) return true;
    const bool hasTapped = Tap([](const Control& control) {
      auto isIn = [&](const char* part) { return control.path.find(part) != std::string::npos; };
      return float(isIn("/Crystals/Items/") || isIn("/Content/Offers/"));
    });
    if (!hasTapped) Do(Format("wheel {0} -6", Words(sight::WindowArea().Center())));
  }
  return false;
}

void RestlessPlayer::Pay() { TapOneOf({"/LocalStore/Panel/Answers/Buy"}); }

}  // namespace app
