#pragma once

#include <map>
#include <string>

#include "field/labels/label_layout.h"
#include "field/labels/label_manager.h"
#include "field/labels/paint_percent_renderer.h"
#include "field/loading/zoom_level_observer.h"

namespace field {

// Shows the names and painted shares of the regions, on the screen over the map. They keep their size at
// every zoom, and none covers another one.
class PaintPercentManager : public LabelManager<PaintPercentManager, PaintPercentRenderer> {
 public:
  using LabelManager::LabelManager;

  static constexpr int kCanvasOrder = -10, kCastOrder = 5;  // labels get taps before the ground

  using VisualLevel = ZoomLevelObserver::VisualLevel;
  using OnOpen = PaintPercentRenderer::OnOpen;

  // Adds the label of a region, unless it has one. The label is visible only at `level`.
  void Get(const std::string& uniqId, const std::string& name, const engine::GeoPoint& location, bool open,
           OnOpen onOpen, VisualLevel level);
  bool Release(const std::string& uniqId) override;
  // Change the label of an id, if it has one.
  void SetPercent(const std::string& uniqId, int percent, bool isBegun);
  void SetOpen(const std::string& uniqId, bool open);
  void SetLocation(const std::string& uniqId, const engine::GeoPoint& location);
  // Gives a label priority over all others.
  void SetFirst(const std::string& uniqId) { first_ = uniqId; }
  // Shows names without shares, for maps that aren't about painting.
  void SetNameOnly(bool nameOnly);

  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 64; }
  std::string GetName() const override { return "PaintPercent"; }

 private:
  std::map<std::string, VisualLevel> levels_;  // levels of the labels in use
  std::string first_;
  bool nameOnly_ = false;
  std::vector<LabelBox> boxes_;  // kept to avoid allocations
  std::vector<PaintPercentRenderer*> labels_;
};

}  // namespace field
