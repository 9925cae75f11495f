/*
 * Checks that the painter's picture of the last frame agrees with what OpenGL makes of the same
 * draw list. The list is painted twice, moved a fiftieth of a pixel to either side, and compared
 * each time with one screenshot from a second window. A pixel keeps the smaller of its two
 * differences, and the picture fails when too many pixels still stand out. The three image files
 * are written on failure alone.
 */
#include "tests/screens/both_ways.h"

#include "engine/data/files.h"
#include "engine/render/painter.h"
#include "engine/render/window.h"

namespace app {

using namespace engine;

namespace {

// Copies the list with its corners shifted by way. Clips stay where they were, so only the shapes
// move. The indices go over unchanged, which needs them to count from the first vertex of their
// own batch, since Add gets just that batch's corners.
DrawList Moved(const DrawList& list, Vec2 way) {
  DrawList moved;
  for (const DrawList::Batch& batch : list.Batches()) {
    const std::span corners = std::span(list.Vertices()).subspan(batch.firstVertex, batch.vertexCount);
    std::vector<Vertex> aside(corners.begin(), corners.end());
    for (Vertex& corner : aside) corner.position += way;
    if (batch.clip) moved.PushClip(*batch.clip);
    moved.Add(batch.texture, batch.material, aside,
              std::span(list.Indices()).subspan(batch.firstIndex, batch.indexCount));
    if (batch.clip) moved.PopClip();
  }
  return moved;
}

// The window outlives the call: the first call opens it and later ones resize it when the size
// differs.
Pixels ShownByCard(const DrawList& list, int width, int height) {
  static Window window;  // to open one takes longer than to draw
  if (window.IsHeadless())
    window.Open({.width = width, .height = height, .headless = false, .title = "Card", .takesAnyCard = true});
  if (window.Width() != width || window.Height() != height) window.Resize(width, height);
  window.TakeInput();
  window.Draw(list);
  if (!window.HasWaited()) throw std::runtime_error("There is no OpenGL to stand for a graphics card");
  return window.Screenshot();
}

// From 0 to 255 in each pixel.
Pixels Difference(const Pixels& a, const Pixels& b) {
  Pixels difference(a.width, a.height);
  for (size_t i = 0; i < a.data.size(); ++i) {
    // The top byte is left out, so alpha does not count. Channels that are 3, 20 and 7 apart give
    // 20.
    for (int shift : {0, 8, 16}) {
      const int apart = std::abs(int(a.data[i] >> shift & 255) - int(b.data[i] >> shift & 255));
      difference.data[i] = std::max(difference.data[i], uint32_t(apart));
    }
  }
  return difference;
}

}  // namespace

bool LooksTheSameOnCard(const std::string& picture) {
  constexpr uint32_t kSeen = 16;
  constexpr int kMostSeen = 40;  // pixels, at the edges of what is turned
  constexpr Vec2 kAside{0.02f, 0.02f};
  const DrawList& list = The<Window>().LastFrame();
  Painting painting(The<Window>().Width(), The<Window>().Height());
  painting.Paint(Moved(list, -kAside));
  // painted is a reference and shown a copy. The second comparison below depends on painted
  // following what the painter paints next.
  const Pixels &painted = painting.Picture(), shown = ShownByCard(list, painted.width, painted.height);
  Pixels difference = Difference(painted, shown);
  // An edge that runs through the very middle of pixels belongs to either side of them, as each card likes
  // it.
  painting.Paint(Moved(list, kAside));
  // A pixel that is 90 off on one side and 4 off on the other counts as 4.
  std::ranges::transform(difference.data, Difference(painted, shown).data, difference.data.begin(),
                         [](uint32_t a, uint32_t b) { return std::min(a, b); });
  // A difference of exactly 16 is not seen yet, and 40 seen pixels still pass.
  const auto seen = std::ranges::count_if(difference.data, [](uint32_t apart) { return apart > kSeen; });
  if (seen <= kMostSeen) return true;
  // Makes faint differences visible as opaque grey: 20 becomes 80, or 0xFF505050, and from 64 on a
  // pixel is white.
  for (uint32_t& apart : difference.data) apart = 0xFF000000 | std::min(255u, apart * 4) * 0x010101;
  WriteFileSafely(picture + "_card.png", shown.ToPng(), {.flush = false});
  WriteFileSafely(picture + "_painted.png", painted.ToPng(), {.flush = false});
  WriteFileSafely(picture + "_difference.png", difference.ToPng(), {.flush = false});
  return false;
}

}  // namespace app
