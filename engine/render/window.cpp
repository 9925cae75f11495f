#include "engine/render/window.h"

#include <SDL.h>
#include <unistd.h>

#include "engine/core/context.h"
#include "engine/core/loop.h"
#include "engine/render/pace.h"
#include "engine/render/painter.h"

namespace engine {

namespace {

Pixels WithTone(const Pixels& source, int x0, int y0, int width, int height, Tone tone) {
  Pixels part(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      uint32_t pixel = source.At(x0 + x, y0 + y);
      if (tone == Tone::Grey) {
        const uint32_t grey = ((pixel & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel >> 16 & 255) * 29) >> 8;
        const uint32_t cool = grey * (255 - grey) >> 11;  // a dead grey looks dirty among bright colours
        pixel = (pixel & 0xFF000000) | (grey + 3 * cool) << 16 | grey << 8 | (grey - cool);
      } else if (tone == Tone::White) {
        pixel |= 0x00FFFFFF;
      }
      part.At(x, y) = pixel;
    }
  }
  return part;
}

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

// Where the system offers no card, to ask OpenGL takes a quarter of a second, and only to hear that.
bool MayHaveGraphicsCard() {
  constexpr const char* kDevices[] = {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"};
  return std::any_of(std::begin(kDevices), std::end(kDevices),
                     [](const char* device) { return access(device, F_OK) == 0; });
}

// OpenGL that only the processors work for is slower than our own painter.
bool UsesGraphicsCard(SDL_Renderer* renderer) {
  SDL_RendererInfo info;
  if (SDL_GetRendererInfo(renderer, &info) != 0 || !(info.flags & SDL_RENDERER_ACCELERATED)) return false;
  if (!std::string_view(info.name).starts_with("opengl")) return true;
  constexpr unsigned kRendererName = 0x1F01;
  const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(kRendererName) : nullptr;
  auto isNamed = [&](const char* part) { return name && std::strstr(name, part); };
  return !isNamed("llvmpipe") && !isNamed("softpipe") && !isNamed("Software Rasterizer");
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

// The game rests while nobody can see it. Whether the window has another size now.
bool FollowWindow(Uint8 event) {
  if (event == SDL_WINDOWEVENT_MINIMIZED || event == SDL_WINDOWEVENT_HIDDEN) The<Loop>().Pause();
  if (event == SDL_WINDOWEVENT_RESTORED || event == SDL_WINDOWEVENT_SHOWN) The<Loop>().Resume();
  return event == SDL_WINDOWEVENT_SIZE_CHANGED;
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
  alive = std::make_shared<bool>(true);
  FitToScreen(options.width, options.height);
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                            options.width, options.height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window) throw Failure("The window cannot be opened");
  ChooseRenderer();  // first, as it may make the window anew, without what it was told
  constexpr int kLeastSide = 320;
  SDL_SetWindowMinimumSize(window, kLeastSide, kLeastSide);
  if (!options.icon.IsEmpty()) SDL_SetWindowIcon(window, SurfaceOf(options.icon).get());
  SDL_GetWindowSizeInPixels(window, &options.width, &options.height);
}

void Window::ChooseRenderer() {
  if (MayHaveGraphicsCard()) renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
  hasGraphicsCard = The<Pace>().HasMadeUpScreen() || (renderer && UsesGraphicsCard(renderer));
  if (hasGraphicsCard) return;
  if (renderer) SDL_DestroyRenderer(std::exchange(renderer, nullptr));
  // X takes a finished picture directly; otherwise the library would hand it to OpenGL again.
  if (SDL_GetCurrentVideoDriver() == std::string_view("x11"))
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  if (!SDL_GetWindowSurface(window)) throw Failure("Nothing can be drawn");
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
  if (alive) *alive = false;
  if (renderer) SDL_DestroyRenderer(renderer);
  if (window) SDL_DestroyWindow(window);
  if (alive) SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_EVENTS);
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
  // The mouse speaks in window units, the game in pixels.
  int unitWidth = 1, unitHeight = 1;
  SDL_GetWindowSize(window, &unitWidth, &unitHeight);
  const float density = float(options.width) / float(std::max(1, unitWidth));
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) The<Loop>().Quit();
    if (event.type == SDL_WINDOWEVENT) isWhole = false;  // it may have been covered, hidden or made anew
    if (event.type == SDL_WINDOWEVENT && FollowWindow(event.window.event)) {
      SDL_GetWindowSizeInPixels(window, &options.width, &options.height);
      resized.Raise();
    }
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
      ToggleFullScreen();
    if (event.type == SDL_KEYDOWN) isShortcut = IsShortcut(event.key.keysym);
    if (event.type == SDL_TEXTINPUT && isShortcut) continue;
    if (const auto input = InputOf(event, {float(options.width), float(options.height)}, density))
      Send(*input);
  }
}

// ---- Drawing ----

SDL_Texture* Window::DeviceTexture(Texture& texture, Tone tone) {
  auto& slot = texture.device[size_t(tone)];
  struct Device {
    SDL_Texture* texture;
    std::shared_ptr<bool> alive;
    Device(SDL_Texture* texture, std::shared_ptr<bool> alive) : texture(texture), alive(std::move(alive)) {}
    Device(const Device&) = delete;
    ~Device() {
      if (*alive) SDL_DestroyTexture(texture);
    }
  };
  auto* device = static_cast<Device*>(slot.get());
  auto& areas = texture.toUpload[size_t(tone)];
  if (!device || device->alive != alive) {
    SDL_Texture* made = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                          texture.Width(), texture.Height());
    if (!made) throw Failure("A picture does not fit into the graphics memory");
    SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
    slot = std::make_shared<Device>(made, alive);
    device = static_cast<Device*>(slot.get());
    areas.assign(1, {0, 0, texture.Width(), texture.Height()});
  }
  for (const auto& area : areas) {
    const SDL_Rect target{area.left, area.top, area.Width(), area.Height()};
    if (tone == Tone::Normal) {
      const size_t first = size_t(area.top) * size_t(texture.Width()) + size_t(area.left);
      SDL_UpdateTexture(device->texture, &target, &texture.pixels.data[first], texture.Width() * 4);
    } else {
      const Pixels part = WithTone(texture.pixels, target.x, target.y, target.w, target.h, tone);
      SDL_UpdateTexture(device->texture, &target, part.data.data(), part.width * 4);
    }
  }
  areas.clear();
  return device->texture;
}

void Window::Render(const DrawList& list) {
  SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_RenderClear(renderer);
  static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) &&
                offsetof(Vertex, uv) == offsetof(SDL_Vertex, tex_coord));
  for (const auto& batch : list.Batches()) {
    const auto mode = batch.material.blend == Blend::Additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    SDL_Texture* texture = batch.texture ? DeviceTexture(*batch.texture, batch.material.tone) : nullptr;
    if (texture) SDL_SetTextureBlendMode(texture, mode);
    SDL_SetRenderDrawBlendMode(renderer, mode);
    if (batch.clip) {
      const SDL_Rect clip{int(std::floor(batch.clip->x)), int(std::floor(batch.clip->y)),
                          int(std::ceil(batch.clip->width)), int(std::ceil(batch.clip->height))};
      SDL_RenderSetClipRect(renderer, &clip);
    } else {
      SDL_RenderSetClipRect(renderer, nullptr);
    }
    const std::span vertices = std::span(list.Vertices()).subspan(batch.firstVertex, batch.vertexCount);
    const std::span indices = std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount);
    SDL_RenderGeometryRaw(renderer, texture, &vertices[0].position.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&vertices[0].color), sizeof(Vertex),
                          &vertices[0].uv.x, sizeof(Vertex), int(vertices.size()), indices.data(),
                          int(indices.size()), sizeof(int));
  }
}

// Then the display keeps it.
bool Window::IsShown(const DrawList& list) const {
  return isWhole && list == last && std::ranges::all_of(list.Batches(), [](const DrawList::Batch& batch) {
           return !batch.texture || batch.texture->toUpload[size_t(batch.material.tone)].empty();
         });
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
  hasWaited = hasGraphicsCard && !IsShown(list);
  if (hasGraphicsCard && !hasWaited) return;
  last = list;
  if (!window) return;  // nobody looks: painted when a picture is asked for
  if (hasGraphicsCard) {
    The<Pace>().Show({RefreshRate(window), [&] {
                        Render(list);
                        SDL_RenderPresent(renderer);
                      }});
  } else {
    ShowPainted();
  }
  isWhole = true;
}

Pixels Window::Screenshot() const {
  Painting whole(options.width, options.height);
  whole.Paint(last);
  return whole.Picture();
}

}  // namespace engine
