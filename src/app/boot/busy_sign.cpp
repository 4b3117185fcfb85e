#include "app/boot/busy_sign.h"

#include <cmath>

#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "ui/theme/parts.h"

namespace app {

using namespace engine;
namespace theme = ui::theme;

namespace {

struct Wheel : Component {
  void OnUpdate() override {
    const auto turn = static_cast<float>(std::fmod(RealTime(), 1) * -360);
    object().SetLocalRotation(FromEuler({0, 0, turn}));
  }
};

}  // namespace

void BuildBusySign(Object& object) {
  RectOf(object).SetSizeDelta({72, 72});
  Image& plate = theme::AddArea(object, "Plate", {72, 72}, theme::Rgb(0xFFFDF8, .85f), 36);
  plate.SetTakesHits(false);
  theme::AddIcon(object, theme::Icon::Again, theme::kPrimary, 48).object().Add<Wheel>();
}

}  // namespace app
