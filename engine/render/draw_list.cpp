/*
 * Gathers the triangles of one frame in shared arrays of corners and indices, cut into batches.
 * The adding methods ask BatchFor for a batch, append to the ends of the arrays and raise the
 * batch's counts. Only the last batch grows, so its ranges stay unbroken and the drawing order
 * holds.
 */
#include "engine/render/draw_list.h"

namespace engine {

void DrawList::Clear() {
  vertices.clear();
  indices.clear();
  batches.clear();
  clips.clear();
}

DrawList::Batch& DrawList::BatchFor(const std::shared_ptr<Texture>& texture, Material material) {
  const bool joins = !batches.empty() && batches.back().texture == texture &&
                     batches.back().material == material && batches.back().clip == Clip();
  // The new batch starts at the present ends of both arrays, so it must be opened before anything
  // is appended.
  if (!joins) batches.push_back({texture, material, Clip(), vertices.size(), 0, indices.size(), 0});
  return batches.back();
}

void DrawList::Add(const std::shared_ptr<Texture>& texture, Material material,
                   std::span<const Vertex> corners, std::span<const int> triangles) {
  if (Clip() && Clip()->IsEmpty()) return;
  Batch& batch = BatchFor(texture, material);
  // With 4 corners already in the batch, index 2 becomes 6.
  const int first = int(batch.vertexCount);
  vertices.insert(vertices.end(), corners.begin(), corners.end());
  for (int index : triangles) indices.push_back(first + index);
  batch.vertexCount += corners.size();
  batch.indexCount += triangles.size();
}

std::span<Vertex> DrawList::AddQuads(const std::shared_ptr<Texture>& texture, Material material,
                                     size_t count) {
  if (count == 0 || (Clip() && Clip()->IsEmpty())) return {};
  Batch& batch = BatchFor(texture, material);
  int corner = int(batch.vertexCount);
  size_t index = indices.size();
  indices.resize(index + count * 6);
  for (size_t i = 0; i < count; ++i, corner += 4) {
    // The second quad of a new batch gets 4, 5, 6, 4, 6, 7.
    for (int offset : {0, 1, 2, 0, 2, 3}) indices[index++] = corner + offset;
  }
  const size_t first = vertices.size();
  vertices.resize(first + count * 4);
  batch.vertexCount += count * 4;
  batch.indexCount += count * 6;
  // The span points into the vertices, so it must be filled before more corners are added.
  return std::span(vertices).subspan(first);
}

void DrawList::AddQuad(const std::shared_ptr<Texture>& texture, Material material,
                       const std::array<Vertex, 4>& corners) {
  const std::span<Vertex> room = AddQuads(texture, material, 1);
  if (!room.empty()) std::copy(corners.begin(), corners.end(), room.begin());
}

void DrawList::PushClip(const Rect& area) { clips.push_back(Clip() ? Intersection(*Clip(), area) : area); }
void DrawList::PopClip() { clips.pop_back(); }

}  // namespace engine
