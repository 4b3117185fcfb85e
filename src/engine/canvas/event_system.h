#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/canvas/text_input.h"

namespace engine {

// What lies below a point of the screen.
struct Hit {
  Ref<Object> object;
  const Camera* camera = nullptr;  // null for the screen
  glm::vec3 worldPosition{0};
  bool onCanvas = false;
};

// Turns pointer samples into events of the scene's objects, and typed text into that of the selected one.
// Hits go to what was drawn last, across all canvases, then to the receivers in the field. Part of Ui.
class EventSystem {
 public:
  static EventSystem& Current();

  EventSystem();
  ~EventSystem();
  EventSystem(const EventSystem&) = delete;
  EventSystem& operator=(const EventSystem&) = delete;

  // In the order in which they came; once a frame with the present state of the mouse.
  void Feed(std::span<const PointerSample> samples);
  void Feed(const PointerSample& sample) { Feed({&sample, 1}); }
  void Feed(const TextSample& sample);
  // Ends all presses and drags, as when the app loses its focus.
  void CancelAll();

  // Asked in rising order for a point that no canvas claims: solid volumes, then blocks, then the ground.
  using FieldCast = std::function<std::optional<Hit>(glm::vec2 screen)>;
  [[nodiscard]] std::shared_ptr<void> AddFieldCast(int order, FieldCast cast);

  std::optional<Hit> HitAt(glm::vec2 screen) const;
  bool IsOverUi(glm::vec2 screen) const;
  // Whether this pointer, or any, was over a canvas with its last sample.
  bool IsPointerOverUi(int id) const;
  bool IsPointerOverUi() const;

  // The object that typed text, submit and cancel go to.
  Object* selected() const { return selected_.get(); }
  void Select(Object* object);

  // Off: only the first finger counts.
  bool multiTouch = true;
  // Pixels that a pressed pointer may move before a drag begins.
  float dragThreshold = 10;
  std::shared_ptr<TextInputHost> textHost;

 private:
  struct Pointer;
  struct Cast {
    int order;
    std::weak_ptr<FieldCast> cast;
  };

  Pointer& Of(int id);
  void Process(const PointerSample& sample);
  void Move(Pointer& pointer);
  void Press(Pointer& pointer, int button);
  void Release(Pointer& pointer);
  void EndPress(Pointer& pointer);
  void Drag(Pointer& pointer);
  void Hover(Pointer& pointer, Object* object);

  std::vector<std::unique_ptr<Pointer>> pointers_;
  std::vector<Cast> casts_;
  Ref<Object> selected_;
};

}  // namespace engine
