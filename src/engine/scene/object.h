#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/engine.h"

namespace engine {

// A node of the scene: a name, a place relative to its parent, ordered children, and components that give it
// behaviour. Owned by its parent, or by the engine where it has none. Made by Create or Instantiate.
class Object final : public Tracked {
 public:
  ~Object() override;

  // Creates an empty object. Its components wake when they are added.
  static Object& Create(std::string name, Object* parent = nullptr);

  std::string name;

  // -- Tree. A new parent keeps the local values; a null parent makes a root.
  Object* parent() const { return parent_; }
  void SetParent(Object* parent);
  const std::vector<std::unique_ptr<Object>>& children() const { return children_; }
  void SetSiblingIndex(std::size_t index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  std::size_t siblingIndex() const;
  Object& root();
  // Finds a direct child by its name, or an object further down by a path such as "Body/Head".
  Object* Find(std::string_view path) const;
  // Calls a function for this object and everything below it, depth first, including inactive objects.
  void Visit(const std::function<void(Object&)>& visit);

  // Makes this object a root that survives scene changes.
  void KeepAlive();

  // -- Activity
  bool activeSelf() const { return activeSelf_; }
  bool activeInHierarchy() const { return active_; }
  void SetActive(bool active);
  bool isDestroying() const { return destroying_; }

  // -- Layer 0 to 31, by which cameras choose what they draw.
  int layer() const { return layer_; }
  void SetLayer(int layer) { layer_ = layer; }
  void SetLayerRecursively(int layer);

  // -- Components
  // Makes, wires and wakes one component. Within a template's builder, waking waits for the whole tree.
  template <class T, class... Args>
  T& Add(Args&&... args) {
    auto component = std::make_unique<T>(std::forward<Args>(args)...);
    T& result = *component;
    Adopt(std::move(component), HooksOf<T>());
    return result;
  }
  // Returns the first component of a class or interface, or null.
  template <class T>
  T* Get() const {
    for (const auto& c : components_) {
      if (T* found = dynamic_cast<T*>(c.get())) return found;
    }
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found != nullptr ? *found : Add<T>();
  }
  // Returns the first component of a class in this object or, if it has none, in the nearest parent with one.
  template <class T>
  T* GetInParents() const {
    for (const Object* o = this; o != nullptr; o = o->parent_) {
      if (T* found = o->Get<T>()) return found;
    }
    return nullptr;
  }
  // Returns the components of this object and of everything below it, depth first.
  template <class T>
  std::vector<T*> GetAllInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectInChildren(found, includeInactive, false);
    return found;
  }
  template <class T>
  T* GetInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectInChildren(found, includeInactive, true);
    return found.empty() ? nullptr : found.front();
  }
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }

  // -- Place: x east, y up, z north, left-handed; forward is +z.
  const glm::vec3& localPosition() const { return localPosition_; }
  const glm::quat& localRotation() const { return localRotation_; }
  const glm::vec3& localScale() const { return localScale_; }
  void SetLocalPosition(const glm::vec3& position);
  void SetLocalRotation(const glm::quat& rotation);
  void SetLocalScale(const glm::vec3& scale);
  glm::vec3 position() const;
  glm::quat rotation() const;
  void SetPosition(const glm::vec3& position);
  void SetRotation(const glm::quat& rotation);
  glm::vec3 forward() const { return rotation() * glm::vec3(0, 0, 1); }
  glm::vec3 right() const { return rotation() * glm::vec3(1, 0, 0); }
  glm::vec3 up() const { return rotation() * glm::vec3(0, 1, 0); }
  const glm::mat4& localToWorld() const;
  glm::vec3 TransformPoint(const glm::vec3& local) const;
  glm::vec3 InverseTransformPoint(const glm::vec3& world) const;
  // Increases when the object's place in the world changes for the first time since the last localToWorld().
  std::uint32_t placeVersion() const { return placeVersion_; }

 private:
  friend class Engine;
  friend class Component;
  friend Object& Instantiate(std::string name, Object* parent, std::function<void(Object&)> build);
  friend struct Template;
  friend void Destroy(Object& object);
  friend void DestroyNow(Object& object);

  enum class Life { Asleep, Creating, Awake };

  explicit Object(std::string name);
  void Adopt(std::unique_ptr<Component> component, const Hooks& hooks);
  std::vector<std::unique_ptr<Object>>& siblings() const;
  std::unique_ptr<Object> Detach();
  void Attach(std::unique_ptr<Object> self, Object* parent);
  void Wake();
  void CreateComponents();
  void UpdateActive();
  void UpdateOn(Component& component);
  void MarkDestroying();
  void PlaceChanged();
  template <class T>
  void CollectInChildren(std::vector<T*>& found, bool includeInactive, bool firstOnly) const {
    if (!includeInactive && !active_) return;
    for (const auto& c : components_) {
      if (T* t = dynamic_cast<T*>(c.get())) {
        found.push_back(t);
        if (firstOnly) return;
      }
    }
    for (const auto& child : children_) {
      child->CollectInChildren(found, includeInactive, firstOnly);
      if (firstOnly && !found.empty()) return;
    }
  }

  Object* parent_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  glm::vec3 localPosition_{0};
  glm::quat localRotation_{1, 0, 0, 0};
  glm::vec3 localScale_{1};
  mutable glm::mat4 localToWorld_{1};
  mutable bool placeDirty_ = true;
  std::uint32_t placeVersion_ = 0;
  int layer_ = 0;
  bool activeSelf_ = true;
  bool active_ = false;
  Life life_ = Life::Asleep;
  bool destroying_ = false;
  bool keepAlive_ = false;
};

// Destroy detaches an object now and destroys it at the end of the frame: its hooks run then, and every Ref
// to it becomes empty. DestroyNow does all of that immediately.
void Destroy(Object& object);
void Destroy(Component& component);
void DestroyNow(Object& object);
// Destroys all children of an object. Does nothing if the object itself is being destroyed, as they go with
// it.
void DestroyChildren(Object& object);

}  // namespace engine
