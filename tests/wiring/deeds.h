#pragma once

#include <cctype>
#include <map>
#include <string>
#include <vector>

#include "app/flow/sequence_manager.h"
#include "engine/canvas/event_system.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "ui/dialogs/dialog.h"

namespace wiring {

// Something that a player does within a moment, with the mouse or the keyboard.
struct Deed {
  struct Part {
    int frame;  // frames since the deed began
    engine::InputEvent event;
  };
  std::string name;
  std::vector<Part> parts;
  bool isTap = false;
  const ui::Dialog* window = nullptr;  // window at which a tap was aimed; only compared, as it may be gone

  int frames() const { return parts.back().frame; }
  bool usesMouse() const { return !std::holds_alternative<engine::KeyEvent>(parts.front().event); }
};

inline constexpr char kLetter[] = "a letter";

inline Deed Press(std::string name, engine::Key key, int frames = 2) {
  return {std::move(name), {{0, engine::KeyEvent{key, true}}, {frames, engine::KeyEvent{key, false}}}};
}
inline Deed Wheel(glm::vec2 at, float notches) {
  return {notches > 0 ? "wheel, forward" : "wheel, back",
          {{0, engine::MouseEvent{engine::MouseEvent::Move, at}}, {0, engine::WheelEvent{notches}}}};
}
inline Deed Drag(glm::vec2 from, glm::vec2 way) {
  using engine::MouseEvent;
  constexpr int kFrames = 6;
  Deed drag{"drag", {{0, MouseEvent{MouseEvent::Press, from}}}};
  for (int frame = 1; frame <= kFrames; ++frame)
    drag.parts.push_back({frame, MouseEvent{MouseEvent::Move, from + way * (float(frame) / kFrames)}});
  drag.parts.push_back({kFrames + 1, MouseEvent{MouseEvent::Release, from + way}});
  return drag;
}

// Returns the object that takes a tap at a place: the one that is hit, or the nearest of its parents.
inline const engine::Object* TakerAt(glm::vec2 place) {
  const auto takes = [](const auto& component) {
    if (!component->isActiveAndEnabled()) return false;
    if (const auto* trigger = dynamic_cast<const engine::PointerTrigger*>(component.get()))
      return !trigger->on(engine::PointerTrigger::Click).empty();
    return dynamic_cast<const engine::ClickHandler*>(component.get()) != nullptr ||
           dynamic_cast<const engine::PressHandler*>(component.get()) != nullptr;
  };
  const auto hit = engine::EventSystem::Current().HitAt(place);
  const engine::Object* object = hit ? hit->object.get() : nullptr;
  while (object != nullptr && std::ranges::none_of(object->components(), takes)) object = object->parent();
  return object;
}

// Returns the name of an object and of its screen or window. All blocks have the same name, and so have all
// spots.
inline std::string NameOf(const engine::Object& taker) {
  const engine::Object* top = &taker;
  while (top->parent() != nullptr && !top->parent()->name.starts_with("Root ")) top = top->parent();
  std::string name = (taker.parent() != nullptr ? taker.parent()->name + "/" : "") + taker.name;
  name.resize(std::min(name.find_first_of(":0123456789"), name.size()));
  return (top->name == "View" ? app::SequenceManager::instance()->sequenceName() : top->name) + " " + name;
}

// Returns everything that the player can do at the moment. Targets for taps are searched on the screen, so
// that new screens are included automatically.
inline std::vector<Deed> FindDeeds() {
  using engine::Key, engine::MouseEvent;
  constexpr int kStep = 18;  // pixels
  const glm::ivec2 screen = engine::Screen::size();
  std::map<const engine::Object*, std::vector<glm::vec2>> places;
  for (int y = kStep / 2; y < screen.y; y += kStep) {
    for (int x = kStep / 2; x < screen.x; x += kStep) {
      if (const auto* taker = TakerAt({x, y})) places[taker].push_back({x, y});
    }
  }
  std::vector<Deed> deeds;
  for (const auto& [taker, found] : places) {
    const glm::vec2 at = found[found.size() / 2];
    deeds.push_back(
        {.name = NameOf(*taker),
         .parts = {{0, MouseEvent{MouseEvent::Press, at}}, {2, MouseEvent{MouseEvent::Release, at}}},
         .isTap = true,
         .window = taker->GetInParents<ui::Dialog>()});
  }
  const auto placeOf = [](const Deed& tap) {
    const glm::vec2 at = std::get<MouseEvent>(tap.parts[0].event).position;
    return std::pair(at.y, at.x);
  };
  std::ranges::sort(deeds, {}, placeOf);  // by place, so that the order is the same in each run

  const glm::vec2 middle = glm::vec2(screen) * glm::vec2(.5f, .55f);
  constexpr int kLong = 8;  // frames for which a key is held
  for (Deed& deed : std::vector<Deed>{Press("Escape", Key::Escape), Press("Return", Key::Return),
                                      Press("up", Key::Up, kLong), Press("down", Key::Down, kLong),
                                      Press("left", Key::Left, kLong), Wheel(middle, 1), Wheel(middle, -1),
                                      Drag(middle, {120, 30}), Drag(middle, {0, 200})})
    deeds.push_back(std::move(deed));
  Deed letter = Press(kLetter, Key::A);
  letter.parts.insert(letter.parts.begin() + 1, {0, engine::TextEvent{"a"}});
  deeds.push_back(std::move(letter));
  return deeds;
}

}  // namespace wiring
