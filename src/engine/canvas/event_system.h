#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/canvas/text_input.h"
#include "engine/scene/now.h"

namespace engine {

// The object at a point of the screen.
struct Hit {
  Ref<Object> object;
  glm::vec3 worldPosition{0};
  bool onCanvas = false;
};

// EventSystem turns pointer samples into events of the scene's objects, and passes typed text to the selected
// object. A pointer hits what was drawn last on any canvas, or otherwise an object in the field, the 3D scene
// behind the canvases. Part of Ui.
class EventSystem {
 public:
  static EventSystem& Current();
  static EventSystem* Find();  // null if there is no event system

  EventSystem();
  ~EventSystem();
  EventSystem(const EventSystem&) = delete;
  EventSystem& operator=(const EventSystem&) = delete;

  // Handles a new state of a pointer. The samples of one pointer must come in their order.
  void Feed(const PointerSample& sample);
  void Feed(const InputEvent& typed);
  // A FieldCast finds the object of the 3D scene at a point of the screen that no canvas covers. Casts are
  // tried in ascending order: solid volumes, then blocks, then the ground.
  using FieldCast = std::function<std::optional<Hit>(glm::vec2 screen)>;
  [[nodiscard]] std::shared_ptr<void> AddFieldCast(int order, FieldCast cast);

  std::optional<Hit> HitAt(glm::vec2 screen, bool forText = false) const;  // forText: what covers text there
  bool IsOverUi(glm::vec2 screen) const;

  // Must be called when the page around a button changes, so that a quick second tap on this button is
  // ignored. On any other object, a quick second tap is always ignored, because it was meant for what was at
  // this place before.
  void TurnPage() { lastTap_.on = {}; }
  bool isTapOnUi() const { return lastTap_.overUi && lastTap_.time == RealTime(); }  // in this frame
  // Whether the latest tap came so soon after another one at the same place that it is part of a double tap.
  bool isDoubleTap() const { return lastTap_.isSecond; }
  // Returns the time of the last press, of a pointer or a key. A Return key that nothing has taken doesn't
  // count, because the player isn't busy with anything then.
  double lastInput() const { return lastInput_; }
  // Gives the Return key to an object that a tap could reach. Returns false if the key hasn't been pressed in
  // this frame, was for the selected object, or may still belong to what the player was typing.
  bool TakeReturn(const Object& object);
  // Cancels the clicks of all objects that are pressed now.
  void CancelClicks();

  // Returns the object that receives typed text, as long as a tap could reach it.
  Object* selected() const { return selected_.get(); }
  // Returns the text fields that have been selected, the latest last. Some may be gone.
  const std::vector<Ref<Object>>& written() const { return written_; }
  void Select(Object* object);
  void DeselectIn(const Object& object);           // deselects the object or an object below it
  bool IsWithinReach(const Object& object) const;  // whether a tap could hit the object

  // Whether an arrow key moves something on a canvas. Otherwise, the key is for the 3D scene.
  bool TakesArrow(glm::vec2 way) const { return FindArrowHandler(way) != nullptr; }

  static constexpr float kDragThreshold = 10;  // pixels; a press that moves further is a drag, not a tap
  static constexpr double kHaste = .5;         // most seconds between the taps of a double tap
  static constexpr double kPause = .8;         // seconds after which the player has stopped typing
  std::shared_ptr<Keyboard> keyboard;

 private:
  struct Pointer {
    PointerEvent event;
    Ref<Object> entered;    // the object that got the last enter event
    Ref<Object> clickable;  // gets the click if the pointer is released over this object
    bool down = false;
    bool overUi = false;
    bool inField = false;  // was pressed over the 3D scene, not a canvas
    bool seen = false;
    bool isSecond = false;  // the press may be the second tap of a double tap
  };
  struct Tap {
    Ref<Object> on;
    glm::vec2 position{0};
    double time = -kHaste;
    bool overUi = false, isSecond = false;
  };
  struct Cast {
    int order;
    std::weak_ptr<FieldCast> cast;
  };

  std::shared_ptr<Pointer> Of(int id);
  ArrowHandler* FindArrowHandler(glm::vec2 way) const;
  void Enter(Pointer& pointer, Object* hit);
  void Press(Pointer& pointer);
  void Drag(Pointer& pointer);
  void Release(Pointer& pointer);
  bool IsAtLastTap(const Pointer& pointer) const;
  bool IsHasty(const Pointer& pointer) const;

  std::vector<std::shared_ptr<Pointer>> pointers_;
  std::vector<Cast> casts_;
  Tap lastTap_;
  double lastInput_ = -kHaste;
  double lastKey_ = -kPause;     // the time of the last input that was no tap
  double freeReturn_ = -kHaste;  // time of the last Return key that no selected object got
  Ref<Object> selected_;
  std::vector<Ref<Object>> written_;
};

}  // namespace engine
