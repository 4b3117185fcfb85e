#include <SDL.h>

#include <cmath>
#include <utility>

#include "engine/input/input.h"

namespace engine {

void Input::Handle(const SDL_Event& event) {
  const auto place = [this](int x, int y) {
    return glm::vec2(x, y) * screen_.pixelsPerUnit * glm::vec2(1, -1) + glm::vec2(0, screen_.pixels.y);
  };
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (event.type == SDL_KEYDOWN && writing_) settled_.clear();
      // Releases the Alt key, because input methods may hide its release. It would then count as held, and
      // all letters as commands.
      if (!composing_.empty()) SDL_SetModState(static_cast<SDL_Keymod>(SDL_GetModState() & ~KMOD_ALT));
      Inject(KeyEvent{Key{event.key.keysym.sym}, event.type == SDL_KEYDOWN, event.key.repeat != 0});
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // SDL reports a finger on a touchscreen as a touch, which is handled below, and also as a mouse.
      if (event.button.which == SDL_TOUCH_MOUSEID) break;
      mouse_ = place(event.button.x, event.button.y);
      Inject(MouseEvent{event.type == SDL_MOUSEBUTTONDOWN ? MouseEvent::Press : MouseEvent::Release, mouse_,
                        event.button.button});
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) break;
      mouse_ = place(event.motion.x, event.motion.y);
      Inject(MouseEvent{MouseEvent::Move, mouse_});
      break;
    case SDL_MOUSEWHEEL: {
      const float notches = event.wheel.preciseY;
      Inject(WheelEvent{event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -notches : notches});
      break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      const auto kind = event.type == SDL_FINGERDOWN     ? TouchEvent::Press
                        : event.type == SDL_FINGERMOTION ? TouchEvent::Move
                                                         : TouchEvent::Release;
      Inject(TouchEvent{kind, event.tfinger.fingerId,
                        glm::vec2(event.tfinger.x, 1 - event.tfinger.y) * screen_.pixels});
      break;
    }
    case SDL_TEXTINPUT:
      Written(event.text.text);
      break;
    case SDL_TEXTEDITING:
      Composed({event.edit.text, event.edit.start, event.edit.length});
      break;
    case SDL_TEXTEDITING_EXT:  // the same event for longer texts
      Composed({event.editExt.text, event.editExt.start, event.editExt.length});
      SDL_free(event.editExt.text);
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) break;
      // SDL releases the keys by itself when the focus is lost, but not the mouse buttons.
      for (const int button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT})
        Inject(MouseEvent{MouseEvent::Release, mouse_, button, true});
      // When the focus is lost, some input methods send their unfinished text as final text, and others drop
      // it. So the text is inserted here, and ignored if the input method sends it later.
      if (!composing_.empty()) {
        Inject(TextEvent{composing_});
        settled_ = std::exchange(composing_, {});
      }
      break;
    default:
      break;
  }
}

void Input::Written(const std::string& text) {
  composing_.clear();
  if (settled_.starts_with(text)) {  // long text arrives in pieces
    settled_.erase(0, text.size());
  } else {
    settled_.clear();
    Inject(TextEvent{text});
  }
}

void Input::Composed(ComposeEvent event) {
  composing_ = event.text;
  if (!composing_.empty()) settled_.clear();
  Inject(std::move(event));
}

void Input::StartWriting(glm::vec2 word, float height) {
  const glm::vec2 unit = glm::vec2(word.x, screen_.pixels.y - word.y - height) / screen_.pixelsPerUnit;
  const SDL_Rect place{static_cast<int>(unit.x), static_cast<int>(unit.y), 1,
                       static_cast<int>(std::ceil(height / screen_.pixelsPerUnit))};
  SDL_SetTextInputRect(&place);
  if (!writing_) SDL_StartTextInput();
  writing_ = true;
}

void Input::StopWriting() {
  if (writing_) SDL_StopTextInput();
  writing_ = composes_ = false;
  if (!composing_.empty()) settled_ = std::exchange(composing_, {});
}

}  // namespace engine
