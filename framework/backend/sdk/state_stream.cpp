/*
 * Turns the list of entries into the bytes of the state file and back. The writer lays out one
 * fixed graph of root, list, array, entries and their texts, joined by ids. The reader first
 * collects the objects under their ids and follows the references only when the stream has ended,
 * since a reference may come before its object. Both use the record numbers and type names below,
 * so a change to them must fit both sides and the files already written.
 */
#include "framework/backend/sdk/state_stream.h"

#include <bit>

namespace Tovaru::PELX::Saving {

namespace {

enum class Record : uint8_t {
  Header = 0,
  ClassWithId = 1,
  SystemClass = 4,
  Class = 5,
  String = 6,
  Array = 7,
  Reference = 9,
  Null = 10,
  End = 11,
  Library = 12,
  FewNulls = 13,
  ManyNulls = 14,
};
enum class MemberType : uint8_t { Primitive = 0, String = 1, Object = 2, SystemClass = 3, Class = 4 };
constexpr uint8_t kInt32 = 8;

// kListName is only the beginning of the full name. The writer adds the library and the brackets;
// the reader compares beginnings, so the library's version does not matter to it.
constexpr std::string_view kRootName = "Tovaru.PELX.Saving.SaveState", kEntryName = "Tovaru.PELX.Saving.Save",
                           kListName = "System.Collections.Generic.List`1[[Tovaru.PELX.Saving.Save",
                           kLibraryName =
                               "Tovaru.PELX, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";

class StreamWriter {
 public:
  // The type of a value decides its bytes: one for an enum of this file or a uint8_t, four for an
  // int, a length and the characters for a text. So uint8_t(0) and 0 are written differently.
  template <class... Values>
  void Put(const Values&... values) {
    (PutOne(values), ...);
  }
  std::string bytes;

 private:
  template <class Byte>
    requires(sizeof(Byte) == 1)
  void PutOne(Byte value) {
    bytes += char(value);
  }
  void PutOne(int32_t value) {
    for (int shift = 0; shift < 32; shift += 8) bytes += char(uint32_t(value) >> shift);
  }
  void PutOne(std::string_view text) {
    size_t left = text.size();
    // The length goes out in groups of seven bits, lowest first, and a set high bit says that more
    // follow. 300 gives AC 02: its low seven bits are 44, or 0xAC with the high bit, and 300 >> 7
    // is 2.
    for (; left >= 0x80; left >>= 7) bytes += char(left | 0x80);
    bytes += char(left);
    bytes += text;
  }
};

class StreamReader {
 public:
  // Names and texts are views into these bytes, which must outlive the reader; TextOf copies what
  // leaves it.
  explicit StreamReader(std::string_view bytes) : rest(bytes) {}

  std::vector<Save> ReadAll() {
    Need(Record(Byte()) == Record::Header, "it has no header");
    const int32_t root = Int();
    // The second number of the header, which the writer sets to -1, is not looked at.
    Take(4);
    Need(Int() == 1 && Int() == 0, "it is of another version");
    for (Record record = NextRecord(); record != Record::End; record = NextRecord()) ReadObject(record, 0);

    const Node& list = At(MemberOf(At(root, Kind::Root), "saves"), Kind::List);
    const std::vector<int32_t>& items = At(MemberOf(list, "_items"), Kind::Array).values;
    // The array may be padded with nulls, so _size says how many of its items belong to the list.
    const int32_t size = MemberOf(list, "_size");
    Need(size >= 0 && size_t(size) <= items.size(), "its list is longer than its items");
    std::vector<Save> saves;
    for (int32_t item : std::span(items).first(size_t(size))) {
      if (item == kNothing) continue;
      const Node& entry = At(item, Kind::Entry);
      saves.push_back({TextOf(MemberOf(entry, "key")), TextOf(MemberOf(entry, "data"))});
    }
    return saves;
  }

 private:
  // Far more than any state file has, and few enough that a forged one cannot fill the memory.
  static constexpr int32_t kMostMembers = 8, kMostItems = 256, kMostObjects = 1024, kDeepest = 8;
  // ReadObject accepts no object with this id, so it can stand for null among the values.
  static constexpr int32_t kNothing = 0;

  enum class Kind : int32_t { Root, List, Entry, Array, Text };
  struct Member {
    std::string_view name;
    MemberType type{};
  };
  struct Node {
    Kind kind{};
    std::vector<Member> members;
    std::vector<int32_t> values;  // numbers, or the ids of objects
    std::string_view text;
  };

  // Throws a runtime_error, the type that SaveManager::Load catches to go on with an empty state.
  static void Need(bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(std::string("The state file cannot be read: ") + otherwise);
  }
  std::string_view Take(size_t count) {
    Need(count <= rest.size(), "it ends too early");
    return std::exchange(rest, rest.substr(count)).substr(0, count);
  }
  uint8_t Byte() { return uint8_t(Take(1)[0]); }
  int32_t Int() {
    uint32_t value = 0;
    for (int shift = 0; shift < 32; shift += 8) value |= uint32_t(Byte()) << shift;
    return int32_t(value);
  }
  size_t Count(int32_t most) {
    const int32_t count = Int();
    Need(count >= 0 && count <= most, "a count is out of bounds");
    return size_t(count);
  }
  std::string_view Text() {
    size_t length = 0;
    for (int shift = 0;; shift += 7) {
      // Shifts 0 to 28 allow five groups, which is enough for a length of 32 bits.
      Need(shift <= 28, "a length is out of bounds");
      const uint8_t part = Byte();
      length |= size_t(part & 0x7F) << shift;
      if (part < 0x80) return Take(length);
    }
  }
  Record NextRecord() {  // which library a type comes from does not matter
    auto record = Record(Byte());
    for (; record == Record::Library; record = Record(Byte())) Int(), Text();
    return record;
  }

  static Kind Bind(std::string_view name) {
    if (name.starts_with(kRootName)) return Kind::Root;  // first: it begins with the name of the entries
    if (name.starts_with(kListName)) return Kind::List;
    Need(name.starts_with(kEntryName), "it holds a foreign type");
    return Kind::Entry;
  }
  // The details differ by type: a byte for Primitive, a name for SystemClass, a name and a library
  // id for Class, nothing for the others. Skipping too few or too many would put all later reads
  // out of step.
  void SkipTypeDetails(MemberType type) {
    Need(type <= MemberType::Class, "a member is of a foreign type");
    if (type == MemberType::Primitive) Need(Byte() == kInt32, "a member is of a foreign type");
    if (type == MemberType::SystemClass || type == MemberType::Class) Text();
    if (type == MemberType::Class) Int();
  }

  // The id of the object that this record is, or refers to.
  int32_t ReadObject(Record record, int32_t depth) {
    Need(depth < kDeepest && objects.size() < size_t(kMostObjects), "it holds too much");
    if (record == Record::Null) return kNothing;
    const int32_t id = Int();
    // The object itself may still be to come, so the id is not looked up here; At does that after
    // the last record.
    if (record == Record::Reference) return id;
    Need(id != kNothing && !objects.contains(id), "an object has a wrong id");
    // References into a std::map stay valid while nested objects are added, so node can be filled
    // across the calls below. Being entered first, its id cannot be taken by an object inside it.
    Node& node = objects[id];
    if (record == Record::String) {
      node = {.kind = Kind::Text, .text = Text()};
    } else if (record == Record::Array) {
      ReadArray(node, depth);
    } else {
      ReadClass(record, node);
      for (const Member& member : node.members) {
        const bool isNumber = member.type == MemberType::Primitive;
        node.values.push_back(isNumber ? Int() : ReadObject(NextRecord(), depth + 1));
      }
    }
    return id;
  }
  void ReadClass(Record record, Node& node) {
    if (record == Record::ClassWithId) {
      // The record borrows kind and members from an earlier object. Its own node is already in the
      // map but has no members yet, so it cannot be its own model.
      const auto like = objects.find(Int());
      Need(like != objects.end() && !like->second.members.empty(), "a reference leads nowhere");
      node = {like->second.kind, like->second.members};
      return;
    }
    Need(record == Record::Class || record == Record::SystemClass, "it holds a foreign record");
    node.kind = Bind(Text());
    node.members.resize(Count(kMostMembers));
    // The stream holds all names, then all types, then the details of the types, so this takes
    // three loops in this order.
    for (Member& member : node.members) member.name = Text();
    for (Member& member : node.members) member.type = MemberType(Byte());
    for (const Member& member : node.members) SkipTypeDetails(member.type);
    if (record == Record::Class) Int();
  }
  void ReadArray(Node& node, int32_t depth) {
    node.kind = Kind::Array;
    Need(Byte() == 0 && Int() == 1, "an array is no plain row");
    const size_t length = Count(kMostItems);
    Need(MemberType(Byte()) == MemberType::Class && Bind(Text()) == Kind::Entry, "it holds a foreign type");
    Int();
    while (node.values.size() < length) {
      const Record record = NextRecord();
      if (record == Record::FewNulls || record == Record::ManyNulls) {
        const size_t nulls = record == Record::FewNulls ? Byte() : Count(kMostItems);
        // One record can stand for many nulls and so run past the length; the check after the loop
        // catches that.
        node.values.resize(node.values.size() + nulls, kNothing);
      } else {
        node.values.push_back(ReadObject(record, depth + 1));
      }
    }
    Need(node.values.size() == length, "an array is longer than it says");
  }

  // The kind is checked with each lookup, so an id that leads to an object of the wrong sort is
  // refused.
  const Node& At(int32_t id, Kind kind) const {
    const auto at = objects.find(id);
    Need(at != objects.end() && at->second.kind == kind, "a reference leads nowhere");
    return at->second;
  }
  static int32_t MemberOf(const Node& node, std::string_view name) {
    const auto at = std::find_if(node.members.begin(), node.members.end(),
                                 [name](const Member& each) { return each.name == name; });
    Need(at != node.members.end(), "a member is missing");
    // ReadObject stores one value for each member in the same order, so one index serves both.
    return node.values[size_t(at - node.members.begin())];
  }
  std::string TextOf(int32_t id) const { return id == kNothing ? "" : std::string(At(id, Kind::Text).text); }

  std::string_view rest;
  std::map<int32_t, Node> objects;
};

}  // namespace

std::string WriteStateStream(const std::vector<Save>& saves) {
  constexpr int32_t kRoot = 1, kLibrary = 2, kList = 3, kItems = 4, kFirstEntry = 5;
  const auto size = int32_t(saves.size());
  // The capacity is a power of two and at least 4: 2 entries get 4 places, 5 get 8. The places
  // left over are written as nulls.
  const auto capacity = int32_t(std::bit_ceil(std::max<size_t>(saves.size(), 4)));
  const std::string listName = std::string(kListName) + ", " + std::string(kLibraryName) + "]]";

  StreamWriter out;
  out.Put(Record::Header, kRoot, -1, 1, 0);
  out.Put(Record::Library, kLibrary, kLibraryName);
  out.Put(Record::Class, kRoot, kRootName, 1, "saves", MemberType::SystemClass, listName, kLibrary);
  out.Put(Record::Reference, kList);

  out.Put(Record::SystemClass, kList, listName, 3, "_items", "_size", "_version");
  out.Put(MemberType::Class, MemberType::Primitive, MemberType::Primitive);
  out.Put(std::string(kEntryName) + "[]", kLibrary, kInt32, kInt32);
  out.Put(Record::Reference, kItems, size, size);

  out.Put(Record::Array, kItems, uint8_t(0), 1, capacity, MemberType::Class, kEntryName, kLibrary);
  for (int32_t i = 0; i < size; ++i) out.Put(Record::Reference, kFirstEntry + i);
  for (int32_t i = size; i < capacity; ++i) out.Put(Record::Null);

  // The ids follow from the count alone, so the array could refer to entries not yet written. Two
  // entries have the ids 5 and 6, and their texts 7 to 10.
  int32_t id = kFirstEntry, textId = kFirstEntry + size;
  for (const Save& save : saves) {
    // Only the first entry describes its members. The others name its id and rely on the same
    // layout, key before data.
    if (id == kFirstEntry) {
      out.Put(Record::Class, id, kEntryName, 2, "key", "data", MemberType::String, MemberType::String,
              kLibrary);
    } else {
      out.Put(Record::ClassWithId, id, kFirstEntry);
    }
    out.Put(Record::String, textId, save.key, Record::String, textId + 1, save.data);
    id += 1;
    textId += 2;
  }
  out.Put(Record::End);
  return std::move(out.bytes);
}

std::vector<Save> ReadStateStream(std::string_view bytes) { return StreamReader(bytes).ReadAll(); }

}  // namespace Tovaru::PELX::Saving
