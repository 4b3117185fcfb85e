#include "screens/figure/figure_stage.h"

#include "engine/canvas/image.h"
#include "engine/scene/maths.h"
#include "field/city/city_block_manager.h"
#include "field/entities/character_object_manager.h"
#include "state/game/game.h"
#include "state/game/player_work.h"

namespace screens {

using namespace field;
using ui::TouchReceiver;

namespace {

constexpr char kDouble[] = "figure on the stage";
constexpr float kFieldOfView = 40;  // as on the map
constexpr float kClearRadius = 30;  // metres around the figure in which nothing hides it

CharacterObjectController* Double() {
  const auto* characters = CharacterObjectManager::instance();
  return characters != nullptr ? characters->Get(kDouble) : nullptr;
}

}  // namespace

void FigureStage::OnCreate() {
  auto& zoom = ZoomLevelObserver::instance();
  m_VisualLevel = zoom.visualLevel();
  zoom.SetVisualLevel(ZoomLevelObserver::VisualLevel::BlocksObject3d);
  auto* figure = PlayerFigure();
  const glm::vec3 place = figure != nullptr ? figure->position() : glm::vec3(0);
  if (figure != nullptr) figure->SetDisplayMode(DisplayMode::Off);
  const auto& skin = m_Work.playerWork()->skinWork;
  CharacterObjectManager::instance()
      ->Activate(kDouble, skin != nullptr ? skin->prefabId : 0, place)
      .SetPositionAndRotation(place, engine::FromEuler({0, 180, 0}));  // the sun stands in the south
  m_Camera->TurnTo(place);
  CityBlockManager::instance()->StoreInvisible(place, kClearRadius);
}

void FigureStage::Dress(const state::SkinWork& skin) { Double()->Dress(skin.prefabId); }

void FigureStage::PlayGesture() {
  constexpr int kJump = 1;
  Double()->SetViewAppeal(kJump);
}

// The world may have been moved below the camera.
void FigureStage::OnUpdate() {
  if (const auto* figure = Double()) m_Camera->m_RootTransform->SetPosition(figure->position());
}

void FigureStage::OnDestroy() {
  ZoomLevelObserver::instance().SetVisualLevel(m_VisualLevel);
  if (auto* city = CityBlockManager::instance()) city->RestoreVisible();
  auto* characters = CharacterObjectManager::instance();
  if (characters == nullptr) return;
  characters->Release(kDouble);
  if (auto* figure = PlayerFigure()) figure->SetDisplayMode(characters->displayMode());
}

FigureStage& AddFigureStage(Screen& screen, const CloseUpPose& pose) {
  engine::Object& stage = engine::Object::Create("Stage", &screen.object());
  // The camera is there before the stage turns it.
  CloseUpCamera& camera = AddCloseUpCamera(stage, pose);
  camera.m_FieldOfView = kFieldOfView;
  FigureStage& figure = stage.Add<FigureStage>(screen.m_Game.work);
  figure.m_Camera = camera;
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
