#include "ui/roots/layers.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/fade.h"
#include "ui/roots/raycast_guard.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/night.h"

namespace ui {

using namespace engine;

namespace {

// Makes the canvas of its object scale by width or by height, so that kScreenSize fits into the display.
class ScreenFit : public Component {
 public:
  void OnCreate() override { Fit(); }
  void OnUpdate() override { Fit(); }

 private:
  void Fit() {
    const glm::vec2 screen = Screen::size();
    const bool wide = screen.x * kScreenSize.y > screen.y * kScreenSize.x;
    object().Get<Canvas>()->SetReferenceSize(kScreenSize, wide ? 1 : 0);
  }
};

// Adds a picture that covers the whole screen, on a separate canvas.
template <class Picture>
Picture& AddCover(Object& layers, const char* name, int order) {
  Object& canvas = Object::Create(name, &layers);
  AddScreenCanvas(canvas, order);
  Object& cover = Object::Create("Cover", &canvas);
  Picture& picture = cover.Add<Picture>();
  picture.rect().Fill();
  return picture;
}

}  // namespace

void AddScreenCanvas(Object& object, int order) {
  object.Add<Canvas>().order = order;
  object.Add<ScreenFit>();
}

Object& CreateLayers() {
  Object& layers = Instantiate("Layers", nullptr, [](Object& layers) {
    UIRoot& root = layers.Add<UIRoot>();
    const auto addRoot = [&](const char* name, int order) {
      Object& o = Object::Create(name, &layers);
      AddScreenCanvas(o, order);
      if (order > 0) o.Add<CanvasGroup>().recolouring = &theme::night;  // the background has its own night
      root.m_Roots.push_back(o);
    };
    addRoot("Root Background", 0);
    addRoot("Root Main", 10);
    addRoot("Root Foreground", 20);

    RawImage& fade = AddCover<RawImage>(layers, "Fade", 30);
    fade.object().Add<Fade>().m_Image = fade;
    Image& guard = AddCover<Image>(layers, "Raycast Guard", 40);
    guard.SetColour({0, 0, 0, .25f});
    guard.object().Add<RaycastGuard>().m_Image = guard;

    addRoot("Root System", 50);
  });
  layers.KeepAlive();
  return layers;
}

}  // namespace ui
