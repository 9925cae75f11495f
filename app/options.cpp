/*
 * Turns the command line into Options and stops at the first word it cannot use. Parse walks
 * through the arguments once; its value lambda takes the word after an option, and the helpers
 * above check and convert it. Refusals are built by Wrong, so each message also points to --help.
 * An option given twice keeps its last value.
 */
#include "app/options.h"

#include "engine/core/numbers.h"

namespace app {

namespace {

std::invalid_argument Wrong(const std::string& what) {
  return std::invalid_argument(what + " (--help lists the options)");
}

template <class T>
T Number(const std::string& option, const std::string& text) {
  auto number = engine::ParseNumber<T>(text);
  if (!number || *number < 0) throw Wrong(option + " takes a number, not \"" + text + "\"");
  return *number;
}

void ParseSize(const std::string& text, engine::Program::Options& program) {
  const size_t cross = text.find('x');
  auto width = engine::ParseNumber<int32_t>(text.substr(0, cross));
  // "720x1280" is cut into 720 and 1280. Without a cross the whole text counts as the width and
  // the height is parsed from an empty text, so "720" alone is refused.
  auto height = engine::ParseNumber<int32_t>(cross == std::string::npos ? "" : text.substr(cross + 1));
  // Both limits are allowed themselves: 100 and 10000 pass, 99 and 10001 do not.
  if (!width || !height || *width < 100 || *height < 100 || *width > 10000 || *height > 10000) {
    throw Wrong("--size takes a width and a height in pixels, like 720x1280");
  }
  program.width = *width;
  program.height = *height;
}

std::string ServerAddress(std::string text) {
  while (text.ends_with('/')) text.pop_back();  // commands bring their own
  const bool isWeb = text.starts_with("http://") || text.starts_with("https://");
  if (!isWeb || text.find_first_of(" \t\r\n?#") != std::string::npos) {
    throw Wrong("--server takes an address like http://127.0.0.1:8080, not \"" + text + "\"");
  }
  return text;
}

std::string BonusLink(std::string text) {
  constexpr std::string_view kCode = "?code=";
  const size_t at = text.find(kCode);
  // Something has to follow "?code=": a link that ends right there is refused like one without it.
  if (at == text.npos || at + kCode.size() == text.size()) {
    throw Wrong("--link takes a bonus link like castlewaves://bonus?code=WELCOME, not \"" + text + "\"");
  }
  return text;
}

}  // namespace

const char* Options::Help() {
  const char* text =
#include "app/help.inc"
      ;
  return &text[1];  // past the first line break
}

Options Options::Parse(std::span<char* const> arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string option = arguments[i];
    if (option == "--help" || option == "-h") {
      options.help = true;
      continue;
    }
    if (option == "--headless") {
      options.program.headless = true;
      continue;
    }
    // Called only in the branches that need a value, so an unknown option is reported as unknown
    // even when it is the last word.
    auto value = [&]() -> std::string {
      const std::string next = i + 1 < arguments.size() ? arguments[i + 1] : "";
      // A word with two dashes counts as the next option, so "--data --headless" is refused and
      // does not name a folder. "-1" has one dash and passes; Number then refuses it with a
      // fitting sentence.
      if (next.empty() || next.starts_with("--")) throw Wrong(option + " needs a value");
      // Moves the loop past the value, which would otherwise be read as an option.
      return ++i, next;
    };
    if (option == "--size")
      ParseSize(value(), options.program);
    else if (option == "--data")
      options.data = value();
    else if (option == "--seed")
      options.program.seed = Number<uint64_t>(option, value());
    else if (option == "--server")
      options.server = ServerAddress(value());
    else if (option == "--link")
      options.link = BonusLink(value());
    else if (option == "--frames")
      options.program.frames = Number<int64_t>(option, value());
    else if (option == "--script")
      options.script = value();
    else if (option == "--screenshot")
      options.screenshot = value();
    else
      throw Wrong("There is no option " + option);
  }
  return options;
}

}  // namespace app
