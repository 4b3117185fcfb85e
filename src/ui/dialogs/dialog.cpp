#include "ui/dialogs/dialog.h"

#include <algorithm>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/input_field.h"
#include "engine/scene/catalogue.h"
#include "framework/objects/call.h"
#include "ui/roots/back_key.h"
#include "ui/roots/ui_root.h"
#include "ui/roots/waiting.h"
#include "ui/tweens/tween_window.h"

namespace ui {

using engine::Object;
using framework::WhileAlive;

Object& Dialog::MakeObject(const DialogKind& kind, const char* suffix) {
  const std::string path = std::string("Prefabs/UI/") + kind.name + suffix;
  const auto source = engine::Catalogue::Current().Load<engine::Template>(path);
  if (source == nullptr) throw std::logic_error("no AddDialog has made " + path);
  const engine::Ref<Object> layer = UIRoot::FindRoot(kind.layer);
  return engine::Instantiate(*source, &*layer);
}

std::vector<Dialog*> Dialog::FindAll(const DialogKind& kind) {
  std::vector<Dialog*> found;
  const Object* layer = UIRoot::FindRoot(kind.layer);
  if (layer == nullptr) return found;
  for (const auto& child : layer->children()) {
    if (auto* window = child->Get<Dialog>(); window != nullptr && &window->kind() == &kind) {
      found.push_back(window);
    }
  }
  return found;
}

std::vector<engine::Ref<Dialog>> Dialog::All() {
  std::vector<engine::Ref<Dialog>> windows;
  const UIRoot* layers = UIRoot::instance();
  if (layers == nullptr) return windows;
  for (const auto& layer : layers->roots()) {
    for (const auto& child : layer->children()) {
      if (auto* window = child->Get<Dialog>()) windows.emplace_back(*window);
    }
  }
  return windows;
}

bool Dialog::IsAnyOpen(std::string_view layer) {
  return std::ranges::any_of(All(), [&](const auto& window) {
    return window->object().activeInHierarchy() && (layer.empty() || layer == window->kind().layer);
  });
}

void Dialog::ClearAll() {
  for (const auto& window : All()) engine::Destroy(window->object());
}

void Dialog::OnCreate() {
  SetTakesTaps(false);
  if (kind_.offers) newsListener_ = Waiting::onNews.Add(*this, [this](auto&&...) { Decide(nullptr); });
  for (const auto& tween : m_Tweeners) {
    tween->m_ShowsStart = false;
    tween->ReflectStart();
  }
}

void Dialog::OnDestroy() {
  PopBackKey();
  Waiting::onNews.Remove(newsListener_);
}

// Makes the window ignore taps while it opens or closes, because they may be meant for the controls behind
// it.
void Dialog::SetTakesTaps(bool takesTaps) {
  if (m_Panel) m_Panel->SetTakesHits(takesTaps);
}
bool Dialog::takesTaps() const { return m_Panel && m_Panel->takesHits(); }

void Dialog::Open(std::optional<SoundSetting::Type> sound) {
  if (sound) SoundSetting::PlaySound(*sound);
  if (!std::exchange(onBackKeyStack_, true)) {
    BackKey::instance()->Push(&object(), WhileAlive(*this, [this] { OnBackKey(); }),
                              kind_.answersDespiteLocks);
  }
  Play(false, [this] {
    if (decided_) return;
    SetTakesTaps(true);
    OnOpened();
  });
  if (auto* field = object().GetInChildren<engine::InputField>()) field->Focus();
}

void Dialog::Decide(const std::function<void()>& callback) {
  if (std::exchange(decided_, true)) return;
  PopBackKey();
  engine::Try(kind_.name, [&] { framework::Call(callback); });
  Close();
}

void Dialog::Close() {
  if (object().isDestroying()) return;  // the callback may have destroyed the window
  PopBackKey();
  SetTakesTaps(false);
  Play(true, [this] {
    engine::Try(kind_.name, [this] { OnClosed(); });
    kind_.stays ? object().SetActive(false) : engine::Destroy(object());
    GoOnWriting();
  });
  GoOnWriting();  // already now, so that no letter is lost
}

// Returns the focus to the text field in front in which the player was typing last. A field of a page gets it
// only if windows have interrupted the player.
void Dialog::GoOnWriting() {
  const auto* events = engine::EventSystem::Find();
  if (events == nullptr || events->selected() != nullptr) return;
  const auto goesOn = [events](const engine::Ref<Object>& field) {
    if (!field || !events->IsWithinReach(*field)) return false;
    const auto* window = field->GetInParents<Dialog>();
    return window != nullptr ? !window->isDecided() : field->Get<engine::InputField>()->isFocused();
  };
  const auto& fields = events->written();
  const auto last = std::find_if(fields.rbegin(), fields.rend(), goesOn);
  if (last != fields.rend()) (*last)->Get<engine::InputField>()->GoOn();
}

void Dialog::Play(bool isReverse, std::function<void()> onFinish) {
  for (const auto& tween : m_Tweeners) tween->Begin(isReverse);
  if (auto* group = object().Get<engine::CanvasGroup>()) group->coversText = !isReverse;
  onFinish = WhileAlive(*this, std::move(onFinish));
  if (kind_.locksWhileMoving || !m_Tweener) {
    LockBackKeyUntilFinished(m_Tweener.get(), std::move(onFinish));
  } else {
    m_Tweener->OnceFinished(std::move(onFinish));
  }
}

void Dialog::PopBackKey() {
  if (!std::exchange(onBackKeyStack_, false)) return;
  if (auto* key = BackKey::instance()) key->Pop(&object(), kind_.answersDespiteLocks);
}

void Dialog::PlayDelaySound(SoundSetting::Type type) {
  Run(framework::CallAfterSeconds(.3f, [type] { SoundSetting::PlaySound(type); }));
}

}  // namespace ui
