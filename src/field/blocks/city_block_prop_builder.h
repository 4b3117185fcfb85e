#pragma once

#include <memory>
#include <string>
#include <vector>

#include "field/blocks/city_block_renderers.h"
#include "field/queues/build_queue.h"

namespace masterdata {
class Database;
}

namespace field {

struct Map;

// Builds the props on one tile's part of a block. They shoot up when the block is painted, and shrink away
// before others replace them:
//
//   empty ── Startup ──► build waits ──► Open ──► Settle ──► idle ── Startup ──► Close ──► build waits …
//
// If a visit brings the same props again, they only hop: idle ──► Hop ──► Settle.
// Owned by the block's builder.
class CityBlockPropBuilder : public engine::Tracked, public IBuilder {
 public:
  // Props are visible only while all of these flags are set.
  enum VisibleFlag { Activation = 1, CloseUp = 2, ZoomLevel = 4, All = 7 };

  CityBlockPropBuilder(const Map& map, const engine::Object& parent, const masterdata::Database& tables)
      : map_(map), parent_(parent), tables_(tables) {}
  ~CityBlockPropBuilder() override { RemoveBuild(); }

  // Positions of other things on the tile, relative to its centre. Props keep a distance from them.
  using Things = std::shared_ptr<const std::vector<glm::vec3>>;
  void SetThings(Things things) { things_ = std::move(things); }

  // Replaces the props, unless they are the same. A `prefabId` of 0 removes them. With `instant`, they appear
  // at full size in one step, unless the block was tapped.
  void Startup(int prefabId, const std::string& blockId, std::shared_ptr<const MeshPlan> plan, bool tap,
               bool instant);
  std::size_t Build() override;
  void UpdateRenderer(const CityBlockUpdateParameters& frame);
  void SetVisible(VisibleFlag flag, bool value);
  void RemoveBuild();
  void DestroyMeshes() { renderers_.clear(); }

 private:
  enum class Phase { None, Close, Open, Hop, Settle };

  void Clear();
  void AddBuild();
  void SetScale(float height);
  bool isVisible() const { return conditions_ == All; }

  const Map& map_;
  const engine::Object& parent_;
  const masterdata::Database& tables_;
  std::vector<std::unique_ptr<BlockRenderer>> renderers_;  // the props, and their shadows
  int conditions_ = CloseUp | ZoomLevel;
  bool isReplaced_ = false;  // new props are built once the old ones have shrunk away
  float ratio_ = 0;
  Phase phase_ = Phase::None, nextPhase_ = Phase::None;
  int prefabId_ = 0;
  std::string blockId_;
  std::shared_ptr<const MeshPlan> plan_;
  Things things_;
};

}  // namespace field
