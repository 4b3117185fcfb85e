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

// The name of one thing: a strip of paper that comes and goes softly, with a logo where it has one.
class ThingNameRenderer : public engine::Component, public IBlock {
 public:
  engine::Wired<engine::CanvasGroup> m_Group{"m_Group"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"};
  engine::Wired<ui::GamePicture> m_Logo{"m_Logo"};

  static void Build(engine::Object& object);  // for the manager's pool

  void SetName(const std::string& name, int logoId);  // 0: none
  glm::vec2 size() const;                             // in units of the canvas, around its middle
  void SetPosition(glm::vec2 position);
  void SetShown(bool shown) { isShown_ = shown; }
  bool isShown() const { return isShown_; }
  bool isGone() const { return !isShown_ && m_Group->alpha() == 0; }
  void SetTapped(engine::Ref<engine::Object> thing) { tapped_ = thing; }  // gets its taps; none: the map does
  std::optional<engine::Hit> HitAt(glm::vec2 screen) const;

  void Activate() override;
  void Deactivate() override { object().SetActive(false); }
  void OnLateUpdate() override;

 private:
  bool isShown_ = false;
  int logoId_ = 0;
  engine::Ref<engine::Object> tapped_;
};

// Names what is near, on the screen over the map: a few names, the nearest first, and none over another.
class ThingNames : public LabelManager<ThingNames, ThingNameRenderer> {
 public:
  using LabelManager::LabelManager;

  static constexpr int kCanvasOrder = -11;  // below the names of regions
  static constexpr int kCastOrder = 0;      // with the things themselves, before blocks

  // One for an object; it stands so far above it, or below its icon.
  struct Name {
    std::string text;
    float height, radius;  // of the model, in units of the world
    bool isIcon;
    int logoId = 0;
    bool isOptional = false;
    bool takesTaps = false;  // as the thing itself does
    bool isSought = false;   // comes before all others, and beside an icon in its place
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
  static constexpr int kMost = 12;  // at a time
  struct Entry {
    engine::Ref<engine::Object> owner;
    Name name;
    std::string id;
  };
  struct Near {
    const Entry* entry;
    glm::vec2 at{0}, thing{0};  // on the canvas: where the name begins, and the middle of the thing
    float distance = 0;
  };
  void FindNearest();
  bool IsUnderAnother(const Near& near) const;

  std::unordered_map<const engine::Object*, Entry> names_;
  Which visible_ = Which::All;
  bool changed_ = true;        // the nearest may be others now
  std::vector<Near> nearest_;  // these are kept for their memory
  std::vector<LabelBox> boxes_;
  std::vector<std::string> gone_;
};

}  // namespace field
