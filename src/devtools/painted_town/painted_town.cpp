#include "devtools/painted_town/painted_town.h"

#include <cmath>
#include <stdexcept>

#include "engine/scene/maths.h"
#include "field/blocks/block_resource_manager.h"
#include "field/blocks/mesh_builder_director.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/blocks.h"
#include "server/town/town.h"
#include "tiles/constants.h"
#include "tiles/convert.h"
#include "tiles/decode_tile.h"

namespace devtools {

using namespace field;
using engine::Object;

namespace {

constexpr int kZoom = 15;
constexpr float kTileWidth = tiles::Constants::GameBaseSize * 2;
constexpr int kFixtures = 12;  // number of block designs in use: together, they have every ground pattern
const engine::GeoPoint kMiddle{34.5960, 133.7716};

}  // namespace

PaintedTown::PaintedTown(const View& view)
    : view_(view), camera_(&Object::Create("eye", &root_).Add<engine::Camera>()) {
  camera_->isMain = true;
  camera_->background = {.93f, .92f, .88f, 1};
  camera_->farPlane = 10000;
  Object::Create("resources", &root_).Add<BlockResourceManager>();
  map_.builders = Object::Create("director", &root_).Add<MeshBuilderDirector>();
  tables_.LoadLocal();
  tables_.LoadMasterData();

  town::Town town;
  const glm::ivec3 middle = tiles::TileAt(kMiddle, kZoom);
  // These tiles fill every view. The game doesn't hold more than it shows, either.
  for (int x = -1; x <= 1; ++x) {
    for (int y = -1; y <= 1; ++y) {
      const glm::ivec3 coord(middle.x + x, middle.y + y, kZoom);
      const auto tile = town.Tile(kZoom, coord.x, coord.y);
      if (tile) AddTile(coord, tiles::DecodeTile(tile->SerializeAsString(), coord));
    }
  }
  Paint();
}

PaintedTown::~PaintedTown() { engine::DestroyNow(root_); }

void PaintedTown::AddTile(const glm::ivec3& coord, std::shared_ptr<const tiles::TileData> tile) {
  if (tile == nullptr) throw std::runtime_error("the town has a broken tile");
  const glm::ivec3 middle = tiles::TileAt(kMiddle, kZoom);
  Object& parent = Object::Create("tile", &root_);
  parent.SetPosition(glm::vec3(coord.x - middle.x, 0, middle.y - coord.y) * kTileWidth);
  for (const tiles::TileBlock& shape : tile->blocks) {
    auto& block = blocks_[shape.block_id];
    if (block == nullptr) block = std::make_unique<CityBlock>(map_, shape);
    auto& builder = Object::Create("block", &parent).Add<CityBlockBuilder>(map_, tables_);
    const std::shared_ptr<const tiles::TileBlock> shared(tile, &shape);
    builder.Initialize(shared, nullptr, kTileWidth, coord,
                       [&block = *block](CityBlockBuilder& built) { block.SetUpBuilder(built); });
    builder.Build();
    block->AddBuilder(coord, builder);
    pieces_.push_back({shared, coord, &builder, 0});
  }
}

void PaintedTown::Paint() {
  std::map<std::string, int> patterns;
  for (const auto& [id, block] : blocks_) {
    const int number = static_cast<int>(patterns.size()) * 7 % kFixtures + 1;
    const auto fixture = tables_.GetBlockFixtures(number);
    if (fixture == nullptr) throw std::runtime_error("the master data lack the looks of blocks");
    patterns[id] = fixture->texturePattern;
    block->SetGroundAndPropParameters(fixture->texturePattern, view_.props ? fixture->yeildPropsPrefabId : 0,
                                      false, true);
  }
  for (Piece& piece : pieces_) piece.pattern = patterns.at(piece.shape->block_id);
}

bool PaintedTown::isBuilding() const { return map_.builders->isBusy(); }

void PaintedTown::FinishProps() {
  while (isBuilding()) engine::Engine::Current().Step(0);
}

void PaintedTown::Advance() {
  const float t = static_cast<float>(frame_++) / 100;
  const glm::quat looks = engine::FromEuler({view_.pitch, 15 * std::sin(t), 0});
  const glm::vec3 at = glm::vec3(std::sin(t), 0, std::cos(t)) * view_.distance * .1f;
  camera_->object().SetPosition(at - looks * glm::vec3(0, 0, view_.distance));
  camera_->object().SetRotation(looks);
  CityBlockUpdateParameters frame;
  frame.deltaTime = 1 / 30.f;
  for (const auto& [id, block] : blocks_) block->UpdateRenderer(frame);
}

std::vector<PaintedTown::Piece> PaintedTown::InSight() const {
  std::vector<Piece> seen;
  for (const Piece& piece : pieces_) {
    const MeshPlan& plan = *piece.builder->plan();
    const glm::vec3 at = piece.builder->object().position();
    if (camera_->Sees({at + glm::vec3(plan.minVertex.x, 0, plan.minVertex.y),
                       at + glm::vec3(plan.maxVertex.x, 0, plan.maxVertex.y)})) {
      seen.push_back(piece);
    }
  }
  return seen;
}

}  // namespace devtools
