#include "engine/canvas/player_input.h"

#include <SDL_clipboard.h>
#include <SDL_stdinc.h>

namespace engine {

namespace {

class PlayerKeyboard : public Keyboard {
 public:
  explicit PlayerKeyboard(Input& input) : input_(input) {}
  void StartWriting(glm::vec2 word, float height) override { input_.StartWriting(word, height); }
  void StopWriting() override { input_.StopWriting(); }
  std::string clipboard() override {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text != nullptr ? text.get() : "";
  }
  void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

 private:
  Input& input_;
};

class Link {
 public:
  Link(Input& input, EventSystem& events) : input_(input), events_(events) {
    events.keyboard = std::make_shared<PlayerKeyboard>(input);
    input.SetCanvasTest([&events](glm::vec2 position) { return events.IsOverUi(position); });
    passing_ = Engine::Current().At(Moment::Input, [this] { Pass(); });
  }
  ~Link() { input_.SetCanvasTest({}); }
  Link(const Link&) = delete;
  Link& operator=(const Link&) = delete;

 private:
  void Pass() {
    // Typed keys are passed on first, because a tap may select another text field.
    for (const InputEvent& event : input_.events()) {
      const bool isTyped = std::holds_alternative<KeyEvent>(event) ||
                           std::holds_alternative<TextEvent>(event) ||
                           std::holds_alternative<ComposeEvent>(event);
      if (isTyped) events_.Feed(event);
      const auto* mouse = std::get_if<MouseEvent>(&event);
      if (mouse != nullptr && mouse->lost) events_.CancelClicks();
    }
    PointerSample mouse{.position = input_.pointer(), .wheel = {0, input_.wheel()}};
    for (const Finger& finger : input_.fingers()) {
      if (finger.simulated) continue;  // simulated fingers are only for gestures
      if (finger.position == input_.pointer()) {
        mouse.pressed = finger.phase != Finger::Ended;  // this finger is the mouse button
      } else {
        events_.Feed(
            {.id = finger.index + 1, .position = finger.position, .pressed = finger.phase != Finger::Ended});
      }
    }
    if (mouse.position != glm::vec2(0)) events_.Feed(mouse);  // without a mouse, the pointer stays at 0
  }

  Input& input_;
  EventSystem& events_;
  std::shared_ptr<void> passing_;
};

}  // namespace

std::shared_ptr<void> PassOn(Input& input, EventSystem& events) {
  return std::make_shared<Link>(input, events);
}

}  // namespace engine
