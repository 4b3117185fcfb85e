#include "field/labels/poi_manager.h"

#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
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
#include "ui/widgets/letter_spacing.h"
#include "ui/widgets/text_outline.h"

namespace field {

using engine::ValueId;

namespace {

constexpr float kNear = 400, kReach = 600;  // units of the world
constexpr int kQueue = 2600;                // after everything solid
constexpr float kGlyphPixels = 3;           // for a unit of the world
// Pixels of a letter, on a screen of so many rows; with fewer than the last, nobody reads it on any.
constexpr float kLargest = 26, kSmallest = 12, kRows = 960, kUnreadable = 9;
constexpr float kBright = .8f, kDark = .4f;  // light in which names have their own colour, and are palest
constexpr glm::vec4 kLightRim(1, .99f, .96f, .85f), kDarkRim(.1f, .14f, .27f, .85f);
constexpr float kBefore = 7;  // names lie before their places, so far from the middle

constexpr char kVertex[] = R"(
in float _Alpha;
in vec4 _UVSelect;
out vec2 at;
out float alpha;
void main() { at = uv * 0.5 + _UVSelect.xy; alpha = _Alpha; Project(position); }
)";
constexpr char kFragment[] = R"(
uniform sampler2D _MainTex;
in vec2 at;
in float alpha;
void main() { vec4 picture = texture(_MainTex, at); pixel = vec4(picture.rgb, picture.a * alpha); }
)";

// Two units wide. Upright it faces south, flat it faces up.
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
  if (auto* city = m_Map.city.get()) {
    city->onTileApplied.Add(*this,
                            [this](const auto& tile, const glm::ivec3& coord) { Create(tile, coord); });
    city->onTileDestroyed.Add(*this, [this](const glm::ivec3& coord) { Destroy(coord); });
    city->onCloseUp.Add(*this, [this](const glm::vec3& place, float radius, const std::string&) {
      m_CloseUp = place;
      m_ClearRadius = radius;
    });
  }
  engine::Object& names = engine::Object::Create("PoiNames", &object());
  names.SetLayer(kOverlayLayer);
  engine::Canvas& canvas = names.Add<engine::Canvas>();
  canvas.SetSpace(engine::Canvas::Space::Field);
  canvas.glyphPixelsPerUnit = kGlyphPixels;
  m_Names = names;
  std::make_shared<network::services::PoiIcons>()->Request(
      framework::WhileAlive(*this, [this](const std::shared_ptr<engine::Texture>& picture) {
        if (picture == nullptr) return;
        m_Material = std::make_shared<engine::Material>();
        m_Material->shader = "Poi";
        m_Material->queue = kQueue;
        m_Material->values.Set(ValueId("_MainTex"), picture);
      }));
}

void PoiManager::OnEnable() {
  m_Drawing = engine::AddDrawSource(
      [this](const engine::Camera&, std::vector<engine::DrawItem>& items) { Draw(items); });
}

// ---- Places

void PoiManager::Create(const tiles::TileData& tile, const glm::ivec3& tileCoord) {
  std::vector<Id>& ids = m_Tiles[tiles::CalcTileID(tileCoord)];
  for (const tiles::Place& place : tile.places) {
    const auto look = m_Tables.GetBlockPoi(place.type_id);
    if (!look || (look->iconIndex < 0 && place.name.empty())) continue;
    const Id id(place.point.latitude, place.point.longitude);
    ids.push_back(id);
    Work& work = m_WorkDictionary[id];
    if (work.referenceCounter++ > 0) continue;
    work.location = place.point;
    work.look = *look;
    work.values.Set(ValueId("_UVSelect"),
                    glm::vec4(look->iconIndex % 2 * .5f, .5f - look->iconIndex / 2 * .5f, 0, 0));
    if (!place.name.empty()) AddName(work, place.name);
  }
}

void PoiManager::Destroy(const glm::ivec3& tileCoord) {
  for (const Id& id : std::exchange(m_Tiles[tiles::CalcTileID(tileCoord)], {})) {
    const auto work = m_WorkDictionary.find(id);
    if (--work->second.referenceCounter > 0) continue;
    if (work->second.name) engine::Destroy(work->second.name->object());
    m_WorkDictionary.erase(work);
  }
  m_Tiles.erase(tiles::CalcTileID(tileCoord));
}

void PoiManager::AddName(Work& work, const std::string& name) {
  engine::Object& object = engine::Object::Create("PoiName", m_Names.get());
  object.SetLayer(kOverlayLayer);
  engine::Text& text = object.Add<engine::Text>();
  text.SetText(name);
  text.SetFontSize(work.look.textSize);
  text.SetWrap(false);
  text.SetAnchor(engine::TextAnchor::MiddleCenter);
  text.SetTakesHits(false);
  object.Add<ui::TextLetterSpacing>().SetSpacing(work.look.textSpacing);
  object.Add<ui::TextOutline>();
  object.SetActive(false);
  work.name = text;
  SetColour(work);
}

void PoiManager::SetColour(const Work& work) {
  const engine::Colour colour = engine::ParseColour(work.look.textColor).value_or(engine::Colour(0));
  work.name->SetColour(glm::mix(colour, engine::Colour(1, 1, 1, colour.a), m_Paleness * .8f));
  work.name->object().Get<ui::TextOutline>()->SetColour(glm::mix(kLightRim, kDarkRim, m_Paleness));
}

void PoiManager::SetEnvironmentColor(const glm::vec4& light) {
  const float paleness = std::clamp((kBright - light.r) / (kBright - kDark), 0.f, 1.f);
  if (std::exchange(m_Paleness, paleness) == paleness) return;
  for (const auto& [id, work] : m_WorkDictionary) {
    if (work.name) SetColour(work);
  }
}

// ---- Each frame

void PoiManager::OnLateUpdate() { UpdateNames(); }

void PoiManager::UpdateNames() {
  const auto* rig = m_Map.rig.get();
  const engine::Camera* camera = engine::Camera::Main();
  if (rig == nullptr || camera == nullptr) return;
  const glm::vec3 eye = rig->viewpoint().position();
  const float yaw = YawOf(rig->viewpoint());
  const glm::quat flat = glm::angleAxis(glm::half_pi<float>(), glm::vec3(1, 0, 0));
  const glm::quat turned = glm::angleAxis(yaw, glm::vec3(0, 1, 0)) * flat;
  const float pixels = engine::Screen::size().y / (2 * std::tan(glm::radians(camera->fieldOfView / 2)));
  const float row = static_cast<float>(engine::Screen::size().y) / kRows;
  const float largest = kLargest * row, smallest = std::max(kSmallest * row, kUnreadable);
  const auto* map = m_Map.tiles.get();
  m_Boxes.clear();
  m_Boxed.clear();
  for (auto& [id, work] : m_WorkDictionary) {
    if (!work.name) continue;
    engine::Object& object = work.name->object();
    const glm::vec3 place = map->PlaceOf(work.location), way = place - eye;
    const glm::vec3 at = camera->WorldToScreen(place);
    const bool near = m_Visible && way.x * way.x + way.z * way.z <= kReach * kReach && at.z > 0;
    if (!near || map->scaling().total < 1) {
      work.nameShown = false;
      object.SetActive(false);
      continue;
    }
    const float natural = pixels / at.z * work.look.textSize, unit = std::min(natural, largest);
    const float size = unit / natural;
    const glm::quat& rotation = work.look.textFix ? flat : turned;
    object.SetPosition(place - rotation * glm::vec3(0, kBefore + size * work.look.textSize / 2, 0));
    object.SetRotation(rotation);
    object.SetLocalScale(glm::vec3(size));
    const float steep = -way.y / glm::length(way);
    if (steep * unit < smallest) {
      work.nameShown = false;
      object.SetActive(false);
      continue;
    }
    const float letters = work.name->preferredWidth() / work.look.textSize;
    m_Boxes.push_back({camera->WorldToScreen(object.position()), glm::vec2(letters, steep) * unit,
                       -at.z * .01f, work.nameShown});
    m_Boxed.push_back(&work);
  }
  m_Map.takenPlaces->Arrange(TakenPlaces::NamesOfPlaces, m_Boxes);
  for (std::size_t i = 0; i < m_Boxes.size(); ++i) {
    m_Boxed[i]->nameShown = m_Boxes[i].shown;
    m_Boxed[i]->name->object().SetActive(m_Boxes[i].shown);
  }
}

void PoiManager::Draw(std::vector<engine::DrawItem>& items) {
  const auto* rig = m_Map.rig.get();
  const auto* map = m_Map.tiles.get();
  // On the flat map, places have icons of their own.
  const bool isStreet = m_Map.levels->visualLevel() == ZoomLevelObserver::VisualLevel::BlocksObject3d;
  if (m_Material == nullptr || !m_Visible || rig == nullptr || !isStreet) return;
  const engine::Object& viewpoint = rig->viewpoint();
  const glm::quat turned = glm::angleAxis(YawOf(viewpoint), glm::vec3(0, 1, 0));
  for (auto& [id, work] : m_WorkDictionary) {
    if (work.look.iconIndex < 0) continue;
    const glm::vec3 ground = map->PlaceOf(work.location);
    if (glm::distance(ground, m_CloseUp) < m_ClearRadius) continue;
    const glm::vec3 place = ground + glm::vec3(0, work.look.iconHeight, 0);
    const float alpha = CalculateAlpha(glm::distance(place, viewpoint.position()));
    if (alpha == 0) continue;
    work.values.Set(ValueId("_Alpha"), alpha);
    const auto attitude = static_cast<masterdata::PoiAttitude>(work.look.iconAttitude);
    const bool upright = attitude == masterdata::PoiAttitude::CameraDirection;
    engine::DrawItem& item = items.emplace_back();
    item.mesh = Quad(!upright);
    item.material = m_Material;
    item.own = &work.values;
    item.place = glm::translate(glm::mat4(1), place);
    if (upright) item.place *= glm::mat4_cast(viewpoint.rotation());
    if (attitude == masterdata::PoiAttitude::GroundRotation) item.place *= glm::mat4_cast(turned);
    item.place = glm::scale(item.place, glm::vec3(work.look.iconSize));
  }
}

}  // namespace field
