/*
 * Paints a row of pixels four at a time, with red and blue split from green and alpha so that
 * products have sixteen bits to grow into. Paint picks the source: the colour alone, ReadAlongRow
 * while v stands still, or ReadAcrossRows when it moves. Both readers blend texels into
 * premultiplied colours in the brush's own buffers, and Cover lays these over the target after
 * tone and tint. What a reader returns points into those buffers, so it holds only until the next
 * reading.
 */
#include "engine/render/spans.h"

namespace engine::spans {

namespace {

// Four pixels at once, and two channels of each of them with room to multiply.
using Four = uint32_t __attribute__((vector_size(16)));
using Lanes = uint16_t __attribute__((vector_size(16)));
using Halves = uint64_t __attribute__((vector_size(16)));
// Alpha is the top byte and red the lowest, as PackColor lays them out.
constexpr uint32_t kOpaque = 0xFF000000, kRedBlue = 0x00FF00FF;

Four Same(uint32_t pixel) { return Four{pixel, pixel, pixel, pixel}; }
Lanes RedBlue(Four pixels) { return Lanes(pixels & kRedBlue); }
Lanes GreenAlpha(Four pixels) { return Lanes(pixels) >> 8; }
// Puts one value into both halves of its pixel, so that it can serve two channels as a factor:
// 0x80 becomes 0x00800080.
Lanes Twice(Four values) { return Lanes(values | values << 16); }
Four Join(Lanes redBlue, Lanes greenAlpha) { return Four(redBlue | greenAlpha << 8); }
bool IsZero(Four pixels) { return (Halves(pixels)[0] | Halves(pixels)[1]) == 0; }
bool AreOpaque(Four pixels) { return IsZero(~pixels & kOpaque); }

Four Load(const uint32_t* from) {
  Four pixels;
  std::memcpy(&pixels, from, sizeof pixels);
  return pixels;
}
// Reads no further than `count` and fills up with zeros. The first pixel is read in any case, so
// `count` must be at least 1.
Four LoadUpTo(const uint32_t* from, int count) {
  if (count >= 4) return Load(from);
  return Four{from[0], count > 1 ? from[1] : 0, count > 2 ? from[2] : 0, 0};
}
void Store(uint32_t* to, Four pixels) { std::memcpy(to, &pixels, sizeof pixels); }
void StoreUpTo(uint32_t* to, Four pixels, int count) {
  if (count >= 4) return Store(to, pixels);
  for (int i = 0; i < count; ++i) to[i] = pixels[i];
}

Lanes Times(Lanes a, Lanes b) {  // 255 counts as 1
  // Divides by 255 with rounding: 255 * 255 + 128 = 65153, plus its upper byte 254 is 65407, whose
  // upper byte is 255. No larger sum can occur, so 16 bits are enough.
  const Lanes product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}
Four Times(Four pixels, Four factors) {
  return Join(Times(RedBlue(pixels), RedBlue(factors)), Times(GreenAlpha(pixels), GreenAlpha(factors)));
}

Four ByAlpha(Four pixels) {
  if (AreOpaque(pixels) || IsZero(pixels)) return pixels;
  const Lanes alpha = Twice(pixels >> 24);
  // Alpha is set to 255 first, so that the product gives alpha back and not its square.
  return Join(Times(RedBlue(pixels), alpha), Times(GreenAlpha(pixels | kOpaque), alpha));
}

Four Between(Four a, Four b, Four shares) {  // of 256
  // Both shares add up to 256, so no sum exceeds 255 * 256 + 128 = 65408, which fits a lane. With
  // 100, 200 and a share of 64 it is (100 * 192 + 200 * 64 + 128) >> 8 = 125. A share of 256 gives
  // b alone.
  const Lanes ofB = Twice(shares), ofA = 256 - ofB;
  return Join((RedBlue(a) * ofA + RedBlue(b) * ofB + 128) >> 8,
              (GreenAlpha(a) * ofA + GreenAlpha(b) * ofB + 128) >> 8);
}

// Takes colours already multiplied by their alpha and keeps them so: no channel comes out above
// alpha, which Mixed relies on.
Four InTone(Four pixels, Tone tone) {
  if (tone == Tone::Normal) return pixels;
  const Four alpha = pixels >> 24;
  // The factor copies alpha into all four bytes, which is white multiplied by its alpha.
  if (tone == Tone::White) return alpha * 0x01010101;
  // The weights add up to 256, so a colour that is grey already keeps its brightness.
  const Four grey = ((pixels & 255) * 77 + (pixels >> 8 & 255) * 150 + (pixels >> 16 & 255) * 29) >> 8;
  // A dead grey looks dirty among bright colours.
  const Four cool = grey * (alpha - __builtin_elementwise_min(grey, alpha)) >> 11;
  // An opaque grey of 128 has a `cool` of 128 * 127 >> 11 = 7 and becomes red 121, green 128 and
  // blue 149. Black and full white have none and stay as they are.
  return (pixels & kOpaque) | (grey + 3 * cool) << 16 | grey << 8 | (grey - cool);
}

Four Mixed(Four under, Four over, Blend blend) {
  if (blend == Blend::Additive) {
    // Each channel stops at 255 in its own lane; adding whole pixels would carry into the next
    // channel.
    auto add = [](Lanes a, Lanes b) { return __builtin_elementwise_min(a + b, RedBlue(Same(~0u))); };
    return Join(add(RedBlue(under), RedBlue(over)), add(GreenAlpha(under), GreenAlpha(over)));
  }
  const Lanes left = Twice(~over >> 24);
  // This sum needs no limit: `over` has no channel above its alpha, and what is left of `under` is
  // at most 255 minus that alpha. A colour not multiplied by its alpha would spill into its
  // neighbour.
  return over + Join(Times(RedBlue(under), left), Times(GreenAlpha(under), left));
}

// Lays what `colorsAt(i)` gives over the pixels from i on.
template <class Colors>
void Cover(const Span& span, Blend blend, Colors colorsAt) {
  auto cover = [&, pixels = span.pixels](int i, int count) {
    const Four over = colorsAt(i);
    // Zero changes nothing in either blend, so the target is not touched.
    if (IsZero(over)) return;
    const bool hides = blend == Blend::Normal && AreOpaque(over);
    StoreUpTo(pixels + i, hides ? over : Mixed(LoadUpTo(pixels + i, count), over, blend), count);
  };
  const int rest = span.count % 4, whole = span.count - rest;
  for (int i = 0; i < whole; i += 4) cover(i, 4);
  // For the last one to three pixels `colorsAt` still gives four, but the target is read and
  // written only up to the end of the span.
  if (rest > 0) cover(whole, rest);
}

// A place between two texels along one side of a texture.
struct Place {
  // Position 1.5 (98304) gives first 1, share 128 and second 2. Without a share second stays
  // first, so the last texel never asks for one behind it.
  Place(int fixed, int size) {
    const int inside = std::clamp(fixed, 0, (size - 1) * kOne);
    first = inside >> 16;
    share = uint32_t(inside >> 8) & 255;
    second = share ? first + 1 : first;
  }
  int first, second;
  uint32_t share;
};

// The same for four pixels at once. Their second texel always follows, with a share of up to all 256.
struct Steps {
  using Places = int32_t __attribute__((vector_size(16)));
  struct Texels {
    Places first;
    Four share;
  };
  Steps(int fixed, int step, int size)
      : next(fixed + Places{0, 1, 2, 3} * step), step(4 * step), size(size) {}
  void GoOn() { next += step; }
  Texels Now() const {
    const Places none{};
    const Places inside =
        __builtin_elementwise_min(__builtin_elementwise_max(next, none), none + (size - 1) * kOne);
    // The last texel is reached as the second of a pair: on a side of 4, position 3 gives first 2
    // with a share of 256. A side of one texel gives 0 and 0.
    const Places first = __builtin_elementwise_min(inside >> 16, none + std::max(0, size - 2));
    return {first, Four(inside - (first << 16)) >> 8};
  }
  Places next;
  int step, size;
};

// The buffer only grows, and growing may move it, so pointers from an earlier call end here.
uint32_t* RoomFor(std::vector<uint32_t>& buffer, int count) {
  if (buffer.size() < size_t(count) + 8) buffer.resize(size_t(count) + 8);  // the last four may reach past it
  return buffer.data();
}

}  // namespace

// Uses the same Place as ReadAlongRow, so both agree on the range, whichever way the walk goes.
// From 1.5 to 3.5 on a side of 8 it gives 1 and 5.
std::pair<int, int> TexelsBetween(int from, int to, int size) {
  return {Place(std::min(from, to), size).first, Place(std::max(from, to), size).second + 1};
}

void Prepare(std::span<const uint32_t> from, Tone tone, uint32_t* to) {
  for (size_t i = 0; i < from.size(); i += 4) {
    const int count = int(std::min<size_t>(4, from.size() - i));
    // Four pixels are loaded before they are stored in the same place, which is why `to` may be
    // `from`.
    StoreUpTo(to + i, InTone(ByAlpha(LoadUpTo(&from[i], count)), tone), count);
  }
}

void Brush::Paint(const Span& span, const Pixels* texture, uint32_t color, const Material& material) {
  const uint32_t white = ~0u;
  // ReadAlongRow may set this as well; ReadAcrossRows leaves it false.
  bool isEven = !texture;
  const uint32_t* read = !texture          ? &white
                         : span.stepV == 0 ? ReadAlongRow(span, *texture, isEven)
                                           : ReadAcrossRows(span, *texture);
  // Pixels and tint are both multiplied by their alpha, so their product is too.
  const Four tint = ByAlpha(Same(color));
  auto tinted = [&](Four pixels) { return Times(InTone(pixels, material.tone), tint); };
  if (isEven) {
    Cover(span, material.blend, [over = tinted(Same(*read))](int) { return over; });
  } else if (color == white && material.tone == Tone::Normal) {
    // White is a factor of 255, which Times counts as 1, so leaving the product out changes
    // nothing.
    Cover(span, material.blend, [&](int i) { return Load(read + i); });
  } else {
    Cover(span, material.blend, [&](int i) { return tinted(Load(read + i)); });
  }
}

// What is not turned: first the two rows of texels become one, then the pixels are taken out of that.
const uint32_t* Brush::ReadAlongRow(const Span& span, const Pixels& texture, bool& isEven) {
  const int lastU = span.u + span.stepU * (span.count - 1);
  const Place row(span.v, texture.height), low(std::min(span.u, lastU), texture.width),
      high(std::max(span.u, lastU), texture.width);
  const int count = high.second - low.first + 1;
  const uint32_t* upper = &texture.data[size_t(row.first) * size_t(texture.width) + size_t(low.first)];
  // Without a share both pointers name the same row, so the last row needs none below it.
  const uint32_t* lower = upper + (row.second - row.first) * texture.width;
  // The next span mostly reads the row below; in a large picture, waiting for it is much of the work.
  const uint32_t* coming = lower + (row.second + 1 < texture.height ? texture.width : 0);
  uint32_t* line = RoomFor(texels, count);
  for (int i = 0; i < count; i += 4) {
    __builtin_prefetch(coming + i);
    const Four above = LoadUpTo(upper + i, count - i), below = LoadUpTo(lower + i, count - i);
    Store(line + i,
          IsZero(above ^ below) ? ByAlpha(above) : Between(ByAlpha(above), ByAlpha(below), Same(row.share)));
  }
  isEven = std::all_of(line, line + count, [&](uint32_t texel) { return texel == line[0]; });
  // The count shows that the right end was not clamped, but the left end needs its own test: ten
  // pixels from u = -0.5 also touch ten texels, 0 to 9, and would pass for an unscaled walk.
  const bool isUnscaled = span.stepU == kOne && span.u >= 0 && count == span.count + (low.share ? 1 : 0);
  if (isEven || (isUnscaled && low.share == 0)) return line;

  uint32_t* result = RoomFor(colors, span.count);
  if (isUnscaled) {
    for (int i = 0; i < span.count; i += 4)
      Store(result + i, Between(Load(line + i), Load(line + i + 1), Same(low.share)));
    return result;
  }
  using Places = int32_t __attribute__((vector_size(16)));
  // `line` begins at low.first, so the walk is moved there and clamped to the texels that were
  // read.
  const Places none{}, most = none + (count - 1) * kOne;
  Places next = span.u - low.first * kOne + Places{0, 1, 2, 3} * span.stepU;
  for (int i = 0; i < span.count; i += 4, next += 4 * span.stepU) {
    const Four u = Four(__builtin_elementwise_min(__builtin_elementwise_max(next, none), most)), x = u >> 16;
    // Near the picture's own size the four texels mostly are neighbours.
    const bool areNeighbours = IsZero(x - x[0] - Four{0, 1, 2, 3});
    auto take = [&](const uint32_t* from) {
      return areNeighbours ? Load(from + x[0]) : Four{from[x[0]], from[x[1]], from[x[2]], from[x[3]]};
    };
    // At the last texel the right one lies behind the line. Its share is 0 there, so its content
    // does not count, and RoomFor has left space to read it.
    const Four left = take(line), right = take(line + 1);
    Store(result + i, IsZero(left ^ right) ? left : Between(left, right, u >> 8 & 255));
  }
  return result;
}

const uint32_t* Brush::ReadAcrossRows(const Span& span, const Pixels& texture) {
  uint32_t* result = RoomFor(colors, span.count);
  Steps u(span.u, span.stepU, texture.width), v(span.v, span.stepV, texture.height);
  // On a side of one texel the offset is 0, so the same texel is taken twice instead of one
  // outside the picture.
  const int right = texture.width > 1 ? 1 : 0, below = texture.height > 1 ? texture.width : 0;
  for (int i = 0; i < span.count; i += 4, u.GoOn(), v.GoOn()) {
    const Steps::Texels x = u.Now(), y = v.Now();
    const auto at = y.first * texture.width + x.first;
    auto take = [&](int offset) {
      const uint32_t* from = texture.data.data() + offset;
      return Four{from[at[0]], from[at[1]], from[at[2]], from[at[3]]};
    };
    const Four corners[] = {take(0), take(right), take(below), take(below + right)};
    if (IsZero(corners[0] | corners[1] | corners[2] | corners[3])) {
      Store(result + i, Four{});
      continue;
    }
    auto side = [&](int first) {
      return Between(ByAlpha(corners[first]), ByAlpha(corners[first + 1]), x.share);
    };
    // Corners 0 and 1 are the upper pair, 2 and 3 the lower; each is blended across first, then
    // the two results downwards.
    Store(result + i, Between(side(0), side(2), y.share));
  }
  return result;
}

}  // namespace engine::spans
