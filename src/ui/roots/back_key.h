#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "framework/objects/singleton.h"

namespace ui {

// Whoever answers the back key (Escape): the topmost entry of a stack to which windows, panels and screens
// add themselves while they are open. A counter of locks holds the key off while screens change and things
// move. One object of the first scene owns it.
class BackKey : public framework::SingletonBehaviour<BackKey> {
 public:
  using Backward = std::function<void(const std::any& parameters)>;

  // False, without effect, when the owner's own entry is on top already.
  bool Push(engine::Object* owner, std::function<void()> backward, bool irregular = false);
  // The entry of a screen that was left and is made anew from its parameters: using it takes it off.
  bool PushBySequence(engine::Object* owner, std::any parameters, Backward backward);
  // Takes off the topmost entry of its kind, if it is the owner's.
  bool Pop(const engine::Object* owner, bool irregular = false);

  // The key was pressed. Irregular entries come before all others and answer despite locks. An entry stays
  // until its owner takes it off. False when nobody was there to answer.
  bool PressBackKey();

  // What the screen that was left last begins with again; empty where there is none.
  std::any GetPopSequenceParameters() const;
  // Goes back to it, whatever is locked, and whatever still lies open above.
  bool PopBySequence();

  void Lock() { ++lockCounter_; }
  void Unlock() { --lockCounter_; }
  // Voids all locks, those held by handles too.
  void LockClear();
  bool isLocked() const { return lockCounter_ > 0; }
  // A lock that goes with its handle. None where there is no back key.
  static std::shared_ptr<void> Hold();

  void Clear();  // all entries and locks

  void UpdateBackKey();
  void OnUpdate() override { UpdateBackKey(); }

 private:
  struct Content {
    engine::Ref<engine::Object> owner;
    bool irregular = false;
    std::any parameters;
    Backward backward;
    bool hasOwner = owner.get() != nullptr;

    // By a window that was destroyed below others, and so couldn't take its entry off. It must not swallow
    // the key. A screen's entry lives on without its object.
    bool isLeftBehind() const { return hasOwner && !owner && !isSequence(); }
    bool isSequence() const { return parameters.has_value(); }
  };
  struct HeldLock;

  bool Push(Content content);
  template <class Condition>
  std::vector<Content>::const_iterator Topmost(Condition condition) const;
  std::vector<Content>::const_iterator Top(bool irregular) const;
  std::vector<Content>::const_iterator TopSequence() const;
  void Answer(std::vector<Content>::const_iterator entry, bool takeOff);

  std::vector<Content> contents_;  // the last one is on top
  std::int32_t lockCounter_ = 0;
  std::uint32_t lockRound_ = 0;  // rises when all locks are voided
};

}  // namespace ui
