#include "app/boot/busy_sign.h"

#include <cmath>

#include "engine/scene/maths.h"
#include "ui/theme/parts.h"

namespace App {

using namespace engine;
namespace Theme = UI::Theme;

namespace {

struct Wheel : Component {
  void OnUpdate() override {
    const auto turn = static_cast<float>(std::fmod(Engine::Current().clock().realtime, 1) * -360);
    object().SetLocalRotation(FromEuler({0, 0, turn}));
  }
};

}  // namespace

void BuildBusySign(Object& object) {
  RectOf(object).SetSizeDelta({72, 72});
  Image& plate = Theme::AddArea(object, "Plate", {72, 72}, Theme::Rgb(0xFFFDF8, .85f), 36);
  plate.SetTakesHits(false);
  Theme::AddIcon(object, Theme::Icon::Again, Theme::kPrimary, 48).object().Add<Wheel>();
}

}  // namespace App
