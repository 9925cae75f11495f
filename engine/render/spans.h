#pragma once
#include "engine/render/draw_list.h"

// The painter's work on one row of pixels.
namespace engine::spans {

constexpr int kOne = 1 << 16;  // a texel, in the whole numbers that walk over textures

struct Span {
  uint32_t* pixels;
  int count;
  int u, v, stepU, stepV;  // of the first pixel, from the middle of the first texel
};

// Those that a walk between these two places reads, from the first up to the one behind the last.
std::pair<int, int> TexelsBetween(int from, int to, int size);

// Multiplies colours by their alpha and gives them this tone, as the painter mixes them. `to` may be `from`.
void Prepare(std::span<const uint32_t> from, Tone tone, uint32_t* to);

// Colours between reading and mixing are multiplied by their alpha, so that clear texels count for nothing
// and their colour does not show at the edges. One for each thread.
class Brush {
 public:
  // Without a texture the colour alone.
  void Paint(const Span& span, const Pixels* texture, uint32_t color, const Material& material);

 private:
  // These answer with a colour for each pixel. `isEven`: only the first one, which stands for all.
  const uint32_t* ReadAlongRow(const Span& span, const Pixels& texture, bool& isEven);
  const uint32_t* ReadAcrossRows(const Span& span, const Pixels& texture);

  std::vector<uint32_t> texels, colors;
};

}  // namespace engine::spans
