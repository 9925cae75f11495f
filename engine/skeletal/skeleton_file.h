#pragma once
#include "engine/data/fields.h"
#include "engine/skeletal/skeleton_data.h"

namespace engine::skeletal {

// Where a picture lies around its joint: the viewBox of its drawing, y up. None when there is no such
// picture.
using PictureFrame = std::function<std::optional<Rect>(const std::string& picture)>;

// Reads a skeleton as content/assets/skeletons/README.md describes it. What is wrong goes to `reading`, and
// only that item is left out.
std::shared_ptr<const SkeletonData> ReadSkeleton(std::string name, const Json& json,
                                                 const PictureFrame& frame, Reading& reading);

// The frame of an SVG drawing; none without a viewBox.
std::optional<Rect> FrameOfDrawing(std::string_view svg);

}  // namespace engine::skeletal
