#pragma once

#include <map>
#include <string>

#include "field/labels/label_layout.h"
#include "field/labels/label_manager.h"
#include "field/labels/paint_percent_renderer.h"
#include "field/loading/zoom_level_observer.h"

namespace field {

// The names and painted shares of the regions, on the screen over the map. They keep their size at every
// zoom, and none covers another one.
class PaintPercentManager : public LabelManager<PaintPercentManager, PaintPercentRenderer> {
 public:
  using LabelManager::LabelManager;

  static constexpr int kCanvasOrder = -10, kCastOrder = 5;  // before the ground below them

  using VisualLevel = ZoomLevelObserver::VisualLevel;
  using OnOpen = PaintPercentRenderer::OnOpen;

  // Nothing happens for an id that has a label. Labels show at their level only.
  void Get(const std::string& uniqId, const std::string& name, const engine::GeoPoint& location, bool open,
           OnOpen onOpen, VisualLevel level);
  bool Release(const std::string& uniqId) override;
  // Nothing happens for an id without a label.
  void SetPercent(const std::string& uniqId, int percent, bool isBegun);
  void SetOpen(const std::string& uniqId, bool open);
  void SetLocation(const std::string& uniqId, const engine::GeoPoint& location);
  // This one comes before all others, whatever they are.
  void SetFirst(const std::string& uniqId) { first_ = uniqId; }
  // Names without shares, for maps that are about something else.
  void SetNameOnly(bool nameOnly);

  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 64; }
  std::string GetName() const override { return "PaintPercent"; }

 private:
  std::map<std::string, VisualLevel> levels_;  // of the labels in use
  std::string first_;
  bool nameOnly_ = false;
  std::vector<LabelBox> boxes_;  // kept for their memory
  std::vector<PaintPercentRenderer*> labels_;
};

}  // namespace field
