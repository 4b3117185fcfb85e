#pragma once

#include "engine/scene/object.h"

namespace framework {

// The one scene component of its class, reached through `instance`: for what the whole program has one of. A
// second one destroys its whole scene object at its creation and leaves the first as it was.
//   class Clock : public SingletonBehaviour<Clock> { void OnCreateSingleton() override; … };
template <class T>
class SingletonBehaviour : public engine::Component {
 public:
  // None while no such object exists; never makes one.
  static T* instance() { return instance_.get(); }

  // Overrides must call these.
  void OnCreate() override { Create(); }
  void OnDestroy() override { Destroy(); }

 protected:
  virtual void OnCreateSingleton() {}
  virtual void OnDestroySingleton() {}  // `instance` still answers this object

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

// A plain object made on first use, from any thread, that lives as long as the process. When its constructor
// fails, the next use tries again.
template <class T>
class Singleton {
 public:
  static T& instance() {
    static T* const instance = new T;
    return *instance;
  }
};

}  // namespace framework
