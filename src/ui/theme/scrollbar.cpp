#include "ui/theme/scrollbar.h"

#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace ui::theme {

using namespace engine;

Scrollbar& AddScrollbar(Object& parent, float outside) {
  constexpr float kWidth = 8;
  Image& track = AddArea(parent, "Bar", {}, Colour(0), kWidth / 2);
  track.rect().SetAnchors({1, 0}, {1, 1});
  track.rect().SetSizeDelta({kWidth, -kGap});
  track.rect().SetAnchoredPosition(glm::vec2(outside, 0));
  Image& handle = AddShape(track.object(), "Handle", {}, Rounded(kWidth / 2), Rgb(0x66727C, .5f));
  handle.rect().SetSizeDelta({0, 0});
  auto& bar = track.object().Add<Scrollbar>();
  bar.handle = handle.rect();
  bar.target = handle;
  bar.minimumSize = .05f;
  bar.SetDirection(SlideDirection::BottomToTop);
  return bar;
}

}  // namespace ui::theme
