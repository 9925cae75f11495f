/*
 * Collects the comments of the source tree by scanning its text line by line, without parsing C++.
 * The constructor fills two maps: one from the name of a class or enumeration value to its
 * comment, and one from the name that content uses to the template arguments and comment of its
 * registration. OfType() starts at the registration and goes on to the class behind it, while
 * OfClass() looks a class up directly. The scan relies on how the sources are laid out, so a
 * change of style there can lose sentences here.
 */
#include "tests/catalogue/comments.h"

#include <filesystem>

#include "engine/core/text.h"
#include "engine/data/files.h"

namespace app {

using namespace engine;

namespace {

// The cast matters: std::isalnum is undefined for negative values, which bytes beyond ASCII can be
// where char is signed.
bool IsPartOfName(char letter) { return std::isalnum(uint8_t(letter)) || letter == '_'; }

std::string_view NameAt(std::string_view text) {
  return text.substr(0, size_t(std::find_if_not(text.begin(), text.end(), IsPartOfName) - text.begin()));
}

std::string_view Behind(std::string_view line) {
  // Two spaces have to stand before the slashes; the 5 is the length of the whole mark. The result
  // is a view into the line and lives no longer than its source.
  const size_t at = line.find("  // ");
  return at == line.npos ? "" : line.substr(at + 5);
}

// The class or alias that begins in this line; "" for everything else.
std::string_view DefinedIn(std::string_view line) {
  for (std::string_view word : {"class ", "struct ", "using ", "enum class "}) {
    // Skips forward declarations like "class Foo;" and also "using namespace engine;". An alias
    // has a "=" and therefore counts as a definition.
    const bool isDeclaration = line.find_first_of("{:=") == line.npos && line.ends_with(';');
    if (line.starts_with(word)) return isDeclaration ? "" : NameAt(line.substr(word.size()));
  }
  return "";
}

// Of "Payload, Controller<View>" it is View: the last argument, or what that is made for.
std::string_view Subject(std::string_view arguments) {
  // In "Payload, Controller<View>" the comma stands at depth 0, so " Controller<View>" is left,
  // then "View>", then "View". In "Map<Key, Value>" the comma is at depth 1 and splits nothing;
  // what remains is "Key".
  int32_t depth = 0;
  size_t from = 0;
  for (size_t i = 0; i < arguments.size(); ++i) {
    depth += (arguments[i] == '<') - (arguments[i] == '>');
    if (depth == 0 && arguments[i] == ',') from = i + 1;
  }
  arguments.remove_prefix(from);
  if (const size_t inner = arguments.find('<'); inner != arguments.npos) arguments.remove_prefix(inner + 1);
  arguments = Trim(arguments.substr(0, arguments.find_first_of(",>")));
  // Classes are stored without their namespace, so "Components::Health" has to become "Health" to
  // be found.
  const size_t scope = arguments.rfind("::");
  return scope == arguments.npos ? arguments : arguments.substr(scope + 2);
}

// Comments behind a line begin small, and those above an example end in a colon.
std::string Sentence(std::string comment) {
  // Drops one closing mark before adding the full stop, so a finished sentence passes through
  // unchanged. OfType() relies on that, as it applies this twice.
  if (comment.ends_with(':') || comment.ends_with('.')) comment.pop_back();
  return comment.empty() ? "" : ToUpperFirst(comment) + ".";
}

}  // namespace

Comments::Comments() {
  // The folders are relative, so the program has to run from the root of the sources; a folder
  // that is not found makes the iterator throw.
  for (const char* layer : {"engine", "foundation", "framework", "clans", "game", "app"}) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(layer)) {
      const std::string path = file.path().string();
      if (path.ends_with("_test.cpp") || !(path.ends_with(".h") || path.ends_with(".cpp"))) continue;
      const std::string source = ReadFile(path).value();
      ReadClasses(source);
      if (path.ends_with(".cpp")) ReadRegistrations(source);
    }
  }
}

void Comments::ReadClasses(const std::string& source) {
  std::string above, enumeration;
  bool isOver = false;  // the rest of a comment are examples, or details
  for (const std::string& each : Split(source, "\n")) {
    const std::string_view line = Trim(each);
    // Passed over without forgetting the comment gathered so far, which belongs to the class below
    // the template line.
    if (line.starts_with("template <")) continue;
    if (line.starts_with("//")) {
      // An empty comment line, or one indented by three spaces or more, ends the part that is
      // kept.
      isOver = isOver || line == "//" || line.starts_with("//   ");
      if (!isOver && !line.starts_with("// ----"))
        above += std::string(above.empty() ? "" : " ") + std::string(Trim(line.substr(2)));
      continue;
    }
    if (const std::string_view name = DefinedIn(line); !name.empty()) {
      std::string& comment = classes[std::string(name)];
      // The first comment found for a name stays. A definition without one leaves the entry empty,
      // so a later one can still fill it.
      if (comment.empty()) comment = above.empty() ? Behind(line) : above;
      enumeration = line.starts_with("enum") && line.ends_with('{') ? name : "";
    } else if (line.starts_with('}')) {
      enumeration.clear();
    } else if (!enumeration.empty()) {
      // Within an enumeration each line that is no comment and no definition is taken for a value,
      // stored under a name like "RewardType::Chest".
      classes[enumeration + "::" + std::string(NameAt(line))] = Behind(line);
    }
    // Any other line, even a blank one, drops what was gathered: a comment counts only if it
    // stands directly above its class.
    above.clear();
    isOver = false;
  }
}

void Comments::ReadRegistrations(const std::string& source) {
  for (size_t end = source.find(">("); end != source.npos; end = source.find(">(", end + 1)) {
    // The name may stand on the next line. Calls whose first argument is no string are no
    // registrations.
    const size_t quote = source.find_first_not_of(" \n", end + 2);
    if (quote == source.npos || source[quote] != '"') continue;
    size_t begin = end;
    // Walks back to the bracket that opens the arguments. In Add<Controller<View>>("x") the inner
    // ">" raises the depth to 2, and the two "<" bring it down to 0 at the outer one.
    for (int32_t depth = 1; depth > 0 && begin > 0;) {
      --begin;
      depth += (source[begin] == '>') - (source[begin] == '<');
    }
    // Runs from behind the quote to the end of the line, or of the file if no line break follows.
    const std::string_view line(source.data() + quote + 1,
                                std::min(source.find('\n', quote), source.size()) - quote - 1);
    const std::string_view arguments(source.data() + begin + 1, end - begin - 1);
    registrations[std::string(NameAt(line))].push_back({std::string(arguments), std::string(Behind(line))});
  }
}

std::string Comments::OfClass(const std::string& name) const {
  auto at = classes.find(name);
  return at == classes.end() ? "" : Sentence(at->second);
}

std::string Comments::OfType(const std::string& name, std::string_view word) const {
  std::string comment;
  if (auto at = registrations.find(name); at != registrations.end()) {
    auto fits = [&](const Registration& each) { return each.arguments.find(word) != each.arguments.npos; };
    // Several kinds may register the same name, and `word` picks among them. If none fits, the
    // first registration is used.
    auto found = std::ranges::find_if(at->second, fits);
    const Registration& registration = found == at->second.end() ? at->second.front() : *found;
    comment = Sentence(registration.comment);
    // A comment at the registration comes first, then that of the class it registers, and last
    // that of a class with the content's own name.
    if (comment.empty()) comment = OfClass(std::string(Subject(registration.arguments)));
  }
  if (comment.empty()) comment = OfClass(name);
  // Keeps the first sentence: "Waits. Then goes on." becomes "Waits" and gets its full stop back.
  // If neither mark is found, the whole comment stays.
  return Sentence(comment.substr(0, std::min(comment.find(". "), comment.find(":  "))));
}

}  // namespace app
