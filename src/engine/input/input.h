#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/input/event.h"
#include "engine/input/finger_pair.h"

union SDL_Event;

namespace engine {

class Engine;

// One touch of the screen, or a press of the mouse's first button. Positions are pixels from the bottom left.
struct Finger {
  enum Phase { Began, Moved, Stationary, Ended };
  int index = 0;  // 0 for the first finger
  Phase phase = Began;
  glm::vec2 start{0}, previous{0}, position{0};
  float seconds = 0;       // since the finger touched
  bool simulated = false;  // made by wheel or Ctrl+drag, for gestures only: such a finger never taps
  std::int64_t source = 0;
  bool onCanvas = false;  // touched down on a canvas, which gets the whole touch

  static constexpr std::int64_t kMouse = -1;  // other sources are touchscreens and simulated fingers
  bool isMouse() const { return source == kMouse; }
};

// Input holds what the player does with keys, mouse and fingers. It is sampled once at the beginning of a
// frame, so that all code reads the same state during the frame. The main loop owns it and passes the
// window's events to it. Injected events are treated like the window's.
class Input {
 public:
  explicit Input(Engine& engine);
  ~Input();
  Input(const Input&) = delete;
  Input& operator=(const Input&) = delete;

  static Input& Current();

  struct Screen {
    glm::vec2 pixels{540, 960};
    float pixelsPerUnit = 1;  // pixels for each unit of the window's own coordinates
    float pixelsPerCentimetre = 37.8f;
  };
  void SetScreen(const Screen& screen);
  const Screen& screen() const { return screen_; }

  void Handle(const SDL_Event& event);
  void Inject(InputEvent event) { queue_.push_back(std::move(event)); }

  // -- Keys in this frame. A key that is pressed while text is being typed belongs to the text field and
  // doesn't count here, except for Escape while no input method is active.
  bool Pressed(Key key) const;
  bool Held(Key key) const;
  bool Released(Key key) const;
  // Direction of the arrow keys: x east, y north, each -1, 0 or 1. Zero while text is being typed.
  glm::vec2 arrows() const;

  // -- Fingers, including those that were lifted in this frame
  std::span<const Finger> fingers() const { return fingers_; }
  // With false, only the first finger counts.
  void SetMultiTouch(bool on);
  glm::vec2 pointer() const { return pointer_; }  // position of the mouse, pressed or not
  float wheel() const { return wheel_; }          // notches in this frame
  // Sets the function that tells whether a canvas covers a position. There, the wheel scrolls and doesn't
  // zoom the map.
  void SetCanvasTest(std::function<bool(glm::vec2)> covers) { canvasCovers_ = std::move(covers); }

  // -- Text
  // Starts text input, for a text field that has the focus. The input method shows its suggestions beside the
  // current word: `word` is the word's lower left corner, and `height` its height.
  void StartWriting(glm::vec2 word, float height);
  void StopWriting();  // unfinished text stays in the text field
  bool writing() const { return writing_; }
  // Returns all events of this frame in their order, for text fields, where text and keys mix.
  std::span<const InputEvent> events() const { return events_; }

 private:
  void Written(const std::string& text);
  void Composed(ComposeEvent event);
  void Sample(float seconds);
  bool Take(const InputEvent& event);  // false: the event has to wait for the next frame
  bool TakeMouse(const MouseEvent& event);
  bool TakeTouch(const TouchEvent& event, bool simulated = false);
  void FollowPair();
  Finger* Find(std::int64_t source);
  bool CanvasCovers(glm::vec2 position) const;

  std::shared_ptr<void> sampling_;
  Screen screen_;
  std::deque<InputEvent> queue_;
  std::vector<InputEvent> events_;
  glm::vec2 mouse_{0};  // last position that the window reported
  std::vector<Key> pressed_, held_, released_;
  std::vector<Finger> fingers_;
  FingerPair pair_;
  bool multiTouch_ = true;
  glm::vec2 pointer_{0};
  float wheel_ = 0;
  std::function<bool(glm::vec2)> canvasCovers_;
  bool writing_ = false;
  bool composes_ = false;  // an input method has unfinished text, as of the events processed so far
  std::string composing_;  // unfinished text of the input method
  std::string settled_;    // unfinished text, inserted early; the input method may still send it as final
};

}  // namespace engine
