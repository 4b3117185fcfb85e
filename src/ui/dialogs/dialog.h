#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/names.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/tweens/tween_animation.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

// In what the kinds of windows differ. Each one's class says it in kKind.
struct DialogKind {
  const char* name;  // the template is "Prefabs/UI/<name>"
  const char* layer = "Root System";
  bool answersDespiteLocks = false;  // the back key
  bool locksWhileMoving = false;     // the back key, while it opens and closes
  bool moves = true;                 // comes and goes at once where it does not
  bool stays = false;                // hidden when it closes, to be opened again
  // Something at a price, or what the player has left: closes when a late answer of the server may have
  // changed that, lest it is paid twice.
  bool offers = false;
};

// Base of the windows that come up over the game, take one decision and go away by themselves. Nobody holds
// them: who opens one hears of it through the callbacks that it gave.
//   opening ── main tween ends ──▶ open ── Decide ──▶ closing ── main tween ends ──▶ gone
class Dialog : public engine::Component {
 public:
  engine::Ref<TweenAnimation> m_Tweener;                // the main one; none where the window doesn't move
  std::vector<engine::Ref<TweenAnimation>> m_Tweeners;  // all of them
  engine::Ref<engine::CanvasGroup> m_Panel;             // all that can be touched

  const DialogKind& kind() const { return kind_; }
  void OnCreate() override;
  void OnDestroy() override;

  // Of all windows, in every layer.
  static bool IsAnyOpen();
  // Takes them all away at once. They tell nobody.
  static void ClearAll();

  // A moment later, if the window is still there.
  void PlayDelaySound(SoundSetting::Type type);

 protected:
  explicit Dialog(const DialogKind& kind) : kind_(kind) {}

  // Makes a window in front of all others of its layer. `suffix` chooses another size. Open shows it.
  template <class Window>
  static Window& Make(const char* suffix = "") {
    return *MakeObject(Window::kKind, suffix).template Get<Window>();
  }
  // The window that the player has not answered yet, for kinds of which there is one at a time.
  template <class Window>
  static Window* FindOpen() {
    for (Dialog* window : FindAll(Window::kKind)) {
      if (!window->isDecided()) return static_cast<Window*>(window);
    }
    return nullptr;
  }
  // Takes all windows of the kind away at once. They tell nobody.
  template <class Window>
  static void ClearAllOf() {
    for (Dialog* window : FindAll(Window::kKind)) engine::Destroy(window->object());
  }

  void Open();
  // Runs the callback and closes. Only the first decision counts.
  void Decide(const std::function<void()>& callback);
  bool isDecided() const { return decided_; }
  bool takesTaps() const;  // not while it opens or closes
  void Close();
  // What the back key does while the window is open: that of a button, or nothing where only the buttons
  // answer. It never reaches what lies below.
  virtual void OnBackKey() = 0;
  virtual void OnOpened() {}
  virtual void OnClosed() {}

 private:
  static engine::Object& MakeObject(const DialogKind& kind, const char* suffix);
  static std::vector<engine::Ref<Dialog>> All();
  static std::vector<Dialog*> FindAll(const DialogKind& kind);
  void Play(bool isReverse, std::function<void()> onFinish);
  void SetTakesTaps(bool takesTaps);
  void PopBackKey();
  static void GoOnWriting();

  const DialogKind& kind_;
  bool decided_ = false;
  bool onBackKeyStack_ = false;
  std::uint64_t newsListener_ = 0;
};

}  // namespace ui
