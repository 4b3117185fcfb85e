#include "ui/roots/back_key.h"

#include <algorithm>
#include <limits>

#include "engine/canvas/canvas.h"
#include "engine/input/input.h"
#include "engine/log/exceptions.h"

namespace ui {

struct BackKey::HeldLock {
  explicit HeldLock(BackKey& key) : key(key), round(key.lockRound_) { key.Lock(); }
  ~HeldLock() {
    if (key && key->lockRound_ == round) key->Unlock();
  }
  HeldLock(const HeldLock&) = delete;
  HeldLock& operator=(const HeldLock&) = delete;

  engine::Ref<BackKey> key;
  std::uint32_t round;
};

std::shared_ptr<void> BackKey::Hold() {
  return instance() != nullptr ? std::make_shared<HeldLock>(*instance()) : nullptr;
}

void BackKey::LockClear() {
  lockCounter_ = 0;
  ++lockRound_;
}

void BackKey::Clear() {
  contents_.clear();
  LockClear();
}

bool BackKey::Push(engine::Object* owner, std::function<void()> backward, bool irregular) {
  return Push(
      Content{owner, irregular, {}, [backward = std::move(backward)](const std::any&) { backward(); }});
}

bool BackKey::PushBySequence(engine::Object* owner, std::any parameters, Backward backward) {
  return Push(Content{owner, false, std::move(parameters), std::move(backward)});
}

// Returns the order of the canvas that shows the owner. Screens that were left are behind everything.
int BackKey::OrderOf(const engine::Object* owner) {
  const engine::Rect* rect = owner != nullptr ? engine::FindRect(*owner) : nullptr;
  const engine::Canvas* canvas = rect != nullptr ? rect->canvas() : nullptr;
  return canvas != nullptr ? canvas->root().order : std::numeric_limits<int>::min();
}

bool BackKey::Push(Content content) {
  const auto place = std::ranges::upper_bound(contents_, content.order, {}, &Content::order);
  const engine::Object* below = place == contents_.begin() ? nullptr : std::prev(place)->owner.get();
  if (content.owner == below) return false;
  contents_.insert(place, std::move(content));
  return true;
}

// Returns the topmost entry that meets the condition, or the end of the list.
template <class Condition>
std::vector<BackKey::Content>::const_iterator BackKey::Topmost(Condition condition) const {
  const auto found = std::find_if(contents_.rbegin(), contents_.rend(), condition);
  return found == contents_.rend() ? contents_.end() : std::prev(found.base());
}
std::vector<BackKey::Content>::const_iterator BackKey::Top(bool irregular) const {
  return Topmost([=](const Content& c) { return c.irregular == irregular && !c.isLeftBehind(); });
}
std::vector<BackKey::Content>::const_iterator BackKey::TopSequence() const {
  return Topmost([](const Content& c) { return c.isSequence(); });
}

bool BackKey::Pop(const engine::Object* owner, bool irregular) {
  const auto top = Top(irregular);
  if (top == contents_.end() || !(top->owner == owner)) return false;
  contents_.erase(top);
  return true;
}

bool BackKey::PressBackKey() {
  const auto top = Topmost([](const Content& c) { return !c.isLeftBehind(); });
  if (top == contents_.end() || (isLocked() && !top->irregular)) return false;
  Answer(top, top->isSequence());
  return true;
}

void BackKey::Answer(std::vector<Content>::const_iterator entry, bool takeOff) {
  const Content content = *entry;  // a copy, as the entry's action may change the stack
  if (takeOff) contents_.erase(entry);
  engine::Try("back key", [&] { content.backward(content.parameters); });
}

std::any BackKey::GetPopSequenceParameters() const {
  const auto top = TopSequence();
  return top != contents_.end() ? top->parameters : std::any();
}

bool BackKey::PopBySequence() {
  const auto top = TopSequence();
  if (top == contents_.end()) return false;
  Answer(top, true);
  return true;
}

void BackKey::UpdateBackKey() {
  if (engine::Input::Current().Released(engine::Key::Escape)) PressBackKey();
}

}  // namespace ui
