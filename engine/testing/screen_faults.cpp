/*
 * Inspects the topmost screen in one pass over the active objects, followed by two checks on what
 * that pass gathered. Texts are checked at once, while their lines and the controls are also
 * recorded as window rectangles. Overlaps are compared between these records before reach is
 * tested, because testing reach scrolls lists and may end their rows. Faults from all checks go
 * through one reporter, which drops excused and repeated ones.
 */
#include "engine/testing/screen_faults.h"

#include "engine/core/text.h"
#include "engine/data/missed_terms.h"
#include "engine/render/fonts.h"
#include "engine/testing/sight.h"
#include "engine/ui/canvas.h"
#include "engine/ui/excuse.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

namespace engine {

namespace {

using namespace sight;
using ui::Excuse;
using FaultKind = std::string Excuse::*;

constexpr float kSlack = 2;  // pixels or units by which things may be off

// Walks up to the root, so an excuse on a parent covers everything below it. The member pointer
// picks the kind, and a field left empty excuses nothing.
bool IsExcused(const Object& object, FaultKind kind) {
  for (const Object* at = &object; at; at = at->Parent()) {
    const auto* excuse = at->Find<Excuse>();
    if (excuse && !(excuse->*kind).empty()) return true;
  }
  return false;
}

// With the slack, an outer box from 0 to 100 still holds an inner one from -2 to 102.
bool Holds(const Rect& outer, const Rect& inner) {
  return inner.x >= outer.x - kSlack && inner.y >= outer.y - kSlack &&
         inner.High().x <= outer.High().x + kSlack && inner.High().y <= outer.High().y + kSlack;
}

// The shared part must exceed the slack both ways: 3 by 3 collides, 2 by 50 does not.
bool Collide(const Rect& a, const Rect& b) {
  const Rect both = Intersection(a, b);
  return both.width > kSlack && both.height > kSlack;
}

bool IsKeyLetter(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

// Finished texts are passed through the translation too; they have spaces, other scripts or only digits.
bool LooksLikeKey(std::string_view text) {
  auto fits = [](char c) { return IsKeyLetter(c) || c == '.' || c == '/' || c == '-'; };
  // "menu/start" fits, while "12" fails on its first character and "Game over" on its space.
  return !text.empty() && std::isalpha(uint8_t(text[0])) && std::all_of(text.begin(), text.end(), fits);
}

// Finds the word only where no key letter touches it: "hp" is in "hp: 5" but not in "hpMax". After
// such a miss the search goes on one character further, so "hpMax hp" still counts.
bool HasWord(std::string_view text, std::string_view word) {
  for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
    const size_t end = at + word.size();
    if ((at == 0 || !IsKeyLetter(text[at - 1])) && (end == text.size() || !IsKeyLetter(text[end])))
      return true;
  }
  return false;
}

// Where the letters of each line stand in the box, from the baseline to the height of capitals.
std::vector<Rect> InkOf(const ui::Label& label) {
  std::vector<Rect> ink;
  for (const TextLayout::Line& line : label.Layout().Lines()) {
    // The line's centre is taken as the middle of its capitals, so twice its distance from the
    // baseline is their height: a centre at 20 over a baseline at 14 gives 12.
    const float height = 2 * (line.area.Center().y - line.baseline);
    if (line.area.width > 0) ink.push_back({line.area.x, line.baseline, line.area.width, height});
  }
  return ink;
}

Rect BoxToWindow(const ui::Label& label, const Rect& area) {
  const Affine toWorld = label.BoxToWorld();
  return InWindow(label.GetObject(), Rect::Between(toWorld.Apply(area.Low()), toWorld.Apply(area.High())));
}

// What the player can drag to bring the object into view: a list, or pages that turn.
const ui::IDrag* MoverOf(const Object& object) {
  // The search starts at the parent, so an object that can be dragged itself is not its own mover.
  return object.Parent() ? object.Parent()->FindAbove<ui::IDrag>() : nullptr;
}

// Tries a tap as things stand, then scrolls the nearest view above and asks again from that view's
// parent. Nested views thus stay scrolled together while the tap is tried, and each call puts its
// own view back on the way out.
bool IsReachedByScrolling(const Object& control, const Object* from) {
  if (PointToTap(control)) return true;
  auto* scroll = from ? from->FindAbove<ui::ScrollView>() : nullptr;
  if (!scroll || !scroll->Content() || !control.IsBelow(*scroll->Content())) return false;
  const Vec2 before = scroll->Content()->Rect().AnchoredPosition();
  scroll->ScrollTo(control, 0, 0.5f);
  const bool isReached = IsReachedByScrolling(control, scroll->GetObject().Parent());
  scroll->MoveTo(before, 0);
  return isReached;
}

// Serves for a single run: the faults are moved out at the end and the placed areas are not
// cleared.
class Inspection {
 public:
  std::vector<std::string> Run() {
    const Object* barrier = FindBarrier();
    std::vector<Ref<Object>> controls;  // scrolling may end rows
    for (Object* object : ActiveObjects()) {
      if (!object->HasRect() || (barrier && !IsDrawnAbove(*object, *barrier)) || IsFadedOut(*object))
        continue;
      const auto* label = object->Find<ui::Label>();
      if (label && label->IsActive() && label->GetColor().a > 0) CheckText(*label);
      if (!IsControl(*object) || IsInWorld(*object)) continue;
      // A switched-off control still takes up room, so it is placed for the overlap check but not
      // tested for reach.
      Place(*object, AreaOf(*object), false);
      if (!IsSwitchedOff(*object)) controls.emplace_back(object);
    }
    // Has to run before the reach checks: the placed entries hold bare pointers, and scrolling may
    // end the objects behind them.
    CheckOverlaps();
    for (const Ref<Object>& control : controls) {
      if (control && control->IsActive()) CheckReach(*control);
    }
    return std::move(faults);
  }

 private:
  // One entry for each control and each line of text, with its area in window pixels and already
  // clipped.
  struct Placed {
    const Object* object;
    Rect area;
    bool isText;
    const ui::IDrag* mover;
  };

  // The same message for the same object is kept once, so a label with three lines outside its box
  // gives one fault.
  void Report(const Object& object, FaultKind kind, const std::string& what) {
    std::string fault = object.Path() + ": " + what;
    if (IsExcused(object, kind) || std::count(faults.begin(), faults.end(), fault) > 0) return;
    faults.push_back(std::move(fault));
  }

  void Place(const Object& object, const Rect& area, bool isText) {
    // Clipping first keeps what is masked away from colliding with things drawn in that place.
    placed.push_back({&object, Intersection(area, ClipOf(object)), isText, MoverOf(object)});
  }

  void CheckText(const ui::Label& label) {
    const Object& object = label.GetObject();
    const std::string text = label.ShownText(), quoted = "\"" + text + "\"";
    if (Trim(text).empty()) return;
    // Terms missed anywhere are listed here, so one is reported only if this label shows it, as a
    // whole word or, in any case of letters, as its entire text.
    for (const std::string& key : The<MissedTerms>().keys) {
      if (LooksLikeKey(key) && (HasWord(text, key) || EqualsIgnoringCase(text, key)))
        Report(object, &Excuse::key, "there is no term \"" + key + "\"");
    }
    if (!PlaceholdersOf(text).empty()) Report(object, &Excuse::placeholder, quoted + " lacks a value");
    for (auto [character, bytes] : Characters(text)) {
      if (character < 0x80 || IsWhiteSpace(character)) continue;
      const auto& glyphs = The<Fonts>().Shape(bytes, label.Style().bold, false);
      // Glyph 0 is what a font gives for a character it lacks.
      if (std::any_of(glyphs.begin(), glyphs.end(), [](auto& each) { return each.glyph == 0; }))
        Report(object, &Excuse::glyph, "no font has \"" + std::string(bytes) + "\"");
    }
    if (!object.FindAbove<ui::InputField>()) CheckRoom(label, quoted);  // what is typed moves in its field
  }

  void CheckRoom(const ui::Label& label, const std::string& quoted) {
    const Object& object = label.GetObject();
    if (label.Layout().IsCut()) Report(object, &Excuse::cut, quoted + " is cut");
    for (const Rect& ink : InkOf(label)) {
      if (!Holds(Rect::Between({}, object.Rect().Size()), ink))
        Report(object, &Excuse::cut, quoted + " leaves its box");
      // A label in the world is held to its own box, but not to the window, its masks or the
      // overlap check.
      if (IsInWorld(object)) continue;
      const Rect area = BoxToWindow(label, ink);
      Place(object, area, true);
      // A text that can be dragged into view may lie outside its clip for now.
      if (!MoverOf(object) && !Holds(ClipOf(object), area))
        Report(object, &Excuse::cut, quoted + " leaves the window or its mask");
    }
  }

  // A caption or a small button may lie wholly on a larger control, and a list may pass below other things.
  static bool AreInTheWay(const Placed& a, const Placed& b) {
    if (a.mover != b.mover || !Collide(a.area, b.area)) return false;
    if (a.object->IsBelow(*b.object) || b.object->IsBelow(*a.object)) return false;
    // The ground must be a control that holds the top one. Two controls of about the same size
    // hold each other, so neither carries the other and they collide; a text may fill its control
    // completely.
    auto carries = [](const Placed& ground, const Placed& top) {
      return !ground.isText && Holds(ground.area, top.area) && (top.isText || !Holds(top.area, ground.area));
    };
    return !carries(a, b) && !carries(b, a);
  }

  // Compares each pair once and reports it under the object placed earlier. An excuse on either of
  // the two is enough.
  void CheckOverlaps() {
    for (size_t i = 0; i < placed.size(); ++i) {
      for (size_t j = i + 1; j < placed.size(); ++j) {
        if (!AreInTheWay(placed[i], placed[j]) || IsExcused(*placed[j].object, &Excuse::overlap)) continue;
        Report(*placed[i].object, &Excuse::overlap, "overlaps " + placed[j].object->Path());
      }
    }
  }

  void CheckReach(const Object& control) {
    const ui::IDrag* mover = MoverOf(control);
    const Rect area = AreaOf(control);
    // Reach is tested by scrolling only, so a control that is not wholly visible on pages of
    // another kind is passed over.
    const bool isOnAnotherPage =
        mover && !dynamic_cast<const ui::ScrollView*>(mover) && !Holds(ClipOf(control), area);
    if (isOnAnotherPage) return;
    // Lying partly outside is a fault only for a control that nothing can move and that does not
    // cover the whole window, as a full shade does.
    if (!IsReachedByScrolling(control, control.Parent())) {
      Report(control, &Excuse::reach, "cannot be tapped: " + WhyOutOfReach(control));
    } else if (!mover && !Holds(WindowArea(), area) && !Holds(area, WindowArea())) {
      Report(control, &Excuse::reach, "lies partly outside the window");
    }
  }

  std::vector<Placed> placed;
  std::vector<std::string> faults;
};

}  // namespace

std::vector<std::string> FindScreenFaults() { return Inspection().Run(); }

std::vector<int32_t> PlaceholdersOf(std::string_view text) {
  std::set<int32_t> numbers;
  for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
    const size_t end = text.find_first_not_of("0123456789", at + 1);
    // Takes one or two digits: in "{12}" the digits end at index 3, which is allowed, while
    // "{123}" ends at 4 and "{}" at 1, and both are skipped. The limit also keeps the number well
    // within range for the conversion.
    if (end == text.npos || end == at + 1 || end > at + 3) continue;
    if (text[end] == '}' || text[end] == ':' || text[end] == ',')
      numbers.insert(std::stoi(std::string(text.substr(at + 1, end - at - 1))));
  }
  return {numbers.begin(), numbers.end()};
}

}  // namespace engine
