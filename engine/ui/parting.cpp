/*
 * Draws a recorded picture again on each call while its alpha falls to zero within 0.15 seconds of
 * unscaled time and marked ranges of its vertices shrink. The marks must be set in pairs while the
 * picture is being recorded, as they store vertex counts.
 */
#include "engine/ui/parting.h"

namespace engine::ui {

void Parting::BeginShrinking(Vec2 center, float scale) {
  // Only the outermost pair makes a piece, so no vertex is scaled twice by nested calls.
  if (depth++ == 0) pieces.push_back({center, scale, picture.Vertices().size(), 0});
}

void Parting::EndShrinking() {
  if (--depth == 0) pieces.back().endVertex = picture.Vertices().size();
}

float Parting::Share() const {
  constexpr float kSeconds = 0.15f;
  return Clamp01(float(The<Clock>().UnscaledTime() - startedAt) / kSeconds);
}

bool Parting::IsOver() const { return Share() >= 1; }

void Parting::Draw(DrawList& list) const {
  const float share = Share();
  std::vector<Vertex> corners = picture.Vertices();
  for (Vertex& corner : corners) {
    const auto alpha = uint32_t(float(corner.color >> 24) * (1 - share));
    corner.color = (corner.color & 0xFFFFFF) | alpha << 24;
  }
  for (const Piece& piece : pieces) {
    // Squaring makes the shrinking start slowly: halfway, a piece bound for 0.8 is still at 0.95.
    const float scale = Lerp(1.0f, piece.scale, share * share);
    for (size_t i = piece.firstVertex; i < piece.endVertex; ++i) {
      corners[i].position = piece.center + (corners[i].position - piece.center) * scale;
    }
  }
  for (const DrawList::Batch& batch : picture.Batches()) {
    if (batch.clip) list.PushClip(*batch.clip);
    list.Add(batch.texture, batch.material, std::span(corners).subspan(batch.firstVertex, batch.vertexCount),
             std::span(picture.Indices()).subspan(batch.firstIndex, batch.indexCount));
    if (batch.clip) list.PopClip();
  }
}

}  // namespace engine::ui
