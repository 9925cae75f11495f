#pragma once
#include "engine/data/fields.h"
#include "engine/skeletal/skeleton_data.h"

namespace engine::skeletal {

// Where a drawing lies around its joint: its viewBox, y up. None when there is no such drawing.
using PictureFrame = std::function<std::optional<Rect>(const std::string& picture)>;
std::optional<Rect> FrameOfDrawing(std::string_view svg);

// Reads a skeleton as content/assets/skeletons/README.md describes it. What is wrong goes to `reading`, and
// only that item is left out.
std::shared_ptr<SkeletonData> ReadSkeleton(std::string name, const Json& json, const PictureFrame& frame,
                                           Reading& reading);

// The same from the content folder, with all that it builds on; throws when there is no such file.
std::shared_ptr<SkeletonData> ReadSkeleton(const std::string& name, Reading& reading);

// Lets everybody load skeletons by their name: The<Assets<SkeletonData>>().Load("hero"). Called once at
// start.
void DeclareSkeletons();

}  // namespace engine::skeletal
