#pragma once

#include <string>

#include "engine/scene/ref.h"
#include "engine/scene/routine.h"

namespace engine {

class Object;
void Destroy(Object& object);
void Destroy(Component& component);

// One behaviour of an Object, which owns it. Derive, override the hooks needed, and add it with
// Object::Add. Hooks of a disabled component are not called, not even later in the frame that disabled it.
class Component : public Tracked {
 public:
  ~Component() override;

  Object& object() const { return *object_; }
  // The class name, for logs.
  std::string Name() const;

  bool enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Whether the component is enabled on an object that is active in the scene.
  bool isActiveAndEnabled() const { return on_ && !destroying_; }

  // Starts a step routine that runs up to its first wait now, then once a frame, and ends with this
  // component.
  Routine Run(Steps steps);

  virtual void OnCreate() {}  // called by Instantiate or Add, once the whole tree is built and wired
  virtual void OnEnable() {}  // called when the component becomes enabled on an active object
  virtual void OnStart() {}   // called once, in the first enabled frame, before routines are stepped
  virtual void OnFixedUpdate() {}
  virtual void OnUpdate() {}
  virtual void OnAnimate() {}  // called after the routines, to write the pose
  virtual void OnLateUpdate() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // the object can still be used
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnQuit() {}

 private:
  friend class Object;
  friend class Engine;
  friend void Destroy(Component& component);
  friend void Destroy(Object& object);

  Object* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool on_ = false;
  bool started_ = false;
  bool destroying_ = false;
};

}  // namespace engine
