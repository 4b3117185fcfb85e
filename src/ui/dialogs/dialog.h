#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/names.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/tweens/tween_animation.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

// The properties in which the kinds of windows differ. The class of each window sets them in kKind.
struct DialogKind {
  const char* name;  // the template is "Prefabs/UI/<name>"
  const char* layer = "Root System";
  bool answersDespiteLocks = false;  // reacts to the back key even while the key is locked
  bool locksWhileMoving = false;     // ignores the back key while opening and closing
  bool moves = true;                 // false: appears and disappears without animation
  bool stays = false;                // the window is hidden when it closes, and reused
  // Whether the window offers something for a price, or shows how much the player has. Such a window closes
  // when a late answer of the server may have changed that, so that nothing is paid for twice.
  bool offers = false;
};

// Base of the windows that open over the game, take one decision and close by themselves. Callbacks inform
// the code that has opened a window; it doesn't need to keep the window.
//   opening ── main tween ends ──▶ open ── Decide ──▶ closing ── main tween ends ──▶ gone
class Dialog : public engine::Component {
 public:
  engine::Ref<TweenAnimation> m_Tweener;                // the main tween; null if the window isn't animated
  std::vector<engine::Ref<TweenAnimation>> m_Tweeners;  // all tweens, including the main one
  engine::Ref<engine::CanvasGroup> m_Panel;             // contains everything that can be touched

  const DialogKind& kind() const { return kind_; }
  void OnCreate() override;
  void OnDestroy() override;

  // Whether any window is open, in this layer or in any.
  static bool IsAnyOpen(std::string_view layer = {});
  // Removes all windows immediately, without calling back.
  static void ClearAll();

  // Plays a sound a moment later, if the window still exists then.
  void PlayDelaySound(SoundSetting::Type type);

 protected:
  explicit Dialog(const DialogKind& kind) : kind_(kind) {}

  // Creates a window in front of all others of its layer, hidden until Open. `suffix` selects a template of
  // another size.
  template <class Window>
  static Window& Make(const char* suffix = "") {
    return *MakeObject(Window::kKind, suffix).template Get<Window>();
  }
  // Returns the open window of a kind that the player hasn't answered yet, or null. Meant for kinds of which
  // only one window is open at a time.
  template <class Window>
  static Window* FindOpen() {
    for (Dialog* window : FindAll(Window::kKind)) {
      if (!window->isDecided()) return static_cast<Window*>(window);
    }
    return nullptr;
  }
  // Removes all windows of the kind immediately, without calling back.
  template <class Window>
  static void ClearAllOf() {
    for (Dialog* window : FindAll(Window::kKind)) engine::Destroy(window->object());
  }

  // Opens the window with this sound, or silently.
  void Open(std::optional<SoundSetting::Type> sound = SoundSetting::Type::Popup);
  // Calls back and closes the window. Further decisions are ignored.
  void Decide(const std::function<void()>& callback);
  bool isDecided() const { return decided_; }
  bool takesTaps() const;  // false while the window opens or closes
  void Close();
  // The reaction to the back key while the window is open: the same as one of its buttons, or none. The key
  // never reaches what is below the window.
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
