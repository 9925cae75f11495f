/*
 * Keeps all graphics in effect in one flat list, ordered from back to front, and draws those that
 * a camera sees. Activation appends an entry and deactivation leaves a gap; the next Look closes
 * the gaps, re-sorts what has changed and marks what overlaps the view. Draw relies on these marks
 * and this order, so Look has to come first.
 */
#include "engine/render/world.h"

#include <bit>

#include "engine/core/log.h"
#include "engine/data/content.h"
#include "engine/render/particles.h"
#include "engine/render/skeletons.h"

namespace engine {

// ---- Layers ----

Layers::Layers() {
  constexpr const char* kFile = "config/layers.json";
  if (The<Content>().Has(kFile)) names = Read<std::vector<std::string>>(The<Content>().ReadJson(kFile));
  // Layer's constructor takes "Default" for granted. Where the file does not list it, it goes to
  // the end and so lies in front of the listed layers.
  if (!Find("Default")) names.push_back("Default");
}

std::optional<int32_t> Layers::Find(std::string_view name) const {
  const auto at = std::find(names.begin(), names.end(), name);
  return at == names.end() ? std::nullopt : std::optional(int32_t(at - names.begin()));
}

Layer::Layer() : index(*The<Layers>().Find("Default")) {}

Layer::Layer(std::string_view name) : Layer() {
  if (const auto found = The<Layers>().Find(name)) {
    index = *found;
  } else {
    LogWarning("The world has no layer \"" + std::string(name) + "\"; add it to content/config/layers.json");
  }
}

void Codec<Layer>::Read(const Json& json, Layer& value, Reading& reading) {
  if (const auto found = The<Layers>().Find(json.Text())) {
    value.index = *found;
  } else {
    reading.Fail(json, "unknown layer \"" + json.Text() + "\"; content/config/layers.json lists them");
  }
}

// ---- What stands there ----

void WorldGraphic::OnActivated() {
  World& world = The<World>();
  slot = world.entries.size();
  // PlaceOf cannot yield this number, as its order part ends at 0xFFFFFE, so the next Sort treats
  // the entry as moved. The fresh serial puts what is activated again in front of its equals.
  world.entries.push_back({~uint64_t(0), world.nextSerial++, this});
}

void WorldGraphic::OnDeactivated() {
  // Erasing the entry would shift the slots of those behind it, so Sort drops it later.
  The<World>().entries[slot].graphic = nullptr;
  visible = false;
}

Vec2 SpriteRenderer::Size() const {
  if (size != Vec2{} || !sprite) return size;
  return sprite->size / kPixelsPerUnit;
}

Rect SpriteRenderer::Bounds() const {
  const Vec2 extent = Size(), pivot = sprite ? sprite->pivot : Vec2{0.5f, 0.5f};
  return GetObject().ToWorld().Around({-pivot.x * extent.x, -pivot.y * extent.y, extent.x, extent.y});
}

void SpriteRenderer::Draw(DrawList& list, const Affine& toTarget) const {
  if (!sprite) return;
  // In pixels of the drawing, so that its borders keep their width.
  const Vec2 extent = Size() * kPixelsPerUnit;
  // From the right: pixels to units, object to world, world to target. A width of 2 units is drawn
  // as 200 pixels and scaled back to 2.
  const Affine place =
      toTarget * GetObject().ToWorld() * Affine{1 / kPixelsPerUnit, 0, 0, 1 / kPixelsPerUnit, 0, 0};
  SpriteLook look;
  look.color = ShownColor();
  look.material = material;
  DrawSprite(list, *sprite, {-sprite->pivot.x * extent.x, -sprite->pivot.y * extent.y, extent.x, extent.y},
             place, look);
}

// ---- All of it ----

uint64_t World::PlaceOf(const WorldGraphic& graphic) {
  constexpr int32_t kMostOrder = (1 << 23) - 1;
  // From 0 to 0xFFFFFE, which fits the 24 bits between layer and depth; order -1 becomes 8388606.
  const auto order = uint64_t(std::clamp(graphic.order, -kMostOrder, kMostOrder) + kMostOrder);
  // The bits of a float sort like whole numbers once those of the negative ones are turned round.
  uint32_t depth = std::bit_cast<uint32_t>(graphic.GetObject().Depth() + 0.0f);
  // Depth 1 gives 0xBF800000 here and depth -1 gives 0x407FFFFF. The complement below turns this
  // round, so the smaller depth gets the larger number and is drawn later.
  depth = depth >> 31 ? ~depth : depth | 0x80000000u;
  return uint64_t(graphic.layer.index) << 56 | order << 32 | uint32_t(~depth);
}

// What kept its place is still in order, so only the rest is sorted and then merged in.
void World::Sort() {
  moved.clear();
  size_t kept = 0;
  for (const Entry& entry : entries) {
    if (!entry.graphic) continue;
    const uint64_t place = PlaceOf(*entry.graphic);
    if (place == entry.place) {
      entries[kept++] = entry;
    } else {
      moved.push_back({place, entry.serial, entry.graphic});
    }
  }
  if (kept == entries.size()) return;
  std::sort(moved.begin(), moved.end());
  entries.resize(kept);
  entries.insert(entries.end(), moved.begin(), moved.end());
  std::inplace_merge(entries.begin(), entries.begin() + ptrdiff_t(kept), entries.end());
  for (size_t i = 0; i < entries.size(); ++i) entries[i].graphic->slot = i;
}

void World::Look(const Rect& view) {
  Sort();
  for (const Entry& entry : entries) {
    // Sort has just removed the entries without a graphic. A destroyed one can still be listed
    // until its last hooks run, and IsActive rules it out.
    entry.graphic->visible = entry.graphic->IsActive() && entry.graphic->Bounds().Overlaps(view);
  }
}

void World::Draw(DrawList& list, const Affine& toTarget) const {
  for (const Entry& entry : entries) {
    if (entry.graphic && entry.graphic->visible && entry.graphic->opacity > 0)
      entry.graphic->Draw(list, toTarget);
  }
}

void DeclareWorldComponents() {
  ComponentTypes& types = The<ComponentTypes>();
  types.Add<SpriteRenderer>("SpriteRenderer", "drawing", "sprite");
  types.Add<ParticleEmitter>("ParticleEmitter", "effect", "effect");
  types.Add<ParticleRenderer>("ParticleRenderer");
  types.Add<SkeletonPlayer>("SkeletonPlayer", "skeleton", "skeleton");
  types.Add<SkeletonRenderer>("SkeletonRenderer");
  types.Add<BoneFollower>("BoneFollower");
  DeclareEffects();
}

}  // namespace engine
