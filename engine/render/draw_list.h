#pragma once
#include "engine/render/texture.h"

namespace engine {

enum class Blend : int32_t { Normal, Additive };

// How something is drawn: blending and tone. Tint is the colour of its corners.
struct Material {
  Blend blend = Blend::Normal;
  Tone tone = Tone::Normal;
  friend bool operator==(const Material&, const Material&) = default;
};

struct Vertex {
  Vec2 position;         // pixels of the target, y down
  uint32_t color = ~0u;  // see PackColor
  Vec2 uv;               // 0 to 1 over the texture, from its upper left
  friend bool operator==(const Vertex&, const Vertex&) = default;
};

// What one frame draws, in order. Neighbours with the same texture, material and clip become one call.
class DrawList {
 public:
  struct Batch {
    std::shared_ptr<Texture> texture;  // none: plain colour
    Material material;
    std::optional<Rect> clip;  // pixels, y down
    size_t firstVertex = 0, vertexCount = 0;
    size_t firstIndex = 0, indexCount = 0;  // indices count from the batch's first corner
    friend bool operator==(const Batch&, const Batch&) = default;
  };

  void Clear();
  // Triangles. Indices count from the first of these corners.
  void Add(const std::shared_ptr<Texture>& texture, Material material, std::span<const Vertex> corners,
           std::span<const int> indices);
  // Four corners: lower left, upper left, upper right, lower right.
  void AddQuad(const std::shared_ptr<Texture>& texture, Material material,
               const std::array<Vertex, 4>& corners);
  // Room for many quads at once, whose corners the caller fills in. None when the clip hides everything.
  std::span<Vertex> AddQuads(const std::shared_ptr<Texture>& texture, Material material, size_t count);

  void PushClip(const Rect& area);  // within the one before
  void PopClip();
  const std::optional<Rect>& Clip() const { return clips.empty() ? none : clips.back(); }

  const std::vector<Vertex>& Vertices() const { return vertices; }
  const std::vector<int>& Indices() const { return indices; }
  const std::vector<Batch>& Batches() const { return batches; }
  friend bool operator==(const DrawList&, const DrawList&) = default;

 private:
  Batch& BatchFor(const std::shared_ptr<Texture>& texture, Material material);
  std::vector<Vertex> vertices;
  std::vector<int> indices;
  std::vector<Batch> batches;
  std::vector<std::optional<Rect>> clips;
  std::optional<Rect> none;
};

}  // namespace engine
