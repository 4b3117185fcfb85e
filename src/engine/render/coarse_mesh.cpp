#include "engine/render/coarse_mesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <utility>

namespace engine {

namespace {

constexpr int kFewest = 6, kMost = 512;  // triangles of a mesh that is worth it

// Of a point from the line between a and b.
float Distance(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b) {
  const glm::vec3 side = b - a;
  const float along = glm::dot(p - a, side) / std::max(glm::dot(side, side), 1e-12f);
  return glm::distance(p, a + side * std::clamp(along, 0.f, 1.f));
}

using Triangle = std::array<std::uint32_t, 3>;

// Takes single vertices out of the border of a mesh, and moves the triangles around each to a neighbour.
class Simplifier {
 public:
  Simplifier(const Mesh& mesh, float tolerance) : at_(mesh.positions), tolerance_(tolerance) {
    for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
      triangles_.push_back({mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]});
    vertices_.resize(at_.size());
    FindBorder();
  }

  // Every second vertex at most in one round, so that what stays is spread evenly.
  bool Round() {
    bool removed = false;
    for (Vertex& v : vertices_) v.rests = false;
    for (std::uint32_t i = 0; i < vertices_.size(); ++i) removed |= TryRemove(i);
    return removed;
  }

  std::shared_ptr<const Mesh> Result(const Mesh& whole) const {
    auto mesh = std::make_shared<Mesh>();
    mesh->bounds = whole.bounds;
    std::vector<std::uint32_t> places(at_.size(), kNone);
    for (const Triangle& triangle : triangles_) {
      for (const std::uint32_t corner : triangle) {
        if (places[corner] == kNone) {
          places[corner] = static_cast<std::uint32_t>(mesh->positions.size());
          mesh->positions.push_back(at_[corner]);
        }
        mesh->indices.push_back(places[corner]);
      }
    }
    return mesh;
  }

 private:
  static constexpr std::uint32_t kNone = ~0u;
  struct Vertex {
    std::uint32_t before = kNone, after = kNone;  // along the border
    std::uint32_t next = kNone;                   // along the whole mesh's
    bool touches = false;                         // another border: stays where it is
    bool rests = false;                           // until the next round
  };

  // An edge on the border belongs to one triangle only.
  void FindBorder() {
    struct Edge {
      std::uint32_t low, high;
      bool rising;
      auto operator<=>(const Edge&) const = default;
    };
    std::vector<Edge> edges;
    edges.reserve(triangles_.size() * 3);
    for (const Triangle& t : triangles_) {
      for (int i = 0; i < 3; ++i) {
        const std::uint32_t from = t[i], to = t[(i + 1) % 3];
        edges.push_back({std::min(from, to), std::max(from, to), from < to});
      }
    }
    std::ranges::sort(edges);
    for (std::size_t i = 0; i < edges.size(); ++i) {
      const auto same = [&](std::size_t k) {
        return k < edges.size() && edges[k].low == edges[i].low && edges[k].high == edges[i].high;
      };
      if (same(i + 1) || same(i - 1)) continue;
      const auto [from, to] =
          edges[i].rising ? std::pair(edges[i].low, edges[i].high) : std::pair(edges[i].high, edges[i].low);
      vertices_[from].touches |= std::exchange(vertices_[from].after, to) != kNone;
      vertices_[to].touches |= std::exchange(vertices_[to].before, from) != kNone;
      vertices_[from].next = to;
    }
  }

  bool TryRemove(std::uint32_t i) {
    Vertex& v = vertices_[i];
    if (v.touches || v.rests || v.before == kNone || v.after == kNone) return false;
    Vertex &before = vertices_[v.before], &after = vertices_[v.after];
    if (before.touches || after.touches || after.after == v.before) return false;  // or the last triangle
    const glm::vec3 &a = at_[v.before], &p = at_[i], &b = at_[v.after];
    if (a.y != p.y || b.y != p.y) return false;
    // What was there before, up to the neighbours, has to lie near the new side.
    for (std::uint32_t k = vertices_[v.before].next; k != v.after; k = vertices_[k].next) {
      if (Distance(at_[k], a, b) > tolerance_) return false;
    }
    if (!MoveTriangles(i, v.before) && !MoveTriangles(i, v.after)) return false;
    before.after = v.after;
    after.before = v.before;
    before.rests = after.rests = true;
    v.before = v.after = kNone;
    return true;
  }

  // Seen from above, none may turn over.
  bool MoveTriangles(std::uint32_t from, std::uint32_t to) {
    around_.clear();
    for (std::size_t i = 0; i < triangles_.size(); ++i) {
      const Triangle& t = triangles_[i];
      if (t[0] != from && t[1] != from && t[2] != from) continue;
      around_.push_back(i);
      Triangle moved = t;
      std::ranges::replace(moved, from, to);
      if (Turn(t) > 0 || Turn(moved) > 0) return false;
    }
    for (const std::size_t i : around_) std::ranges::replace(triangles_[i], from, to);
    std::erase_if(triangles_, [](const Triangle& t) { return t[0] == t[1] || t[1] == t[2] || t[2] == t[0]; });
    return true;
  }

  // Above 0 for counter-clockwise.
  float Turn(const Triangle& t) const {
    const glm::vec3 u = at_[t[1]] - at_[t[0]], v = at_[t[2]] - at_[t[0]];
    return u.x * v.z - u.z * v.x;
  }

  const std::vector<glm::vec3>& at_;
  const float tolerance_;
  std::vector<Triangle> triangles_;
  std::vector<Vertex> vertices_;
  std::vector<std::size_t> around_;
};

}  // namespace

std::shared_ptr<const Mesh> Simplified(const Mesh& mesh, float tolerance) {
  Simplifier simplifier(mesh, tolerance);
  if (!simplifier.Round()) return nullptr;
  while (simplifier.Round()) {
  }
  return simplifier.Result(mesh);
}

struct CoarserForms {
  struct Form {
    int level;                         // the power of two that is its tolerance
    std::shared_ptr<const Mesh> mesh;  // null: as good as whole
  };
  std::uint32_t version;  // of the whole mesh
  std::vector<Form> forms;
};

namespace {

const CoarserForms::Form* Find(const Mesh& mesh, int level) {
  if (mesh.coarser == nullptr || mesh.coarser->version != mesh.version) return nullptr;
  const auto form = std::ranges::find(mesh.coarser->forms, level, &CoarserForms::Form::level);
  return form != mesh.coarser->forms.end() ? &*form : nullptr;
}

const CoarserForms::Form& Make(const Mesh& mesh, int level) {
  if (mesh.coarser == nullptr || mesh.coarser->version != mesh.version)
    mesh.coarser = std::make_shared<CoarserForms>(CoarserForms{mesh.version, {}});
  return mesh.coarser->forms.emplace_back(
      CoarserForms::Form{level, Simplified(mesh, std::ldexp(1.f, level))});
}

}  // namespace

void CoarseMeshes::Replace(std::shared_ptr<const Mesh>& mesh, float tolerance) {
  if (!(tolerance > 0)) return;
  const int level = std::ilogb(tolerance);
  const auto* form = Find(*mesh, level);
  if (form == nullptr) {
    const int triangles = static_cast<int>(mesh->indices.size() / 3);
    const bool isPlain = mesh->uvs.empty() && mesh->normals.empty() && mesh->colours.empty();
    if (!isPlain || triangles < kFewest || triangles > kMost || left_ <= 0) return;  // left_: whole for now
    left_ -= triangles;
    form = &Make(*mesh, level);
  }
  if (form->mesh != nullptr) mesh = std::shared_ptr<const Mesh>(form->mesh);
}

}  // namespace engine
