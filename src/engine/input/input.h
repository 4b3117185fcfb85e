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

// One touch of the screen. The mouse's first button is one too. Positions are pixels from the bottom left.
struct Finger {
  enum Phase { Began, Moved, Stationary, Ended };
  int index = 0;  // 0 is finger 1
  Phase phase = Began;
  glm::vec2 start{0}, previous{0}, position{0};
  float seconds = 0;       // since it touched
  bool simulated = false;  // by wheel or Ctrl+drag: for gestures only, nothing is tapped with it
  std::int64_t source = 0;
  bool onCanvas = false;  // touched down on a canvas, to which it belongs

  static constexpr std::int64_t kMouse = -1;  // the others come from a screen, or are simulated
  bool isMouse() const { return source == kMouse; }
};

// What the player does with keys, mouse and fingers, sampled once when a frame begins. The main loop owns it,
// passes on the window's events, and everybody reads the same state during the frame. Injected events take
// the same road as the window's.
class Input {
 public:
  explicit Input(Engine& engine);
  ~Input();
  Input(const Input&) = delete;
  Input& operator=(const Input&) = delete;

  static Input& Current();

  struct Screen {
    glm::vec2 pixels{540, 960};
    float pixelsPerUnit = 1;  // of the window's own coordinates
    float pixelsPerCentimetre = 37.8f;
  };
  void SetScreen(const Screen& screen);
  const Screen& screen() const { return screen_; }

  void Handle(const SDL_Event& event);
  void Inject(InputEvent event) { queue_.push_back(std::move(event)); }

  // -- Keys in this frame, but for those that go down while a text is written: they belong to the text.
  // Escape belongs to it only while an input method is at work.
  bool Pressed(Key key) const;
  bool Held(Key key) const;
  bool Released(Key key) const;
  // x east, y north, each -1, 0 or 1. Zero while a text is written.
  glm::vec2 arrows() const;

  // -- Fingers, those included that lifted in this frame
  std::span<const Finger> fingers() const { return fingers_; }
  // Off: only the first finger counts, as with a phone screen that was told so.
  void SetMultiTouch(bool on);
  glm::vec2 pointer() const { return pointer_; }  // the mouse, pressed or not
  float wheel() const { return wheel_; }          // notches in this frame
  // Tells whether a position is covered by the canvas: there the wheel scrolls and doesn't zoom the map.
  void SetCanvasTest(std::function<bool(glm::vec2)> covers) { canvasCovers_ = std::move(covers); }

  // -- Text
  // Writing is on while a text field has the focus. The input method shows its list beside the word, which
  // reaches from the lower left corner so far up.
  void StartWriting(glm::vec2 word, float height);
  void StopWriting();  // what was still composed is the field's
  bool writing() const { return writing_; }
  // Everything of this frame in its order, for text fields: written text and keys mix.
  std::span<const InputEvent> events() const { return events_; }

 private:
  void Written(const std::string& text);
  void Composed(ComposeEvent event);
  void Sample(float seconds);
  bool Take(const InputEvent& event);  // false: it has to wait for the next frame
  bool TakeMouse(const MouseEvent& event);
  bool TakeTouch(const TouchEvent& event, bool simulated = false);
  void FollowPair();
  Finger* Find(std::int64_t source);
  bool CanvasCovers(glm::vec2 position) const;

  std::shared_ptr<void> sampling_;
  Screen screen_;
  std::deque<InputEvent> queue_;
  std::vector<InputEvent> events_;
  glm::vec2 mouse_{0};  // as the window told it last
  std::vector<Key> pressed_, held_, released_;
  std::vector<Finger> fingers_;
  FingerPair pair_;
  bool multiTouch_ = true;
  glm::vec2 pointer_{0};
  float wheel_ = 0;
  std::function<bool(glm::vec2)> canvasCovers_;
  bool writing_ = false;
  bool composes_ = false;  // an input method, as of the events that were taken
  std::string composing_;  // in the input method
  std::string settled_;    // what was taken from there before it was confirmed: it may still come
};

}  // namespace engine
