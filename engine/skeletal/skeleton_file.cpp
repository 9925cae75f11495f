/*
 * Turns the JSON of a skeleton into SkeletonData. Loading by name first merges the tree with the
 * one it uses, then hands it to Reader together with a lookup that takes the frame of each picture
 * from its SVG. Reader works in a fixed order, bones, slots, draw order, skins and animations,
 * because each step finds names and indices that earlier steps have stored. Faults in the data are
 * collected in the Reading while the work goes on, but a skeleton that uses itself throws.
 */
#include "engine/skeletal/skeleton_file.h"

#include <charconv>

#include "engine/data/assets.h"
#include "engine/data/content.h"
#include "engine/data/merge.h"
#include "engine/skeletal/skeleton_records.h"

namespace engine {

// Tries the names first, then a list of four numbers. On anything else the fault is noted and
// `value` keeps what it held before, so the key still has an easing.
void Codec<skeletal::file::Easing>::Read(const Json& json, skeletal::file::Easing& value, Reading& reading) {
  using Handles = std::optional<std::pair<Vec2, Vec2>>;
  struct Named {
    const char* name;
    Handles handles;
    int32_t plain = skeletal::Animation::kLinear;
  };
  const Named kinds[] = {
      {"smooth", skeletal::file::Easing::kSmooth},
      {"in", Handles({{0.32f, 0}, {0.67f, 0}})},        // gathers speed
      {"out", Handles({{0.33f, 1}, {0.68f, 1}})},       // comes to rest
      {"over", Handles({{0.34f, 1.56f}, {0.64f, 1}})},  // goes past its goal and comes back
      {"linear", {}},
      {"step", {}, skeletal::Animation::kStepped},  // stays, then jumps
  };
  for (const Named& kind : kinds) {
    if (json.Text() == kind.name) {
      value = {kind.plain, kind.handles};
      return;
    }
  }
  if (!json.IsList() || json.Size() != 4) {
    return reading.Fail(json, "expected smooth, in, out, over, linear, step or the four numbers of a curve");
  }
  // Only x is held within 0 to 1: Curve searches along x and needs it to rise steadily. y stays
  // free, which lets a curve overshoot. `plain` needs no change here, since CurveIndex looks at it
  // only when there are no handles.
  value.handles = {{Clamp01(json[0].AsFloat()), json[1].AsFloat()},
                   {Clamp01(json[2].AsFloat()), json[3].AsFloat()}};
}

namespace skeletal {
namespace {

// Several spaces in a row give no empty words: "a  b" gives "a" and "b". The words are views into
// `text`, so its characters must outlive them.
std::vector<std::string_view> Split(std::string_view text) {
  std::vector<std::string_view> words;
  while (!text.empty()) {
    const size_t end = std::min(text.find(' '), text.size());
    if (end > 0) words.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return words;
}

// Good for one skeleton: `source`, `rest`, `drawn` and `data` fill up during Read and are not
// reset. It keeps references to the JSON, the frame lookup and the Reading, which must outlive it.
class Reader {
 public:
  Reader(const Json& json, const PictureFrame& frame, Reading& reading)
      : json(json), frame(frame), reading(reading), data(std::make_shared<SkeletonData>()) {}

  std::shared_ptr<SkeletonData> Read(std::string name) {
    data->name = std::move(name);
    ReadInto(json, source, reading);
    // Must come before the slots, whose pictures are searched for in these folders.
    folders = Folders(source.pictures);
    AddBones();
    for (auto& slot : source.slots) AddSlot(slot);
    // AddSlot has listed the slots in the order of the file. The changes need all slots to be
    // known by name, so they come only now; animations then start from this order.
    data->order = Rearranged(data->order, source.order);
    for (auto& hidden : source.hide) {
      const int32_t slot = SlotNamed(hidden.text, *hidden.where);
      if (slot >= 0) data->slots[size_t(slot)].hidden = true;
    }
    // Needs `drawn` to be complete, so it comes after the slots.
    for (auto& skin : source.skins) AddSkin(skin);
    for (auto& animation : source.animations) AddAnimation(animation);
    return data;
  }

 private:
  void Fail(const Json& where, std::string message) { reading.Fail(where, std::move(message)); }

  // ---- Bones ----

  // Bones may stand in any order in the file; here parents come first.
  void AddBones() {
    // The root is put in first and so has index 0, which bones that name no parent rely on. An
    // entry called "root" only gives it another pose at rest.
    data->bones.push_back({"root", -1, {}});
    std::vector<const file::Entry<file::Bone>*> left;
    for (auto& bone : source.bones) {
      if (bone.name == "root") {
        data->bones[0].rest = PoseOf(bone.value);
      } else {
        left.push_back(&bone);
      }
    }
    // Each pass takes in the bones whose parent is already there. With c on b, b on a, and a on
    // nothing, in this order, the first pass places a, the second b and the third c.
    while (!left.empty()) {
      const size_t before = left.size();
      // The test also adds the bone. It runs once for each element, so no bone is added twice, and
      // a child that stands later in the list can find its parent in the same pass.
      std::erase_if(left, [&](auto* bone) {
        const int32_t parent = bone->value.on.text.empty() ? 0 : data->FindBone(bone->value.on.text);
        if (parent >= 0) data->bones.push_back({bone->name, parent, PoseOf(bone->value)});
        return parent >= 0;
      });
      // A pass that places nothing would repeat forever. What is left then hangs on an unknown
      // bone, in a ring, or on another bone that is left; each one is reported and dropped.
      if (left.size() < before) continue;
      for (auto* bone : left) Fail(*bone->where, "\"" + bone->name + "\" hangs on no bone of this skeleton");
      break;
    }
    // Parents stand before their children, so the parent's matrix is already in `rest`. The
    // indices of `rest` and `data->bones` must stay the same, since Bend uses one for both.
    for (const Bone& bone : data->bones) {
      rest.push_back(bone.parent < 0 ? bone.rest.Place() : rest[size_t(bone.parent)] * bone.rest.Place());
    }
  }

  // Only the position is a length and takes the scale of the skeleton; turn and scale are relative
  // to the parent.
  Pose PoseOf(const file::Bone& bone) const { return {bone.at * source.scale, bone.turn, bone.scale}; }

  int32_t BoneNamed(std::string_view name, const Json& where) {
    const int32_t bone = data->FindBone(name);
    if (bone < 0) Fail(where, "no bone is named \"" + std::string(name) + "\"");
    return bone;
  }

  // ---- Slots and what they show ----

  void AddSlot(const file::Entry<file::Slot>& entry) {
    const file::Slot& from = entry.value;
    // A slot that names no bone hangs on the bone of its own name.
    const int32_t bone =
        from.on ? BoneNamed(from.on->text, *from.on->where) : BoneNamed(entry.name, *entry.where);
    // With an unknown bone the fault is noted, but the slot stays and hangs on the root, so that
    // its index is valid.
    Slot slot{entry.name, std::max(bone, 0), from.color, from.blend};
    if (from.point) {
      AddAttachment(slot,
                    {.name = entry.name,
                     .place = {1, 0, 0, 1, from.point->x * source.scale, from.point->y * source.scale}});
    } else if (from.shows) {
      for (auto& picture : *from.shows) {
        if (!picture.name.empty()) AddPicture(slot, picture);
      }
    } else {
      // Without any "shows" the slot shows the drawing that has its own name.
      AddPicture(slot, {entry.name, entry.where, {}});
    }
    // An empty name at the front means that nothing is shown at rest. With "" and "smile" the slot
    // has one attachment, yet `shows` stays -1 until an animation asks for "smile".
    const bool isBare = from.shows && !from.shows->empty() && from.shows->front().name.empty();
    if (!slot.attachments.empty() && !isBare) slot.shows = slot.attachments.front();
    // The size is the index that the slot is about to get, so this must come before the push.
    data->order.push_back(uint16_t(data->slots.size()));
    data->slots.push_back(std::move(slot));
  }

  void AddAttachment(Slot& slot, Attachment attachment) {
    slot.attachments.push_back(int32_t(data->attachments.size()));
    data->attachments.push_back(std::move(attachment));
  }

  struct Drawing {
    std::string id;
    Rect frame;
  };
  static std::vector<std::string> Folders(std::vector<std::string> names) {
    for (std::string& name : names) name += "/";
    if (names.empty()) names.emplace_back();  // art/ itself
    return names;
  }
  // The first folder that has the drawing wins, so the order of the folders is their rank.
  std::optional<Drawing> FindDrawing(const std::string& name, const std::vector<std::string>& places) const {
    for (const std::string& folder : places) {
      if (auto found = frame(folder + name)) return Drawing{folder + name, *found};
    }
    return std::nullopt;
  }

  void AddPicture(Slot& slot, const file::Entry<file::Picture>& entry) {
    // The entry's name is what animations ask for; the drawing may have another name, and that is
    // the one skins look for.
    const std::string& name = entry.value.picture.empty() ? entry.name : entry.value.picture;
    auto drawing = FindDrawing(name, folders);
    if (!drawing) return Fail(*entry.where, "there is no drawing of \"" + name + "\"");
    // Notes the index that AddAttachment gives out on the next line, so the two must stay in this
    // order. A picture without a drawing never gets here, and no skin can replace it.
    drawn.push_back({int32_t(data->attachments.size()), slot.bone, name, entry.value});
    AddAttachment(slot, Draw(entry.name, *drawing, entry.value, slot.bone));
  }

  Attachment Draw(std::string name, const Drawing& drawing, const file::Picture& from, int32_t bone) {
    Attachment result{.name = std::move(name), .picture = PictureIndex(drawing.id), .tint = from.tint};
    result.place = Pose{from.at * source.scale, from.turn, from.scale}.Place();
    // It takes two bones to bend. Otherwise the picture is a single cell with four corners,
    // whatever its grid says.
    const bool bends = from.bend.size() > 1;
    // Limits of 1 and 32 rule out a division by zero below and keep the corners to 33 * 33 = 1089,
    // well within a 16-bit index. Fractions are cut off: 2.7 gives 2.
    const auto columns = uint16_t(bends ? std::clamp(from.grid.x, 1.0f, 32.0f) : 1);
    const auto rows = uint16_t(bends ? std::clamp(from.grid.y, 1.0f, 32.0f) : 1);
    for (uint16_t row = 0; row <= rows; ++row) {
      for (uint16_t column = 0; column <= columns; ++column) {
        const Vec2 uv{float(column) / columns, float(row) / rows};
        // uv runs down from the upper left while the frame has y up, hence 1 - uv.y. In a frame at
        // (-1, -6) of size 2 by 6, uv (0, 0) gives (-1, 0) and uv (1, 1) gives (1, -6).
        const Vec2 at{drawing.frame.x + uv.x * drawing.frame.width,
                      drawing.frame.y + (1 - uv.y) * drawing.frame.height};
        result.corners.push_back({result.place.Apply(at * source.scale), uv});
        // The last row and column close the cells before them and begin none of their own.
        if (row == rows || column == columns) continue;
        // Corners lie row by row, columns + 1 to a row. In a grid of 1 by 2 the first cell has
        // corner 0 and below 2, which gives the triangles 0 1 3 and 0 3 2.
        const int corner = row * (columns + 1) + column, below = corner + columns + 1;
        for (int next : {corner, corner + 1, below + 1, corner, below + 1, below}) {
          result.indices.push_back(uint16_t(next));
        }
      }
    }
    if (bends) Bend(result, from.bend, bone);
    return result;
  }

  // The bones make a line. A corner that lies beside a stretch between two of them follows both.
  void Bend(Attachment& attachment, const std::vector<file::Word>& names, int32_t slotBone) {
    std::vector<int32_t> line;
    for (auto& name : names) {
      if (int32_t bone = BoneNamed(name.text, *name.where); bone >= 0) line.push_back(bone);
    }
    // Unknown bones were reported and skipped. If fewer than two are left, `pulls` stays empty and
    // the picture follows its slot's bone as a whole.
    if (line.size() < 2) return;
    auto origin = [&](size_t i) { return rest[size_t(line[i])].Apply({}); };
    for (const Attachment::Corner& corner : attachment.corners) {
      // Distances are measured in the skeleton's space at rest, the one space that all these bones
      // share.
      const Vec2 at = rest[size_t(slotBone)].Apply(corner.at);
      size_t stretch = 0;
      float share = 0, nearest = std::numeric_limits<float>::max();
      for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vec2 start = origin(i), way = origin(i + 1) - start;
        // How far along the stretch the nearest point lies, from 0 to 1. The tiny lower limit
        // avoids dividing by zero when two bones stand on the same spot; the share is then 0.
        const float along = Clamp01(Dot(at - start, way) / std::max(way.LengthSquared(), 1e-9f));
        const float distance = Distance(at, start + way * along);
        // At equal distances the earlier stretch is kept.
        if (distance < nearest) nearest = distance, stretch = i, share = along;
      }
      auto pull = [&](int32_t bone, float part) {
        // The corner is stored as each bone sees it at rest, so both pulls lead to the same point
        // until a bone moves.
        return Attachment::Pull{uint16_t(bone), part, rest[size_t(bone)].Inverse().Apply(at)};
      };
      // The shares add up to 1. A corner half way between the two bones gets 0.5 and 0.5, one
      // beside the first bone gets 1 and 0.
      attachment.pulls.emplace_back(pull(line[stretch], 1 - share), pull(line[stretch + 1], share));
    }
  }

  int32_t PictureIndex(const std::string& id) {
    auto at = std::find(data->pictures.begin(), data->pictures.end(), id);
    // A picture used twice is stored once. Inserting may move the list to other memory, so the
    // iterator is taken anew from insert.
    if (at == data->pictures.end()) at = data->pictures.insert(at, id);
    return int32_t(at - data->pictures.begin());
  }

  // A skin is a list of folders: their drawings stand in for those of the same name.
  void AddSkin(const file::Entry<std::vector<std::string>>& entry) {
    const std::vector<std::string> places = Folders(entry.value);
    Skin skin{entry.name, {}};
    // At first each attachment stands in for itself, also those that earlier skins have added;
    // only what is found below is changed.
    for (size_t i = 0; i < data->attachments.size(); ++i) skin.instead.push_back(int32_t(i));
    bool isFound = false;
    for (const Drawn& each : drawn) {
      auto drawing = FindDrawing(each.name, places);
      if (!drawing) continue;
      isFound = true;
      // The size is again the index of the attachment pushed below. The slots do not list it, so
      // it is reached only through `instead`.
      skin.instead[size_t(each.attachment)] = int32_t(data->attachments.size());
      const std::string name = data->attachments[size_t(each.attachment)].name;
      // Made from the same source on the same bone, so it keeps name, tint, place and bend; only
      // the drawing and its frame differ.
      data->attachments.push_back(Draw(name, *drawing, each.source, each.bone));
    }
    if (!isFound) Fail(*entry.where, "the skin \"" + entry.name + "\" has no drawing of what is shown here");
    data->skins.push_back(std::move(skin));
  }

  // ---- Draw order ----

  int32_t SlotNamed(std::string_view name, const Json& where) {
    const int32_t slot = data->FindSlot(name);
    if (slot < 0) Fail(where, "no slot is named \"" + std::string(name) + "\"");
    return slot;
  }

  // Each change reads "sword above head" or "sword below body".
  std::vector<uint16_t> Rearranged(std::vector<uint16_t> order, const std::vector<file::Word>& changes) {
    // Each change works on the result of the one before it, so their order matters.
    for (auto& change : changes) {
      const auto words = Split(change.text);
      if (words.size() != 3 || (words[1] != "above" && words[1] != "below")) {
        Fail(*change.where, "expected \"one above other\" or \"one below other\"");
        continue;
      }
      const int32_t moved = SlotNamed(words[0], *change.where), other = SlotNamed(words[2], *change.where);
      // A slot placed beside itself must be skipped: once erased, it could not be found again
      // below.
      if (moved < 0 || other < 0 || moved == other) continue;
      // Erased before the search, because that shifts the positions behind it. The order runs from
      // back to front, so "above" means after: moving 0 above 2 turns 0 1 2 3 into 1 2 0 3.
      std::erase(order, uint16_t(moved));
      auto at = std::find(order.begin(), order.end(), uint16_t(other));
      order.insert(words[1] == "above" ? at + 1 : at, uint16_t(moved));
    }
    return order;
  }

  // ---- Animations ----

  void AddAnimation(const file::Entry<file::Animation>& entry) {
    const file::Animation& from = entry.value;
    Animation made;
    // Never zero, however short the file says it is.
    made.length = std::max(from.length, 0.01f);
    made.mix = from.mix.value_or(source.mix);
    // Must be as empty as the new animation's `curves`, since an index into one is used for the
    // other.
    handles.clear();
    for (auto& [name, where, keys] : from.bones) {
      const int32_t bone = BoneNamed(name, *where);
      if (bone < 0) continue;
      // Moves are lengths and take the skeleton's scale, as the bones' positions do; turns and
      // scales do not.
      Add(made.moves, bone, Convert(made, from, keys.move, [&](Vec2 by) { return by * source.scale; }));
      Add(made.turns, bone, Convert(made, from, keys.turn, [](float by) { return by; }));
      Add(made.scales, bone, Convert(made, from, keys.scale, [](Vec2 by) { return by; }));
    }
    for (auto& [name, where, keys] : from.slots) {
      const int32_t slot = SlotNamed(name, *where);
      if (slot < 0) continue;
      Add(made.colors, slot, Convert(made, from, keys.color, [](Color color) { return color; }));
      Add(made.shows, slot, Convert(made, from, keys.show, [&](auto& shown) { return Shown(slot, shown); }));
    }
    // Each key starts from the order at rest, not from that of the key before it.
    made.orders =
        Convert(made, from, from.order, [&](auto& changes) { return Rearranged(data->order, changes); });
    for (auto& key : from.events) {
      CheckTime(key, made.length);
      made.events.push_back({key.time, key.value.text});
    }
    // Sorted by time, so that TimeOf finds the earliest event of a name. Events at the same moment
    // keep their order in the file.
    std::stable_sort(made.events.begin(), made.events.end(),
                     [](auto& a, auto& b) { return a.time < b.time; });
    for (auto name : Split(entry.name)) {  // one animation may have several names
      made.name = name;
      // A later animation takes the place of an earlier one with the same name, so names stay
      // unique.
      std::erase_if(data->animations, [&](auto& other) { return other->name == name; });
      data->animations.push_back(std::make_shared<Animation>(made));
    }
  }

  // Looks only among the slot's own attachments, since other slots may use the same name. An empty
  // name hides the slot; an unknown one is reported and gives -1 as well.
  int32_t Shown(int32_t slot, const file::Word& name) {
    if (name.text.empty()) return -1;
    for (int32_t each : data->slots[size_t(slot)].attachments) {
      if (data->attachments[size_t(each)].name == name.text) return each;
    }
    Fail(*name.where, "\"" + data->slots[size_t(slot)].name + "\" cannot show \"" + name.text + "\"");
    return -1;
  }

  template <class Key>
  void CheckTime(const Key& key, float length) {
    // Leaves a little room for rounding: with a length of 1 a key at 1.00005 passes.
    if (key.time > length + 1e-4f) Fail(*key.where, "the key lies behind the end of its animation");
  }

  template <class T>
  static void Add(std::vector<Animation::Timeline<T>>& lines, int32_t target,
                  std::vector<Animation::Key<T>> keys) {
    // Targets without keys get no timeline at all, so a stored one has at least one key.
    if (!keys.empty()) lines.push_back({target, std::move(keys)});
  }

  template <class From, class Function>
  auto Convert(Animation& made, const file::Animation& from, const file::Keys<From>& keys, Function value)
      -> std::vector<Animation::Key<std::invoke_result_t<Function, const From&>>> {
    std::vector<Animation::Key<std::invoke_result_t<Function, const From&>>> result;
    for (auto& key : keys) {
      CheckTime(key, made.length);
      // Times must rise strictly. The comparison is with the last key that was kept, so after 0,
      // 2, 1, 3 the keys 0, 2 and 3 are left.
      if (!result.empty() && key.time <= result.back().time) {
        Fail(*key.where, "the key must be later than the one before it");
        continue;
      }
      result.push_back({key.time, CurveIndex(made, key.easing), value(key.value)});
    }
    if (from.cycle && !result.empty()) Close(result, made.length);
    return result;
  }

  // In a cycle the last key leads to the first one again.
  template <class T>
  static void Close(std::vector<Animation::Key<T>>& keys, float length) {
    // Copies, because adding to `keys` may move its elements.
    const Animation::Key<T> first = keys.front(), last = keys.back();
    // With length 4 and keys at 1 and 3, this adds the first key again at 5 and the last one at
    // -1, so that each moment from 0 to 4 lies between two keys. Keys at 0 and 4 already fill the
    // cycle and get neither. A curve tells how its own key is reached, so it goes along with the
    // copy.
    if (last.time < first.time + length) keys.push_back({first.time + length, first.curve, first.value});
    if (first.time > 0) keys.insert(keys.begin(), {last.time - length, last.curve, last.value});
  }

  int32_t CurveIndex(Animation& made, const file::Easing& easing) {
    if (!easing.handles) return easing.plain;
    // Building a Curve fills a whole table, so keys with equal handles share one. `handles` and
    // `made.curves` grow together, and linear or stepped keys return above with their negative
    // number.
    auto at = std::find(handles.begin(), handles.end(), *easing.handles);
    const auto index = int32_t(at - handles.begin());
    if (at == handles.end()) {
      handles.push_back(*easing.handles);
      made.curves.emplace_back(easing.handles->first, easing.handles->second);
    }
    return index;
  }

  struct Drawn {  // what a skin can replace
    int32_t attachment;
    int32_t bone;
    std::string name;
    file::Picture source;
  };

  const Json& json;
  const PictureFrame& frame;
  Reading& reading;
  std::shared_ptr<SkeletonData> data;
  file::Skeleton source;
  std::vector<std::string> folders;
  std::vector<Affine> rest;  // of each bone, in the skeleton's space
  std::vector<Drawn> drawn;
  std::vector<std::pair<Vec2, Vec2>> handles;  // of the curves of the animation that is being read
};

std::string PathOf(const std::string& name) { return "assets/skeletons/" + name + ".json"; }

Json LoadTree(const std::string& name, std::vector<std::string> users = {}) {
  // `users` holds the names from the first skeleton down to this one; without the check a ring
  // would load forever.
  if (std::find(users.begin(), users.end(), name) != users.end()) {
    throw std::runtime_error("The skeleton \"" + name + "\" uses itself");
  }
  users.push_back(name);
  Json tree = The<Content>().ReadJson(PathOf(name));
  const std::string used = tree["use"].Text();
  if (used.empty()) return tree;
  // Taken out before merging, so that the reader does not meet it as a member. `used` is a copy
  // and outlives it.
  tree.Remove("use");
  return Merge(LoadTree(used, std::move(users)), tree, {.nullRemoves = true});
}

}  // namespace

std::shared_ptr<SkeletonData> ReadSkeleton(std::string name, const Json& json, const PictureFrame& frame,
                                           Reading& reading) {
  return Reader(json, frame, reading).Read(std::move(name));
}

std::shared_ptr<SkeletonData> ReadSkeleton(const std::string& name, Reading& reading) {
  auto frame = [](const std::string& picture) -> std::optional<Rect> {
    const std::string path = "art/" + picture + ".svg";
    // A file that is not there and a drawing without a viewBox both count as no drawing.
    return The<Content>().Has(path) ? FrameOfDrawing(The<Content>().Read(path)) : std::nullopt;
  };
  return ReadSkeleton(name, LoadTree(name), frame, reading);
}

void DeclareSkeletons() {
  The<Assets<SkeletonData>>().SetSource(
      {.exists = [](const std::string& name) { return The<Content>().Has(PathOf(name)); },
       .load =
           [](const std::string& name) {
             Reading reading(true);
             auto data = ReadSkeleton(name, reading);
             // Faults are reported after reading, and the skeleton is handed out with whatever
             // could be read.
             The<Content>().Report(reading);
             return data;
           },
       .onMainThread = true});
}

std::optional<Rect> FrameOfDrawing(std::string_view svg) {
  constexpr std::string_view kMember = "viewBox=\"";
  size_t at = svg.find(kMember);
  if (at == std::string_view::npos) return std::nullopt;
  const char* next = svg.data() + at + kMember.size();
  const char* end = svg.data() + svg.size();
  float numbers[4];
  // from_chars skips no blanks, hence the loop in front of it. With fewer than four numbers it
  // meets the closing quote, fails, and there is no frame.
  for (float& number : numbers) {
    while (next < end && (*next == ' ' || *next == ',')) ++next;
    auto [after, error] = std::from_chars(next, end, number);
    if (error != std::errc()) return std::nullopt;
    next = after;
  }
  const auto [x, y, width, height] = numbers;
  // SVG has y down, so the lower edge y + height becomes the rectangle's y with its sign turned:
  // -30.5 and 40 give -9.5.
  return Rect{x, -y - height, width, height};
}

}  // namespace skeletal
}  // namespace engine
