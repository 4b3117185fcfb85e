/*
 * Feeds randomly damaged tiles to the decoder and builds meshes from whatever it accepts. Each
 * accepted block becomes a plan, from which grounds, outlines, edges and props are made.
 */
#include <google/protobuf/stubs/logging.h>
#include <gtest/gtest.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <random>

#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/meshes/props.h"
#include "tests/field/meshes/plans.h"

namespace {

using namespace field;

// An infinite or NaN coordinate makes the sum non-finite, so one check covers all three. A failed
// ASSERT only leaves this function, which is why the caller asks HasFatalFailure().
void ExpectSound(const std::vector<MeshData>& meshes) {
  for (const MeshData& mesh : meshes) {
    for (const glm::vec3& v : mesh.vertices) ASSERT_TRUE(std::isfinite(v.x + v.y + v.z));
    for (std::uint32_t index : mesh.triangles) ASSERT_LT(index, mesh.vertices.size());
  }
}

// A damaged tile that passes the check must not break any mesh.
TEST(DamagedTile, NeverReachesTheMeshes) {
  spdlog::set_level(spdlog::level::err);
  const google::protobuf::LogSilencer silencer;
  const std::string sound = SquareTile(kCityTile.z, kCityTile.x, kCityTile.y).SerializeAsString();
  // The fixed seed repeats the same damage in every test run.
  std::mt19937 random(7);
  int read = 0, blocks = 0;
  for (int run = 0; run < 1000; ++run) {
    std::string bytes = sound;
    // Between 1 and 40 bytes are overwritten, and every tenth tile is also cut short, possibly to
    // nothing.
    for (int i = 0; i < 1 + run % 40; ++i) bytes[random() % bytes.size()] = static_cast<char>(random());
    if (run % 10 == 0) bytes.resize(random() % bytes.size());
    const auto tile = tiles::DecodeTile(bytes, kCityTile);
    if (!tile) continue;
    ++read;
    for (const tiles::TileBlock& block : tile->blocks) {
      ++blocks;
      const MeshPlan plan = CreatePlan(block, run % 2 == 0);
      ExpectSound(CreateGrounds(plan, true));
      ExpectSound(CreateOutlines(plan, kCityTileWidth, 2));
      ExpectSound(CreateRoundEdges(plan, kCityTileWidth, 30));
      ExpectSound(CreateInnerEdges(plan, kCityTileWidth, 5));
      ScatterProps(block.block_id, plan, {2, 1, 1, 1, 1, true});
      if (HasFatalFailure()) return;
    }
  }
  spdlog::set_level(spdlog::level::info);
  // If the decoder refused nearly everything, the mesh checks above would hardly run.
  EXPECT_GT(read, 300);
  EXPECT_GT(blocks, 50 * read);
}

}  // namespace
