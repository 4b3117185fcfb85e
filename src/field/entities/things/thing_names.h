#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/text.h"
#include "field/labels/label_layout.h"
#include "field/labels/label_manager.h"
#include "ui/widgets/game_picture.h"

namespace field {

// Shows the name of one thing: a strip of paper that fades in and out, with a logo if the thing has one. The
// strip is green if the map is open for that thing.
class ThingNameRenderer : public engine::Component, public IBlock {
 public:
  engine::Wired<engine::CanvasGroup> m_Group{"m_Group"};
  engine::Wired<engine::Image> m_Paper{"m_Paper"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"};
  engine::Wired<ui::GamePicture> m_Logo{"m_Logo"};

  static void Build(engine::Object& object);  // builds a label for the manager's pool

  void SetName(const std::string& name, int logoId);  // logoId 0: no logo
  void SetSought(bool isSought);
  glm::vec2 size() const;  // in units of the canvas, around the label's middle
  void SetPosition(glm::vec2 position);
  void SetShown(bool shown) { isShown_ = shown; }
  bool isShown() const { return isShown_; }
  bool isGone() const { return !isShown_ && m_Group->alpha() == 0; }
  void SetTapped(engine::Ref<engine::Object> thing) { tapped_ = thing; }  // null: taps go to the map
  std::optional<engine::Hit> HitAt(glm::vec2 screen) const;

  void Activate() override { object().SetActive(true); }
  void Deactivate() override { object().SetActive(false); }
  void OnLateUpdate() override;

 private:
  bool isShown_ = false;
  int logoId_ = 0;
  engine::Ref<engine::Object> tapped_;
};

// Shows the names of the nearest things on the screen, over the map, as far as there is room: none covers
// another one.
class ThingNames : public LabelManager<ThingNames, ThingNameRenderer> {
 public:
  using LabelManager::LabelManager;

  static constexpr int kCanvasOrder = -11;  // below the names of regions
  static constexpr int kCastOrder = 0;      // gets taps before blocks, like the things themselves

  // The name of an object. It is shown above the object's model, or below its icon.
  struct Name {
    std::string text;
    float height, radius;  // size of the model, in units of the world
    bool isIcon;
    int logoId = 0;
    bool isOptional = false;
    bool takesTaps = false;  // whether the thing itself takes taps
    bool isSought = false;   // has priority over all others, and moves aside if an icon takes its place
  };
  void Set(engine::Object& owner, Name name);
  void Remove(const engine::Object& owner);
  enum class Which { None, NotOptional, All };
  void SetVisible(Which which) { changed_ |= std::exchange(visible_, which) != which; }

  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return kMost; }
  std::string GetName() const override { return "ThingName"; }

 private:
  static constexpr int kMost = 30;  // names that seek room: a wide window has some beside a crowd
  struct Entry {
    engine::Ref<engine::Object> owner;
    Name name;
    std::string id;
  };
  struct Near {
    const Entry* entry;
    glm::vec2 at{0}, thing{0};  // canvas positions of the name's start and the thing's middle
    float distance = 0;
  };
  void FindNearest();
  bool IsUnderAnother(const Near& near) const;

  std::unordered_map<const engine::Object*, Entry> names_;
  Which visible_ = Which::All;
  bool changed_ = true;        // the nearest names must be found again
  std::vector<Near> nearest_;  // these vectors are kept to avoid allocations
  std::vector<LabelBox> boxes_;
  std::vector<std::string> gone_;
};

}  // namespace field
