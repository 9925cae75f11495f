#pragma once
#include "engine/render/shapes.h"
#include "engine/render/signature.h"

namespace engine {

// A picture that is drawn without a graphics card, on all processors: for runs without a window, for pictures
// of any frame, and for devices that have nothing better. It knows what it shows. Of the next frame it paints
// only what comes out differently: those tiles, and of each only what lies above the first change and is not
// hidden. The same list always gives the same picture, whatever was shown before.
class Painting {
 public:
  Painting(int width, int height);

  void Paint(const DrawList& list);
  const Pixels& Picture() const { return picture; }
  const std::vector<PixelArea>& Changes() const { return changes; }  // by the last list

 private:
  struct Layer {
    Signature sum;  // of this one and all below it
    size_t place;   // among the shapes of its row
  };
  struct Tile {
    std::vector<Layer> layers, shown;  // from the bottom up, without those that something hides
    size_t still = 0;                  // so many of them are as they were
    size_t kept = 0;                   // the picture of so many is in `grounds`; they have not changed since
  };
  struct Row {
    std::vector<Tile> tiles;
    std::vector<uint32_t> shapes;  // that touch it
    size_t FirstChange(const Tile& tile) const;
  };
  void FindShapes(const DrawList& list);
  PixelArea HiddenFrom(size_t& next) const;
  void Hide(const PixelArea& area);
  void Add(size_t index);
  void FindChanges();
  void PaintPart(const PixelArea& part);
  void PaintGround(spans::Brush& brush, const Row& row, Tile& tile, const PixelArea& area);

  Pixels picture, grounds;
  std::vector<Row> rows;
  std::vector<Shape> shapes;
  std::vector<Signature> signatures;  // of the shapes
  std::vector<PixelArea> changes;
  std::vector<DrawList::Batch> shown;  // keeps its textures, so that no other takes the address of one
};

}  // namespace engine
