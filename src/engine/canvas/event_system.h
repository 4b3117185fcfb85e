#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/canvas/text_input.h"

namespace engine {

// What lies below a point of the screen.
struct Hit {
  Ref<Object> object;
  glm::vec3 worldPosition{0};
  bool onCanvas = false;
};

// Turns pointer samples into events of the scene's objects, and hands what is typed to the selected one. Hits
// go to what was drawn last, across all canvases, then to the receivers in the field. Part of Ui.
class EventSystem {
 public:
  static EventSystem& Current();
  static EventSystem* Find();  // null where there is none

  EventSystem();
  ~EventSystem();
  EventSystem(const EventSystem&) = delete;
  EventSystem& operator=(const EventSystem&) = delete;

  // One state of one pointer; those of a pointer in the order in which they came.
  void Feed(const PointerSample& sample);
  void Feed(const InputEvent& typed);
  // Asked in rising order about a point that no canvas claims: solid volumes, then blocks, then the ground.
  using FieldCast = std::function<std::optional<Hit>(glm::vec2 screen)>;
  [[nodiscard]] std::shared_ptr<void> AddFieldCast(int order, FieldCast cast);

  std::optional<Hit> HitAt(glm::vec2 screen) const;
  bool IsOverUi(glm::vec2 screen) const;

  // One tap, one step: a tap that follows another in haste, at the same place, was meant for what lay there
  // before. Where that is another object, it does nothing. Who shows a new page around the same buttons says
  // so here.
  void TurnPage() { lastTap_.on = {}; }
  // What is pressed now won't be clicked by its release.
  void CancelClicks();

  // The object that gets what is typed, as long as a tap could reach it.
  Object* selected() const { return selected_.get(); }
  // The field that was selected last, whatever has been since.
  Object* written() const { return written_.get(); }
  void Select(Object* object);
  void DeselectIn(const Object& object);           // whatever is selected there
  bool IsWithinReach(const Object& object) const;  // of a tap

  // Whether an arrow key moves something on a canvas; else it is the field's.
  bool TakesArrow(glm::vec2 way) const { return FindArrowHandler(way) != nullptr; }

  static constexpr float kDragThreshold = 10;  // pixels that a tap may go astray
  static constexpr double kHaste = .4;         // seconds between the taps of a double tap
  std::shared_ptr<Keyboard> keyboard;

 private:
  struct Pointer {
    PointerEvent event;
    Ref<Object> entered;    // who was told that the pointer is there
    Ref<Object> clickable;  // who gets the click if the pointer ends there
    bool down = false;
    bool overUi = false;
    bool inField = false;  // was pressed there
    bool seen = false;
  };
  struct Tap {
    Ref<Object> on;
    glm::vec2 position{0};
    double time = -kHaste;
    bool overUi = false;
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
  bool IsHasty(const Pointer& pointer) const;

  std::vector<std::shared_ptr<Pointer>> pointers_;
  std::vector<Cast> casts_;
  Tap lastTap_;
  Ref<Object> selected_, written_;
};

}  // namespace engine
