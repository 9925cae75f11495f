/*
 * Draws lists of triangles through an SDL renderer and keeps on the card a copy of each texture
 * they use. Find makes the renderer or returns null. Draw then clears the frame and goes through
 * the batches in order, bringing changed tiles to the card before the triangles that read them.
 * The copies hang on the textures, one for each tone, and hold their renderer weakly, so either
 * may go first. What SDL refuses while drawing is thrown, and Picture has its place between Draw
 * and Show.
 */
#include "engine/render/graphics_card.h"

#include <SDL.h>
#include <unistd.h>

#include "engine/render/spans.h"

namespace engine {

namespace {

// Where the system offers no card, to ask OpenGL takes a quarter of a second, and only to hear that.
bool MayHaveGraphicsCard() {
  // One of these is enough, and it only has to exist: whether it can be used shows when the
  // renderer is made.
  constexpr const char* kDevices[] = {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"};
  return std::any_of(std::begin(kDevices), std::end(kDevices),
                     [](const char* device) { return access(device, F_OK) == 0; });
}

// OpenGL that only the processors work for is slower than our own painter.
bool IsGraphicsCard(SDL_Renderer* renderer, bool orProcessors) {
  SDL_RendererInfo info;
  if (SDL_GetRendererInfo(renderer, &info) != 0 || !(info.flags & SDL_RENDERER_ACCELERATED)) return false;
  // SDL's name for its way of drawing. Ways other than OpenGL are taken at their word, and with
  // `orProcessors` OpenGL is too.
  if (orProcessors || !std::string_view(info.name).starts_with("opengl")) return true;
  constexpr unsigned kRendererName = 0x1F01;
  // This needs the OpenGL context that the new renderer has just made current. If there is no
  // function or no answer, `name` is null, no part matches, and the renderer counts as a card.
  const auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
  const char* name = getString ? getString(kRendererName) : nullptr;
  auto isNamed = [&](const char* part) { return name && std::strstr(name, part); };
  return !isNamed("llvmpipe") && !isNamed("softpipe") && !isNamed("Software Rasterizer");
}

// SDL returns 0 for success. The message has to be fetched at once, as a later SDL call may
// replace it.
void Need(int result) {
  if (result != 0) throw std::runtime_error(SDL_GetError());
}

// For colours that are multiplied by their alpha.
SDL_BlendMode ModeOf(Blend blend) {
  // The colour already holds its alpha, so it is added whole. A 100 with alpha 128 over a 200
  // gives 100 + 200 * 127 / 255, about 200; additive it gives 300, which ends at 255.
  const auto under = blend == Blend::Additive ? SDL_BLENDFACTOR_ONE : SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA;
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, under, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                    under, SDL_BLENDOPERATION_ADD);
}

// Calls `visit` for each tile of its texture that a batch reads, smoothing included; for some several times.
template <class Visit>
void ForEachTileOf(const DrawList& list, const DrawList::Batch& batch, Visit visit) {
  const Texture& texture = *batch.texture;
  const float width = float(texture.Width()), height = float(texture.Height());
  const PixelArea all{0, 0, texture.Width(), texture.Height()};
  // The indices count from the batch's first vertex, not from the start of the list.
  const Vertex* corners = list.Vertices().data() + batch.firstVertex;
  const int* indices = list.Indices().data() + batch.firstIndex;
  for (const int* end = indices + batch.indexCount; indices < end; indices += 3) {
    const Vec2 a = corners[indices[0]].uv, b = corners[indices[1]].uv, c = corners[indices[2]].uv;
    const auto [left, right] = std::minmax({a.x, b.x, c.x});
    const auto [top, bottom] = std::minmax({a.y, b.y, c.y});
    // Linear smoothing also reads neighbouring texels, hence the margin. With a width of 300, 0.25
    // to 0.5 becomes 74 to 152, the right end excluded. The intersection below cuts off what the
    // margin adds beyond the texture.
    const PixelArea read{int(left * width) - 1, int(top * height) - 1, int(right * width) + 2,
                         int(bottom * height) + 2};
    texture.ForEachTile(Intersection(all, read), visit);
  }
}

}  // namespace

// What the card has of a texture in one tone: the tiles that were drawn, as they were then.
struct GraphicsCard::Copy {
  Copy(const std::shared_ptr<SDL_Renderer>& renderer, const Texture& texture)
      : renderer(renderer),
        picture(SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                  texture.Width(), texture.Height())),
        writes(texture.CountTiles(), -1) {
    // A texture that SDL could not make, for instance because it is too large, throws here, before
    // CopyOf has put the copy into its slot.
    Need(picture ? SDL_SetTextureScaleMode(picture, SDL_ScaleModeLinear) : -1);
  }
  Copy(const Copy&) = delete;
  ~Copy() {
    // Destroying a renderer destroys its textures too, so the picture may only be destroyed while
    // the renderer lives.
    if (!renderer.expired()) SDL_DestroyTexture(picture);
  }
  void Update(const Texture& texture, Tone tone, size_t tile, const PixelArea& area) {
    const int64_t lastWrite = texture.LastWrite(tile);
    // Compares and notes the write in one step. A tile that ForEachTileOf visits again for the
    // next triangle therefore costs no second upload.
    if (std::exchange(writes[tile], lastWrite) == lastWrite) return;
    // Rows lie a full tile apart even where the tile is cut short by the texture's edge. The row
    // length given to SDL_UpdateTexture has to match that.
    std::array<uint32_t, Texture::kTile * Texture::kTile> colors;
    for (int y = 0; y < area.Height(); ++y) {
      const size_t first = size_t(area.top + y) * size_t(texture.Width()) + size_t(area.left);
      spans::Prepare({&texture.GetPixels().data[first], size_t(area.Width())}, tone,
                     &colors[size_t(y * Texture::kTile)]);
    }
    const SDL_Rect target{area.left, area.top, area.Width(), area.Height()};
    Need(SDL_UpdateTexture(picture, &target, colors.data(), Texture::kTile * int(sizeof colors[0])));
  }
  std::weak_ptr<SDL_Renderer> renderer;
  SDL_Texture* picture;
  std::vector<int64_t> writes;  // the last one to each tile; -1 before it is drawn
};

std::unique_ptr<GraphicsCard> GraphicsCard::Find(SDL_Window* window, bool any) {
  if (!any && !MayHaveGraphicsCard()) return nullptr;
  SDL_Renderer* made = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
  if (!made) return nullptr;
  // From here on the pointer owns the renderer, so refusing it below also destroys it.
  std::shared_ptr<SDL_Renderer> renderer(made, SDL_DestroyRenderer);
  if (!IsGraphicsCard(made, any)) return nullptr;
  return std::unique_ptr<GraphicsCard>(new GraphicsCard(std::move(renderer)));
}

// Needs a batch with a texture. The copy is made anew when the slot is empty or its copy belongs
// to another renderer; one that has gone locks to null and so differs as well.
GraphicsCard::Copy& GraphicsCard::CopyOf(const DrawList::Batch& batch) const {
  std::shared_ptr<void>& slot = batch.texture->onCard[size_t(batch.material.tone)];
  const auto* copy = static_cast<Copy*>(slot.get());
  if (!copy || copy->renderer.lock() != renderer) slot = std::make_shared<Copy>(renderer, *batch.texture);
  return *static_cast<Copy*>(slot.get());
}

// Compares without uploading anything. A texture that was not drawn on this renderer gets a fresh
// copy here, whose tiles all stand at -1.
bool GraphicsCard::HasAll(const DrawList& list) const {
  bool hasAll = true;
  for (const DrawList::Batch& batch : list.Batches()) {
    if (!batch.texture) continue;
    const Copy& copy = CopyOf(batch);
    ForEachTileOf(list, batch, [&](size_t tile, const PixelArea&) {
      hasAll &= copy.writes[tile] == batch.texture->LastWrite(tile);
    });
  }
  return hasAll;
}

void GraphicsCard::Draw(const DrawList& list) {
  colors.clear();
  // Gathered for the whole list at once, so that a batch finds its colours at the same
  // `firstVertex` as its corners.
  for (const Vertex& corner : list.Vertices()) colors.push_back(corner.color);
  spans::Prepare(colors, Tone::Normal, colors.data());
  Need(SDL_SetRenderDrawColor(renderer.get(), 0, 0, 0, 255));
  Need(SDL_RenderSetClipRect(renderer.get(), nullptr));
  Need(SDL_RenderClear(renderer.get()));
  for (const DrawList::Batch& batch : list.Batches()) Draw(list, batch);
  // SDL may hold commands back until a flush. Doing it here lets a failure be thrown from Draw,
  // since presenting reports none.
  Need(SDL_RenderFlush(renderer.get()));
}

void GraphicsCard::Draw(const DrawList& list, const DrawList::Batch& batch) {
  const SDL_BlendMode mode = ModeOf(batch.material.blend);
  SDL_Texture* picture = nullptr;
  if (batch.texture) {
    Copy& copy = CopyOf(batch);
    ForEachTileOf(list, batch, [&](size_t tile, const PixelArea& area) {
      copy.Update(*batch.texture, batch.material.tone, tile, area);
    });
    picture = copy.picture;
    // SDL takes the blend mode from the texture where there is one, and otherwise from the
    // renderer's drawing state, so it is set in one place or the other.
    Need(SDL_SetTextureBlendMode(picture, mode));
  } else {
    Need(SDL_SetRenderDrawBlendMode(renderer.get(), mode));
  }
  const PixelArea clip = batch.clip ? PixelArea::Around(*batch.clip) : PixelArea();
  const SDL_Rect area{clip.left, clip.top, clip.Width(), clip.Height()};
  // The clip stays set in the renderer from batch to batch, so a batch without one has to remove
  // it with null.
  Need(SDL_RenderSetClipRect(renderer.get(), batch.clip ? &area : nullptr));
  static_assert(sizeof(uint32_t) == sizeof(SDL_Color));
  const Vertex* corners = list.Vertices().data() + batch.firstVertex;
  // Positions and texture coordinates are read out of the vertices, a whole Vertex apart, while
  // the colours come from the prepared array with a step of its own.
  Need(SDL_RenderGeometryRaw(renderer.get(), picture, &corners->position.x, sizeof(Vertex),
                             reinterpret_cast<const SDL_Color*>(colors.data() + batch.firstVertex),
                             sizeof(uint32_t), &corners->uv.x, sizeof(Vertex), int(batch.vertexCount),
                             list.Indices().data() + batch.firstIndex, int(batch.indexCount), sizeof(int)));
}

void GraphicsCard::Show() { SDL_RenderPresent(renderer.get()); }

// Null asks for the renderer's whole output, so the width and height given here have to be those
// of the output.
Pixels GraphicsCard::Picture(int width, int height) const {
  Pixels picture(width, height);
  Need(SDL_RenderReadPixels(renderer.get(), nullptr, SDL_PIXELFORMAT_RGBA32, picture.data.data(),
                            width * int(sizeof picture.data[0])));
  return picture;
}

}  // namespace engine
