/*
 * Poses skeletons once a frame and turns their meshes into triangles of a draw list. Players enter
 * themselves in the shared list of Skeletons, whose Run first advances them on the worker threads,
 * rebuilds the meshes of those seen lately, and then delivers their events one after another. Draw
 * notes the frame in which a player was seen and builds a mesh that Run passed over. Renderers
 * hand their drawing to a player found at or above their object, while followers read the place of
 * a bone in the late frame.
 */
#include "engine/render/skeletons.h"

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/pictures.h"
#include "engine/render/rasteriser.h"
#include "engine/render/sprite_sizes.h"

namespace engine {

using skeletal::SkeletonData;

// ---- One of them ----

void SkeletonPlayer::SetSkeleton(Asset<SkeletonData> next, std::string_view nextSkin) {
  data = std::move(next);
  skin = nextSkin;
  figure.Init(data, skin);
  drawings = data ? The<Skeletons>().DrawingsOf(data) : nullptr;
}

void SkeletonPlayer::OnCreated() {
  // Data read from a template arrives without a figure, which is made here. A figure that
  // SetSkeleton has already made ready is left alone, and `animation` is not played then.
  if (!data || figure.IsReady()) return;
  // SetSkeleton assigns to `skin`, so it gets a copy and not a view of that same string.
  SetSkeleton(data, std::string(skin));
  if (!animation.empty()) State().Play(0, animation, true);
}

void SkeletonPlayer::OnActivated() {
  auto& players = The<Skeletons>().players;
  slot = players.size();
  players.push_back(this);
}

// The entry is emptied and not erased, because erasing would shift the slots of the others,
// perhaps while Run is going through the list. Run closes the gaps in the next frame.
void SkeletonPlayer::OnDeactivated() { The<Skeletons>().players[slot] = nullptr; }

Affine SkeletonPlayer::ToWorld() const {
  // Skeletons count in units of the world, the interface in pixels of the drawings.
  const float unit = GetObject().HasRect() ? kPixelsPerUnit : 1;
  // The unit applies first, in the skeleton's own space, and the object's place after it.
  return GetObject().ToWorld() * Affine{unit, 0, 0, unit, 0, 0};
}

Affine SkeletonPlayer::PlaceOfBone(std::string_view name) const {
  return IsReady() ? ToWorld() * figure.skeleton.PlaceOf(data->FindBone(name)) : ToWorld();
}

Rect SkeletonPlayer::Bounds() const { return ToWorld().Around(figure.mesh.bounds); }

void SkeletonPlayer::Rebuild() {
  figure.Rebuild();
  builtIn = The<Clock>().Frame();
}

void SkeletonPlayer::Draw(DrawList& list, const Affine& toTarget, int32_t part, Color tint,
                          Material material) {
  if (!IsReady()) return;
  seenIn = The<Clock>().Frame();
  // Run skips players that were not seen lately, so one that comes back into view gets its mesh
  // here. Further draws in the same frame use it again.
  if (builtIn != seenIn) Rebuild();
  const skeletal::Mesh& mesh = figure.mesh;
  if (part >= int32_t(mesh.LayerCount())) return;
  const Affine place = toTarget * Affine{1, 0, 0, 1, drawOffset.x, drawOffset.y} * ToWorld();
  const Vec2 pixelsPerUnit = place.Scale() / kPixelsPerUnit;
  SpriteSizes& sizes = The<SpriteSizes>();
  std::vector<Vertex> corners;
  std::vector<int> triangles;
  for (const auto& piece : part == kAllParts ? std::span(mesh.pieces) : mesh.Layer(size_t(part))) {
    // The pictures of a piece are indices into the skeleton's list, which `drawings` matches entry
    // by entry.
    const Sprite* sprite = (*drawings)[size_t(piece.picture)].get();
    if (!sprite || !HasPixels(*sprite)) continue;
    const Region& region = sizes.RegionFor(*sprite, pixelsPerUnit);
    const Vec2 low = UvLowOf(region), high = UvHighOf(region);
    const uint32_t color = PackColor(piece.color * tint);
    corners.clear();
    triangles.clear();
    for (uint32_t i = piece.firstVertex; i < piece.firstVertex + piece.vertexCount; ++i) {
      const Vec2 uv = mesh.uvs[i];
      // The v of the mesh runs against that of the region: 0 lands on high.y and 1 on low.y.
      corners.push_back(
          {place.Apply(mesh.points[i]), color, {Lerp(low.x, high.x, uv.x), Lerp(high.y, low.y, uv.y)}});
    }
    for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; ++i) {
      // Mesh indices count from the start of the whole mesh, but only the corners of this piece
      // are passed on. With firstVertex 40, index 42 becomes 2.
      triangles.push_back(int(mesh.indices[i]) - int(piece.firstVertex));
    }
    Material shown = material;
    if (piece.blend == skeletal::Blend::Additive) shown.blend = Blend::Additive;
    list.Add(region.texture, shown, corners, triangles);
  }
}

// ---- All of them ----

Skeletons::Skeletons() {
  bag += The<Loop>().On(Phase::Poses, [this] { Run(); });
}

void Skeletons::Run() {
  std::erase(players, nullptr);
  // Slots must match the closed-up list before any player can leave again, or OnDeactivated would
  // empty the entry of another.
  for (size_t i = 0; i < players.size(); ++i) players[i]->slot = i;
  const Clock& clock = The<Clock>();
  const float scaled = clock.Delta(), real = clock.UnscaledDelta();
  const int64_t frame = clock.Frame();
  const Pictures& pictures = The<Pictures>();
  // Runs on several threads at once, so it touches just its own player and reads the rest. Time
  // passes for unseen players too; only the mesh is spared. With Frames() at 2 in frame 100, a
  // player seen in 98 is still rebuilt and one seen in 97 is not.
  auto pose = [&](SkeletonPlayer& player) {
    if (player.runsByItself) player.Advance((player.realTime ? real : scaled) * player.speed);
    if (!pictures.IsPainted() || player.seenIn < frame - pictures.Frames()) return;
    player.figure.Rebuild();
    player.builtIn = frame;
  };
  constexpr size_t kBatch = 96;  // fewer are done sooner than a thread is woken
  // Rounded up: 200 players make 3 batches, the last with 8, and no player is in two of them.
  The<Workers>().ForEach((players.size() + kBatch - 1) / kBatch, [&](size_t batch) {
    for (size_t i = batch * kBatch; i < std::min(players.size(), (batch + 1) * kBatch); ++i)
      pose(*players[i]);
  });
  // Goes by index and asks for the size each time, as a new player may move the storage of the
  // list. Those that ended have left a null.
  for (size_t i = 0; i < players.size(); ++i) {  // listeners may end some, or make new ones
    if (players[i] && players[i]->runsByItself) players[i]->State().Deliver();
  }
}

// `data` must not be null. An entry holds its sprites but only a weak link to the skeleton, so it
// lapses with the skeleton and is cleared away at the next call.
std::shared_ptr<const std::vector<Asset<Sprite>>> Skeletons::DrawingsOf(const Asset<SkeletonData>& data) {
  std::erase_if(drawings, [](const Drawings& each) { return each.owner.expired(); });
  for (const Drawings& each : drawings) {
    if (each.owner.lock() == data) return each.sprites;
  }
  std::vector<Asset<Sprite>> sprites;
  for (const std::string& picture : data->pictures) {
    // A missing picture keeps its place as null, or all later indices would point to the wrong
    // sprite. Draw skips it.
    sprites.push_back(The<Assets<Sprite>>().Exists(picture) ? The<Assets<Sprite>>().LoadNow(picture)
                                                            : nullptr);
  }
  drawings.push_back({data, std::make_shared<const std::vector<Asset<Sprite>>>(std::move(sprites))});
  return drawings.back().sprites;
}

Task<> Skeletons::LoadDrawings(Asset<SkeletonData> data) {
  std::vector<Task<Asset<Sprite>>> loading;
  for (const std::string& picture : data->pictures) {
    if (The<Assets<Sprite>>().Exists(picture)) loading.push_back(The<Assets<Sprite>>().Load(picture));
  }
  // Holds the sprites that are done until DrawingsOf has taken them into its entry.
  std::vector<Asset<Sprite>> loaded;
  for (Task<Asset<Sprite>>& each : loading) {
    Asset<Sprite> sprite = co_await each;
    loaded.push_back(std::move(sprite));
  }
  The<Skeletons>().DrawingsOf(data);
}

// ---- In the world ----

SkeletonPlayer* SkeletonRenderer::Player() const {
  if (!player) player = GetObject().FindAbove<SkeletonPlayer>();
  return player.Get();
}

Rect SkeletonRenderer::Bounds() const {
  const SkeletonPlayer* found = Player();
  return found ? found->Bounds() : Rect{};
}

void SkeletonRenderer::Draw(DrawList& list, const Affine& toTarget) const {
  if (SkeletonPlayer* found = Player()) found->Draw(list, toTarget, part, ShownColor(), material);
}

std::vector<SkeletonRenderer*> SkeletonRenderer::Split() {
  std::vector<SkeletonRenderer*> parts;
  const size_t cuts = Player() ? Player()->Skeleton().Separators().size() : 0;
  // One separator gives two parts, none gives one. The number is fixed here, so separators set
  // later bring no new renderers.
  for (size_t i = 0; i <= cuts; ++i) {
    auto& made = GetObject().AddChild("Part " + std::to_string(i)).Add<SkeletonRenderer>();
    made.layer = layer;
    made.order = order;
    made.color = color;
    made.material = material;
    made.part = int32_t(i);
    parts.push_back(&made);
  }
  // Otherwise this renderer would draw the whole skeleton a second time.
  SetEnabled(false);
  return parts;
}

// ---- Followers ----

void BoneFollower::Follow(SkeletonPlayer& next, std::string nextBone) {
  player = &next;
  bone = std::move(nextBone);
  // Puts the object in place at once instead of at the next late frame.
  OnLateFrame();
}

void BoneFollower::OnLateFrame() {
  if (!player || !player->IsReady()) return;
  Object& object = GetObject();
  const Affine place = player->PlaceOfBone(bone);
  object.SetPosition({Vec2{place.dx, place.dy}, object.Depth()});
  if (!turns) return;
  // The rotation is set relative to the parent, unlike the position, so the parent's share is
  // taken out first.
  const Affine local = object.Parent() ? object.Parent()->ToWorld().Inverse() * place : place;
  // A mirrored place would read as a half turn: with xx = -1 and xy = 0 the angle is 180 degrees.
  // Changing both signs gives 0, and the object stays upright.
  const float mirrored = local.Determinant() < 0 ? -1.0f : 1.0f;
  object.SetRotation(std::atan2(local.xy * mirrored, local.xx * mirrored) / kDegrees);
}

// ---- By name ----

void Codec<Asset<SkeletonData>>::Read(const Json& json, Asset<SkeletonData>& value, Reading& reading) {
  value = nullptr;
  // An empty name means no skeleton and is no failure. An unknown one is reported and leaves null.
  if (json.Text().empty()) return;
  if (!The<Assets<SkeletonData>>().Exists(json.Text())) {
    return reading.Fail(json, "there is no skeleton content/assets/skeletons/" + json.Text() + ".json");
  }
  value = The<Assets<SkeletonData>>().LoadNow(json.Text());
}

Json Codec<Asset<SkeletonData>>::Write(const Asset<SkeletonData>& value) {
  return value ? Json(value->name) : Json();
}

}  // namespace engine
