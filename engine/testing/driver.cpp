/*
 * Plays a program by sending input to its window and stepping frames. A tap by name or text looks
 * up the matching objects, lets Aim step until one of them can be hit at a steady point, then
 * sends the press and the release with steps after each. Objects are looked up anew whenever they
 * are needed, because any step may move or destroy them. The last pressed point stays in finger,
 * which Release and TapTwice use again. What cannot be done is thrown as a std::runtime_error that
 * tells what is on the screen or in the way.
 */
#include "engine/testing/driver.h"

#include "engine/core/clock.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/missed_terms.h"
#include "engine/testing/screen_faults.h"
#include "engine/testing/sight.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"

namespace engine {

namespace {

// 3 seconds at the 60 frames a second that Wait counts with.
constexpr int kPatience = 180;  // frames that a player waits for what he wants to tap

std::runtime_error Cannot(const std::string& what) { return std::runtime_error(what); }
std::string Quoted(const std::string& text) { return "\"" + text + "\""; }

// One part of a name: "Row" or "Row[2]".
struct NamePart {
  std::string name;
  std::optional<int32_t> number;
};

// "Page/Row[2]" becomes {Page, no number} and {Row, 2}. Brackets that hold no number, as in
// "Row[x]", stay a part of the name.
std::vector<NamePart> PartsOf(const std::string& name) {
  std::vector<NamePart> parts;
  for (const std::string& part : Split(name, "/")) {
    const size_t open = part.ends_with(']') ? part.rfind('[') : part.npos;
    // For "Row[2]" open is 3 and the size 6, so this cuts 6 - 3 - 2 = 1 character from position 4:
    // "2".
    const auto number = open == part.npos
                            ? std::nullopt
                            : ParseNumber<int32_t>(part.substr(open + 1, part.size() - open - 2));
    parts.push_back({number ? part.substr(0, open) : part, number});
  }
  return parts;
}

// Counts from 0. Among the siblings Row, Title, Row, Row the last has two namesakes before it and
// so is number 2.
int32_t NumberAmongNamesakes(const Object& object) {
  // A list holds just some of its rows, so the place among the siblings would not tell which item
  // a row shows.
  if (const auto* row = object.Find<ui::ListRow>()) return row->Index();
  const auto& siblings = object.Parent() ? object.Parent()->Children() : object.GetScene()->Roots();
  // Siblings that are switched off do not count, so hiding one renumbers those after it.
  auto isNamesake = [&](auto& each) { return each->IsSwitchedOn() && each->Name() == object.Name(); };
  return int32_t(
      std::count_if(siblings.begin(), siblings.begin() + ptrdiff_t(object.SiblingIndex()), isNamesake));
}

// Compares from the last part upwards, one parent for each part. Screen/Popup/Ok answers to "Ok"
// and "Popup/Ok", but not to "Screen/Ok", since no level may be left out. A name longer than the
// path fails when the parents run out.
bool IsNamed(const Object* object, std::span<const NamePart> parts) {
  for (size_t i = parts.size(); i-- > 0; object = object->Parent()) {
    if (!object || object->Name() != parts[i].name) return false;
    if (parts[i].number && NumberAmongNamesakes(*object) != *parts[i].number) return false;
  }
  return true;
}

// Keeps those that are better, unless none is.
void Prefer(std::vector<Object*>& objects, const std::function<bool(const Object&)>& isBetter) {
  // With one or none there is nothing to choose, and isBetter is not asked.
  if (objects.size() < 2) return;
  std::vector<Object*> better = objects;
  std::erase_if(better, [&](Object* each) { return !isBetter(*each); });
  if (!better.empty()) objects = std::move(better);
}

// Empty when exactly one was found; callers throw it for none or for several.
std::string WhyNotOne(const std::vector<Object*>& found, const std::string& what) {
  if (found.empty()) return "There is no " + what + " on the screen";
  std::string paths;
  for (const Object* each : found) paths += " | " + each->Path();
  return found.size() == 1 ? "" : "It is not clear which " + what + " is meant:" + paths;
}

std::string TextOf(const Object& object) {
  const auto* text = object.Find<ui::IShowsText>();
  return text ? text->ShownText() : "";
}

// An empty part is found in every text, so SeenTexts("") gives all that can be read. Objects
// without text, or with an empty one, are left out even then.
std::vector<Object*> SeenTexts(const std::string& part) {
  std::vector<Object*> found = sight::ActiveObjects();
  std::erase_if(found, [&](Object* each) {
    const std::string text = TextOf(*each);
    return text.empty() || text.find(part) == text.npos || !sight::IsSeen(*each);
  });
  return found;
}

// A list only has the rows near its window.
void BringRow(std::span<const NamePart> parts) {
  std::vector<NamePart> anyRow(parts.begin(), parts.end());
  // The last part must have a number, or value() throws; ScrollTo sees to that. Taking the number
  // off lets any row that is there already lead to its list.
  const int32_t index = std::exchange(anyRow.back().number, {}).value();
  for (Object* object : sight::ActiveObjects()) {
    if (!IsNamed(object, anyRow) || !object->Find<ui::ListRow>() || !sight::IsSeen(*object)) continue;
    auto* list = object->FindAbove<ui::RecyclingList>();
    // A list too short for the index is passed over, and the search goes on with the next match.
    if (list && index < list->Count()) return list->ScrollTo(index, 0, 0.5f);
  }
}

}  // namespace

// log refers either to the given watch, which must then outlive the driver, or to the driver's
// own, which listens only in that case.
Driver::Driver(Program& program, LogWatch* earlier) : program(program), log(earlier ? *earlier : own) {
  if (!earlier) own.Listen();
  // These are shared through The<>, so terms missed before this driver would otherwise still be
  // among them.
  The<MissedTerms>().keys.clear();
}

// ---- Waiting ----

void Driver::Step(int frames) {
  for (int i = 0; i < frames; ++i) program.Step();
}

// Rounds up: Wait(0.01) is 0.6 of a frame and steps one.
void Driver::Wait(float seconds) { Step(int(std::ceil(seconds * 60))); }

// Splits the time into equal frames, none above the longest allowed, so that they add up to the
// seconds asked for instead of overshooting. Zero seconds step no frame, and nothing is divided.
void Driver::Skip(double seconds) {
  const auto frames = int64_t(std::ceil(seconds / Clock::kLongestFrame));
  for (int64_t i = 0; i < frames; ++i) program.Step(float(seconds / double(frames)));
}

// Asks before each step, so what holds already costs no frame. The default limit of 20 allows 1200
// steps and 1201 looks; a limit of 0 is a single look.
void Driver::WaitUntil(const std::function<bool()>& condition, const std::string& what, float limit) {
  for (int left = int(limit * 60); !condition(); --left) {
    if (left <= 0) throw Cannot("Waited in vain for " + what + ". On the screen: " + Join(Texts(), " | "));
    Step();
  }
}

void Driver::WaitFor(const std::string& name, float limit) {
  WaitUntil([&] { return Sees(name); }, Quoted(name), limit);
}

// Being covered or out of sight is enough; the object need not be destroyed. What was never there
// passes at once.
void Driver::WaitForNo(const std::string& name, float limit) {
  WaitUntil([&] { return !Sees(name); }, Quoted(name) + " to go", limit);
}

void Driver::WaitForText(const std::string& text, float limit) {
  WaitUntil([&] { return SeesText(text); }, "the text " + Quoted(text), limit);
}

void Driver::WaitForNoText(const std::string& text, float limit) {
  WaitUntil([&] { return !SeesText(text); }, "the text " + Quoted(text) + " to go", limit);
}

// ---- Finding ----

std::vector<Object*> Driver::FindAll(const std::string& name) const {
  const std::vector<NamePart> parts = PartsOf(name);
  std::vector<Object*> found = sight::ActiveObjects();
  std::erase_if(found, [&](Object* each) { return !IsNamed(each, parts); });
  return found;
}

// Unlike Get it never complains about several: it takes the first seen one, or the first of all
// when none is seen.
Object* Driver::Find(const std::string& name) const {
  std::vector<Object*> found = FindAll(name);
  Prefer(found, sight::IsSeen);
  return found.empty() ? nullptr : found.front();
}

// An object out of sight is returned too if it is the only one of that name. Several that are seen
// still count as unclear.
Object& Driver::Get(const std::string& name) const {
  std::vector<Object*> found = FindAll(name);
  Prefer(found, sight::IsSeen);
  if (found.size() != 1) throw Cannot(WhyNotOne(found, Quoted(name)));
  return *found.front();
}

bool Driver::Sees(const std::string& name) const {
  const std::vector<Object*> found = FindAll(name);
  return std::any_of(found.begin(), found.end(), [](Object* each) { return sight::IsSeen(*each); });
}

bool Driver::SeesText(const std::string& text) const { return !SeenTexts(text).empty(); }

// Looks at the present frame only and does not wait as Aim does. What matters is the control that
// lies at the point, which need not be the named object itself; a point with no control there is
// also returned.
std::optional<Vec2> Driver::PointToTap(const std::string& name) const {
  for (const Object* each : FindAll(name)) {
    const auto point = sight::PointToTap(*each);
    const Object* control = point ? sight::ControlOf(The<ui::Canvases>().ObjectAt(*point)) : nullptr;
    if (point && !(control && sight::IsSwitchedOff(*control))) return point;
  }
  return {};
}

Vec2 Driver::Center(const std::string& name) const { return sight::AreaOf(Get(name)).Center(); }

// ---- Touching ----

// A player aims at what has arrived, and looks before he taps what is new there. He gives up on what never
// rests.
Vec2 Driver::Aim(const Finder& find, const std::string& what) {
  std::optional<Vec2> last;
  // The step stands in the loop's head, so continue also costs a frame. The search is repeated in
  // each round, since a step may have destroyed what was found.
  for (int resting = 0, left = kPatience;; --left, Step()) {
    std::vector<Object*> found = find();
    // Each of these narrows the choice only if something is left: first to what can be tapped,
    // then to controls, then to what belongs to one. A button and its label of the same name thus
    // come down to the button.
    Prefer(found, [](const Object& each) { return sight::PointToTap(each).has_value(); });
    Prefer(found, sight::IsControl);
    Prefer(found, [](const Object& each) { return sight::ControlOf(const_cast<Object*>(&each)) != nullptr; });
    const auto point = found.size() == 1 ? sight::PointToTap(*found[0]) : std::nullopt;
    const Object* control = point ? sight::ControlOf(The<ui::Canvases>().ObjectAt(*point)) : nullptr;
    const bool isOff = control && sight::IsSwitchedOff(*control);
    const bool isNew = point && The<ui::Pointers>().WouldIgnoreTap(*point);
    // Counts the frames in which the point stayed exactly the same. It has to match twice in a
    // row, so at least two steps pass before a tap. A point where a tap would still be ignored
    // starts the count again.
    resting = point && point == last && !isNew ? resting + 1 : 0;
    last = point;
    // Once patience has run out, a point that is still moving is taken as it is. One that is
    // switched off never is.
    if (point && !isOff && (resting >= 2 || left <= 0)) return *point;
    if (left > 0) continue;
    if (found.empty()) throw Cannot(WhyNotOne(found, what) + ": " + Join(Texts(), " | "));
    if (found.size() != 1) throw Cannot(WhyNotOne(found, what));
    // Here exactly one object was found, and either it has no point to tap or the control there is
    // off.
    throw Cannot(what +
                 " cannot be tapped: " + (isOff ? "it is switched off" : sight::WhyOutOfReach(*found[0])));
  }
}

void Driver::Tap(const std::string& name) {
  Press(name);
  Release();
}

void Driver::TapTwice(const std::string& name) {
  Tap(name);
  // Does not aim again: finger still holds the point of the first tap.
  TapAt(finger);
}

void Driver::TapText(const std::string& text) {
  auto find = [&] {
    std::vector<Object*> found = SeenTexts(text);
    // With "On" and "Only" both on the screen, "On" means the first. Aim calls this anew in each
    // round, so the whole text wins as soon as it appears.
    Prefer(found, [&](const Object& each) { return TextOf(each) == text; });
    return found;
  };
  TapAt(Aim(find, "text " + Quoted(text)));
}

void Driver::Press(const std::string& name) {
  PressAt(Aim([&] { return FindAll(name); }, Quoted(name)));
}

void Driver::Hold(const std::string& name, float seconds) {
  Press(name);
  Wait(seconds);
  Release();
}

void Driver::Release() {
  The<Window>().Send({InputKind::PointerUp, 0, finger});
  Step();
}

void Driver::TapAt(Vec2 point) {
  PressAt(point);
  Release();
}

void Driver::PressAt(Vec2 point) {
  // Release lifts the finger here, even if the object has moved away since.
  finger = point;
  The<Window>().Send({InputKind::PointerDown, 0, point});
  Step(2);
}

// With 10 frames from x 0 to 100 the moves go to 10, 20 and so on up to exactly 100. With 0 frames
// there is no move between press and release. finger is left alone.
void Driver::Drag(Vec2 from, Vec2 to, int frames) {
  The<Window>().Send({InputKind::PointerDown, 0, from});
  Step();
  for (int i = 1; i <= frames; ++i) {
    The<Window>().Send({InputKind::PointerMove, 0, Lerp(from, to, float(i) / float(frames))});
    Step();
  }
  The<Window>().Send({InputKind::PointerUp, 0, to});
  Step();
}

void Driver::Drag(const std::string& name, Vec2 way, int frames) {
  // Center goes through Get and does not wait, so the object must be there already and its name
  // clear.
  const Vec2 from = Center(name);
  Drag(from, from + way, frames);
}

void Driver::Wheel(const std::string& name, float notches) {
  The<Window>().Send({InputKind::Wheel, 0, Center(name), {0, notches}});
  Step();
}

void Driver::ScrollTo(const std::string& name) {
  const std::vector<NamePart> parts = PartsOf(name);
  // Goes from the outermost part inwards: for "Row[40]/Slot[2]" the row has to be there before a
  // Slot can be looked for inside it. The prefix given to BringRow ends with the numbered part, as
  // it requires.
  for (size_t i = 0; i < parts.size(); ++i) {
    if (!parts[i].number) continue;
    BringRow(std::span(parts).first(i + 1));
    Step(2);
  }
  const Object& object = Get(name);
  // Starts at the parent, so a scroll view is not asked to scroll to itself. Nested views are each
  // scrolled, the innermost first.
  for (const Object* at = object.Parent(); at; at = at->Parent()) {
    if (auto* scroll = at->Find<ui::ScrollView>()) scroll->ScrollTo(object, 0, 0.5f);
  }
  Step(2);
}

void Driver::Resize(int width, int height) {
  The<Window>().Resize(width, height);
  Step(2);
}

// ---- The keyboard ----

void Driver::Type(const std::string& name, const std::string& text) {
  Tap(name);
  Type(text);
}

void Driver::Type(const std::string& text) {
  if (!The<ui::Pointers>().Focus()) throw Cannot("No field has the focus");
  InputEvent event{InputKind::Text};
  event.text = text;
  The<Window>().Send(event);
  Step();
}

void Driver::Key(const std::string& key) {
  // Down and up fall into separate frames, so the program sees the key held for one.
  for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
    InputEvent event{kind};
    event.key = key;
    The<Window>().Send(event);
    Step();
  }
}

// ---- Reading ----

std::string Driver::Text(const std::string& name) const {
  const auto* text = Get(name).FindBelow<ui::IShowsText>();
  if (!text) throw Cannot(Quoted(name) + " shows no text");
  return text->ShownText();
}

std::vector<std::string> Driver::Texts() const {
  std::vector<Object*> found = SeenTexts("");
  sight::SortAsRead(found);
  std::vector<std::string> texts;
  for (const Object* each : found) texts.push_back(TextOf(*each));
  return texts;
}

std::vector<std::string> Driver::Tappable() const {
  std::vector<Object*> found = sight::ActiveObjects();
  std::erase_if(found, [](Object* each) {
    return !sight::IsControl(*each) || sight::IsSwitchedOff(*each) || !sight::PointToTap(*each);
  });
  sight::SortAsRead(found);
  std::vector<std::string> paths;
  for (const Object* each : found) paths.push_back(each->Path());
  return paths;
}

std::vector<std::string> Driver::Faults() const { return FindScreenFaults(); }

void Driver::SaveScreenshot(const std::string& path) {
  WriteFileSafely(path, The<Window>().Screenshot().ToPng(), {.flush = false});
}

// Compares the mean colours of cells of 16 by 16 pixels. Changes within a cell cancel out when its
// mean stays the same, which is why a small shift counts for little. Alpha is left out, and
// pictures of different sizes differ fully.
double Driver::Difference(const Pixels& a, const Pixels& b) {
  if (a.width != b.width || a.height != b.height) return 1;
  constexpr int kCell = 16;
  double sum = 0;
  int cells = 0;
  for (int y = 0; y < a.height; y += kCell) {
    for (int x = 0; x < a.width; x += kCell, ++cells) {
      double means[2][3] = {};
      int count = 0;
      for (int j = y; j < std::min(a.height, y + kCell); ++j) {
        for (int i = x; i < std::min(a.width, x + kCell); ++i, ++count) {
          for (int c = 0; c < 3; ++c) {
            // Binds as ((pixel >> (8 * c)) & 255): for 0xFF112233 and c = 1 that is 0x22.
            means[0][c] += double(a.At(i, j) >> 8 * c & 255);
            means[1][c] += double(b.At(i, j) >> 8 * c & 255);
          }
        }
      }
      // means holds sums until here. Cells at the right and bottom edge may be smaller, so the
      // real count divides them; they weigh as much as full ones in the result.
      for (int c = 0; c < 3; ++c) sum += std::abs(means[0][c] - means[1][c]) / count / 255 / 3;
    }
  }
  return sum / cells;
}

}  // namespace engine
