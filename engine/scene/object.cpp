/*
 * Holds a tree of objects, each owned by its parent or, as a root, by its scene. Adding, moving
 * and switching lead to UpdateActivity, which walks down the tree and brings components into or
 * out of effect through their hooks. Places in the world are worked out on demand and cached; a
 * change only marks them as stale from that object down. Destroying takes the tree out at once,
 * ends its references and hands it to Scenes.
 */
#include "engine/scene/object.h"

#include "engine/scene/hook.h"
#include "engine/scene/scenes.h"

namespace engine {

namespace {

// Hooks may change the list that is being walked. What they destroy is freed after the frame, so the
// pointers stay good.
template <class T>
std::vector<T*> Snapshot(const std::vector<std::unique_ptr<T>>& items) {
  // What a hook adds meanwhile is not in this copy, so Attach and Adopt have to set it going
  // themselves.
  std::vector<T*> result;
  result.reserve(items.size());
  for (const auto& item : items) result.push_back(item.get());
  return result;
}

}  // namespace

// ---- Family ----

Object& Object::Root() {
  Object* at = this;
  while (at->parent) at = at->parent;
  return *at;
}

Scene* Object::GetScene() const { return const_cast<Object*>(this)->Root().scene; }

// Takes one name at a time: for "a/b" it finds "a" among the children and goes on from there with
// "b". An empty path gives the object itself, and among equal names the first child wins.
Object* Object::Child(std::string_view path) const {
  const Object* at = this;
  while (!path.empty()) {
    const size_t slash = path.find('/');
    const std::string_view wanted = path.substr(0, slash);
    auto child = std::find_if(at->children.begin(), at->children.end(),
                              [&](const auto& each) { return each->name == wanted; });
    if (child == at->children.end()) return nullptr;
    at = child->get();
    path = slash == std::string_view::npos ? std::string_view() : path.substr(slash + 1);
  }
  return const_cast<Object*>(at);
}

Object& Object::AddChild(std::string childName) {
  std::unique_ptr<Object> child(new Object(std::move(childName)));
  Object& result = *child;
  Adopt(std::move(child), children.size());
  return result;
}

size_t Object::SiblingIndex() const {
  const auto& siblings = parent ? parent->children : scene->roots;
  return size_t(
      std::find_if(siblings.begin(), siblings.end(), [&](auto& each) { return each.get() == this; }) -
      siblings.begin());
}

void Object::SetSiblingIndex(size_t index) {
  if (HasEnded()) return;
  auto& siblings = parent ? parent->children : scene->roots;
  // An index beyond the end means last. In A B C D, moving 0 to 2 gives B C A D, and moving 3 to 1
  // gives A D B C.
  const size_t from = SiblingIndex(), to = std::min(index, siblings.size() - 1);
  auto first = siblings.begin();
  if (from < to) std::rotate(first + ptrdiff_t(from), first + ptrdiff_t(from) + 1, first + ptrdiff_t(to) + 1);
  if (from > to) std::rotate(first + ptrdiff_t(to), first + ptrdiff_t(from), first + ptrdiff_t(from) + 1);
  if (parent && from != to) parent->Tell(Reshape::Children);
}

// An object counts as below itself, so SetParent also refuses to make it its own parent.
bool Object::IsBelow(const Object& other) const {
  const Object* at = this;
  while (at && at != &other) at = at->parent;
  return at != nullptr;
}

std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

std::unique_ptr<Object> Object::Release() {
  auto& siblings = parent ? parent->children : scene->roots;
  auto at = siblings.begin() + ptrdiff_t(SiblingIndex());
  std::unique_ptr<Object> self = std::move(*at);
  siblings.erase(at);
  // Cleared before the parent is told, so that its hooks find the object gone already.
  Object* left = std::exchange(parent, nullptr);
  scene = nullptr;
  if (left) left->Tell(Reshape::Children);
  return self;
}

void Object::Adopt(std::unique_ptr<Object> child, size_t index) {
  Object& adopted = *child;
  adopted.parent = this;
  children.insert(children.begin() + ptrdiff_t(std::min(index, children.size())), std::move(child));
  // The cached place goes first, since hooks run by the next call may ask where the object stands.
  adopted.Moved();
  adopted.UpdateActivity();
  Tell(Reshape::Children);
  if (adopted.rect && adopted.rect->IsStretched()) adopted.Resized();
}

void Object::SetParent(Object* next, bool keepWorldPlacement) {
  if (next == parent || HasEnded()) return;
  if (next && next->IsBelow(*this)) {
    return LogError("\"" + Path() + "\" cannot become a part of \"" + next->Path() +
                    "\", which is a part of it");
  }
  // Placement, depth and scene are all found through the old parent, so they are read before
  // Release cuts it off.
  const Affine before = ToWorld();
  const float depth = Depth();
  Scene* home = GetScene();
  std::unique_ptr<Object> self = Release();
  if (next) {
    next->Adopt(std::move(self), next->children.size());
  } else {
    scene = home;
    home->roots.push_back(std::move(self));
    Moved();
    UpdateActivity();
  }
  if (!keepWorldPlacement) return;
  const Affine local = (next ? next->ToWorld().Inverse() : Affine{}) * before;
  const Vec2 size = local.Scale();
  SetRotation(std::atan2(local.xy, local.xx) / kDegrees);
  // A negative determinant means that the placement is mirrored; the sign goes into y.
  SetScale({size.x, local.Determinant() < 0 ? -size.y : size.y, scale.z});
  SetPosition({before.dx, before.dy, depth});
}

void Object::KeepAcrossScenes() {
  Scene& lasting = The<Scenes>().Lasting();
  SetParent(nullptr, true);
  if (HasEnded() || scene == &lasting) return;  // a hook may have destroyed it during the move
  // It is a root by now, so no parent is told, and its place and activity stay as they are.
  std::unique_ptr<Object> self = Release();
  scene = &lasting;
  lasting.roots.push_back(std::move(self));
}

// ---- Activity ----

bool Object::IsActive() const {
  const Object* at = this;
  for (; at->parent; at = at->parent) {
    if (!at->switchedOn) return false;
  }
  // A tree that Release has taken out has no scene at its root and so counts as inactive.
  return at->switchedOn && at->scene && !HasEnded();
}

void Object::SetActive(bool on) {
  if (switchedOn == on) return;
  switchedOn = on;
  UpdateActivity();
  if (parent) parent->Tell(Reshape::Children);
}

void Object::UpdateActivity() {
  if (!IsActive()) return DeactivateComponents();
  // Everything switched on below is created before the first activation, so activation hooks can
  // count on it. Component::Create runs its hook only once, which makes repeating this walk
  // harmless.
  CreateComponents();
  // A creation hook may have switched its own object off again.
  if (IsActive()) ActivateComponents();
}

void Object::CreateComponents() {
  if (!switchedOn || HasEnded()) return;
  for (Component* component : Snapshot(components)) {
    component->Create();
  }
  for (Object* child : Snapshot(children)) child->CreateComponents();
}

void Object::ActivateComponents() {
  if (!switchedOn || HasEnded()) return;
  // Component::UpdateActivity reads this, so it is set first. A hook may clear it again by
  // switching the object off, hence the check before each child.
  activeInLine = true;
  for (Component* component : Snapshot(components)) component->UpdateActivity();
  for (Object* child : Snapshot(children)) {
    if (activeInLine) child->ActivateComponents();
  }
}

void Object::DeactivateComponents() {
  // Cleared before the walk for the same reason; if it was clear already, the walk stops here.
  if (!std::exchange(activeInLine, false)) return;
  for (Component* component : Snapshot(components)) component->UpdateActivity();
  for (Object* child : Snapshot(children)) child->DeactivateComponents();
}

void Object::EndTree() {
  EndReferences();
  for (const auto& component : components) component->EndReferences();
  for (const auto& child : children) child->EndTree();
}

// Or one might wake up once more, among references that have ended. What they hold may let go of other
// objects, so all references of the tree have ended before.
void Object::StopRoutines() {
  for (const auto& component : components) component->routines.Stop();
  for (const auto& child : children) child->StopRoutines();
}

void Object::Destroy() {
  if (HasEnded()) return;
  // Out of the tree first, so the parent's hooks no longer find it among the children.
  std::unique_ptr<Object> self = Release();
  EndTree();
  StopRoutines();
  The<Scenes>().Bury(std::move(self));
}

// ---- Components ----

Component& Object::Attach(std::unique_ptr<Component> added) {
  Component& component = *added;
  component.object = this;
  components.push_back(std::move(added));
  // On an inactive object the component stays uncreated until CreateComponents reaches it.
  if (!IsActive()) return component;
  component.Create();
  component.UpdateActivity();
  return component;
}

void Object::Missing() const {
  throw std::logic_error("\"" + Path() + "\" lacks a component that was asked for");
}

// ---- Place ----

void Object::Moved() {
  if (!placed) return;  // then nothing below has been placed either
  placed = false;
  for (const auto& child : children) child->Moved();
}

void Object::Resized() {
  Tell(Reshape::Size);
  for (const auto& child : children) {
    if (child->rect && child->rect->IsStretched()) child->Resized();
  }
}

void Object::Tell(Reshape what) {
  // Counts anew at each step instead of taking a snapshot, so a component that a hook adds is
  // reached as well.
  for (size_t i = 0; i < components.size(); ++i) {
    Component& component = *components[i];
    if (component.IsActive() && component.wantsReshape) RunHook(component, &Component::OnReshaped, what);
  }
}

void Object::Place() const {
  if (placed) return;
  const Affine local = Affine::Place(LocalPosition(), rotation, scale);
  // Asking the parent places it first. So a placed object has placed parents, the rule that lets
  // Moved stop early.
  world = parent ? parent->ToWorld() * local : local;
  // Depths just add up along the line, untouched by scale and rotation: 2 above and -0.5 here give
  // 1.5.
  worldDepth = localPosition.z + (parent ? parent->Depth() : 0);
  placed = true;
}

const Affine& Object::ToWorld() const {
  Place();
  return world;
}

float Object::Depth() const {
  Place();
  return worldDepth;
}

Vec3 Object::LocalPosition() const {
  return rect ? Vec3(rect->LocalPosition(), localPosition.z) : localPosition;
}

void Object::SetLocalPosition(Vec3 position) {
  if (position == LocalPosition()) return;
  // Shifts the rectangle by the difference: if it stands at x 30 with an anchored x of 10, a move
  // to 50 makes the anchored x 30.
  if (rect) rect->SetAnchoredPosition(rect->AnchoredPosition() + position.Flat() - rect->LocalPosition());
  localPosition = position;
  Moved();
}

void Object::SetRotation(Vec3 degrees) {
  if (rotation == degrees) return;
  rotation = degrees;
  Moved();
}

void Object::SetScale(Vec3 factors) {
  if (scale == factors) return;
  scale = factors;
  Moved();
}

// Braces are evaluated from left to right, so ToWorld has refreshed world and worldDepth before
// they are read.
Vec3 Object::Position() const { return {ToWorld().dx, world.dy, worldDepth}; }

void Object::SetPosition(Vec3 position) {
  if (!parent) return SetLocalPosition(position);
  // With an unrotated parent at x 10 and scale 2, the world's x 14 becomes 2; a parent depth of 3
  // turns z 5 into 2.
  SetLocalPosition({parent->ToWorld().Inverse().Apply(position.Flat()), position.z - parent->Depth()});
}

RectTransform& Object::Rect() const {
  if (!rect) throw std::logic_error("\"" + Path() + "\" has no rectangle");
  return *rect;
}

RectTransform& Object::GetOrAddRect() {
  if (!rect) {
    rect = std::make_unique<RectTransform>(*this);
    // From now on x and y come from the rectangle, so the cached place is stale.
    Moved();
    if (parent) parent->Tell(Reshape::Children);
  }
  return *rect;
}

}  // namespace engine
