#pragma once

#include <ctime>
#include <functional>
#include <string>
#include <vector>

#include "field/blocks/city_block_builder.h"
#include "masterdata/store/table.h"
#include "tiles/tile_map.h"

namespace masterdata {
struct BlockFixtures;
}

namespace field {

struct Map;

// Keeps what the client knows about a city block, the smallest area of the map: its place, its state on the
// server, and the gestures on it. Owned by the CityBlockManager as long as a loaded tile contains a part of
// the block. Each of these tiles has a builder that draws its part and shows the block's state.
class CityBlock {
 public:
  using Location = engine::GeoPoint;

  enum BlockFlag {
    None = 0,
    LongTapEnabled = 2,  // a long press may begin here
    LongTapCheck = 4,    // a long press is being timed
    LongTapMode = 8,     // the press was long enough, and its release is no click
    Connecting = 16,     // a request about the block is under way
    Initialized = 32,    // the block's state has arrived from the server
    Visited = 64,
    Painted = 128,
    Harvest = 256,   // the block can be harvested now
    Selected = 512,  // the block can be acted on, and has an overlay
    RemoteMode = 1024,
    RemoteTapEnabled = 2048,  // the block has a painted neighbour or linked block
    Marked = 4096,            // one of the last unpainted blocks of its section
  };

  CityBlock(const Map& map, const tiles::TileBlock& block);
  ~CityBlock();
  CityBlock(const CityBlock&) = delete;
  CityBlock& operator=(const CityBlock&) = delete;

  // -- What it is
  const std::string& uniqId() const { return uniqId_; }
  const std::string& sectionBlockId() const { return sectionBlockId_; }
  const std::vector<std::string>& linkCityBlockIds() const { return linkCityBlockIds_; }
  const std::vector<std::int32_t>& attributes() const { return attributes_; }  // only for developers
  const std::vector<std::string>& neighboringCityBlockIds() const { return neighboringCityBlockIds_; }
  const Location& location() const { return location_; }
  const glm::vec3& position() const { return position_; }
  void ForcePositionUpdate();  // must be called when the game centre has moved

  // -- Its tiles
  using Builders = tiles::TileMap<engine::Ref<CityBlockBuilder>>;
  const Builders& builders() const { return builders_; }
  bool HasBuilder(const glm::ivec3& tileCoord) const { return builders_.contains(tileCoord); }
  void AddBuilder(const glm::ivec3& tileCoord, CityBlockBuilder& builder);  // ignored if the tile has one
  engine::Ref<CityBlockBuilder> RemoveBuilder(const glm::ivec3& tileCoord);
  // Connects a builder whose meshes have just been built: sets its look, and listens to its taps.
  void SetUpBuilder(CityBlockBuilder& builder);

  // -- State
  bool Has(int flags) const { return (flags_ & flags) == flags; }
  void SetFlag(BlockFlag flag, bool on) { flags_ = on ? flags_ | flag : flags_ & ~flag; }
  void SetFlags(bool visited, bool painted, bool harvest, bool longTapEnabled);
  bool initialized() const { return Has(Initialized); }
  bool visited() const { return Has(Visited); }
  bool painted() const { return Has(Painted); }
  bool selected() const { return Has(Selected); }
  bool isHarvestable() const { return Has(Harvest); }
  bool connecting() const { return Has(Connecting); }
  void SetConnecting(bool on) { SetFlag(Connecting, on); }
  bool remoteTapEnabled() const { return Has(RemoteTapEnabled); }
  void SetRemoteTapEnabled(bool on) { SetFlag(RemoteTapEnabled, on); }
  bool canCommunicate() const { return initialized() && !connecting(); }
  // Whether a tap on the block has an effect, and whether the server has to be informed of the tap.
  bool isTapTarget() const;
  bool isTappableOnServer() const { return !isHarvestable() && !selected() && isTapTarget(); }

  const masterdata::RowRef<masterdata::BlockFixtures>& GetFixture() const { return blockFixtures_; }
  void SetFixture(masterdata::RowRef<masterdata::BlockFixtures> fixture) {
    blockFixtures_ = std::move(fixture);
  }

  std::time_t debugDateTime = 0;  // when the last state arrived, for developers

  struct Cost {
    int walkingPoints = 0;
    std::int64_t walkStone = 0;
  };
  Cost remoteRequired;  // price of painting from afar, as last quoted by the server

  // -- What it shows
  void SetGroundAndPropParameters(int groundKind, int propId, bool tap, bool instant);
  void SetSelected(bool selected, bool blinks, const glm::vec4& color);
  void SetRemoteModeParameters(bool value);
  void SetEdgeParameters(CityBlockBuilder::EdgeMode value);
  void SetEnvironmentParameters(const glm::vec4& color);
  void SetVisibleInCloseUp(bool value);
  // Play the effects of a block that has just been painted: petals where the paint begins to spread, and the
  // balls of light that the player earns.
  void PlayPaint();
  void PutEnergyBall(EnergyBallManager::Kind kind);
  void SetBoundaryParameters();
  // Called once a frame.
  void UpdateRenderer(const CityBlockUpdateParameters& frame);

  // -- Taps
  using OnPointer = std::function<void(const std::string& blockId, const glm::vec3& worldPosition)>;
  OnPointer onPointerClick, onPointerLongClick;
  glm::vec3 clickedPosition{0};  // where the paint ring starts
  glm::vec3 popupPosition{0};    // where numbers about the block appear

  // -- Geometry, in the world
  bool IsInMesh(const glm::vec3& position) const;
  // Returns the point itself if it is in the block, otherwise the nearest point on the block's border.
  glm::vec3 GetPositionCloseToTapped(const glm::vec3& tappedPosition) const;
  // Returns a random point of the block near `position`. If `position` is outside the block, returns the
  // block's point nearest to it.
  glm::vec3 GetRandomPosition(const glm::vec3& position) const;

 private:
  glm::vec3 GetPositionWithin(const glm::vec3& position) const;
  template <class F>
  void ForEachBuilder(F&& call) const {
    for (const auto& [tile, builder] : builders_) {
      if (builder) call(*builder);
    }
  }
  void UpdateColliderEnabled();
  void OnPointerDown(const engine::PointerEvent& event);
  void OnPointerUp(const engine::PointerEvent& event);
  void OnPointerClick(const engine::PointerEvent& event);

  const Map& map_;
  std::string uniqId_, sectionBlockId_;
  int flags_ = None;
  masterdata::RowRef<masterdata::BlockFixtures> blockFixtures_;  // null while unpainted
  int groundKind_ = 0, propId_ = 0;
  CityBlockBuilder::EdgeMode edgeMode_ = CityBlockBuilder::EdgeMode::None;
  bool blinks_ = false;
  glm::vec4 selectedColor_{1};
  double pressTime_ = 0;
  std::vector<std::string> linkCityBlockIds_, neighboringCityBlockIds_;
  std::vector<std::int32_t> attributes_;
  Location location_;
  glm::vec3 position_{0};
  Builders builders_;
};

}  // namespace field
