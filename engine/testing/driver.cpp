#include "engine/testing/driver.h"

#include <sstream>

#include "engine/data/files.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

std::runtime_error Cannot(const std::string& what) { return std::runtime_error(what); }

Object* Search(const std::vector<std::unique_ptr<Object>>& objects, const std::string& name) {
  for (const auto& object : objects) {
    if (!object->IsSwitchedOn()) continue;
    const std::string path = "/" + object->Path();
    if (path.ends_with("/" + name)) return object.get();
    if (Object* found = Search(object->Children(), name)) return found;
  }
  return nullptr;
}

}  // namespace

Driver::Driver(Program& program) : program(program) {
  bag += The<Log>().OnLine().Subscribe([this](const LogLine& line) { lines.push_back(line); });
}

void Driver::Step(int frames) {
  for (int i = 0; i < frames; ++i) program.Step();
}

void Driver::Wait(float seconds) { Step(int(std::ceil(seconds * 60))); }

void Driver::WaitUntil(const std::function<bool()>& condition, const std::string& what, float limit) {
  for (int left = int(limit * 60); !condition(); --left) {
    if (left <= 0) {
      std::string seen;
      for (const auto& text : Texts()) seen += " | " + text;
      throw Cannot("Waited in vain for " + what + ". On the screen:" + seen);
    }
    Step();
  }
}

void Driver::WaitFor(const std::string& name, float limit) {
  auto isSeen = [&] {
    const Object* object = Find(name);
    return object && IsSeen(*object);
  };
  WaitUntil(isSeen, "\"" + name + "\"", limit);
}

void Driver::WaitForText(const std::string& text, float limit) {
  auto shown = [&] {
    const auto texts = Texts();
    return std::any_of(texts.begin(), texts.end(),
                       [&](auto& each) { return each.find(text) != std::string::npos; });
  };
  WaitUntil(shown, "the text \"" + text + "\"", limit);
}

Object* Driver::Find(const std::string& name) const {
  for (const auto& scene : The<Scenes>().All()) {
    if (Object* found = Search(scene->Roots(), name)) return found;
  }
  return nullptr;
}

Object& Driver::Get(const std::string& name) const {
  if (Object* found = Find(name)) return *found;
  throw Cannot("There is no \"" + name + "\" on the screen");
}

Vec2 Driver::Center(const std::string& name) const {
  const Object& object = Get(name);
  const Vec2 center = object.HasRect() ? object.Rect().WorldBounds().Center() : object.Position().Flat();
  return The<ui::Canvases>().ToWindow(object, center);
}

// A player aims at what has arrived.
void Driver::WaitForRest(const std::string& name) {
  Vec2 last = Center(name);
  for (int resting = 0, left = 120; resting < 2 && left > 0; --left) {
    Step();
    const Vec2 now = Center(name);
    resting = now == last ? resting + 1 : 0;
    last = now;
  }
}

void Driver::Tap(const std::string& name) {
  WaitForRest(name);
  Object& object = Get(name);
  const Vec2 point = Center(name);
  Object* top = The<ui::Canvases>().ObjectAt(point);
  const bool isInterface = object.HasRect();
  if (top ? !top->IsBelow(object) && !object.IsBelow(*top) : isInterface) {
    throw Cannot("\"" + name + "\" cannot be tapped: " +
                 (top ? "\"" + top->Path() + "\" lies above it" : "it is out of reach"));
  }
  TapAt(point);
}

void Driver::TapAt(Vec2 point) {
  The<Window>().Send({InputKind::PointerDown, 0, point});
  Step(2);
  The<Window>().Send({InputKind::PointerUp, 0, point});
  Step();
}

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
  const Vec2 from = Center(name);
  Drag(from, from + way, frames);
}

void Driver::Type(const std::string& name, const std::string& text) {
  Tap(name);
  InputEvent event{InputKind::Text};
  event.text = text;
  The<Window>().Send(event);
  Step();
}

void Driver::Key(const std::string& key) {
  for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
    InputEvent event{kind};
    event.key = key;
    The<Window>().Send(event);
    Step();
  }
}

bool Driver::IsSeen(const Object& object) const {
  const Window& window = The<Window>();
  const ui::Canvases& canvases = The<ui::Canvases>();
  const engine::Rect area =
      object.HasRect() ? object.Rect().WorldBounds() : engine::Rect{object.Position().x, object.Position().y};
  const Vec2 low = canvases.ToWindow(object, area.Low()), high = canvases.ToWindow(object, area.High());
  if (high.x < 0 || high.y < 0 || low.x > float(window.Width()) || low.y > float(window.Height()))
    return false;
  for (const Object* at = &object; at; at = at->Parent()) {
    const auto* group = at->Find<ui::Group>();
    if (group && group->Alpha() <= 0) return false;
  }
  return true;
}

std::string Driver::Text(const std::string& name) const {
  const auto* text = Get(name).FindBelow<ui::IShowsText>();
  if (!text) throw Cannot("\"" + name + "\" shows no text");
  return text->ShownText();
}

std::vector<std::string> Driver::Texts() const {
  std::vector<std::pair<float, std::string>> found;
  for (const auto& scene : The<Scenes>().All()) {
    for (const auto& root : scene->Roots()) {
      for (auto* text : root->AllBelow<ui::IShowsText>()) {
        const Object& object = dynamic_cast<Component*>(text)->GetObject();
        if (IsSeen(object)) found.emplace_back(-object.Rect().WorldBounds().Center().y, text->ShownText());
      }
    }
  }
  std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.first < b.first; });
  std::vector<std::string> texts;
  for (auto& [height, text] : found) texts.push_back(std::move(text));
  return texts;
}

std::vector<std::string> Driver::Errors() const {
  std::vector<std::string> errors;
  for (const auto& line : lines) {
    if (line.level == LogLevel::Error) errors.push_back(line.text);
  }
  return errors;
}

void Driver::SaveScreenshot(const std::string& path) {
  WriteFileSafely(path, The<Window>().Screenshot().ToPng(), {.flush = false});
}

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
            means[0][c] += double(a.At(i, j) >> 8 * c & 255);
            means[1][c] += double(b.At(i, j) >> 8 * c & 255);
          }
        }
      }
      for (int c = 0; c < 3; ++c) sum += std::abs(means[0][c] - means[1][c]) / count / 255 / 3;
    }
  }
  return sum / cells;
}

void Driver::RunScript(const std::string& script) {
  std::istringstream lines(script);
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    try {
      RunLine(line);
    } catch (const std::exception& error) {
      throw Cannot("Line " + std::to_string(number) + " (" + line + "): " + error.what());
    }
  }
}

void Driver::RunLine(const std::string& line) {
  std::istringstream words(line);
  std::string what, name, rest;
  if (!(words >> what) || what[0] == '#') return;
  auto remaining = [&] {
    std::getline(words >> std::ws, rest);
    return rest;
  };
  if (what == "wait") {
    words >> name;
    if (name == "for") return WaitFor(remaining());
    return Wait(std::stof(name));
  }
  if (what == "tap") return Tap(remaining());
  if (what == "key") return Key(remaining());
  if (what == "expect") return WaitForText(remaining());
  if (what == "screenshot") return SaveScreenshot(remaining());
  if (what == "type") {
    words >> name;
    return Type(name, remaining());
  }
  if (what == "drag") {
    Vec2 way;
    words >> name >> way.x >> way.y;
    return Drag(name, way);
  }
  throw Cannot("there is no step \"" + what + "\"");
}

}  // namespace engine
