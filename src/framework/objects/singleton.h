#pragma once

#include "engine/scene/object.h"

namespace framework {

// A scene component that exists only once in the whole program, reached through `instance`. A second one
// destroys its own scene object when it is created, and doesn't affect the first.
//   class Clock : public SingletonBehaviour<Clock> { void OnCreateSingleton() override; … };
template <class T>
class SingletonBehaviour : public engine::Component {
 public:
  // Returns null while there is no such component; never creates one.
  static T* instance() { return instance_.get(); }

  // Overrides must call these.
  void OnCreate() override { Create(); }
  void OnDestroy() override { Destroy(); }

 protected:
  virtual void OnCreateSingleton() {}
  virtual void OnDestroySingleton() {}  // `instance` still returns this object

 private:
  void Create() {
    if (instance_) return engine::Destroy(object());
    instance_ = static_cast<T*>(this);
    OnCreateSingleton();
  }
  void Destroy() {
    if (instance_.get() != this) return;
    OnDestroySingleton();
    instance_ = nullptr;
  }

  static inline engine::Ref<T> instance_;
};

// A plain object that is created on first use, from any thread, and lives as long as the process. If its
// constructor throws, the next use tries again.
template <class T>
class Singleton {
 public:
  static T& instance() {
    static T* const instance = new T;
    return *instance;
  }
};

}  // namespace framework
