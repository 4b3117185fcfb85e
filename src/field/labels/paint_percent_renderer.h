#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/canvas/event_system.h"
#include "engine/canvas/names.h"
#include "engine/canvas/pointer.h"
#include "engine/geo/geo_point.h"
#include "field/world/block_manager.h"

namespace field {

// The label of a region: a strip of paper with its name and, while it is open, its painted share as a
// number and as a disc that fills up.
class PaintPercentRenderer : public engine::Component, public IBlock, public engine::ClickHandler {
 public:
  engine::Wired<engine::CanvasGroup> m_Group{"m_Group"};
  engine::Wired<engine::Image> m_Paper{"m_Paper"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextPercent{"m_TextPercent"};
  engine::Wired<engine::Object> m_PercentInformation{"m_PercentInformation"};
  engine::Wired<engine::Image> m_ImagePercent{"m_ImagePercent"}, m_ImageFull{"m_ImageFull"};

  // Builds the object of a label; for the manager's pool.
  static void Build(engine::Object& object);

  // Called when the label is tapped. `open` is true if the tap opens the label, and false if it closes it.
  using OnOpen = std::function<void(bool open)>;
  void Initialize(const std::string& name, const engine::GeoPoint& location, bool open, OnOpen onOpen);
  void SetLocation(const engine::GeoPoint& location) { location_ = location; }
  const engine::GeoPoint& location() const { return location_; }
  void SetPercent(int percent, bool isBegun);  // shows "<1%" for a region that is only begun
  // Returns the rank of the label: if two labels overlap, the one with the higher rank stays. Regions that
  // the player has begun to paint have priority over untouched ones.
  float rank() const { return static_cast<float>(percent_ + (isBegun_ ? 100 : 0)); }
  bool isBegun() const { return isBegun_; }
  void SetOpen(bool open);
  void SetNameOnly(bool nameOnly);

  // The label's size in units of the canvas, around its middle.
  glm::vec2 size() const;
  void SetPosition(glm::vec2 position);
  // Fades the label in or out.
  void SetShown(bool shown) { isShown_ = shown; }
  bool isShown() const { return isShown_; }
  std::optional<engine::Hit> HitAt(glm::vec2 screen) const;  // none if the map gets the tap

  void Activate() override;
  void Deactivate() override { object().SetActive(false); }
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnLateUpdate() override;

 private:
  void ShowPercent();

  engine::GeoPoint location_;
  int percent_ = -1;
  bool isBegun_ = false;
  bool isOpen_ = false, nameOnly_ = false;
  bool isShown_ = false;
  OnOpen onOpen_;
};

}  // namespace field
