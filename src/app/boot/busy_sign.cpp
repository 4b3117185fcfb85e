#include "app/boot/busy_sign.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas_group.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "ui/theme/parts.h"

namespace app {

using namespace engine;
namespace theme = ui::theme;

namespace {

class BusySign : public Component {
 public:
  Wired<CanvasGroup> group{"group"};
  Wired<Object> wheel{"wheel"};

  void OnEnable() override {
    since_ = RealTime();
    group->SetAlpha(0);
  }
  void OnUpdate() override {
    constexpr double kMoment = .3, kComes = .5;  // seconds before the sign appears, and of its fade-in
    const double share = (RealTime() - since_ - kMoment) / kComes;
    group->SetAlpha(static_cast<float>(std::clamp(share, 0., 1.)));
    const auto turn = static_cast<float>(std::fmod(RealTime(), 1) * -360);
    wheel->SetLocalRotation(FromEuler({0, 0, turn}));
  }

 private:
  double since_ = 0;
};

}  // namespace

void BuildBusySign(Object& object) {
  RectOf(object).SetSizeDelta({72, 72});
  Image& plate = theme::AddArea(object, "Plate", {72, 72}, theme::Rgb(0xFFFDF8, .85f), 36);
  plate.SetTakesHits(false);
  auto& group = object.Add<CanvasGroup>();
  auto& sign = object.Add<BusySign>();
  sign.group = group;
  sign.wheel = theme::AddIcon(object, theme::Icon::Again, theme::kPrimary, 48).object();
}

}  // namespace app
