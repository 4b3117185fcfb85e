#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>

namespace engine {

// Thrown when a Ref is used that is empty or whose target was destroyed. It is caught and logged around
// component hooks, routines, event handlers and request callbacks.
struct NullReference : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Base of everything a Ref can point at. Main thread only.
class Tracked {
 public:
  Tracked() : life_(new Life{this, 1}) {}
  virtual ~Tracked() { Forget(); }
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

 protected:
  // Makes every Ref to this object empty.
  void Forget() {
    if (life_ == nullptr) return;
    life_->target = nullptr;
    Release(life_);
    life_ = nullptr;
  }

 private:
  template <class T>
  friend class Ref;

  struct Life {
    Tracked* target;
    std::uint32_t users;
  };
  static void Release(Life* life) {
    if (--life->users == 0) delete life;
  }
  Life* life_;
};

// A checked reference. It becomes empty once its target is destroyed, and throws NullReference when it is
// used after that. T may be an interface that a component implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) { Set(target); }
  Ref(T& target) { Set(&target); }
  template <class U>
    requires(std::convertible_to<U*, T*> && !std::same_as<U, T>)
  Ref(const Ref<U>& other) {
    Set(other.get());
  }
  Ref(const Ref& other) : target_(other.target_), life_(other.life_) {
    if (life_ != nullptr) ++life_->users;
  }
  Ref(Ref&& other) noexcept
      : target_(std::exchange(other.target_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target_, other.target_);
    std::swap(life_, other.life_);
    return *this;
  }
  ~Ref() {
    if (life_ != nullptr) Tracked::Release(life_);
  }

  T* get() const { return life_ != nullptr && life_->target != nullptr ? target_ : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = get()) return *target;
    throw NullReference(life_ == nullptr ? "empty reference" : "reference to a destroyed object");
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

 private:
  void Set(T* target) {
    if (target == nullptr) return;
    const Tracked* tracked;
    if constexpr (std::is_base_of_v<Tracked, T>) {
      tracked = target;
    } else {
      tracked = dynamic_cast<const Tracked*>(target);
    }
    if (tracked == nullptr || tracked->life_ == nullptr) return;
    target_ = target;
    life_ = tracked->life_;
    ++life_->users;
  }

  T* target_ = nullptr;
  Tracked::Life* life_ = nullptr;
};

// Base class of Wired. It registers itself with the template that is being built, which checks it before
// waking the tree.
class WiredPart {
 public:
  explicit WiredPart(const char* name);
  virtual ~WiredPart();
  WiredPart(const WiredPart&) = delete;
  WiredPart& operator=(const WiredPart&) = delete;
  const char* name() const { return name_; }
  virtual bool wired() const = 0;

 private:
  const char* name_;
};

// A member that the template of its component must fill:
//   Wired<Text> m_TextTitle{"m_TextTitle"};
// Instantiating a template that leaves it empty fails with that name.
template <class T>
class Wired : public WiredPart, public Ref<T> {
 public:
  explicit Wired(const char* name) : WiredPart(name) {}
  Wired& operator=(Ref<T> target) {
    Ref<T>::operator=(std::move(target));
    return *this;
  }
  bool wired() const override { return this->get() != nullptr; }
};

}  // namespace engine
