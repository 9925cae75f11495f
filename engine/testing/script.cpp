/*
 * Runs a script line by line on the driver: the first words of a line choose the step, and what
 * follows is handed on as a name, a text or numbers. Blank lines and those that begin with # are
 * passed over. An exception ends the script and is thrown again with the number and text of its
 * line, and logged errors that were not allowed fail it after the last line.
 */
#include <cstdio>

#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/testing/driver.h"
#include "engine/testing/sight.h"

namespace engine {

namespace {

// What is left of a line of a script.
class Words {
 public:
  explicit Words(std::string_view line) : rest(Trim(line)) {}

  // The match has to end at a space or at the end of the line, so "wait" takes "wait 2" but not
  // "waiting 2". A failed match consumes nothing, which lets the caller try one phrase after
  // another.
  bool Take(std::string_view start) {  // when the line goes on with these words
    if (!rest.starts_with(start) || (rest.size() > start.size() && rest[start.size()] != ' ')) return false;
    rest = Trim(rest.substr(start.size()));
    return true;
  }
  // Gives an empty word once the line is used up.
  std::string Word() {
    const std::string word(rest.substr(0, rest.find(' ')));
    Take(word);
    return word;
  }
  float Number() {
    const std::string word = Word();
    if (const auto number = ParseNumber<float>(word)) return *number;
    throw std::runtime_error("\"" + word + "\" is no number");
  }
  std::string Rest() const { return std::string(rest); }

 private:
  // Only a view, so the line it was made from must outlive it.
  std::string_view rest;
};

void RefuseAny(const std::vector<std::string>& found, const std::string& what) {
  if (!found.empty()) throw std::runtime_error(what + ":\n  " + Join(found, "\n  "));
}

}  // namespace

void Driver::RunScript(const std::string& script) {
  int number = 0;
  for (const std::string& line : Split(script, "\n")) {
    ++number;
    try {
      if (!Trim(line).empty() && !Trim(line).starts_with('#')) RunLine(line);
    } catch (const std::exception& error) {
      throw std::runtime_error("Line " + std::to_string(number) + " (" + line + "): " + error.what());
    }
  }
  // Checked once at the end, so "allow error" may also stand after the step that logs the error.
  RefuseAny(log.UnexpectedErrors(), "The script does not allow these errors");
}

void Driver::RunLine(std::string_view line) {
  Words words(line);
  // Longer phrases come before their own beginnings. If "wait" were tried first, it would take
  // "wait for door" and fail on "for" as a number.
  if (words.Take("wait for no")) return WaitForNo(words.Rest());
  if (words.Take("wait for")) return WaitFor(words.Rest());
  if (words.Take("wait")) return Wait(words.Number());
  if (words.Take("skip")) return Skip(words.Number());
  if (words.Take("expect no")) return WaitForNoText(words.Rest());
  if (words.Take("expect")) return WaitForText(words.Rest());
  if (words.Take("tap text")) return TapText(words.Rest());
  if (words.Take("tap")) return Tap(words.Rest());
  if (words.Take("press")) return Press(words.Rest());
  if (words.Take("release")) return Release();
  if (words.Take("scroll to")) return ScrollTo(words.Rest());
  if (words.Take("write")) return Type(words.Rest());
  if (words.Take("key")) return Key(words.Rest());
  if (words.Take("check")) return RefuseAny(Faults(), "the screen has faults");
  if (words.Take("screenshot")) return SaveScreenshot(words.Rest());
  if (words.Take("allow error")) return log.AllowError(words.Rest());
  if (words.Take("list")) {
    std::printf("Texts: %s\nTo tap:\n  %s\n", Join(Texts(), " | ").c_str(), Join(Tappable(), "\n  ").c_str());
    return;
  }
  if (words.Take("where")) {
    const std::string name = words.Rest();
    const Vec2 point = Aim([&] { return FindAll(name); }, name);
    // Points count y from the bottom, but this prints it from the top: in a window 600 high, 450
    // becomes 150.
    std::printf("%s %d %d\n", name.c_str(), int(point.x), int(sight::WindowArea().height - point.y));
    return;
  }
  if (words.Take("resize")) {
    // Braces evaluate from left to right, so the first number is the width; the drag step relies
    // on the same order.
    const Vec2 size{words.Number(), words.Number()};
    if (size.x < 1 || size.y < 1) throw std::runtime_error("no window is that small");
    return Resize(int(size.x), int(size.y));
  }
  // These steps take more after the name, so the name ends at the first space.
  const std::string step = words.Word(), name = words.Word();
  if (step == "type") return Type(name, words.Rest());
  if (step == "hold") return Hold(name, words.Number());
  if (step == "wheel") return Wheel(name, words.Number());
  if (step == "drag") return Drag(name, Vec2{words.Number(), words.Number()});
  throw std::runtime_error("there is no step \"" + step + "\"");
}

}  // namespace engine
