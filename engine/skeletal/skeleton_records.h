/*
 * Holds a skeleton's JSON as plain structs and reads it into them. A struct with a Fields function
 * passes its members, under their keys, to whatever visitor it is given. The Codec specializations
 * take over where the JSON is freer than one key per member: bare names, objects with arbitrary
 * member names, shorthand scales and key arrays. The where pointers lead back into the parsed
 * document, to the kind of node that Reading::Fail takes. They own nothing, so the document has to
 * outlive these records.
 */
#pragma once
#include "engine/data/fields.h"
#include "engine/skeletal/skeleton_data.h"

// A skeleton's file as it is written. Only its reader needs this.
namespace engine::skeletal {
// The argument only picks the overload by its type; its value is not used.
inline NameTable<Blend> EnumNames(Blend) {
  return {{"normal", Blend::Normal}, {"additive", Blend::Additive}};
}
}  // namespace engine::skeletal

namespace engine::skeletal::file {

struct Word {  // a name, and where it stands
  std::string text;
  // Null until a codec fills it, so a Word that was never read has empty text and no place.
  const Json* where = nullptr;
};

template <class T>
struct Entry {
  std::string name;
  const Json* where = nullptr;
  T value;
};
template <class T>
struct Entries : std::vector<Entry<T>> {};  // the members of an object, in their order

// Starts at 1, so that a scale left out changes no size. Being a type of its own lets Codec and
// Key read it by other rules than a plain Vec2.
struct Stretch : Vec2 {  // 1.1 or [1.1, 0.9]
  Stretch() : Vec2{1, 1} {}
};

struct Bone {
  Word on;
  Vec2 at;
  float turn = 0;
  Stretch scale;

  static void Fields(auto& self, auto& field) {
    field("on", self.on);
    field("at", self.at);
    field("turn", self.turn);
    field("scale", self.scale);
  }
};

struct Picture {
  std::string picture;  // named as the attachment when left out
  Vec2 at;
  float turn = 0;
  Stretch scale;
  Color tint;
  std::vector<Word> bend;
  Vec2 grid{2, 6};

  static void Fields(auto& self, auto& field) {
    field("picture", self.picture);
    field("at", self.at);
    field("turn", self.turn);
    field("scale", self.scale);
    field("tint", self.tint);
    field("bend", self.bend);
    field("grid", self.grid);
  }
};

struct Pictures : Entries<Picture> {};  // "eyes", ["eyes", "eyes_shut"] or { "eyes": { ... } }

// The optionals keep a key that was left out apart from one that was given with an empty or
// default value.
struct Slot {
  std::optional<Word> on;
  std::optional<Pictures> shows;
  std::optional<Vec2> point;
  Color color;
  Blend blend = Blend::Normal;

  static void Fields(auto& self, auto& field) {
    field("on", self.on);
    field("shows", self.shows);
    field("point", self.point);
    field("color", self.color);
    field("blend", self.blend);
  }
};

struct Easing {
  // Animation here is the one declared outside this namespace, because the record of the same name
  // comes further down. Moving this struct below that record would make the name mean the record,
  // which has no kLinear.
  int32_t plain = Animation::kLinear;  // when there are no handles
  // Set from the start, so a key that names no easing moves smoothly. Whoever wants plain to count
  // has to reset this.
  std::optional<std::pair<Vec2, Vec2>> handles = kSmooth;

  static constexpr std::pair<Vec2, Vec2> kSmooth{{0.45f, 0}, {0.55f, 1}};
};

template <class T>
struct Key {  // [time, value, easing]
  float time = 0;
  T value{};
  Easing easing;
  const Json* where = nullptr;
};
template <class T>
using Keys = std::vector<Key<T>>;

struct BoneKeys {
  Keys<Vec2> move;
  Keys<float> turn;
  Keys<Stretch> scale;

  static void Fields(auto& self, auto& field) {
    field("move", self.move);
    field("turn", self.turn);
    field("scale", self.scale);
  }
};

struct SlotKeys {
  Keys<Word> show;
  Keys<Color> color;

  static void Fields(auto& self, auto& field) {
    field("show", self.show);
    field("color", self.color);
  }
};

struct Animation {
  float length = 0;
  bool cycle = false;
  // Without a value when left out, which is not the same as a mix of 0.
  std::optional<float> mix;
  Entries<BoneKeys> bones;
  Entries<SlotKeys> slots;
  Keys<std::vector<Word>> order;
  Keys<Word> events;

  static void Fields(auto& self, auto& field) {
    // The only key of an animation that is marked as required. The lower bound rules out lengths
    // of zero and below.
    field("length", self.length, {.required = true, .min = 0.01});
    field("cycle", self.cycle);
    field("mix", self.mix);
    field("bones", self.bones);
    field("slots", self.slots);
    field("order", self.order);
    field("events", self.events);
  }
};

struct Skeleton {
  std::vector<std::string> pictures;
  float scale = 0.01f;
  float mix = 0.12f;
  Entries<Bone> bones;
  Entries<Slot> slots;
  std::vector<Word> order, hide;
  Entries<std::vector<std::string>> skins;
  Entries<Animation> animations;

  static void Fields(auto& self, auto& field) {
    field("pictures", self.pictures);
    field("scale", self.scale, {.min = 0.0001});
    field("mix", self.mix, {.min = 0});
    field("bones", self.bones);
    field("slots", self.slots, {.required = true});
    field("order", self.order);
    field("hide", self.hide);
    field("skins", self.skins);
    field("animations", self.animations);
  }
};

}  // namespace engine::skeletal::file

namespace engine {

template <>
struct Codec<skeletal::file::Word> {
  static void Read(const Json& json, skeletal::file::Word& value, Reading& reading) {
    if (!json.IsText()) reading.Fail(json, "expected a name");
    // Keeps the address of the node, so Read must be given a node of the document and not a
    // temporary.
    value = {json.Text(), &json};
  }
};

template <class T>
struct Codec<skeletal::file::Entries<T>> {
  static void Read(const Json& json, skeletal::file::Entries<T>& value, Reading& reading) {
    if (!json.IsObject()) return reading.Fail(json, "expected an object");
    for (auto& [name, member] : json.AsObject()) {
      // A member such as "// legs" is a remark. It is skipped before its value is read, so that
      // value may have any shape.
      if (name.starts_with("//")) continue;
      // The entry goes in first and its value is then read in place. The vector does not grow in
      // between, so the reference from back() stays good.
      value.push_back({name, &member, {}});
      Codec<T>::Read(member, value.back().value, reading);
    }
  }
};

template <>
struct Codec<skeletal::file::Pictures> {
  static void Read(const Json& json, skeletal::file::Pictures& value, Reading& reading) {
    if (json.IsObject())
      return Codec<skeletal::file::Entries<skeletal::file::Picture>>::Read(json, value, reading);
    // The short forms give just names: "eyes" makes one entry called eyes whose Picture has its
    // defaults, including an empty picture name.
    if (json.IsText()) value.push_back({json.Text(), &json, {}});
    for (const Json& each : json.AsList()) value.push_back({each.Text(), &each, {}});
  }
};

template <>
struct Codec<skeletal::file::Stretch> {
  static void Read(const Json& json, skeletal::file::Stretch& value, Reading& reading) {
    if (json.IsNumber()) {
      // 1.1 becomes {1.1, 1.1}; anything but a number is read as a Vec2.
      value.x = value.y = json.AsFloat();
    } else {
      Codec<Vec2>::Read(json, value, reading);
    }
  }
};

template <>
struct Codec<skeletal::file::Easing> {
  static void Read(const Json& json, skeletal::file::Easing& value, Reading& reading);
};

// Reads the array with a cursor. The time is element 0, ReadValue moves next past as many elements
// as its type takes, and the element after that is the easing. For a Vec2, [0.5, 3, 4, easing]
// moves next from 1 to 3 and then to 4, the size, so nothing is left to complain about.
template <class T>
struct Codec<skeletal::file::Key<T>> {
  static void Read(const Json& json, skeletal::file::Key<T>& key, Reading& reading) {
    key.where = &json;
    // The fallback of -1 lets one check catch both a first element that is no number and a
    // negative time.
    key.time = json[0].AsFloat(-1);
    if (key.time < 0) return reading.Fail(json, "expected a key such as [0.25, value]");
    size_t next = 1;
    ReadValue(json, next, key.value, reading);
    // Without this element the key keeps the smooth default. A list of words takes the whole rest
    // of the array, so such a key cannot carry an easing.
    if (next < json.Size()) Codec<skeletal::file::Easing>::Read(json[next++], key.easing, reading);
    if (next < json.Size()) reading.Fail(json, "the key has more values than it can use");
  }

 private:
  // For values that take one element. The overloads below win for their exact types; a new value
  // type that spreads over several elements needs one too.
  template <class Value>
  static void ReadValue(const Json& json, size_t& next, Value& value, Reading& reading) {
    Codec<Value>::Read(json[next++], value, reading);
  }
  static void ReadValue(const Json& json, size_t& next, Vec2& value, Reading& reading) {  // [time, x, y]
    if (!json[1].IsNumber() || !json[2].IsNumber()) reading.Fail(json, "expected [time, x, y]");
    value = {json[1].AsFloat(), json[2].AsFloat()};
    next = 3;
  }
  static void ReadValue(const Json& json, size_t& next, skeletal::file::Stretch& value, Reading& reading) {
    if (!json[1].IsNumber()) reading.Fail(json, "expected [time, scale] or [time, x, y]");
    // A number in third place is taken as y. [0.2, 1.1] gives next 2 and reads y from element 1
    // again, so both are 1.1; [0.2, 1.1, 0.9] gives next 3 and a y of 0.9.
    next = json[2].IsNumber() ? 3 : 2;
    value.x = json[1].AsFloat(1);
    value.y = json[next - 1].AsFloat(1);
  }
  // [time, "sword above head", "shield below body"]
  static void ReadValue(const Json& json, size_t& next, std::vector<skeletal::file::Word>& value,
                        Reading& reading) {
    while (next < json.Size()) Codec<skeletal::file::Word>::Read(json[next++], value.emplace_back(), reading);
  }
};

}  // namespace engine
