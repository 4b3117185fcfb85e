#include "ui/items/item_sparkles.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/canvas/image.h"
#include "engine/scene/now.h"
#include "ui/theme/look.h"
#include "ui/theme/shapes.h"

namespace ui {

using namespace engine;

namespace {

// Draws all sparkles as one mesh that depends only on the time.
class ItemSparkles : public Image {
 public:
  void OnUpdate() override { SetDirty(); }

  void OnPopulateMesh(Geometry& geometry) override {
    constexpr int kCount = 28;
    constexpr double kLifetime = 3.2;         // seconds
    constexpr float kGoldenAngle = 2.39996f;  // angle that spreads any number of sparkles evenly
    const float half = rect().size().x / 2;
    const double time = GameTime() / kLifetime;
    const Area uv = OuterUv(*sprite());
    for (int i = 0; i < kCount; ++i) {
      const double age = time + i / double(kCount);
      const auto part = static_cast<float>(age - std::floor(age));  // share of the lifetime that is over
      const float angle = kGoldenAngle * static_cast<float>(i + std::fmod(std::floor(age), 7));
      const glm::vec2 at = glm::vec2(std::cos(angle), std::sin(angle)) * half * (.7f + .6f * part);
      const float radius = half * (.05f + .03f * static_cast<float>(i % 3));
      Colour light = colour();
      light.a *= std::sin(glm::pi<float>() * part);
      geometry.AddQuad({at - radius, at + radius}, uv, PackColour(light));
    }
  }
};

}  // namespace

Object& AddItemSparkles(Object& parent, float pictureSize) {
  auto& sparkles = Object::Create("Sparkles", &parent).Add<ItemSparkles>();
  sparkles.role = Graphic::Role::Ink;
  sparkles.SetSprite(theme::Shadow(4, 12));
  sparkles.SetColour(theme::Rgb(0xF6B428));
  sparkles.SetTakesHits(false);
  sparkles.rect().SetSizeDelta(glm::vec2(pictureSize));
  return sparkles.object();
}

}  // namespace ui
