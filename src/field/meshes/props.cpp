#include "field/meshes/props.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <random>

#include "framework/maths/collision_utilities.h"

namespace App::Field::Maps {
namespace {

constexpr int kChunk = 8;  // the grid is walked in squares of 8 × 8 cells

// Uniform numbers that depend on the block id alone, not on the standard library at hand.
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

// The ground's triangles by the grid rows they reach into, so that a point is only tested against those near
// it.
class GroundRows {
 public:
  GroundRows(const MeshPlan& plan, float step, int firstRow, int rows)
      : plan_(plan), firstRow_(firstRow), rows_(rows) {
    for (std::size_t i = 0; i + 2 < plan.triangles.size(); i += 3) {
      const glm::vec3 &a = Corner(i), &b = Corner(i + 1), &c = Corner(i + 2);
      const auto [left, right] = std::minmax({a.x, b.x, c.x});
      const auto [south, north] = std::minmax({a.z, b.z, c.z});
      // Row r holds the points within half a step of r · step.
      const int from = std::max(static_cast<int>(std::ceil(south / step - .5f)) - firstRow, 0);
      const int to = std::min(static_cast<int>(std::floor(north / step + .5f)) - firstRow, rows - 1);
      for (int row = from; row <= to; ++row) rows_[row].push_back({left, right, i});
    }
  }

  bool Contains(int row, const glm::vec3& point) const {
    return std::ranges::any_of(rows_[row - firstRow_], [&](const Entry& entry) {
      return entry.left < point.x && point.x < entry.right &&
             Fwk::Core::CollisionUtilities::IsInTriangleXZ(Corner(entry.triangle), Corner(entry.triangle + 1),
                                                           Corner(entry.triangle + 2), point);
    });
  }

 private:
  struct Entry {
    float left, right;
    std::size_t triangle;  // its first index
  };
  const glm::vec3& Corner(std::size_t index) const { return plan_.vertices[plan_.triangles[index]]; }

  const MeshPlan& plan_;
  int firstRow_;
  std::vector<std::vector<Entry>> rows_;
};

PropLayout Place(Random& random, const glm::vec3& position, const PropSettings& settings) {
  const float width = random(settings.scaleWidthMin, settings.scaleWidthMax);
  const float height = random(settings.scaleHeightMin, settings.scaleHeightMax);
  const float yaw = random(-180, 180);
  return {position,
          glm::angleAxis(glm::radians(yaw), glm::vec3(0, 1, 0)),
          {width, settings.widthHeightRatioEqual ? width : height, width}};
}

// The middle of the largest of the first triangles.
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

// The grid lines tried along one axis: those within the range, rounded up to whole chunks, and a chunk more.
struct Lines {
  Lines(float min, float max, float step) : first(static_cast<int>(std::floor(min / step)) + 1) {
    const int count = static_cast<int>(std::floor(max / step)) - first;
    end = first + (std::max(count / kChunk, 1) + (count % kChunk != 0) + 1) * kChunk;
  }
  int first, end;
};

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
      if (ground.Contains(row, {x, 0, z})) layouts.push_back(Place(random, {x, 0, z}, settings));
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
  for (const PropLayout& layout : layouts) {
    if (meshes.empty() || meshes.back().triangles.size() + model.triangles.size() >= limit)
      meshes.emplace_back();
    PropMesh& mesh = meshes.back();
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const glm::vec3& v : model.vertices) {
      mesh.vertices.push_back(layout.position + layout.rotation * (v * layout.scale));
    }
    for (const glm::vec3& n : model.normals) {
      mesh.normals.push_back(glm::normalize(layout.rotation * (n / layout.scale)));
    }
    for (std::uint32_t index : model.triangles) mesh.triangles.push_back(first + index);
    mesh.uv.insert(mesh.uv.end(), model.uv.begin(), model.uv.end());
    mesh.colours.insert(mesh.colours.end(), model.colours.begin(), model.colours.end());
  }
  return meshes;
}

}  // namespace App::Field::Maps
