// Measures the conversion of a dense city tile from the server's bytes to the arrays of its meshes, on one
// thread: 477 blocks with 14,000 vertices, each with ground and outline. Also measures the props of one large
// block of rough ground.
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdio>
#include <string>

#include "field/meshes/edge_mesh.h"
#include "field/meshes/ground_mesh.h"
#include "field/meshes/props.h"
#include "tiles/decode_tile.h"
#include "tiles/schema/map-blocks.pb.h"

namespace {

using namespace field;

constexpr glm::ivec3 kTile{28884, 12603, 15};
constexpr int kBlocks = 477, kVertices = 14'000;

// Adds an uneven round polygon whose last vertex repeats the first.
void AddPolygon(mapgeo::TileBlock& block, float x, float y, float radius, int vertices) {
  mapgeo::TilePolygon& polygon = *block.add_polygons();
  for (int i = 0; i < vertices; ++i) {
    const float angle = 2 * float(M_PI) * (i % (vertices - 1)) / (vertices - 1);
    const float r = radius * (.9f + .1f * std::cos(5 * angle));
    mapgeo::PointAndFlag& vertex = *polygon.add_vertices();
    vertex.set_x(x + r * std::cos(angle));
    vertex.set_y(y + r * std::sin(angle));
  }
  polygon.add_segments(vertices);
  for (int i = 1; i + 1 < vertices - 1; ++i) {
    for (int index : {0, i + 1, i}) polygon.add_indices(index);
  }
  polygon.mutable_min()->set_x(x - radius);
  polygon.mutable_min()->set_y(y - radius);
  polygon.mutable_max()->set_x(x + radius);
  polygon.mutable_max()->set_y(y + radius);
}

std::string CityTile() {
  mapgeo::TileData tile;
  for (int i = 0; i < kBlocks; ++i) {
    const auto id = [](int block) { return "13104-0123-" + std::to_string(100'000 + block); };
    mapgeo::TileBlock& block = *tile.add_blocks();
    block.set_block_id(id(i));
    block.set_name("Town|" + std::to_string(i));
    block.set_lv2_parent_block_id("13104-0123");
    block.set_lv3_parent_block_id("13104");
    block.mutable_representative_point()->set_lat(38.3);
    block.mutable_representative_point()->set_lng(137.3);
    for (int neighbour = 1; neighbour <= 6; ++neighbour) block.add_neighbors(id(i + neighbour));
    const int vertices = (i + 1) * kVertices / kBlocks - i * kVertices / kBlocks;
    AddPolygon(block, -.95f + i % 22 * .09f, -.95f + i / 22 * .09f, .045f, vertices);
  }
  return tile.SerializeAsString();
}

void FromBytesToMeshes(benchmark::State& state) {
  const std::string bytes = CityTile();
  std::size_t blocks = 0, vertices = 0, triangles = 0;
  for (auto _ : state) {
    blocks = vertices = triangles = 0;
    const auto tile = tiles::DecodeTile(bytes, kTile);
    for (const tiles::TileBlock& block : tile->blocks) {
      const MeshPlan plan = CreatePlan(block, false);
      const std::vector<MeshData> grounds = CreateGrounds(plan, false);
      const std::vector<MeshData> outlines = CreateOutlines(plan, 1000, 2);
      ++blocks;
      vertices += plan.vertices.size();
      triangles += (grounds.at(0).triangles.size() + outlines.at(0).triangles.size()) / 3;
    }
  }
  state.counters["bytes"] = bytes.size();
  state.counters["blocks"] = blocks;
  state.counters["vertices"] = vertices;
  state.counters["triangles"] = triangles;
}
BENCHMARK(FromBytesToMeshes)->Unit(benchmark::kMillisecond);

void DecodeOnly(benchmark::State& state) {
  const std::string bytes = CityTile();
  for (auto _ : state) benchmark::DoNotOptimize(tiles::DecodeTile(bytes, kTile));
}
BENCHMARK(DecodeOnly)->Unit(benchmark::kMillisecond);

void PropsOfAMountain(benchmark::State& state) {
  mapgeo::TileData wire;
  mapgeo::TileBlock& block = *wire.add_blocks();
  block.set_block_id("mountain");
  block.mutable_representative_point()->set_lat(38.3);
  AddPolygon(block, 0, 0, .95f, 3'000);
  const auto tile = tiles::DecodeTile(wire.SerializeAsString(), kTile);
  const MeshPlan plan = CreatePlan(tile->blocks.at(0), false);
  std::size_t props = 0;
  for (auto _ : state) props = ScatterProps("mountain", plan, {3, 1, 2, 1, 2, true}).size();
  state.counters["triangles"] = plan.triangles.size() / 3;
  state.counters["props"] = props;
}
BENCHMARK(PropsOfAMountain)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
