#include "engine/canvas/player_input.h"

#include <SDL_clipboard.h>
#include <SDL_stdinc.h>

namespace engine {

namespace {

class PlayerKeyboard : public Keyboard {
 public:
  explicit PlayerKeyboard(Input& input) : input_(input) {}
  void StartWriting(glm::vec2 caret) override { input_.StartWriting(caret); }
  void StopWriting() override { input_.StopWriting(); }
  std::string clipboard() override {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text != nullptr ? text.get() : "";
  }
  void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

 private:
  Input& input_;
};

}  // namespace

std::shared_ptr<void> PassOn(Input& input, EventSystem& events) {
  events.keyboard = std::make_shared<PlayerKeyboard>(input);
  return Engine::Current().At(Moment::Input, [&input, &events] {
    bool touched = false;
    for (const Finger& finger : input.fingers()) {
      if (finger.simulated) continue;  // a gesture's second finger, made up by the wheel
      touched = true;
      events.Feed(
          {.id = finger.index + 1, .position = finger.position, .pressed = finger.phase != Finger::Ended});
    }
    if (!touched || input.wheel() != 0)
      events.Feed({.position = input.pointer(), .wheel = {0, input.wheel()}});
    for (const InputEvent& event : input.events()) {
      const bool isTyped = std::holds_alternative<KeyEvent>(event) ||
                           std::holds_alternative<TextEvent>(event) ||
                           std::holds_alternative<ComposeEvent>(event);
      if (isTyped) events.Feed(event);
    }
  });
}

}  // namespace engine
