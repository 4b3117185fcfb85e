#include "field/labels/poi_manager.h"

#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/render/draw_source.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/city/city_block_manager.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "network/services/downloads.h"
#include "tiles/convert.h"
#include "ui/roots/layers.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"
#include "ui/widgets/letter_spacing.h"

namespace field {

using engine::ValueId;
namespace theme = ui::theme;

namespace {

constexpr float kNear = 400, kReach = 600;  // distances from the camera, in units of the world
constexpr float kStreet = 300;    // reach on the street, where farther names would crowd at the horizon
constexpr int kQueue = 2600;      // drawn after everything solid
constexpr int kNamesOrder = -12;  // below the names of things
constexpr float kLetters = 1.1f;  // factor for the text sizes in the master table
constexpr float kBefore = 7;      // distance of a name in front of its place

constexpr char kVertex[] = R"(
in float _Alpha;
in vec4 _UVSelect;
out vec2 at;
out float alpha;
void main() { at = uv * 0.5 + _UVSelect.xy; alpha = _Alpha; Project(position); }
)";
// A picture that lies on the ground is so flat when seen from the street that it would flicker with only one
// row of it in each pixel. So each pixel gets the mean of the rows that it covers.
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
in vec2 at;
in float alpha;
void main() {
  vec4 sum = vec4(0.0);
  for (float row = -0.4375; row < 0.5; row += 0.125) {
    vec4 picture = texture(_MainTex, at + row * dFdy(at));
    sum += vec4(picture.rgb * picture.a, picture.a);
  }
  pixel = vec4(sum.rgb / max(sum.a, 0.001), sum.a / 8.0 * alpha);
}
)";

// Returns a square, two units wide. If `flat`, it faces up, otherwise south.
std::shared_ptr<const engine::Mesh> Quad(bool flat) {
  const auto make = [](bool flat) {
    auto mesh = std::make_shared<engine::Mesh>();
    for (const glm::vec2 corner : {glm::vec2(-1, 1), {1, 1}, {-1, -1}, {1, -1}}) {
      mesh->positions.push_back(flat ? glm::vec3(corner.x, 0, corner.y) : glm::vec3(corner, 0));
      mesh->uvs.push_back(corner * .5f + .5f);
    }
    mesh->indices = {0, 1, 2, 2, 1, 3};
    mesh->RecomputeBounds();
    return mesh;
  };
  static const std::shared_ptr<const engine::Mesh> upright = make(false), lying = make(true);
  return flat ? lying : upright;
}

float YawOf(const engine::Object& viewpoint) {
  const glm::vec3 right = viewpoint.rotation() * glm::vec3(1, 0, 0);
  return std::atan2(-right.z, right.x);
}

}  // namespace

void AddPoiShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.fragment = kFragment;
  shader.bothSides = true;
  renderer.AddShader("Poi", shader);
}

float PoiManager::CalculateAlpha(float distance) {
  const float d2 = distance * distance;
  if (d2 > kReach * kReach) return 0;
  return d2 > kNear * kNear ? (kReach * kReach - d2) / (kReach * kReach - kNear * kNear) : 1;
}

void PoiManager::OnStart() {
  if (auto* city = map_.city.get()) {
    city->onTileApplied.Add(*this,
                            [this](const auto& tile, const glm::ivec3& coord) { Create(tile, coord); });
    city->onTileDestroyed.Add(*this, [this](const glm::ivec3& coord) { Destroy(coord); });
    city->onCloseUp.Add(*this, [this](const glm::vec3& place, float radius, const std::string&) {
      closeUp_ = place;
      clearRadius_ = radius;
    });
  }
  engine::Object& names = engine::Object::Create("PoiNames", &object());
  ui::AddScreenCanvas(names, kNamesOrder);
  names.Add<engine::CanvasGroup>().recolouring = &theme::night;
  names_ = names.Get<engine::Canvas>();
  DrawWithMap(*names_, map_);
  std::make_shared<network::services::PoiIcons>()->Request(
      framework::WhileAlive(*this, [this](const std::shared_ptr<engine::Texture>& picture) {
        if (picture == nullptr) return;
        material_ = std::make_shared<engine::Material>();
        material_->shader = "Poi";
        material_->queue = kQueue;
        material_->values.Set(ValueId("_MainTex"), picture);
      }));
}

void PoiManager::OnEnable() {
  drawing_ = engine::AddDrawSource(
      [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
}

// ---- Places

void PoiManager::Create(const tiles::TileData& tile, const glm::ivec3& tileCoord) {
  std::vector<Id>& ids = tiles_[tiles::CalcTileID(tileCoord)];
  for (const tiles::Place& place : tile.places) {
    const auto look = tables_.GetBlockPoi(place.type_id);
    if (!look || (look->iconIndex < 0 && place.name.empty())) continue;
    const Id id(place.point.latitude, place.point.longitude);
    ids.push_back(id);
    Poi& poi = places_[id];
    if (poi.tileCount++ > 0) continue;
    poi.location = place.point;
    poi.look = *look;
    poi.isThing = tables_.GetBlockPlace(place.type_id) != nullptr;
    poi.values.Set(ValueId("_UVSelect"),
                   glm::vec4(look->iconIndex % 2 * .5f, .5f - look->iconIndex / 2 * .5f, 0, 0));
    if (!place.name.empty()) AddName(poi, place.name);
  }
}

void PoiManager::Destroy(const glm::ivec3& tileCoord) {
  for (const Id& id : std::exchange(tiles_[tiles::CalcTileID(tileCoord)], {})) {
    const auto poi = places_.find(id);
    if (--poi->second.tileCount > 0) continue;
    if (poi->second.name) engine::Destroy(poi->second.name->object());
    places_.erase(poi);
  }
  tiles_.erase(tiles::CalcTileID(tileCoord));
}

// Adds the name on a strip of paper, like the names of things, so that it is readable on any ground, by day
// and night.
void PoiManager::AddName(Poi& poi, const std::string& name) {
  constexpr float kHeight = 1.5f, kPadding = .6f;  // relative to the text size
  const float size = std::round(poi.look.textSize * kLetters), height = size * kHeight;
  engine::Image& paper = theme::AddArea(names_->object(), "PoiName", {0, 0},
                                        engine::Colour(glm::vec3(theme::kPaper), .85f), height / 2);
  paper.SetTakesHits(false);
  const engine::Colour colour = engine::ParseColour(poi.look.textColor).value_or(theme::kInk);
  engine::Text& text = theme::AddText(paper.object(), "Name", name, size, colour);
  text.SetTakesHits(false);
  text.rect().Fill();
  text.object().Add<ui::TextLetterSpacing>().SetSpacing(poi.look.textSpacing);
  const float wider = 1 + .02f * poi.look.textSpacing;
  paper.rect().SetAnchors({0, 0});
  paper.rect().SetSize({std::round(text.preferredWidth() * wider + 2 * kPadding * size), height});
  paper.object().SetActive(false);
  poi.name = paper.rect();
}

// ---- Each frame

void PoiManager::OnLateUpdate() { UpdateNames(); }

void PoiManager::UpdateNames() {
  const auto* rig = map_.rig.get();
  const engine::Camera* camera = engine::Camera::Main();
  if (rig == nullptr || camera == nullptr) return;
  const glm::vec3 eye = rig->viewpoint().position();
  const float yaw = YawOf(rig->viewpoint());
  const glm::vec3 before = glm::vec3(std::sin(yaw), 0, std::cos(yaw)) * -kBefore;
  const float unit = names_->scaleFactor();
  const glm::vec2 picture = glm::vec2(engine::Screen::size()) / unit;
  const auto* map = map_.tiles.get();
  const bool isNear = namesVisible_ && map->scaling().total >= 1;
  const float reach =
      map_.levels->visualLevel() == ZoomLevelObserver::VisualLevel::BlocksObject3d ? kStreet : kReach;
  boxes_.clear();
  boxed_.clear();
  for (auto& [id, poi] : places_) {
    if (!poi.name) continue;
    const glm::vec3 place = map->PlaceOf(poi.location) + before, way = place - eye;
    const glm::vec3 at = camera->WorldToScreen(place);
    LabelBox box{glm::vec2(at) / unit, poi.name->size(), -at.z * .01f, poi.nameShown};
    box.centre.y -= box.size.y / 2;
    const bool isInSight = isNear && way.x * way.x + way.z * way.z <= reach * reach && at.z > 0;
    if (isInSight) StayWithin(box, picture);
    if (!isInSight || !IsWhole(box, picture)) {
      poi.nameShown = false;
      poi.name->object().SetActive(false);
      continue;
    }
    poi.name->SetAnchoredPosition(glm::round(box.centre));  // whole units keep the letters from trembling
    boxes_.push_back(box);
    boxed_.push_back(&poi);
  }
  map_.takenPlaces->Arrange(TakenPlaces::NamesOfPlaces, boxes_, unit);
  for (std::size_t i = 0; i < boxes_.size(); ++i) {
    boxed_[i]->nameShown = boxes_[i].shown;
    boxed_[i]->name->object().SetActive(boxes_[i].shown);
  }
}

void PoiManager::Draw(std::vector<engine::DrawItem>& items) {
  const auto* rig = map_.rig.get();
  const auto* map = map_.tiles.get();
  using enum ZoomLevelObserver::VisualLevel;
  const auto level = map_.levels->visualLevel();
  if (material_ == nullptr || rig == nullptr || (level != BlocksObject3d && level != BlocksObject2d)) return;
  const engine::Object& viewpoint = rig->viewpoint();
  const glm::quat turned = glm::angleAxis(YawOf(viewpoint), glm::vec3(0, 1, 0));
  for (auto& [id, poi] : places_) {
    if (poi.look.iconIndex < 0) continue;
    // On the flat map, things have icons of their own.
    if (level == BlocksObject2d && poi.isThing) continue;
    const glm::vec3 ground = map->PlaceOf(poi.location);
    if (glm::distance(ground, closeUp_) < clearRadius_) continue;
    const glm::vec3 place = ground + glm::vec3(0, poi.look.iconHeight, 0);
    const float alpha = CalculateAlpha(glm::distance(place, viewpoint.position()));
    if (alpha == 0) continue;
    poi.values.Set(ValueId("_Alpha"), alpha);
    const auto attitude = static_cast<masterdata::PoiAttitude>(poi.look.iconAttitude);
    const bool upright = attitude == masterdata::PoiAttitude::CameraDirection;
    engine::DrawItem& item = items.emplace_back();
    item.mesh = Quad(!upright);
    item.material = material_;
    item.own = &poi.values;
    item.place = glm::translate(glm::mat4(1), place);
    if (upright) item.place *= glm::mat4_cast(viewpoint.rotation());
    if (attitude == masterdata::PoiAttitude::GroundRotation) item.place *= glm::mat4_cast(turned);
    item.place = glm::scale(item.place, glm::vec3(poi.look.iconSize));
  }
}

}  // namespace field
