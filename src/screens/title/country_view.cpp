/*
 * Shows the painted country as one rectangle behind everything, and fades from one picture to the
 * next. Show stores the wish, Paint has it painted in the background, and Take makes the result
 * the shown picture and the former one the previous. OnUpdate then moves the fade and the waves,
 * and AddItems hands both pictures to the renderer. One painting runs at a time, guarded by
 * isPainting_.
 */
#include "screens/title/country_view.h"

#include "engine/log/exceptions.h"
#include "engine/render/draw_source.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"

namespace screens {

using namespace engine;

namespace {

constexpr char kShader[] = "Country";
// The fragment shader lists the waves as vec3(0.0, 1.0, 2.0), so both must change together.
constexpr int kWaves = 3;

constexpr char kVertex[] = R"(
out vec2 at;
void main() { at = uv; Project(position); }
)";

// _Waves: the place of the first wave, the distance between waves and the width of an edge, all as shares of
// the shallows; and the brightness.
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
uniform sampler2D _Shores;
uniform vec4 _Waves;
uniform float _Alpha;
in vec2 at;
void main() {
  vec4 painted = texture(_MainTex, at);
  float far = 1.0 - texture(_Shores, at).a;
  vec3 edges = _Waves.x + _Waves.y * vec3(0.0, 1.0, 2.0);
  vec3 waves = clamp((edges - far) / _Waves.z, 0.0, 1.0) * (1.0 - edges);
  float light = _Waves.w * painted.a * dot(waves, vec3(1.0));
  pixel = vec4(mix(painted.rgb, vec3(1.0), light), _Alpha);
}
)";

std::filesystem::path Folder() { return Catalogue::Current().assets() / "japan"; }

}  // namespace

void AddCountryShader(Renderer& renderer) {
  Shader shader;
  shader.vertex = kVertex;
  shader.fragment = kFragment;
  shader.depth = false;
  shader.bothSides = true;
  renderer.AddShader(kShader, shader);
}

void CountryView::Show(const CountryPainting::Wish& wish) {
  // Makes repeated calls with the same wish cheap.
  if (wish_ == wish) return;
  wish_ = wish;
  if (shown_.material == nullptr)
    Try("the first picture", [&] { Take(CountryPainting::Paint(wish.Coarse(), Folder()), wish.night); });
  // If a painting is running, its end notices the changed wish_ and starts the next one. Wishes in
  // between are skipped.
  if (!isPainting_) Paint();
}

void CountryView::Paint() {
  isPainting_ = true;
  // The task gets copies, so it doesn't touch this object from the other thread.
  framework::Background::Run(
      [wish = wish_, folder = Folder()] { return CountryPainting::Paint(wish, folder); },
      framework::WhileAlive(*this, [this, wish = wish_](const CountryPainting& painting) {
        isPainting_ = false;
        if (painting.picture != nullptr) Take(painting, wish.night);
        if (wish_ != wish) Paint();  // another picture was requested meanwhile
      }));
}

void CountryView::Take(const CountryPainting& painting, bool night) {
  before_ = std::exchange(
      shown_, {std::make_shared<Material>(), {painting.picture->width, painting.picture->height}, night});
  // Without a former picture there is nothing to fade from, so the first one appears at full
  // opacity.
  coming_ = before_.material == nullptr ? 1 : 0;
  shown_.material->shader = kShader;
  shown_.material->values.Set(ValueId("_MainTex"), painting.picture);
  shown_.material->values.Set(ValueId("_Shores"), painting.shores);
  OnUpdate();  // shows the new picture in this frame
}

void CountryView::OnEnable() {
  window_ = std::make_shared<Mesh>();
  window_->positions = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
  window_->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  window_->indices = {0, 1, 2, 0, 2, 3};
  source_ = AddScreenSource([this](std::vector<DrawItem>& items) { AddItems(items); });
}

void CountryView::OnUpdate() {
  constexpr float kFade = .6f, kPeriod = 9;  // seconds
  constexpr float kApart = 1.f / kWaves, kEdge = 1.2f / CountryPainting::kShallows;
  const auto& clock = Engine::Current().clock();
  coming_ = std::min(coming_ + clock.delta / kFade, 1.f);
  // The limit above makes coming_ exactly 1, so this comparison is reliable. It releases the
  // former picture once it is covered.
  if (coming_ == 1) before_ = {};
  const float phase = static_cast<float>(std::fmod(clock.time / kPeriod, 1));
  const auto show = [&](const Picture& picture, int queue, float alpha) {
    if (picture.material == nullptr) return;
    Material& material = *picture.material;
    constexpr int kSolid = 0, kBlended = 2500;
    material.queue = (alpha < 1 ? kBlended : kSolid) + queue;
    material.values.Set(ValueId("_Alpha"), alpha);
    // When the phase jumps from 1 to 0, each wave takes the place of the next. The outermost has
    // reached 1, where its brightness is 0, so the jump can't be seen.
    material.values.Set(ValueId("_Waves"),
                        glm::vec4(phase * kApart, kApart, kEdge, picture.night ? .05f : .13f));
  };
  // The former picture stays opaque below the new one; if both were transparent, the background
  // would show through.
  show(before_, 0, 1);
  show(shown_, 1, coming_);
}

// A picture for another window size is scaled so that it covers the window, and keeps its proportions.
void CountryView::AddItems(std::vector<DrawItem>& items) const {
  const glm::vec2 window = Screen::size();
  for (const Picture& picture : {before_, shown_}) {
    if (picture.material == nullptr) continue;
    // A square picture of 500 pixels in a window of 1000 x 500 is doubled, and its corner lies at
    // (0, -250), so equal parts are cut off above and below.
    const glm::vec2 scales = window / picture.size, size = picture.size * std::max(scales.x, scales.y),
                    corner = (window - size) * .5f;
    DrawItem& item = items.emplace_back();
    item.mesh = window_;
    item.material = picture.material;
    item.place = glm::mat4(size.x, 0, 0, 0, 0, size.y, 0, 0, 0, 0, 1, 0, corner.x, corner.y, 0, 1);
  }
}

}  // namespace screens
