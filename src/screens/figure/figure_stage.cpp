#include "screens/figure/figure_stage.h"

#include "engine/canvas/image.h"
#include "engine/scene/maths.h"
#include "field/city/city_block_manager.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "tiles/convert.h"

namespace screens {

using namespace field;
using ui::TouchReceiver;

namespace {

constexpr char kDouble[] = "figure on the stage";
constexpr float kFieldOfView = 40;  // the same as on the map
constexpr float kWidest = 12;       // how far a building behind the camera may reach into its view

}  // namespace

CharacterObjectController* FigureStage::Double() const {
  return map_.characters ? map_.characters->Get(kDouble) : nullptr;
}

void FigureStage::OnCreate() {
  auto* figure = PlayerFigure(map_);
  const glm::vec3 place = figure != nullptr ? figure->position() : glm::vec3(0);
  map_.tiles->ShowStreet(tiles::Convert::WorldPositionToLocation(map_.centre->centerLocation(), place));
  if (figure != nullptr) figure->SetDisplayMode(DisplayMode::Off);
  const auto& skin = work_.playerWork()->skinWork;
  map_.characters->Activate(kDouble, skin != nullptr ? skin->prefabId : 0, place)
      .SetPositionAndRotation(place, engine::FromEuler({0, 180, 0}));  // looks south, towards the sun
  m_Camera->TurnTo(place);
  map_.city->StoreInvisible(place, m_Distance + kWidest);
}

void FigureStage::Dress(const state::SkinWork& skin) { Double()->Dress(skin.prefabId); }

void FigureStage::PlayGesture() {
  constexpr int kJump = 1;
  Double()->SetViewAppeal(kJump);
}

// Keeps the camera at the character, because the coordinates of the world may have been shifted.
void FigureStage::OnUpdate() {
  if (const auto* figure = Double()) m_Camera->m_RootTransform->SetPosition(figure->position());
}

void FigureStage::OnDestroy() {
  if (map_.tiles) map_.tiles->ShowStreet(std::nullopt);
  if (map_.city) map_.city->RestoreVisible();
  auto* characters = map_.characters.get();
  if (characters == nullptr) return;
  characters->Release(kDouble);
  if (auto* figure = PlayerFigure(map_)) figure->SetDisplayMode(characters->displayMode());
}

FigureStage& AddFigureStage(Screen& screen, const CloseUpPose& pose) {
  engine::Object& stage = engine::Object::Create("Stage", &screen.object());
  // Adds the camera first, because the stage turns it when it is created.
  CloseUpCamera& camera = AddCloseUpCamera(stage, screen.map, pose);
  camera.m_FieldOfView = kFieldOfView;
  FigureStage& figure = stage.Add<FigureStage>(screen.map, screen.game.work);
  figure.m_Camera = camera;
  figure.m_Distance = pose.distance;
  return figure;
}

TouchReceiver& AddFigureTouch(engine::Object& room, FigureStage& stage) {
  engine::Object& touch = engine::Object::Create("FigureTouch", &room);
  engine::RectOf(touch).Fill();
  touch.Add<engine::GraphicCast>();
  auto& receiver = touch.Add<TouchReceiver>();
  receiver.onDrag.AddFixed([&stage](engine::Object&, const engine::PointerEvent& drag) {
    stage.m_Camera->OnDragToPivotRotation(drag);
  });
  return receiver;
}

}  // namespace screens
