#include "engine/render/window.h"

#include <SDL.h>

#include "engine/core/context.h"
#include "engine/core/farewell.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/render/graphics_card.h"
#include "engine/render/pace.h"
#include "engine/render/painter.h"

namespace engine {

namespace {

// The whole window can be seen, with its frame. Its shape stays.
void FitToScreen(int& width, int& height) {
  constexpr int kFrame = 40;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return;
  const float share = std::min({1.0f, float(room.w) / float(width), float(room.h - kFrame) / float(height)});
  width = int(float(width) * share);
  height = int(float(height) * share);
}

std::runtime_error Failure(const std::string& what) {
  return std::runtime_error(what + ": " + SDL_GetError());
}

// Without a display the library falls back to one that nobody sees.
bool IsDisplayMissing() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return (driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER");
}

int RefreshRate(SDL_Window* window) {
  constexpr int kUsual = 60;
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode);
  return mode.refresh_rate > 0 ? mode.refresh_rate : kUsual;
}

// Only to read them, while they are there.
std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> SurfaceOf(const Pixels& pixels) {
  return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(pixels.data.data()), pixels.width,
                                             pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32),
          SDL_FreeSurface};
}

// The game rests while nobody can see it.
void FollowWindow(Uint8 event) {
  if (event == SDL_WINDOWEVENT_MINIMIZED || event == SDL_WINDOWEVENT_HIDDEN) The<Loop>().Pause();
  if (event == SDL_WINDOWEVENT_RESTORED || event == SDL_WINDOWEVENT_SHOWN) The<Loop>().Resume();
}

// Ctrl+V is the same key in every layout: where it writes a letter that is not Latin, it is named after its
// place.
std::string NameOf(const SDL_Keysym& key) {
  const bool isForeign = key.sym >= 128 && !(key.sym & SDLK_SCANCODE_MASK);
  return isForeign ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

// A keyboard that writes nothing but Russian sends the letter of Ctrl+A too, which would replace all that was
// marked.
bool IsShortcut(const SDL_Keysym& key) { return key.mod & KMOD_CTRL && !(key.sym & SDLK_SCANCODE_MASK); }

// Who has closed it may be asked something first.
void Close(SDL_Window* window) {
  if (The<Farewell>().Say()) return;
  if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
  SDL_RaiseWindow(window);
  The<Loop>().Resume();  // nobody may be told that it is back
}

// What the player did; none for other events, and for a mouse that only repeats what a finger did.
std::optional<InputEvent> InputOf(const SDL_Event& event, Vec2 size, float density) {
  const auto point = [&](int x, int y) { return Vec2{float(x) * density, size.y - float(y) * density}; };
  InputEvent input;
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT || event.button.which == SDL_TOUCH_MOUSEID) return {};
      input.kind = event.type == SDL_MOUSEBUTTONDOWN ? InputKind::PointerDown : InputKind::PointerUp;
      input.point = point(event.button.x, event.button.y);
      return input;
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return {};
      input.point = point(event.motion.x, event.motion.y);
      return input;
    case SDL_WINDOWEVENT: {
      int x = 0, y = 0;
      const bool isHeld = SDL_GetMouseState(&x, &y) & SDL_BUTTON_LMASK;
      if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST || !isHeld) return {};
      // The release goes to whoever has the focus now. This one, far below the window, clicks nothing.
      input.kind = InputKind::PointerUp;
      input.point = point(x, 1 << 20);
      return input;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      input.kind = event.type == SDL_FINGERDOWN ? InputKind::PointerDown
                   : event.type == SDL_FINGERUP ? InputKind::PointerUp
                                                : InputKind::PointerMove;
      input.pointer = int(event.tfinger.fingerId % 10) + 1;
      input.point = Vec2{event.tfinger.x, 1 - event.tfinger.y} * size;
      return input;
    case SDL_MOUSEWHEEL: {
      int x = 0, y = 0;
      SDL_GetMouseState(&x, &y);
      input.kind = InputKind::Wheel;
      input.point = point(x, y);
      input.wheel = {event.wheel.preciseX, event.wheel.preciseY};
      input.control = SDL_GetModState() & KMOD_CTRL;
      return input;
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      input.kind = event.type == SDL_KEYDOWN ? InputKind::KeyDown : InputKind::KeyUp;
      input.key = NameOf(event.key.keysym);
      input.repeated = event.key.repeat;
      input.shift = event.key.keysym.mod & KMOD_SHIFT;
      input.control = event.key.keysym.mod & KMOD_CTRL;
      return input;
    case SDL_TEXTINPUT:
      input.kind = InputKind::Text;
      input.text = event.text.text;
      return input;
    case SDL_TEXTEDITING:
      input.kind = InputKind::TextEditing;
      input.text = event.edit.text;
      return input;
    default:
      return {};
  }
}

// When the session ends before the game, X's library calls exit() in the middle of a frame. That ends the
// thread's objects first, while a save still finds all others.
struct SaveWhenTheDisplayIsLost {
  ~SaveWhenTheDisplayIsLost() {
    if (!Context::Exists()) return;
    The<Loop>().Quit();
    std::_Exit(EXIT_FAILURE);
  }
};

}  // namespace

Window::Window() = default;

void Window::Open(const Options& wanted) {
  options = wanted;
  if (options.headless) return;
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  // What the desktop calls the game in its lists of windows, of sounds and of what keeps the screen awake.
  SDL_setenv("SDL_VIDEO_X11_WMCLASS", options.title.c_str(), 0);
  SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
  if (SDL_InitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS) != 0 || IsDisplayMissing()) {
    const char* driver = SDL_getenv("SDL_VIDEODRIVER");
    throw std::runtime_error(
        driver
            ? "There is no display for SDL_VIDEODRIVER=" + std::string(driver) + "; unset it and try again."
            : "There is no display to show the game on; --headless runs it without one.");
  }
  thread_local const SaveWhenTheDisplayIsLost guard;
  FitToScreen(options.width, options.height);
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                            options.width, options.height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window) throw Failure("The window cannot be opened");
  ChooseRenderer();  // first, as it may make the window anew, without what it was told
  constexpr int kLeastSide = 320;
  SDL_SetWindowMinimumSize(window, kLeastSide, kLeastSide);
  if (!options.icon.IsEmpty()) SDL_SetWindowIcon(window, SurfaceOf(options.icon).get());
  FollowSize();
}

// The size is that of what is drawn on. At double density some versions of the library give the painter fewer
// pixels than the window has, and enlarge his picture.
void Window::FollowSize() {
  int width = 0, height = 0;
  SDL_GetWindowSizeInPixels(window, &width, &height);
  if (const SDL_Surface* screen = IsOnCard() ? nullptr : SDL_GetWindowSurface(window)) {
    width = screen->w;
    height = screen->h;
  }
  if (width == options.width && height == options.height) return;
  options.width = width;
  options.height = height;
  resized.Raise();
}

void Window::ChooseRenderer() {
  card.reset();  // a window has only one
  card = GraphicsCard::Find(window, options.takesAnyCard);
  if (!IsOnCard() && !PreparePainting()) throw Failure("Nothing can be drawn");
}

bool Window::IsOnCard() const { return card || The<Pace>().HasMadeUpScreen(); }

bool Window::PreparePainting() {
  // X takes a finished picture directly; otherwise the library would hand it to OpenGL again.
  if (SDL_GetCurrentVideoDriver() == std::string_view("x11"))
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  return SDL_GetWindowSurface(window);
}

bool Window::HasFocus() const {
  return !window || The<Pace>().HasMadeUpScreen() ||
         SDL_GetWindowFlags(window) & (SDL_WINDOW_INPUT_FOCUS | SDL_WINDOW_MOUSE_FOCUS);
}

void Window::ToggleFullScreen() {
  SDL_SetWindowFullscreen(
      window, SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

Window::~Window() {
  card.reset();
  if (!window) return;
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
}

void Window::ShowError(const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "", text.c_str(), nullptr);
}

void Window::Resize(int width, int height) {
  if (window) SDL_SetWindowSize(window, width, height);
  options.width = width;
  options.height = height;
  resized.Raise();
}

void Window::SetTextInput(bool on) {
  if (!window) return;
  on ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Window::PlaceTextInput(const Rect& area) {
  if (!window) return;
  int unitWidth = 1, unitHeight = 1;
  SDL_GetWindowSize(window, &unitWidth, &unitHeight);
  const float density = float(options.width) / float(std::max(1, unitWidth));
  const SDL_Rect place{int(area.x / density), int((float(options.height) - area.High().y) / density),
                       int(area.width / density), int(area.height / density)};
  SDL_SetTextInputRect(&place);
}

void Window::TakeInput() {
  if (!window) return;
  SDL_PumpEvents();
  FollowSize();
  // The mouse speaks in window units, the game in pixels.
  int unitWidth = 1, unitHeight = 1;
  SDL_GetWindowSize(window, &unitWidth, &unitHeight);
  const float density = float(options.width) / float(std::max(1, unitWidth));
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) Close(window);
    if (event.type == SDL_WINDOWEVENT) isWhole = false;  // it may have been covered, hidden or made anew
    if (event.type == SDL_RENDER_DEVICE_RESET) ChooseRenderer();  // the card has lost all pictures
    if (event.type == SDL_WINDOWEVENT) FollowWindow(event.window.event);
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
      ToggleFullScreen();
    if (event.type == SDL_KEYDOWN) isShortcut = IsShortcut(event.key.keysym);
    if (event.type == SDL_TEXTINPUT && isShortcut) continue;
    if (const auto input = InputOf(event, {float(options.width), float(options.height)}, density))
      Send(*input);
  }
}

// ---- Drawing ----

// Whether it could. What a card has refused once it refuses again, so from then on the painter works alone.
bool Window::ShowByCard() {
  try {
    The<Pace>().Show({RefreshRate(window), [this] {
                        card->Draw(last);
                        card->Show();
                      }});
    return true;
  } catch (const std::exception& failure) {
    LogWarning(Format("The game is drawn without the graphics card from now on: {0}", failure.what()));
    card.reset();
    isWhole = false;
    PreparePainting();
    return false;
  }
}

void Window::ShowPainted() {
  if (!painted || painted->Picture().width != options.width || painted->Picture().height != options.height)
    painted = std::make_unique<Painting>(options.width, options.height);
  painted->Paint(last);
  std::vector<SDL_Rect> parts;
  for (const PixelArea& part : painted->Changes())
    parts.push_back({part.left, part.top, part.Width(), part.Height()});
  if (!isWhole) parts.assign(1, {0, 0, options.width, options.height});
  SDL_Surface* screen = SDL_GetWindowSurface(window);
  if (!screen || parts.empty()) return;
  const auto picture = SurfaceOf(painted->Picture());
  SDL_SetSurfaceBlendMode(picture.get(), SDL_BLENDMODE_NONE);
  for (SDL_Rect& part : parts) SDL_BlitSurface(picture.get(), &part, screen, &part);
  SDL_UpdateWindowSurfaceRects(window, parts.data(), int(parts.size()));
}

void Window::Draw(const DrawList& list) {
  if (!drawing) return;
  hasWaited = false;
  const bool isShown = isWhole && list == last && (!card || card->HasAll(list));
  if (IsOnCard() && isShown) return;  // the display keeps it
  last = list;
  if (!window) return;  // nobody looks: painted when a picture is asked for
  hasWaited = IsOnCard() && ShowByCard();
  if (!hasWaited) ShowPainted();
  isWhole = true;
}

Pixels Window::Screenshot() const {
  if (card) {
    card->Draw(last);
    return card->Picture(options.width, options.height);
  }
  Painting whole(options.width, options.height);
  whole.Paint(last);
  return whole.Picture();
}

}  // namespace engine
