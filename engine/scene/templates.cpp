/*
 * Turns template files into live objects in three stages. Builder loads a file and merges it over
 * the templates it uses, Maker builds objects from the merged tree and then reads their component
 * fields, and Copier places the finished objects in a scene or below a parent. Copying a live
 * object also builds the whole shape first, then fills in fields, then places it. ComponentTypes
 * supplies the functions that make, read and copy each kind of component. Wrong members and
 * references are collected as faults, while a missing or circular template throws.
 */
#include "engine/scene/templates.h"

#include <unordered_set>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"
#include "engine/data/merge.h"

namespace engine {

// ---- Component types ----

const ComponentTypes::Entry* ComponentTypes::Find(std::string_view name) const {
  // The maps hold indices because entries may move when it grows. For the same reason a returned
  // pointer holds only until the next Add.
  auto at = byName.find(std::string(name));
  return at == byName.end() ? nullptr : &entries[at->second];
}

// The one declared last: a game may put its own kind of a component into all templates.
const ComponentTypes::Entry* ComponentTypes::FindShort(std::string_view shortName) const {
  // The map only answers whether the short name exists. Its emplace keeps the first index, so the
  // last declaration has to be searched for from the back.
  if (!byShortName.contains(std::string(shortName))) return nullptr;
  return &*std::find_if(entries.rbegin(), entries.rend(),
                        [&](const Entry& each) { return each.shortName == shortName; });
}

// Matches the exact type only: a component derived from a declared one is not found unless it is
// declared too.
const ComponentTypes::Entry* ComponentTypes::Of(std::type_index type) const {
  auto at = byType.find(type);
  return at == byType.end() ? nullptr : &entries[at->second];
}

// ---- Putting templates together ----

namespace {

// Marks in a merged tree which files have their topmost object there, so that "#Title" finds its own file's
// Title.
constexpr const char* kRoots = "//roots";

// Children are told apart by name, components by type, and the roots of both files are kept.
const MergeRules kMergeRules{.lists = {{"children", "name"}, {"components", "type"}, {kRoots, ""}}};

// Makes one merged tree from a file and everything it uses. open is the chain of files now being
// loaded, so two children may use the same template, but a file may not come up again below
// itself. A throw leaves the chain as it is, so each load starts with a new Builder.
class Builder {
 public:
  Json Load(const std::string& address) {
    if (std::find(open.begin(), open.end(), address) != open.end()) {
      throw std::runtime_error("The template \"" + address + "\" uses itself");
    }
    open.push_back(address);
    Json tree = The<Content>().ReadJson("templates/" + address + ".json");
    // Taken now, because the tree is moved away in the next line and may come back merged into
    // another file's tree.
    const uint16_t source = tree.Source();
    tree = Resolve(std::move(tree));
    // Added after the merge. If A uses B at its top, the list holds B's number first and then A's,
    // and the one object counts as topmost for both.
    tree.At(kRoots).Add(source);
    open.pop_back();
    return tree;
  }

 private:
  Json Resolve(Json node) {
    for (const auto& [name, value] : Json::Members(node.AsObject())) {
      const auto* type = The<ComponentTypes>().FindShort(name);
      // "lamp": "blue" becomes "lamp": {"color": "blue"} when the main field is color. This must
      // happen before the merge, so that the short form changes one field of the used template and
      // keeps its others.
      if (type && !value.IsObject()) *node.Find(name) = Json::Object({{type->mainField, value}});
    }
    if (Json* children = node.Find("children")) {
      for (size_t i = 0; i < children->Size(); ++i) {
        Json& child = *children->FindAt(i);
        child = Resolve(std::move(child));
      }
    }
    // A copy, because "use" is removed from the node further down while its text is still needed.
    const Json used = node["use"];
    if (used.Text().empty()) return node;
    // Asked before loading, so that the message can name the file and line that hold the "use".
    if (!The<Assets<Template>>().Exists(used.Text())) {
      throw std::runtime_error(
          The<Content>().Where({used.Source(), used.Line(), "there is no template \"" + used.Text() + "\""}));
    }
    node.Remove("use");
    // The used template is the base and this node lies over it, so the node's own members win.
    return Merge(Load(used.Text()), node, kMergeRules);
  }
  std::vector<std::string> open;
};

// ---- Rectangles ----

bool ReadAnchorWords(const std::string& words, Vec2& min, Vec2& max) {
  // Starts at the centre, and each word changes only its own axis. "top left" gives min = max =
  // (0, 1), "wide bottom" gives (0, 0) and (1, 0), and empty text stays at the centre.
  min = max = {0.5f, 0.5f};
  for (size_t from = 0; from < words.size();) {
    // Without a further space find gives npos, which the minimum turns into the end of the text.
    // Two spaces in a row make an empty word, which is refused.
    const size_t end = std::min(words.find(' ', from), words.size());
    const std::string_view word = std::string_view(words).substr(from, end - from);
    if (word == "left")
      min.x = max.x = 0;
    else if (word == "right")
      min.x = max.x = 1;
    else if (word == "bottom")
      min.y = max.y = 0;
    else if (word == "top")
      min.y = max.y = 1;
    else if (word == "wide")
      min.x = 0, max.x = 1;
    else if (word == "high")
      min.y = 0, max.y = 1;
    else if (word != "center")
      return false;
    from = end + 1;
  }
  return true;
}

void ReadRect(const Json& json, RectTransform& rect, Reading& reading) {
  if (json.Text() == "fill") return rect.Fill();
  Vec2 min = rect.AnchorMin(), max = rect.AnchorMax();
  const Json& anchor = json["anchor"];
  if (anchor.IsText()) {
    if (!ReadAnchorWords(anchor.Text(), min, max))
      reading.Fail(anchor, "unknown anchor \"" + anchor.Text() + "\"");
    // Words also move the pivot to the middle of the anchors, so "top left" hangs by its own top
    // left corner (0, 1). Numbers leave the pivot alone, and an explicit "pivot" below overrides
    // both.
    rect.SetPivot((min + max) / 2);
  } else if (anchor.Size() == 2 || anchor.Size() == 4) {
    min = {anchor[0].AsFloat(), anchor[1].AsFloat()};
    max = anchor.Size() == 4 ? Vec2{anchor[2].AsFloat(), anchor[3].AsFloat()} : min;
  } else if (!anchor.IsAbsent()) {
    reading.Fail(anchor, "expected words, [x, y] or [x0, y0, x1, y1]");
  }
  rect.SetAnchors(min, max);
  Vec2 value;
  auto read = [&](const char* name, auto apply) {
    if (json[name].IsAbsent()) return;
    Codec<Vec2>::Read(json[name], value, reading);
    apply(value);
  };
  read("pivot", [&](Vec2 v) { rect.SetPivot(v); });
  // Stretched sides take their size from the gaps.
  if (json["size"].IsAbsent() && min != max) {
    rect.SetSizeDelta({min.x != max.x ? 0 : rect.SizeDelta().x, min.y != max.y ? 0 : rect.SizeDelta().y});
  }
  read("size", [&](Vec2 v) { rect.SetSizeDelta(v); });
  read("position", [&](Vec2 v) { rect.SetAnchoredPosition(v); });
  const Json& gaps = json["gaps"];
  if (gaps.Size() == 4) {
    rect.SetOffsetMin({gaps[0].AsFloat(), gaps[1].AsFloat()});
    // Gaps count inwards but offsets count right and up, hence the signs: [10, 20, 30, 40] gives a
    // minimum of (10, 20) and a maximum of (-30, -40).
    rect.SetOffsetMax({-gaps[2].AsFloat(), -gaps[3].AsFloat()});
  } else if (!gaps.IsAbsent()) {
    reading.Fail(gaps, "expected [left, bottom, right, top]");
  }
  for (const auto& [name, member] : json.AsObject()) {
    if (name != "anchor" && name != "pivot" && name != "size" && name != "position" && name != "gaps") {
      reading.Fail(member, "a rectangle has no \"" + name + "\"");
    }
  }
}

}  // namespace

// ---- Making objects ----

// Builds a tree apart from every scene, so that no hook runs before all its fields are set.
class Maker final : public Reading, public TemplateReading {
 public:
  explicit Maker(Reading& report) : Reading(true), report(report) {}
  // Hands over the faults even when making throws. In Instantiate the Maker is a temporary, so
  // they have arrived before the objects are placed.
  ~Maker() override { report.faults.insert(report.faults.end(), faults.begin(), faults.end()); }

  std::unique_ptr<Object> Make(const Json& tree) {
    std::unique_ptr<Object> root(new Object(tree["name"].Text()));
    MakeObject(tree, *root);
    // Fields are read only when the whole tree stands, so a reference may lead to an object that
    // comes later in the file. at must follow along, since Resolve and FindBelow start from it.
    for (auto& [component, fields, type] : components) {
      at = &component->GetObject();
      type->read(*fields, *component, *this);
    }
    return root;
  }

  // "#Box/Title" climbs from the current object to the topmost object of the file the reference
  // was written in, then goes down by name. "#./Title" starts at the current object without
  // climbing. If no mark fits, the climb ends at the root of the tree.
  Object* Resolve(const Json& reference) override {
    std::string_view path = reference.Text();
    if (!path.starts_with('#')) return Unknown(reference);
    path.remove_prefix(1);
    Object* from = at;
    if (path.starts_with('.')) {
      path.remove_prefix(path.starts_with("./") ? 2 : 1);
    } else {
      while (from->Parent() && !IsRootOf(*from, reference.Source())) from = from->Parent();
    }
    Object* found = from->Child(path);
    return found ? found : Unknown(reference);
  }

  Object* FindBelow(std::string_view name, bool (*fits)(Object&), bool isRequired,
                    const Json& where) override {
    std::vector<Object*> found;
    Collect(*at, name, fits, found);
    // Several matches count as none, so a field is never bound to an arbitrary one of them. An
    // optional field then stays unbound without a fault.
    if (found.size() == 1) return found[0];
    if (isRequired) {
      Fail(where, Format("\"{0}\" is missing, and {1} below \"{2}\" that name and kind", name,
                         found.empty() ? "no object has" : "several objects have", at->Name()));
    }
    return nullptr;
  }

 private:
  static void Collect(const Object& parent, std::string_view name, bool (*fits)(Object&),
                      std::vector<Object*>& found) {
    // The cast matters, because tolower is undefined for negative char values.
    auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    for (const auto& child : parent.Children()) {
      if (std::ranges::equal(child->Name(), name, same) && fits(*child)) found.push_back(child.get());
      Collect(*child, name, fits, found);
    }
  }
  Object* Unknown(const Json& reference) {
    Fail(reference,
         "no object \"" + reference.AsText() + "\" here (name every child on the way, like \"#Box/Title\")");
    return nullptr;
  }
  bool IsRootOf(const Object& object, uint16_t source) const {
    auto found = roots.find(&object);
    if (found == roots.end()) return false;
    const auto& sources = found->second->AsList();
    return std::any_of(sources.begin(), sources.end(),
                       [&](const Json& each) { return each.AsInt() == source; });
  }

  // Makes the object, its components and then its children, but reads no component fields yet. The
  // pointers kept in roots and components lead into the JSON tree, which must therefore outlive
  // the Maker.
  void MakeObject(const Json& node, Object& object) {
    for (const auto& [name, value] : node.AsObject()) {
      if (name == "tag")
        object.SetTag(value.Text());
      else if (name == "active")
        object.SetActive(value.AsBool());
      else if (name == "position")
        object.SetLocalPosition(Vector(value));
      else if (name == "rotation")
        object.SetRotation(value.IsNumber() ? Vec3{0, 0, value.AsFloat()} : Vector(value));
      else if (name == "scale")
        object.SetScale(value.IsNumber() ? Vec3{1, 1, 1} * value.AsFloat() : Vector(value));
      else if (name == "rect")
        ReadRect(value, object.GetOrAddRect(), *this);
      else if (name == kRoots)
        roots[&object] = &value;
      else if (const auto* type = The<ComponentTypes>().FindShort(name))
        MakeComponent(value, type, object);
      else if (name != "name" && name != "components" && name != "children" && !name.starts_with("//")) {
        // Names that begin with "//" pass without a fault, which leaves room for remarks in the
        // files.
        Fail(value, "an object has no member \"" + name + "\", and no component has this short name");
      }
    }
    for (const Json& component : node["components"].AsList()) {
      const std::string& name = component["type"].Text();
      const auto* type = The<ComponentTypes>().Find(name);
      if (type) {
        MakeComponent(component, type, object);
      } else {
        Fail(component, "no component has the name \"" + name + "\"");
      }
    }
    for (const Json& child : node["children"].AsList())
      MakeObject(child, object.AddChild(child["name"].Text()));
  }
  Vec3 Vector(const Json& json) {
    Vec3 value{1, 1, 1};
    Codec<Vec3>::Read(json, value, *this);
    return value;
  }
  void MakeComponent(const Json& fields, const ComponentTypes::Entry* type, Object& object) {
    Component& component = object.Attach(type->make());
    if (!fields["enabled"].AsBool(true)) component.SetEnabled(false);
    components.push_back({&component, &fields, type});
  }

  struct Made {
    Component* component;
    const Json* fields;
    const ComponentTypes::Entry* type;
  };
  Reading& report;
  Object* at = nullptr;
  std::vector<Made> components;
  std::unordered_map<const Object*, const Json*> roots;
};

// Brings a finished tree into the world; its hooks run now.
class Copier {
 public:
  // Ownership moves into the parent's children or the active scene's roots, so the reference is
  // taken beforehand. The activity is updated once the object has its scene.
  static Object& Place(std::unique_ptr<Object> made, Object* parent) {
    Object& object = *made;
    if (parent) {
      parent->Adopt(std::move(made), parent->children.size());
    } else {
      Scene& scene = The<Scenes>().Active();
      object.scene = &scene;
      scene.roots.push_back(std::move(made));
      object.UpdateActivity();
    }
    return object;
  }

  static Object& Copy(const Object& source, Object* parent) {
    Copier copier;
    std::unique_ptr<Object> copy(new Object(source.Name()));
    copier.Shape(source, *copy);
    // By now each copied object and component is in the maps, so references can be redirected
    // whatever the order of this loop. A reference to something outside the source tree keeps its
    // target.
    Copying copying(copier.copies);
    for (auto& [from, to] : copier.copies.components) {
      // Of cannot give null here, because Shape has already thrown for undeclared types.
      The<ComponentTypes>().Of(*from)->copy(*from, *to, copying);
    }
    return Place(std::move(copy), parent);
  }

 private:
  void Shape(const Object& from, Object& to) {
    copies.objects.emplace(&from, &to);
    to.tag = from.tag;
    to.switchedOn = from.switchedOn;
    to.localPosition = from.localPosition;
    to.rotation = from.rotation;
    to.scale = from.scale;
    if (from.rect) {
      RectTransform& rect = to.GetOrAddRect();
      rect.SetAnchors(from.rect->AnchorMin(), from.rect->AnchorMax());
      rect.SetPivot(from.rect->Pivot());
      rect.SetSizeDelta(from.rect->SizeDelta());
      rect.SetAnchoredPosition(from.rect->AnchoredPosition());
    }
    for (const auto& component : from.components) {
      // A destroyed component stays in the list until the Free phase, and a copy must not bring it
      // back.
      if (component->HasEnded()) continue;
      const auto* type = The<ComponentTypes>().Of(*component);
      if (!type) {
        throw std::logic_error("\"" + from.Path() +
                               "\" has a component that was never declared in ComponentTypes, "
                               "so it cannot be copied");
      }
      Component& copy = to.Attach(type->make());
      copy.SetEnabled(component->IsEnabled());
      copies.components.emplace(component.get(), &copy);
    }
    for (const auto& child : from.children) Shape(*child, to.AddChild(child->Name()));
  }
  Copies copies;
};

Object& Instantiate(const Template& source, Object* parent, Reading& reading) {
  std::unique_ptr<Object> made = Maker(reading).Make(source.tree);
  return Copier::Place(std::move(made), parent);
}

Object& Instantiate(const Template& source, Object* parent) {
  Reading reading(true);
  // Hooks run in here, before the faults are reported.
  Object& object = Instantiate(source, parent, reading);
  The<Content>().Report(reading);
  return object;
}

namespace {

// A list makes many rows in one frame; without this their files would be read again for each.
struct TemplatesOfThisFrame {
  // Holding the assets keeps them loaded until the Free phase, so a later call in the same frame
  // can get the same one.
  std::unordered_set<Asset<Template>> kept;
  Subscription ending = The<Loop>().On(Phase::Free, [this] { kept.clear(); });
};

}  // namespace

Object& Instantiate(const std::string& address, Object* parent) {
  const Asset<Template> source = The<Assets<Template>>().LoadNow(address);
  The<TemplatesOfThisFrame>().kept.insert(source);
  return Instantiate(*source, parent);
}

Object& Copy(const Object& source, Object* parent) { return Copier::Copy(source, parent); }

void DeclareTemplates() {
  The<Assets<Template>>().SetSource(
      {[](const std::string& address) { return The<Content>().Has("templates/" + address + ".json"); },
       [](const std::string& address) {
         // A new Builder for each load starts with an empty chain of open files.
         return std::make_shared<Template>(Template{address, Builder().Load(address)});
       },
       true});
}

}  // namespace engine
