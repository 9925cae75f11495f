#include "engine/render/draw_list.h"

namespace engine {

void DrawList::Clear() {
  vertices.clear();
  indices.clear();
  batches.clear();
  clips.clear();
}

void DrawList::Add(const std::shared_ptr<Texture>& texture, Material material, std::span<const Vertex> corners,
                   std::span<const int> triangles) {
  if (Clip() && Clip()->IsEmpty()) return;
  const bool joins = !batches.empty() && batches.back().texture == texture && batches.back().material == material &&
                     batches.back().clip == Clip();
  if (!joins) batches.push_back({texture, material, Clip(), vertices.size(), 0, indices.size(), 0});
  Batch& batch = batches.back();
  const int first = int(batch.vertexCount);
  vertices.insert(vertices.end(), corners.begin(), corners.end());
  for (int index : triangles) indices.push_back(first + index);
  batch.vertexCount += corners.size();
  batch.indexCount += triangles.size();
}

void DrawList::AddQuad(const std::shared_ptr<Texture>& texture, Material material,
                       const std::array<Vertex, 4>& corners) {
  static constexpr int kTriangles[] = {0, 1, 2, 0, 2, 3};
  Add(texture, material, corners, kTriangles);
}

void DrawList::PushClip(const Rect& area) { clips.push_back(Clip() ? Intersection(*Clip(), area) : area); }
void DrawList::PopClip() { clips.pop_back(); }

}  // namespace engine
