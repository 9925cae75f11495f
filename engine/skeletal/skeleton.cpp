/*
 * Holds a posture and turns it into places and triangles. The game's settings for slots go into
 * `own`; Stand copies a posture into `now` and works out where each bone lies, and Build and the
 * queries read from `now` and `places`. A change to `own` is therefore seen only after the next
 * Stand, while skin, scale and the figure's colour need none, being looked up when they are used.
 */
#include "engine/skeletal/skeleton.h"

namespace engine::skeletal {

std::span<const Mesh::Piece> Mesh::Layer(size_t index) const {
  // With 5 pieces and one cut at 2, layer 0 has pieces 0 and 1, layer 1 the rest. The index may
  // not exceed the number of cuts.
  const size_t first = index == 0 ? 0 : cuts[index - 1];
  const size_t end = index < cuts.size() ? cuts[index] : pieces.size();
  return std::span(pieces).subspan(first, end - first);
}

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> shared, std::string_view skin)
    : data(std::move(shared)) {
  if (!data) return;
  for (const Bone& bone : data->bones) own.bones.push_back(bone.rest);
  for (const Slot& slot : data->slots) own.slots.push_back({slot.color, slot.shows});
  own.order = &data->order;
  places.resize(own.bones.size());
  SetSkin(skin);
  // Comes last, since it clears `changed`, which SetSkin may set.
  Stand(own);
}

bool Skeleton::SetSkin(std::string_view name) {
  const Skin* found = data->FindSkin(name);
  if (!found && !name.empty()) return false;
  skin = found;
  changed = true;
  return true;
}

void Skeleton::SetSlotColor(int32_t slot, Color tint) {
  if (slot < 0) return;
  own.slots[size_t(slot)].color = tint;
  changed = true;
}

bool Skeleton::SetAttachment(int32_t slot, std::string_view name) {
  if (slot < 0) return false;
  int32_t found = -1;
  for (int32_t each : data->slots[size_t(slot)].attachments) {
    if (data->attachments[size_t(each)].name == name) found = each;
  }
  if (found < 0 && !name.empty()) return false;
  own.slots[size_t(slot)].shows = found;
  changed = true;
  return true;
}

const Attachment* Skeleton::Resolve(int32_t attachment) const {
  if (attachment < 0) return nullptr;
  return &data->attachments[size_t(skin ? skin->instead[size_t(attachment)] : attachment)];
}

const Attachment* Skeleton::AttachmentOf(int32_t slot) const {
  return slot < 0 ? nullptr : Resolve(now.slots[size_t(slot)].shows);
}

Vec2 Skeleton::PointOf(int32_t slot) const {
  const Attachment* shown = AttachmentOf(slot);
  const Affine place = PlaceOf(slot < 0 ? -1 : data->slots[size_t(slot)].bone);
  return place.Apply(shown && shown->IsPoint() ? Vec2{shown->place.dx, shown->place.dy} : Vec2{});
}

void Skeleton::Stand(const Posture& posture) {
  if (&posture != &now) now = posture;
  for (size_t i = 0; i < places.size(); ++i) {
    const int32_t parent = data->bones[i].parent;
    // Needs parents ahead of their children in the bone list, or a child would use its parent's
    // place from the last stand.
    places[i] = parent < 0 ? now.bones[i].Place() : places[size_t(parent)] * now.bones[i].Place();
  }
  changed = false;
}

void Skeleton::Build(Mesh& mesh) const {
  mesh.points.clear();
  mesh.uvs.clear();
  mesh.indices.clear();
  mesh.pieces.clear();
  mesh.cuts.clear();
  const Affine flip = Flip();
  Vec2 low{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, high = -low;

  for (uint16_t index : *now.order) {
    // The cut is made before hidden or empty slots are skipped, so layer numbers stay the same
    // whatever a slot shows.
    if (std::find(separators.begin(), separators.end(), index) != separators.end()) {
      mesh.cuts.push_back(uint32_t(mesh.pieces.size()));
    }
    const Slot& slot = data->slots[index];
    const Posture::SlotLook& look = now.slots[index];
    const Attachment* shown = slot.hidden ? nullptr : Resolve(look.shows);
    if (!shown || shown->IsPoint()) continue;

    const auto first = uint32_t(mesh.points.size());
    mesh.pieces.push_back({shown->picture, slot.blend, color * look.color * shown->tint, first,
                           uint32_t(shown->corners.size()), uint32_t(mesh.indices.size()),
                           uint32_t(shown->indices.size())});
    const Affine place = flip * places[size_t(slot.bone)];
    for (size_t i = 0; i < shown->corners.size(); ++i) {
      Vec2 at;
      if (shown->pulls.empty()) {
        at = place.Apply(shown->corners[i].at);
      } else {
        // Two bones pull at this corner, each with its own position for it; the flip comes last,
        // over the blend.
        auto& [a, b] = shown->pulls[i];
        at = flip.Apply(places[a.bone].Apply(a.at) * a.share + places[b.bone].Apply(b.at) * b.share);
      }
      low = {std::min(low.x, at.x), std::min(low.y, at.y)};
      high = {std::max(high.x, at.x), std::max(high.y, at.y)};
      mesh.points.push_back(at);
      mesh.uvs.push_back(shown->corners[i].uv);
    }
    // Attachment indices count from 0; `first` moves them to this piece's corners in the shared
    // arrays. They are 16 bits wide, so the points of one mesh must fit into 65,536.
    for (uint16_t corner : shown->indices) mesh.indices.push_back(uint16_t(first + corner));
  }
  // Without points `low` and `high` still hold their extreme starting values.
  mesh.bounds = mesh.points.empty() ? Rect{} : Rect::Between(low, high);
}

}  // namespace engine::skeletal
