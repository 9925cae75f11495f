#pragma once

namespace engine {

// For runs that nobody looks at, before the first load. Drawings are still read and have their sizes, but are
// not rasterised.
void LoadSpritesAsBlanks();

}  // namespace engine
