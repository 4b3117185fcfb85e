#pragma once

#include <array>

#include "engine/scene/ref.h"

namespace field {

class AuroraManager;
class CameraBackup;
class CameraController;
class CharacterObjectManager;
class CityBlockManager;
class CityBlockNoteManager;
class CityBlockPlaceManager;
class CityBlockSpotManager;
class CityBlockVisitor;
class CriterionBoxManager;
class CrossFadeCamera;
class EffectManager;
class EnergyBallManager;
class Environment;
class KeptWalk;
class LookPointManager;
class MainCamera;
class MapLocationObserver;
class MapManager;
class MeshBuilderDirector;
class MinimumMarkObjectManager;
class NoteObjectManager;
class PaintPercentManager;
class PlaceObjectManager;
class PoiManager;
class PopupLabelManager;
class RegionBlockManager;
class SpeedChecker;
class SpotObjectManager;
class TakenPlaces;
class ThingIcons;
class ThingNames;
class TileBlockManager;
class TreasureBoxEffectManager;
class TreasureBoxObjectManager;
class WalkPicture;
class WorldGround;
class ZoomLevelObserver;

// The managers of the map, one of each. The map's scene fills them in, and everything that works with the map
// gets this struct in its constructor. All of them are null while that scene isn't loaded.
struct Map {
  // -- Where things are, and what is loaded
  engine::Ref<MapLocationObserver> centre;
  engine::Ref<ZoomLevelObserver> levels;
  engine::Ref<MapManager> tiles;
  engine::Ref<TileBlockManager> drawnMap;
  engine::Ref<MeshBuilderDirector> builders;

  // -- The view
  engine::Ref<CameraController> rig;
  engine::Ref<MainCamera> mainCamera;
  engine::Ref<CameraBackup> cameraBackup;
  engine::Ref<CrossFadeCamera> crossFade;
  engine::Ref<Environment> environment;
  engine::Ref<WorldGround> ground;

  // -- Blocks, and the player on them
  engine::Ref<CityBlockManager> city;
  engine::Ref<CharacterObjectManager> characters;
  engine::Ref<CityBlockVisitor> visitor;
  engine::Ref<KeptWalk> keptWalk;
  engine::Ref<SpeedChecker> speed;

  // -- The regions shown when zoomed out, from the finest to the coarsest
  std::array<engine::Ref<RegionBlockManager>, 4> regions;
  engine::Ref<WalkPicture> walkPicture;

  // -- Things on the tiles, and the managers that show them
  engine::Ref<CityBlockSpotManager> spots;
  engine::Ref<CityBlockNoteManager> notes;
  engine::Ref<CityBlockPlaceManager> places;
  engine::Ref<CriterionBoxManager> hiddenBoxes;
  engine::Ref<SpotObjectManager> spotObjects;
  engine::Ref<NoteObjectManager> noteObjects;
  engine::Ref<PlaceObjectManager> placeObjects;
  engine::Ref<TreasureBoxObjectManager> boxObjects;
  engine::Ref<MinimumMarkObjectManager> marks;
  engine::Ref<ThingIcons> icons;
  engine::Ref<LookPointManager> lookPoints;

  // -- Names
  engine::Ref<ThingNames> thingNames;
  engine::Ref<PaintPercentManager> regionNames;
  engine::Ref<PoiManager> placeNames;
  engine::Ref<TakenPlaces> takenPlaces;

  // -- Effects
  engine::Ref<EffectManager> effects;
  engine::Ref<AuroraManager> auroras;
  engine::Ref<EnergyBallManager> energyBalls;
  engine::Ref<PopupLabelManager> numbers;
  engine::Ref<TreasureBoxEffectManager> boxEffects;
};

}  // namespace field
