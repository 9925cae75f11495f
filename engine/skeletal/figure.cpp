/*
 * Ties clock, posture and mesh together: Advance moves the animations and poses the skeleton,
 * Rebuild fills the mesh from that pose.
 */
#include "engine/skeletal/figure.h"

namespace engine::skeletal {

void Figure::Init(std::shared_ptr<const SkeletonData> data, std::string_view skin) {
  state.Reset(data);
  skeleton = Skeleton(std::move(data), skin);
  Rebuild();
}

void Figure::Advance(float seconds) {
  if (!IsReady()) return;
  state.Advance(seconds);
  state.Apply(skeleton);
}

void Figure::Rebuild() {
  if (!IsReady()) {
    mesh = {};
    return;
  }
  // Catches a Play or a new skin since the last Advance.
  if (state.IsChanged() || skeleton.IsChanged()) state.Apply(skeleton);
  skeleton.Build(mesh);
}

}  // namespace engine::skeletal
