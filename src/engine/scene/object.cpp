/*
 * Keeps the scene tree and carries each object from creation to destruction. Ownership moves as a
 * unique_ptr: Detach takes it out of the parent's list or the engine's roots, Attach puts it into
 * another, and destruction hands it to the engine. An object starts asleep, creates its components
 * in Wake and can become active only after that; UpdateActive passes activity down the tree and
 * UpdateOn turns it into hooks. World matrices are cached: a change of place marks the subtree
 * dirty, and localToWorld rebuilds on demand.
 */
#include "engine/scene/object.h"

#include <algorithm>
#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/wiring.h"

namespace engine {

Object::Object(std::string name) : name(std::move(name)) {
  if (Engine::Exists()) ++Engine::Current().objectCount_;
}

Object::~Object() {
  // All Refs become empty first, so that no code can reach a half destroyed component.
  Forget();
  for (const auto& component : components_) component->Forget();
  children_.clear();
  while (!components_.empty()) components_.pop_back();
  if (Engine::Exists()) --Engine::Current().objectCount_;
}

Object& Object::Create(std::string name, Object* parent) {
  auto object = std::unique_ptr<Object>(new Object(std::move(name)));
  Object& result = *object;
  result.Attach(std::move(object), parent);
  // Below a sleeping parent the object stays asleep too, and the parent's Wake reaches it later.
  if (parent == nullptr || parent->life_ != Life::Asleep) result.Wake();
  return result;
}

// ---- Tree

std::vector<std::unique_ptr<Object>>& Object::siblings() const {
  // The list depends on parent_, so Detach must look it up before it clears parent_, and Attach
  // must set parent_ first.
  return parent_ != nullptr ? parent_->children_ : Engine::Current().roots_;
}

std::size_t Object::siblingIndex() const {
  const auto& all = siblings();
  return std::ranges::find(all, this, &std::unique_ptr<Object>::get) - all.begin();
}

std::unique_ptr<Object> Object::Detach() {
  auto& all = siblings();
  const std::size_t index = siblingIndex();
  if (index == all.size()) return nullptr;  // the object is already being destroyed
  auto self = std::move(all[index]);
  all.erase(all.begin() + index);
  parent_ = nullptr;
  return self;
}

void Object::Attach(std::unique_ptr<Object> self, Object* parent) {
  parent_ = parent;
  siblings().push_back(std::move(self));
  PlaceChanged();
}

void Object::SetParent(Object* parent) {
  if (parent == parent_ || destroying_) return;
  for (Object* o = parent; o != nullptr; o = o->parent_) {
    if (o == this) throw std::logic_error("an object can't be placed below itself: " + name);
  }
  Attach(Detach(), parent);
  if (parent != nullptr) keepAlive_ = false;
  if (life_ == Life::Asleep && (parent == nullptr || parent->life_ != Life::Asleep)) {
    Wake();
  } else {
    UpdateActive();
  }
}

void Object::KeepAlive() {
  SetParent(nullptr);
  keepAlive_ = true;
}

void Object::SetSiblingIndex(std::size_t index) {
  auto& all = siblings();
  const std::size_t from = siblingIndex();
  if (from == all.size()) return;
  const std::size_t to = std::min(index, all.size() - 1);
  const auto at = all.begin();
  if (from < to) {
    // Moving A from 0 to 2 in A B C D rotates the first three and gives B C A D.
    std::rotate(at + from, at + from + 1, at + to + 1);
  } else {
    std::rotate(at + to, at + from, at + from + 1);
  }
}

void Object::SetAsLastSibling() { SetSiblingIndex(siblings().size()); }

Object& Object::root() {
  Object* o = this;
  while (o->parent_ != nullptr) o = o->parent_;
  return *o;
}

Object* Object::Find(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (const auto& child : children_) {
    if (child->name != first) continue;
    if (slash == path.npos) return child.get();
    // Siblings may share a name, so a failed search below one goes on to the next.
    if (Object* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

void Object::Visit(const std::function<void(Object&)>& visit) {
  visit(*this);
  // The index stays valid when the callback adds children, which are then visited too.
  for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->Visit(visit);
}

void Object::SetLayerRecursively(int layer) {
  Visit([layer](Object& o) { o.layer_ = layer; });
}

// ---- Waking and activity

void Object::Adopt(std::unique_ptr<Component> component, const Hooks& hooks) {
  Component& added = *component;
  added.object_ = this;
  Wiring::Claim(added);
  components_.push_back(std::move(component));
  if (Engine::Exists()) Engine::Current().Register(added, hooks);
  if (life_ != Life::Asleep) CreateComponents();
}

void Object::CreateComponents() {
  for (std::size_t i = 0; i < components_.size(); ++i) {
    Component& component = *components_[i];
    if (component.created_) continue;
    // Set before the hook runs, because OnCreate may add a component and Adopt then enters this
    // method again; that nested call must skip this one.
    component.created_ = true;
    Engine::Current().Guard(component, "OnCreate", [&] { component.OnCreate(); });
    UpdateOn(component);
  }
}

void Object::Wake() {
  // Hooks may move, add and destroy objects, so the tree is listed before the first one runs.
  std::vector<Ref<Object>> tree;
  Visit([&](Object& o) {
    if (o.life_ == Life::Asleep) tree.emplace_back(o);
  });
  for (const auto& o : tree) {
    if (!o) continue;
    o->life_ = Life::Creating;
    o->CreateComponents();
  }
  // Nothing listed can become active before this, so its OnCreate hooks come before its first
  // OnEnable. All are marked before the next loop because UpdateActive goes down into children and
  // skips those that aren't awake.
  for (const auto& o : tree) {
    if (o) o->life_ = Life::Awake;
  }
  for (const auto& o : tree) {
    if (o) o->UpdateActive();
  }
}

void Object::SetActive(bool active) {
  activeSelf_ = active;
  UpdateActive();
}

void Object::UpdateActive() {
  if (life_ != Life::Awake || destroying_) return;
  const bool active = activeSelf_ && (parent_ == nullptr || parent_->active_);
  // An unchanged state ends the descent, since children depend on this object only through
  // active_.
  if (active == active_) return;
  active_ = active;
  for (std::size_t i = 0; i < components_.size(); ++i) UpdateOn(*components_[i]);
  for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->UpdateActive();
}

void Object::UpdateOn(Component& component) {
  const bool on = component.created_ && component.enabled_ && active_;
  if (on == component.on_) return;
  // Stored before the hook, so that a hook which changes activity is compared with the new state.
  component.on_ = on;
  Engine& engine = Engine::Current();
  if (!on) {
    engine.Guard(component, "OnDisable", [&] { component.OnDisable(); });
    return;
  }
  engine.Guard(component, "OnEnable", [&] { component.OnEnable(); });
  if (!component.started_) engine.starting_.emplace_back(component);
}

// Marks this object and everything below, so that nothing of it is updated or drawn until its hooks of
// destruction run.
void Object::MarkDestroying() {
  // active_ is cleared directly rather than through UpdateActive, so no OnDisable runs here and
  // on_ keeps its value.
  Visit([](Object& o) {
    o.destroying_ = true;
    o.active_ = false;
    for (const auto& component : o.components_) component->destroying_ = true;
  });
}

void Destroy(Object& object) {
  if (object.destroying_) return;
  object.MarkDestroying();
  Engine::Current().destroyed_.push_back(object.Detach());
}

void DestroyNow(Object& object) {
  if (object.destroying_) return;
  object.MarkDestroying();
  Engine::Current().Finish(object.Detach());
}

void DestroyChildren(Object& object) {
  // Destroy detaches each child at once, which is what shrinks the list and ends the loop.
  if (object.isDestroying()) return;
  while (!object.children().empty()) Destroy(*object.children().back());
}

// ---- Place

void Object::PlaceChanged() {
  // A dirty object has only dirty descendants, because localToWorld also cleans the parents of
  // whatever it cleans. So the walk can stop here, and three moves without a localToWorld in
  // between raise the version at most once.
  if (placeDirty_) return;
  placeDirty_ = true;
  ++placeVersion_;
  for (const auto& child : children_) child->PlaceChanged();
}

void Object::SetLocalPosition(const glm::vec3& position) {
  localPosition_ = position;
  PlaceChanged();
}

void Object::SetLocalRotation(const glm::quat& rotation) {
  localRotation_ = rotation;
  PlaceChanged();
}

void Object::SetLocalScale(const glm::vec3& scale) {
  localScale_ = scale;
  PlaceChanged();
}

const glm::mat4& Object::localToWorld() const {
  if (placeDirty_) {
    // Scaling the columns of the rotation applies the scale first, then the rotation, then the
    // position.
    const glm::mat3 turned = glm::mat3_cast(localRotation_);
    const glm::mat4 local(glm::vec4(turned[0] * localScale_.x, 0), glm::vec4(turned[1] * localScale_.y, 0),
                          glm::vec4(turned[2] * localScale_.z, 0), glm::vec4(localPosition_, 1));
    localToWorld_ = parent_ != nullptr ? parent_->localToWorld() * local : local;
    placeDirty_ = false;
  }
  return localToWorld_;
}

glm::vec3 Object::position() const { return localToWorld()[3]; }

glm::quat Object::rotation() const {
  // Multiplied from the rotations themselves, as the matrix also holds scale.
  return parent_ != nullptr ? parent_->rotation() * localRotation_ : localRotation_;
}

void Object::SetPosition(const glm::vec3& position) {
  SetLocalPosition(parent_ != nullptr ? parent_->InverseTransformPoint(position) : position);
}

void Object::SetRotation(const glm::quat& rotation) {
  // Under a parent with yaw 90, a world yaw of 120 becomes a local yaw of 30.
  SetLocalRotation(parent_ != nullptr ? glm::inverse(parent_->rotation()) * rotation : rotation);
}

glm::vec3 Object::TransformPoint(const glm::vec3& local) const {
  return localToWorld() * glm::vec4(local, 1);
}

glm::vec3 Object::InverseTransformPoint(const glm::vec3& world) const {
  // affineInverse relies on a bottom row of 0, 0, 0, 1, which the matrices built by localToWorld
  // have.
  return glm::affineInverse(localToWorld()) * glm::vec4(world, 1);
}

}  // namespace engine
