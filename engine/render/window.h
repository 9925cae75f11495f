#pragma once
#include "engine/core/event.h"
#include "engine/render/draw_list.h"

struct SDL_Window;

namespace engine {

class GraphicsCard;
class Painting;

enum class InputKind : int32_t {
  PointerDown,
  PointerMove,
  PointerUp,
  Wheel,
  KeyDown,
  KeyUp,
  Text,
  TextEditing
};

// What the player did. Points are pixels of the window with y up; the mouse is pointer 0.
struct InputEvent {
  InputKind kind = InputKind::PointerMove;
  int pointer = 0;
  Vec2 point;
  Vec2 wheel;
  std::string key;  // "Escape", "Return", "Backspace", "Left", "A" and so on
  bool shift = false, control = false;
  bool repeated = false;  // the key is still held down
  std::string text;       // what was typed
};

// The window, or without one a surface of the same size, so that everything else runs the same.
class Window {
 public:
  struct Options {
    int width = 720, height = 1280;
    bool headless = true;
    std::string title;
    Pixels icon;
    bool takesAnyCard =
        false;  // also OpenGL that only the processors work for; tests see so what players see
  };

  Window();
  ~Window();
  void Open(const Options& options);
  bool IsHeadless() const { return options.headless; }
  bool HasFocus() const;
  bool HasWaited() const { return hasWaited; }  // for the screen, when it drew the last frame
  int Width() const { return options.width; }   // pixels
  int Height() const { return options.height; }
  void Resize(int width, int height);

  // Takes what happened since the last frame and tells the listeners. Also hides, shows and ends the program.
  void TakeInput();
  void Send(const InputEvent& event) { inputs.Raise(event); }  // as if the player had done it
  const Event<const InputEvent&>& OnInput() const { return inputs; }
  const Event<>& OnResize() const { return resized; }
  void SetTextInput(bool on);
  // Where text is written: the input method shows its choices beside it.
  void PlaceTextInput(const Rect& area);

  void Draw(const DrawList& list);
  // Leaves out all drawing while everything else runs.
  void SetDrawing(bool on) { drawing = on; }
  bool IsDrawing() const { return drawing; }
  const DrawList& LastFrame() const { return last; }
  Pixels Screenshot() const;  // of what was drawn last, by whoever has drawn it

  // A box of the desktop's own, until the player closes it: for when the game itself cannot show anything.
  static void ShowError(const std::string& text);

 private:
  void FollowSize();
  void ChooseRenderer();
  bool IsOnCard() const;
  bool PreparePainting();
  void ToggleFullScreen();
  bool ShowByCard();
  void ShowPainted();

  Options options;
  SDL_Window* window = nullptr;
  std::unique_ptr<GraphicsCard> card;
  std::unique_ptr<Painting> painted;  // without a graphics card
  bool hasWaited = false;
  bool isWhole = false;     // the desktop has all of the last frame
  bool isShortcut = false;  // the last key that went down, which so writes nothing
  DrawList last;
  bool drawing = true;
  EventSource<const InputEvent&> inputs;
  EventSource<> resized;
};

}  // namespace engine
