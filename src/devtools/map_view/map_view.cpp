#include "devtools/map_view/map_view.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <glm/gtx/norm.hpp>

#include "devtools/menu/plate.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/catalogue.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_controller.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "masterdata/store/database.h"
#include "ui/dialogs/client_text.h"
#include "ui/roots/layers.h"

namespace devtools {

using namespace engine;
using namespace field;

namespace {

constexpr int kBelowTheMenu = 64, kOnTheMap = -1;
constexpr std::size_t kMostLabels = 40;
constexpr float kLeastLevel = 16;  // zoom level of the map; below it, the labels don't fit

std::string StateOf(const CityBlock& block) {
  constexpr std::pair<CityBlock::BlockFlag, const char*> kFlags[] = {
      {CityBlock::Connecting, "asks"},   {CityBlock::Initialized, "known"},
      {CityBlock::Visited, "visited"},   {CityBlock::Painted, "painted"},
      {CityBlock::Harvest, "ripe"},      {CityBlock::Selected, "selected"},
      {CityBlock::RemoteMode, "remote"}, {CityBlock::RemoteTapEnabled, "reachable"}};
  std::string words;
  for (const auto& [flag, word] : kFlags) {
    if (block.Has(flag)) words += (words.empty() ? "" : " ") + std::string(word);
  }
  if (block.debugDateTime != 0) words += fmt::format("\n{:%T}", fmt::localtime(block.debugDateTime));
  return words;
}

}  // namespace

std::string MapView::Figures() {
  const auto* map = map_.tiles.get();
  const auto* rig = map_.rig.get();
  const auto* city = map_.city.get();
  if (map == nullptr || rig == nullptr || city == nullptr) return "No map";
  const GeoPoint place = map->LocationAt(rig->root().position());
  const glm::vec2 angle = rig->turning().GetPivotAngle();
  std::string words = fmt::format(
      "map level {:.2f}, zoom {} of {}, distance {:.0f}, pitch {:.0f}, yaw {:.0f}\n"
      "looks at {:.6f}, {:.6f}; {} blocks\n",
      map->displayMapLevel(), rig->zoom().zoomLevelIndex(), rig->zoom().maxZoomLevelIndex(),
      -rig->zoom().amountZ(), angle.x, angle.y, place.latitude, place.longitude, city->loadedCount());
  const auto* character = field::PlayerFigure(map_);
  if (character == nullptr) return words;
  const glm::vec3 at = character->position();
  constexpr float kCalm = .001f;
  pace_.q(0, 0) = kCalm;
  pace_.y[0] = character->speedKPH();
  pace_.Update();
  return words + fmt::format("player at {:.1f}, {:.1f}, {:.1f} km/h", at.x, at.z, pace_.x[0]);
}

void MapView::OnLateUpdate() {
  m_Figures->object().parent()->SetActive(showsFigures);
  if (showsFigures) m_Figures->SetText(Figures());
  m_Labels->SetActive(showsBlockIds || showsBlockStates);
  if (m_Labels->activeSelf()) ShowBlocks();
}

Text& MapView::Label(std::size_t index) {
  while (m_Labels->children().size() <= index) {
    Text& text = AddPlate(*m_Labels, "Label", TextAnchor::MiddleCenter);
    text.SetWrap(false);
    SheetOf(text).SetAnchors({0, 0});
  }
  return *m_Labels->children()[index]->GetInChildren<Text>(true);
}

std::string MapView::WordsFor(const CityBlock& block) const {
  std::string words;
  const auto add = [&](const std::string& line) {
    words += (words.empty() || line.empty() ? "" : "\n") + line;
  };
  if (showsBlockIds) {
    add(block.uniqId());
    for (const int id : block.attributes()) {
      if (const std::string name = tables_.GetDebugBlockAttributeName(id); !name.empty())
        add(ui::ClientText(name));
    }
  }
  if (showsBlockStates) add(StateOf(block));
  return words;
}

void MapView::ShowBlocks() {
  std::vector<const CityBlock*> blocks;
  const auto* rig = map_.rig.get();
  const auto* city = map_.city.get();
  const Camera* camera = Camera::Main();
  const bool isNear = rig != nullptr && map_.tiles->displayMapLevel() > kLeastLevel;
  if (isNear && city != nullptr && camera != nullptr)
    city->ForEachBlock([&](const CityBlock& block) { blocks.push_back(&block); });
  const std::size_t count = std::min(blocks.size(), kMostLabels);
  std::ranges::partial_sort(
      blocks, blocks.begin() + static_cast<std::ptrdiff_t>(count), {},
      [&](const CityBlock* block) { return glm::distance2(block->position(), rig->root().position()); });
  const float scale = m_Labels->Get<Canvas>()->scaleFactor();
  for (std::size_t i = 0; i < count; ++i) {
    const glm::vec3 at = camera->WorldToScreen(map_.tiles->PlaceOf(blocks[i]->location()));
    Text& label = Label(i);
    SheetOf(label).object().SetActive(at.z > 0);
    label.SetText(WordsFor(*blocks[i]));
    SheetOf(label).SetSizeDelta({label.preferredWidth() + 8, label.preferredHeight()});
    SheetOf(label).SetAnchoredPosition(glm::vec2(at) / scale);
  }
  for (std::size_t i = count; i < m_Labels->children().size(); ++i) m_Labels->children()[i]->SetActive(false);
}

MapView& CreateMapView(const field::Map& map, const masterdata::Database& tables) {
  Object& root = Instantiate("MapView", nullptr, [&](Object& object) {
    ui::AddScreenCanvas(object, kBelowTheMenu);
    MapView& view = object.Add<MapView>(map, tables);
    Object& labels = Object::Create("Labels", &object);
    RectOf(labels).Fill();
    Canvas& canvas = labels.Add<Canvas>();
    canvas.hasOwnOrder = true;
    canvas.order = kOnTheMap;
    view.m_Labels = labels;
    Text& text = AddPlate(object, "Figures");
    SheetOf(text).SetPivot({0, 1});
    SheetOf(text).Place({0, 1}, {0, -84}, {ui::kScreenSize.x, 66});
    view.m_Figures = text;
    Object& wires = Object::Create("Wires", &object);
    wires.SetActive(false);
    view.m_Wires = wires.Add<VolumeWires>();
  });
  root.KeepAlive();
  return *root.Get<MapView>();
}

}  // namespace devtools
