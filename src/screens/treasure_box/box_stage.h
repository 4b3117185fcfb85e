#pragma once

#include "engine/render/camera.h"
#include "field/effects/effect_manager.h"
#include "ui/tweens/transform_shake.h"

namespace field {
struct Map;
}

namespace screens {

// Shows a box that comes in, shakes and opens, on a separate stage where nothing else is visible. Begin
// starts over for the next box.
class BoxStage : public engine::Component {
 public:
  explicit BoxStage(const field::Map& map) : map_(map) {}

  // -- Parts of the template
  engine::Wired<engine::Object> m_Box{"m_Box"}, m_Lid{"m_Lid"};
  engine::Wired<ui::TransformShake> m_Shake{"m_Shake"};

  void Begin();
  bool isOpened() const { return time_ >= kOpened; }
  // Skips to the end. Ignored in the first moment, because the tap may have been meant for what was there
  // before.
  void Skip();
  bool isSkipped() const { return isSkipped_; }

  void OnUpdate() override;

 private:
  static constexpr float kOpened = 1;        // seconds until the contents come out
  static constexpr float kIgnoreSkip = .5f;  // seconds of real time in which taps are ignored

  void Pose();

  const field::Map& map_;
  float time_ = 0;
  double startTime_ = 0;
  bool isSkipped_ = false, hasShaken_ = false;
  std::vector<field::EffectManager::Player> light_;  // light from the open box
};

// Adds a stage that is hidden until it begins.
BoxStage& AddBoxStage(engine::Object& parent, const field::Map& map);

}  // namespace screens
