#include <SDL.h>

#include "engine/input/input.h"

namespace engine {

void Input::Handle(const SDL_Event& event) {
  const auto place = [this](int x, int y) {
    return glm::vec2(x, y) * screen_.pixelsPerUnit * glm::vec2(1, -1) + glm::vec2(0, screen_.pixels.y);
  };
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      Inject(KeyEvent{Key{event.key.keysym.sym}, event.type == SDL_KEYDOWN, event.key.repeat != 0});
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // A touch screen's fingers come as such; SDL repeats them as a mouse.
      if (event.button.which == SDL_TOUCH_MOUSEID) break;
      Inject(MouseEvent{event.type == SDL_MOUSEBUTTONDOWN ? MouseEvent::Press : MouseEvent::Release,
                        place(event.button.x, event.button.y), event.button.button});
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) break;
      Inject(MouseEvent{MouseEvent::Move, place(event.motion.x, event.motion.y)});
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
      Inject(TextEvent{event.text.text});
      break;
    case SDL_TEXTEDITING:
      Inject(ComposeEvent{event.edit.text, event.edit.start});
      break;
    case SDL_TEXTEDITING_EXT:  // a longer one
      Inject(ComposeEvent{event.editExt.text, event.editExt.start});
      SDL_free(event.editExt.text);
      break;
    default:
      break;
  }
}

void Input::StartWriting(glm::vec2 caret) {
  const glm::vec2 unit = glm::vec2(caret.x, screen_.pixels.y - caret.y) / screen_.pixelsPerUnit;
  const SDL_Rect place{static_cast<int>(unit.x), static_cast<int>(unit.y), 1, 1};
  SDL_SetTextInputRect(&place);
  if (!writing_) SDL_StartTextInput();
  writing_ = true;
}

void Input::StopWriting() {
  if (writing_) SDL_StopTextInput();
  writing_ = false;
  composing_ = {};
}

}  // namespace engine
