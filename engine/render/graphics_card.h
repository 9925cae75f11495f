#pragma once
#include "engine/render/draw_list.h"

struct SDL_Window;
struct SDL_Renderer;

namespace engine {

// Shows with the graphics card what a Painting paints without one. Drawing throws when the card does not take
// it: a picture is too large or does not fit any more, or the card has gone.
class GraphicsCard {
 public:
  // None where there is none. `any`: also OpenGL that only the processors work for.
  static std::unique_ptr<GraphicsCard> Find(SDL_Window* window, bool any);

  void Draw(const DrawList& list);
  void Show();                                  // what was drawn; waits for the screen
  Pixels Picture(int width, int height) const;  // of what was drawn, but not yet shown
  bool HasAll(const DrawList& list) const;      // no picture in it was written to since it was drawn

 private:
  struct Copy;
  explicit GraphicsCard(std::shared_ptr<SDL_Renderer> renderer) : renderer(std::move(renderer)) {}
  Copy& CopyOf(const DrawList::Batch& batch) const;
  void Draw(const DrawList& list, const DrawList::Batch& batch);

  std::shared_ptr<SDL_Renderer> renderer;
  std::vector<uint32_t> colors;  // of the corners
};

}  // namespace engine
