#include "field/meshes/props.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <random>

namespace field {
namespace {

constexpr int kChunk = 8;  // the grid is walked in squares of 8 × 8 cells

// Generates uniform numbers that depend only on the block id, and not on the standard library.
class Random {
 public:
  explicit Random(std::string_view text) : engine_(Hash(text)) {}
  float operator()(float from, float to) { return from + (to - from) * (engine_() >> 8) * 0x1p-24f; }

 private:
  static std::uint32_t Hash(std::string_view text) {  // FNV-1a
    std::uint32_t hash = 2166136261u;
    for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return hash;
  }
  std::mt19937 engine_;
};

// Tests whether points are on the ground. Uses its rings, not its triangles: the edges of rings are short, so
// that each grid row has only a few of them, while most triangles of a large block reach across many rows.
class GroundRows {
 public:
  GroundRows(const MeshPlan& plan, float step, int firstRow, int rows) : firstRow_(firstRow), rows_(rows) {
    int start = 0;
    for (int end : plan.segments) {
      for (int i = start; i + 1 < end; ++i) {
        const glm::vec3 &a = plan.vertices[i], &b = plan.vertices[i + 1];
        // Half the height of a grid row, in steps, with a margin for rounding.
        constexpr float half = .501f;
        const auto [south, north] = std::minmax(a.z, b.z);
        const int from = std::max(static_cast<int>(std::ceil(south / step - half)) - firstRow, 0);
        const int to = std::min(static_cast<int>(std::floor(north / step + half)) - firstRow, rows - 1);
        for (int row = from; row <= to; ++row) rows_[row].push_back({a.x, a.z, b.x, b.z});
      }
      start = end;
    }
  }

  // Whether a point is on the ground, which is the case if an odd number of edges is east of it.
  bool Contains(int row, float x, float z) const {
    bool inside = false;
    for (const Edge& e : rows_[row - firstRow_]) {
      inside ^= (e.az > z) != (e.bz > z) && x < e.ax + (e.bx - e.ax) * (z - e.az) / (e.bz - e.az);
    }
    return inside;
  }

 private:
  struct Edge {
    float ax, az, bx, bz;
  };
  int firstRow_;
  std::vector<std::vector<Edge>> rows_;
};

PropLayout Place(Random& random, const glm::vec3& position, const PropSettings& settings) {
  const float width = random(settings.scaleWidthMin, settings.scaleWidthMax);
  const float height = random(settings.scaleHeightMin, settings.scaleHeightMax);
  const float yaw = random(-180, 180);
  return {position,
          glm::angleAxis(glm::radians(yaw), glm::vec3(0, 1, 0)),
          {width, settings.widthHeightRatioEqual ? width : height, width}};
}

// Returns a point that is surely on the block's ground: the middle of the largest of its first triangles.
glm::vec3 InnerPosition(const MeshPlan& plan) {
  float largest = -1;
  glm::vec3 middle(0);
  for (std::size_t i = 0; i + 2 < std::min<std::size_t>(24, plan.triangles.size()); i += 3) {
    const glm::vec3 &a = plan.vertices[plan.triangles[i]], &b = plan.vertices[plan.triangles[i + 1]],
                    &c = plan.vertices[plan.triangles[i + 2]];
    const float area = std::abs((b - a).x * (c - a).z - (b - a).z * (c - a).x);
    if (area <= largest) continue;
    largest = area;
    middle = (a + b + c) * 0.3333333f;
  }
  return middle;
}

// The range of grid lines along one axis: from `min` to `max`, extended to whole chunks and by one more.
struct Lines {
  Lines(float min, float max, float step) : first(static_cast<int>(std::floor(min / step)) + 1) {
    const int count = static_cast<int>(std::floor(max / step)) - first;
    end = first + (std::max(count / kChunk, 1) + (count % kChunk != 0) + 1) * kChunk;
  }
  int first, end;
};

// Merges all copies of a model into one mesh. A street can have a million vertices, so they are written
// directly into the mesh.
PropMesh Merge(const PropMesh& model, std::span<const PropLayout> layouts) {
  PropMesh mesh;
  mesh.vertices.resize(model.vertices.size() * layouts.size());
  mesh.normals.resize(model.normals.size() * layouts.size());
  mesh.triangles.resize(model.triangles.size() * layouts.size());
  mesh.uv.reserve(model.uv.size() * layouts.size());
  mesh.colours.reserve(model.colours.size() * layouts.size());
  auto vertex = mesh.vertices.begin();
  auto normal = mesh.normals.begin();
  auto index = mesh.triangles.begin();
  std::uint32_t first = 0;
  for (const PropLayout& layout : layouts) {
    const glm::mat3 turn = glm::mat3_cast(layout.rotation);
    const glm::mat3 place(turn[0] * layout.scale.x, turn[1] * layout.scale.y, turn[2] * layout.scale.z);
    const glm::mat3 slant(turn[0] / layout.scale.x, turn[1] / layout.scale.y, turn[2] / layout.scale.z);
    for (const glm::vec3& v : model.vertices) *vertex++ = layout.position + place * v;
    for (const glm::vec3& n : model.normals) *normal++ = glm::normalize(slant * n);
    for (const std::uint32_t i : model.triangles) *index++ = first + i;
    first += model.vertices.size();
    mesh.uv.insert(mesh.uv.end(), model.uv.begin(), model.uv.end());
    mesh.colours.insert(mesh.colours.end(), model.colours.begin(), model.colours.end());
  }
  return mesh;
}

}  // namespace

std::vector<PropLayout> ScatterProps(std::string_view blockId, const MeshPlan& plan,
                                     const PropSettings& settings) {
  std::vector<PropLayout> layouts;
  if (plan.triangles.empty()) return layouts;
  Random random(blockId);
  if (settings.amountRate > 0) {
    const float step = std::max(20 / settings.amountRate, 8.f), half = step / 2;
    const Lines columns(plan.minVertex.x, plan.maxVertex.x, step);
    const Lines rows(plan.minVertex.y, plan.maxVertex.y, step);
    const GroundRows ground(plan, step, rows.first, rows.end - rows.first);
    const auto tryCell = [&](int row, int column) {
      const float x = step * column + random(-half, half);
      const float z = step * row + random(-half, half);
      if (ground.Contains(row, x, z)) layouts.push_back(Place(random, {x, 0, z}, settings));
    };
    for (int chunkRow = rows.first; chunkRow < rows.end; chunkRow += kChunk) {
      for (int chunkColumn = columns.first; chunkColumn < columns.end; chunkColumn += kChunk) {
        for (int cell = 0; cell < kChunk * kChunk; ++cell) {
          tryCell(chunkRow + cell / kChunk, chunkColumn + cell % kChunk);
        }
      }
    }
  }
  if (layouts.empty()) layouts.push_back(Place(random, InnerPosition(plan), settings));
  return layouts;
}

std::vector<PropMesh> CreateProps(const PropMesh& model, std::span<const PropLayout> layouts) {
  constexpr std::size_t limit = 65'535;
  std::vector<PropMesh> meshes;
  if (model.triangles.empty()) return meshes;
  const std::size_t copies = std::max<std::size_t>((limit - 1) / model.triangles.size(), 1);
  for (std::size_t done = 0; done < layouts.size(); done += copies) {
    meshes.push_back(Merge(model, layouts.subspan(done, std::min(copies, layouts.size() - done))));
  }
  return meshes;
}

}  // namespace field
