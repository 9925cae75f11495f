#pragma once
#include "engine/data/assets.h"
#include "engine/data/fields.h"
#include "engine/scene/scenes.h"

namespace engine {

// ---- Component types by name ----

class Copying;

// The components that templates can name. Each module declares its own when the program starts:
//   The<ComponentTypes>().Add<Image>("Image", "image", "sprite");
// The two last words allow the short form "image": "panel" beside the long one:
//   "image": { "sprite": "panel", "color": "gold" }
class ComponentTypes {
 public:
  struct Entry {
    std::string name, shortName, mainField;
    std::type_index type;
    std::unique_ptr<Component> (*make)();
    void (*read)(const Json&, Component&, Reading&);
    void (*copy)(const Component& from, Component& to, Copying&);
  };
  template <class T>
  void Add(std::string name, std::string shortName = {}, std::string mainField = {});
  const Entry* Find(std::string_view name) const;
  const Entry* FindShort(std::string_view shortName) const;
  const Entry* Of(std::type_index type) const;
  const Entry* Of(const Component& component) const { return Of(typeid(component)); }
  const std::vector<Entry>& All() const { return entries; }  // in the order in which they were declared

 private:
  std::vector<Entry> entries;
  std::unordered_map<std::type_index, size_t> byType;
  std::unordered_map<std::string, size_t> byName, byShortName;
};

// ---- Templates ----

// A tree of objects as data: a file below content/templates. Members of an object:
//
// - "name", "tag", "active": false, "position", "rotation", "scale"
// - "rect": "fill", or an object with "pivot", "position", "size", "gaps": [left, bottom, right, top] and
//   "anchor", where it hangs: "top left", "wide bottom", "wide high", "center" ("wide" and "high" stretch
//   with the parent), or [x, y] or [x0, y0, x1, y1]
// - "components": [{ "type": "YesNoAlertView", "title": "#Box/Title" }]
// - the short forms of components
// - "children"
// - "use": "buttons/green" builds on another template: members are merged, children by name and
//   components by type
//
// "#Box/Title" is an object of the same file, "#" its topmost one, "#." the object itself.
// A Ref field that the template does not mention binds to the one descendant that has the field's name, in
// any case, and its kind of component. None or several is a fault, unless the field is optional.
struct Template {
  std::string address;
  Json tree;
};

// Makes the objects. They are created and activated inside the call, before it returns.
Object& Instantiate(const Template& source, Object* parent = nullptr);
Object& Instantiate(const std::string& address, Object* parent = nullptr);
// For checks: also says what is wrong with the data.
Object& Instantiate(const Template& source, Object* parent, Reading& reading);

// A copy of a live object, below a parent or at the top level: fields are copied, references inside it lead
// to the copy's own parts. What its components were doing (routines, subscriptions) is not copied.
Object& Copy(const Object& source, Object* parent = nullptr);

// An instance that lives as long as this handle.
class Instance {
 public:
  Instance() = default;
  explicit Instance(Object& object) : object(&object) {}
  Instance(Instance&&) = default;
  Instance& operator=(Instance&& other) {
    if (this != &other) Release();
    object = std::exchange(other.object, {});
    return *this;
  }
  ~Instance() { Release(); }
  Object* Get() const { return object.Get(); }
  void Release() {
    if (Object* alive = std::exchange(object, {}).Get()) alive->Destroy();
  }

 private:
  Ref<Object> object;
};

// Sets where templates come from (the content folder). Called once at start.
void DeclareTemplates();

// ---- How references are read and copied ----

class TemplateReading {
 public:
  virtual ~TemplateReading() = default;
  // None, with a fault noted, when there is no such object.
  virtual Object* Resolve(const Json& reference) = 0;
  // The one below the object that is being read. When there is not just one, a required field notes a fault.
  virtual Object* FindBelow(std::string_view name, bool (*fits)(Object&), bool isRequired,
                            const Json& where) = 0;
};

template <class T>
struct Codec<Ref<T>> {
  static constexpr bool kIsRequired = true;
  static std::string Expected() {
    const auto* type = The<ComponentTypes>().Of(typeid(T));
    return type ? "#" + type->name : "#Object";
  }
  static void Read(const Json& json, Ref<T>& value, Reading& reading) {
    value = nullptr;
    auto* scope = dynamic_cast<TemplateReading*>(&reading);
    if (json.IsNothing() || !scope) return;
    Object* object = scope->Resolve(json);
    if (!object) return;
    value = PartOf(*object);
    if (!value)
      reading.Fail(json, "\"" + json.Text() + "\" has no component of the kind that is wanted here");
  }
  static bool FindByName(const char* name, Ref<T>& value, const FieldRules& rules, const Json& where,
                         Reading& reading) {
    auto* scope = dynamic_cast<TemplateReading*>(&reading);
    if (!scope) return false;
    auto fits = [](Object& object) { return PartOf(object) != nullptr; };
    if (Object* object = scope->FindBelow(name, fits, rules.required, where)) value = PartOf(*object);
    return true;
  }
  static Json Write(const Ref<T>&) { return Json(); }

 private:
  static T* PartOf(Object& object) {
    if constexpr (std::is_same_v<T, Object>) {
      return &object;
    } else {
      return object.Find<T>();
    }
  }
};

// What has become of what, while a tree is copied.
struct Copies {
  std::unordered_map<const Object*, Object*> objects;
  std::unordered_map<const Component*, Component*> components;
};

// Copies the fields that a component lists, in their order.
class Copying {
 public:
  explicit Copying(const Copies& copies) : copies(copies) {}

  template <class T>
  void Copy(const T& from, T& to) {
    std::vector<const void*> fields;
    Collector collect{fields};
    T::Fields(from, collect);
    Assigner assign{fields, 0, *this};
    T::Fields(to, assign);
  }

 private:
  struct Collector {
    std::vector<const void*>& fields;
    template <class F>
    void operator()(const char*, const F& field, const FieldRules& = {}) {
      fields.push_back(&field);
    }
  };
  struct Assigner {
    const std::vector<const void*>& fields;
    size_t next;
    Copying& copying;
    template <class F>
    void operator()(const char*, F& field, const FieldRules& = {}) {
      copying.Assign(*static_cast<const F*>(fields[next++]), field);
    }
  };
  template <class F>
  void Assign(const F& from, F& to) {
    if constexpr (Record<F>) {
      Copy(from, to);
    } else if constexpr (std::is_copy_assignable_v<F>) {
      to = from;
    }
  }
  template <class F>
  void Assign(const std::vector<F>& from, std::vector<F>& to) {
    if constexpr (std::is_copy_constructible_v<F>) to = from;
    if constexpr (!std::is_same_v<F, bool>) {
      for (size_t i = 0; i < to.size(); ++i) Assign(from[i], to[i]);
    }
  }
  template <class F>
  void Assign(const Ref<F>& from, Ref<F>& to) {
    to = from;
    if (!from) return;
    if constexpr (std::is_same_v<F, Object>) {
      const auto copy = copies.objects.find(from.Get());
      if (copy != copies.objects.end()) to = copy->second;
    } else if (auto* component = dynamic_cast<Component*>(from.Get())) {
      const auto copy = copies.components.find(component);
      if (copy != copies.components.end()) to = dynamic_cast<F*>(copy->second);
    }
  }

  const Copies& copies;
};

template <class T>
void ComponentTypes::Add(std::string name, std::string shortName, std::string mainField) {
  auto make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
  auto read = [](const Json& json, Component& component, Reading& reading) {
    FieldReader reader(json, reading);
    T::Fields(static_cast<T&>(component), reader);
    reader.Finish();
  };
  auto copy = [](const Component& from, Component& to, Copying& copying) {
    copying.Copy(static_cast<const T&>(from), static_cast<T&>(to));
  };
  if (Find(name)) throw std::logic_error("The component name " + name + " is taken");
  byType.emplace(typeid(T), entries.size());
  byName.emplace(name, entries.size());
  if (!shortName.empty()) byShortName.emplace(shortName, entries.size());
  entries.push_back(
      {std::move(name), std::move(shortName), std::move(mainField), typeid(T), make, read, copy});
}

}  // namespace engine
