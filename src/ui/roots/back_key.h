#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "framework/objects/singleton.h"

namespace ui {

// Passes the back key (Escape) to the topmost entry of a stack, to which windows, panels and screens add
// themselves while they are open. Their order is that in which they are drawn. Locks disable the key while
// screens change or animations play. One object of the first scene owns it.
class BackKey : public framework::SingletonBehaviour<BackKey> {
 public:
  using Backward = std::function<void(const std::any& parameters)>;

  // Adds an entry above all others on the same canvas, or on canvases behind it. Returns false, and adds
  // nothing, if the entry below already belongs to the owner.
  bool Push(engine::Object* owner, std::function<void()> backward, bool irregular = false);
  // Adds the entry of a screen that was left. `backward` opens the screen again from its parameters. The
  // entry is removed when it is used.
  bool PushBySequence(engine::Object* owner, std::any parameters, Backward backward);
  // Removes the topmost entry of its kind, regular or irregular, if it belongs to the owner.
  bool Pop(const engine::Object* owner, bool irregular = false);

  // Passes a press of the key to the topmost entry. During a lock, only an irregular entry answers. Except
  // for the entry of a screen that was left, an entry stays until its owner removes it. Returns false if no
  // entry could answer.
  bool PressBackKey();

  // Returns the parameters of the screen that was left last, or an empty value if there is none.
  std::any GetPopSequenceParameters() const;
  // Returns to the screen that was left last, despite locks and other entries above it. Returns false if
  // there is none.
  bool PopBySequence();

  void Lock() { ++lockCounter_; }
  void Unlock() { --lockCounter_; }
  // Releases all locks, including those held by handles.
  void LockClear();
  bool isLocked() const { return lockCounter_ > 0; }
  // Whether an irregular entry waits for the player, such as that of the store's payment window.
  bool hasIrregular() const { return Top(true) != contents_.end(); }
  // Locks the key until the returned handle is released. Returns null if there is no BackKey.
  static std::shared_ptr<void> Hold();

  void Clear();  // removes all entries and locks

  void UpdateBackKey();
  void OnUpdate() override { UpdateBackKey(); }

 private:
  struct Content {
    engine::Ref<engine::Object> owner;
    bool irregular = false;
    std::any parameters;
    Backward backward;
    bool hasOwner = owner.get() != nullptr;
    int order = OrderOf(owner.get());

    // Whether a window left this entry behind, because it was destroyed below others and couldn't remove it.
    // Such an entry must not swallow the key. The entry of a screen is meant to outlive its object.
    bool isLeftBehind() const { return hasOwner && !owner && !isSequence(); }
    bool isSequence() const { return parameters.has_value(); }
  };
  struct HeldLock;

  static int OrderOf(const engine::Object* owner);
  bool Push(Content content);
  template <class Condition>
  std::vector<Content>::const_iterator Topmost(Condition condition) const;
  std::vector<Content>::const_iterator Top(bool irregular) const;
  std::vector<Content>::const_iterator TopSequence() const;
  void Answer(std::vector<Content>::const_iterator entry, bool takeOff);

  std::vector<Content> contents_;  // entries; the last one is on top
  std::int32_t lockCounter_ = 0;
  std::uint32_t lockRound_ = 0;  // increases when all locks are released
};

}  // namespace ui
