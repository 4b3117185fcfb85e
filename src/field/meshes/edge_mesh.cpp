#include "field/meshes/edge_mesh.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <initializer_list>

#include "field/meshes/map_utilities.h"

namespace field {
namespace {

// Returns the normal to the left of an edge, or `before` for an edge without length.
glm::vec3 LeftNormal(const glm::vec3& from, const glm::vec3& to, const glm::vec3& before) {
  const float x = to.x - from.x, z = to.z - from.z, length = std::sqrt(x * x + z * z);
  return length < 1e-5f ? before : glm::vec3(-z / length, 0, x / length);
}

glm::vec3 AtHeight(const glm::vec3& v, float height) { return {v.x, height, v.z}; }

// An edge of a ring that is to be drawn, with the normals of the edges around it.
struct Edge {
  int cur, next;           // indices of the edge's two vertices
  bool curFree, nextFree;  // whether each vertex is off the tile's border
  glm::vec3 normalBefore, normal, normalAfter;
};

// Calls draw(edge) for every drawn edge of the ring of vertices start to end. Its last vertex repeats its
// first.
template <class Draw>
void ForDrawnEdges(const MeshPlan& plan, int start, int end, float tileWidth, Draw draw) {
  const auto& v = plan.vertices;
  const auto isFree = [&](int i) { return plan.flags[2 * i] == 0 && plan.flags[2 * i + 1] == 0; };
  const int last = end - 2;  // the last edge's first vertex
  if (last < start) return;
  Edge edge;
  edge.normal = LeftNormal(v[last], v[last + 1], glm::vec3(0));
  edge.normalAfter = LeftNormal(v[start], v[start + 1], edge.normal);
  for (int i = start; i <= last; ++i) {
    const int after = i == last ? start : i + 1;
    edge.normalBefore = edge.normal;
    edge.normal = edge.normalAfter;
    edge.normalAfter = LeftNormal(v[after], v[after + 1], edge.normal);
    const int *c = &plan.flags[2 * i], *n = c + 2;
    if (!MapUtilities::IsLine(c[0], c[1], n[0], n[1], v[i], v[i + 1], tileWidth)) continue;
    edge.cur = i;
    edge.next = i + 1;
    edge.curFree = isFree(i);
    edge.nextFree = isFree(i + 1);
    draw(edge);
  }
}

// Distributes the rings over meshes. Each mesh gets as many whole rings as fit into `limit` vertices, but at
// least one. add(mesh, start, end) appends a ring.
template <class Add>
std::vector<MeshData> ByRuns(const MeshPlan& plan, int limit, Add add) {
  std::vector<MeshData> meshes;
  int runStart = 0, start = 0;
  for (int end : plan.segments) {
    if (meshes.empty() || end - runStart > limit) {
      meshes.emplace_back();
      runStart = start;
    }
    add(meshes.back(), start, end);
    start = end;
  }
  return meshes;
}

// Adds two triangles over the last four vertices: right and left of the edge's start, right and left of its
// end.
void AddQuad(MeshData& mesh) {
  const auto n = static_cast<std::uint32_t>(mesh.vertices.size()) - 4;
  mesh.triangles.insert(mesh.triangles.end(), {n, n + 1, n + 2, n + 2, n + 1, n + 3});
}

// Fills the gap between the strips of two edges on the outer side of their corner, in steps of 30°.
void AddJoint(MeshData& mesh, const glm::vec3& corner, const Edge& edge, float lineWidth) {
  const glm::vec3 &n0 = edge.normalBefore, &n1 = edge.normal;
  const float side = n0.z * n1.x - n0.x * n1.z > 0 ? 1 : -1;  // the gap is on the outer side of the turn
  const auto centre = static_cast<std::uint32_t>(mesh.vertices.size());
  const auto addRim = [&](const glm::vec3& direction) {
    const auto rim = static_cast<std::uint32_t>(mesh.vertices.size());
    mesh.vertices.push_back(AtHeight(corner + direction * lineWidth, 1));
    mesh.uv.emplace_back(0, 0);
    if (rim == centre + 1) return;
    if (side > 0) {
      mesh.triangles.insert(mesh.triangles.end(), {centre, rim, rim - 1});
    } else {
      mesh.triangles.insert(mesh.triangles.end(), {centre, rim - 1, rim});
    }
  };
  constexpr float step = 0.5235988f;
  mesh.vertices.push_back(AtHeight(corner, 1));
  mesh.uv.emplace_back(.5f, 0);
  addRim(n1 * side);
  float angle = std::atan2(n1.z * side, n1.x * side);
  const float end = std::atan2(n0.z * side, n0.x * side);
  for (int i = 0; i < 5; ++i) {
    angle += step * side;
    if (MapUtilities::DeltaAngleRad(angle, end) * side < 0) break;
    addRim({std::cos(angle), 0, std::sin(angle)});
  }
  addRim(n0 * side);
}

}  // namespace

std::vector<MeshData> CreateOutlines(const MeshPlan& plan, float tileWidth, float lineWidth) {
  if (plan.vertices.size() < 3) return {};
  MeshData mesh;
  mesh.vertices.reserve(2 * plan.vertices.size());
  mesh.triangles.reserve(6 * plan.vertices.size());
  const auto addPair = [&](int vertex, const glm::vec3& offset) {
    const glm::vec3& v = plan.vertices[vertex];
    mesh.vertices.push_back(AtHeight(v, 1));
    mesh.vertices.push_back(AtHeight(v + offset, 0));
  };
  int start = 0;
  for (int end : plan.segments) {
    int reached = -1;  // vertex at which the strip ends; the next edge continues there
    ForDrawnEdges(plan, start, end, tileWidth, [&](const Edge& edge) {
      const glm::vec3 square = edge.normal * lineWidth;
      if (reached != edge.cur) {
        addPair(edge.cur, edge.curFree
                              ? MapUtilities::CalcJointOffset(edge.normalBefore, edge.normal, lineWidth)
                              : square);
      }
      addPair(edge.next, edge.nextFree
                             ? MapUtilities::CalcJointOffset(edge.normal, edge.normalAfter, lineWidth)
                             : square);
      AddQuad(mesh);
      reached = edge.next;
    });
    start = end;
  }
  std::vector<MeshData> meshes;
  meshes.push_back(std::move(mesh));
  return meshes;
}

std::vector<MeshData> CreateRoundEdges(const MeshPlan& plan, float tileWidth, float lineWidth,
                                       bool hasJoints) {
  return ByRuns(plan, 6'000, [&](MeshData& mesh, int start, int end) {
    ForDrawnEdges(plan, start, end, tileWidth, [&](const Edge& edge) {
      const glm::vec3 &cur = plan.vertices[edge.cur], &next = plan.vertices[edge.next];
      const glm::vec3 side = edge.normal * lineWidth;
      mesh.vertices.insert(mesh.vertices.end(), {cur - side, cur + side, next - side, next + side});
      mesh.uv.insert(mesh.uv.end(), {{0, 0}, {1, 0}, {0, 0}, {1, 0}});
      AddQuad(mesh);
      if (hasJoints && edge.curFree) AddJoint(mesh, cur, edge, lineWidth);
    });
  });
}

std::vector<MeshData> CreateInnerEdges(const MeshPlan& plan, float tileWidth, float lineWidth) {
  return ByRuns(plan, 15'000, [&](MeshData& mesh, int start, int end) {
    ForDrawnEdges(plan, start, end, tileWidth, [&](const Edge& edge) {
      const glm::vec3 &from = plan.vertices[edge.cur], &to = plan.vertices[edge.next];
      const glm::vec3 width = edge.normal * lineWidth;
      mesh.vertices.insert(mesh.vertices.end(), {from, from + width, to, to + width});
      mesh.uv.insert(mesh.uv.end(), {{.5f, 0}, {1, 0}, {.5f, 0}, {1, 0}});
      AddQuad(mesh);
    });
  });
}

}  // namespace field
