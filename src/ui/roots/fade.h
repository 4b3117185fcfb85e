#pragma once

#include "engine/canvas/image.h"
#include "framework/objects/singleton.h"

namespace ui {

// Covers the whole screen while screens change, with a colour or with the last picture of the screen that is
// left. The screen flow controls it.
class Fade : public framework::SingletonBehaviour<Fade> {
 public:
  engine::Wired<engine::RawImage> m_Image{"m_Image"};
  float m_FadeTime = .3f;  // real seconds from transparent to opaque

  // Both fades start from the current opacity.
  void Out() { Play(1); }  // covers the screen
  void In() { Play(-1); }  // reveals the screen
  // Covers the screen at the end of this frame with a picture of itself. Windows in the layers above the fade
  // aren't covered.
  engine::Steps Hold();
  void SetAlpha(float alpha);
  bool isPlaying() const { return isPlaying_; }

  // Sets the colour, which becomes visible with the next change of the opacity.
  void SetFadeColor(const engine::Colour& colour) { colour_ = colour; }
  bool isRaycastTarget() const { return m_Image->takesHits(); }
  void SetRaycastTarget(bool takesHits) { m_Image->SetTakesHits(takesHits); }

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  void Play(float sign);
  bool isPicture() const { return m_Image->texture() != nullptr; }

  engine::Colour colour_{1};
  float currentTime_ = 0;
  float sign_ = 1;
  bool isPlaying_ = false;
};

}  // namespace ui
