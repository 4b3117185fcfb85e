/*
 * Keeps the vertices of many meshes in shared buffers and the data of each item in a texture, so
 * that one index list can cover many items. Use hands out a copy of a mesh with a slot, and each
 * vertex carries that slot as an attribute. SetItem changes the data of a slot in memory only, so
 * Flush has to follow before drawing; Bind then uploads the joined indices. Space is returned when
 * a mesh's resource is destroyed.
 */
#include "engine/render/gl_meshes.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

namespace engine {

namespace {

constexpr int kFirstVertices = 1 << 18, kFirstRows = 16;

}  // namespace

// Takes the first free range that is long enough and returns its start, or -1 if there is none.
// From ranges 0+10 and 20+50 (start+length), a request for 12 returns 20 and leaves 0+10 and
// 32+38.
int Ranges::Take(int count) {
  for (auto range = free_.begin(); range != free_.end(); ++range) {
    const auto [first, length] = *range;
    if (length < count) continue;
    free_.erase(range);
    if (length > count) free_[first + count] = length - count;
    return first;
  }
  return -1;
}

// Merges the range with free neighbours on both sides, or later requests could fail although the
// space is there. With 0+10 and 15+5 free, giving back 10+5 leaves the single range 0+20.
void Ranges::Give(int first, int count) {
  if (count <= 0) return;
  auto next = free_.lower_bound(first);
  if (next != free_.end() && next->first == first + count) {
    count += next->second;
    next = free_.erase(next);
  }
  if (next != free_.begin()) {
    const auto before = std::prev(next);
    if (before->first + before->second == first) {
      before->second += count;
      return;
    }
  }
  free_[first] = count;
}

// Owned jointly with each Resource, so that a mesh that outlives GlMeshes can still return its
// ranges.
struct GlMeshes::Store {
  Ranges vertices, slots;
};

// Hangs on a mesh and holds one copy for each time the mesh was used within a single draw. The
// destructor only updates the free ranges and makes no GL call.
struct GlMeshes::Resource : GpuResource {
  struct Place {
    Copy copy;
    int first, count;
    std::uint32_t version;
  };

  explicit Resource(std::shared_ptr<Store> store) : store(std::move(store)) {}
  ~Resource() override {
    for (const Place& place : copies) {
      store->vertices.Give(place.first, place.count);
      store->slots.Give(place.copy.slot, 1);
    }
  }
  std::shared_ptr<Store> store;
  std::vector<Place> copies;
  std::uint64_t draw = 0;  // the last one that used the mesh
  std::size_t used = 0;    // copies in it
};

GlMeshes::GlMeshes() : store_(std::make_shared<Store>()) {
  glGenVertexArrays(1, &array_);
  GLuint buffers[3];
  glGenBuffers(3, buffers);
  vertices_ = buffers[0], slots_ = buffers[1], indices_ = buffers[2];
  glGenTextures(1, &items_);
  glBindTexture(GL_TEXTURE_2D, items_);
  // Item data must be read unmixed. The default filter also expects mipmaps, without which the
  // texture would be incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

GlMeshes::~GlMeshes() {
  const GLuint buffers[] = {vertices_, slots_, indices_};
  glDeleteBuffers(3, buffers);
  glDeleteVertexArrays(1, &array_);
  glDeleteTextures(1, &items_);
}

// The nth use of a mesh within a draw gets its nth copy, so that each use has its own slot; the
// next draw starts again at the first copy. The reference holds only until the next Use of the
// same mesh, which may move the copies.
const GlMeshes::Copy& GlMeshes::Use(const Mesh& mesh) {
  auto* resource = dynamic_cast<Resource*>(mesh.gpu.get());
  if (resource == nullptr) {
    auto made = std::make_shared<Resource>(store_);
    resource = made.get();
    mesh.gpu = std::move(made);
  }
  if (std::exchange(resource->draw, draw_) != draw_) resource->used = 0;
  const std::size_t index = resource->used++;
  // An unchanged version means that the vertices are already in the buffer.
  if (index < resource->copies.size() && resource->copies[index].version == mesh.version) {
    return resource->copies[index].copy;
  }
  const int count = static_cast<int>(mesh.positions.size());
  if (index == resource->copies.size()) {
    resource->copies.push_back({{TakeSlot(), {}}, TakeVertices(count), count, mesh.version});
  } else if (resource->copies[index].count != count) {
    // The old range is returned first so that the new one may reuse it. The slot stays the same.
    store_->vertices.Give(resource->copies[index].first, resource->copies[index].count);
    resource->copies[index].first = TakeVertices(count);
  }
  Resource::Place& place = resource->copies[index];
  place.count = count;
  place.version = mesh.version;
  Write(mesh, place.copy, place.first);
  return place.copy;
}

void GlMeshes::Write(const Mesh& mesh, Copy& copy, int first) {
  const std::size_t count = mesh.positions.size();
  std::vector<Vertex> vertices(count);
  for (std::size_t i = 0; i < count; ++i) {
    Vertex& v = vertices[i];
    v.position = mesh.positions[i];
    for (int k = 0; k < 4; ++k) {
      // Scales to signed bytes and cuts off the fraction: 1 becomes 127 and 0.5 becomes 63. The
      // attribute is normalised, which turns 127 back into 1.
      v.normal[k] = i < mesh.normals.size() && k < 3 ? static_cast<std::int8_t>(mesh.normals[i][k] * 127) : 0;
    }
    v.uv = i < mesh.uvs.size() ? mesh.uvs[i] : glm::vec2(0);
    v.colour = i < mesh.colours.size() ? mesh.colours[i] : ~0u;
  }
  // Lies at the same vertex offset as the main data, since both buffers are read with the same
  // index.
  const std::vector<std::uint32_t> slots(count, copy.slot);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferSubData(GL_ARRAY_BUFFER, first * sizeof(Vertex), count * sizeof(Vertex), vertices.data());
  glBindBuffer(GL_ARRAY_BUFFER, slots_);
  glBufferSubData(GL_ARRAY_BUFFER, first * sizeof(std::uint32_t), count * sizeof(std::uint32_t),
                  slots.data());
  copy.indices.resize(mesh.indices.size());
  // Makes the indices absolute: with first = 1000, index 2 becomes 1002. Lists of different copies
  // can then be joined as they are.
  std::ranges::transform(mesh.indices, copy.indices.begin(), [first](std::uint32_t i) { return i + first; });
}

int GlMeshes::TakeVertices(int count) {
  if (const int first = store_->vertices.Take(count); first >= 0) return first;
  const int before = store_->vertices.size();
  store_->vertices.Grow(std::max({before, count, kFirstVertices}));
  const std::pair<GLuint*, std::size_t> buffers[] = {{&vertices_, sizeof(Vertex)},
                                                     {&slots_, sizeof(std::uint32_t)}};
  for (const auto& [buffer, size] : buffers) {
    GLuint grown = 0;
    glGenBuffers(1, &grown);
    glBindBuffer(GL_COPY_WRITE_BUFFER, grown);
    glBufferData(GL_COPY_WRITE_BUFFER, store_->vertices.size() * size, nullptr, GL_STATIC_DRAW);
    // Old vertices keep their offsets, so the indices in existing copies stay valid.
    if (before > 0) {
      glBindBuffer(GL_COPY_READ_BUFFER, *buffer);
      glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, before * size);
    }
    glDeleteBuffers(1, buffer);
    *buffer = grown;
  }
  // The vertex array still refers to the deleted buffers, so all attributes have to be pointed at
  // the new ones.
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  const auto point = [](GLuint at, int size, GLenum type, bool normalised, std::size_t offset) {
    glEnableVertexAttribArray(at);
    glVertexAttribPointer(at, size, type, normalised, sizeof(Vertex), reinterpret_cast<const void*>(offset));
  };
  point(kPosition, 3, GL_FLOAT, false, offsetof(Vertex, position));
  point(kNormal, 4, GL_BYTE, true, offsetof(Vertex, normal));
  point(kUv, 2, GL_FLOAT, false, offsetof(Vertex, uv));
  point(kColour, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
  glBindBuffer(GL_ARRAY_BUFFER, slots_);
  glEnableVertexAttribArray(kSlot);
  glVertexAttribIPointer(kSlot, 1, GL_UNSIGNED_INT, 0, nullptr);
  return store_->vertices.Take(count);
}

// ---- Item data

int GlMeshes::TakeSlot() {
  if (const int slot = store_->slots.Take(1); slot >= 0) return slot;
  store_->slots.Grow(std::max(store_->slots.size(), kFirstRows * kItemsInRow));
  data_.resize(static_cast<std::size_t>(store_->slots.size()) * kItemVectors);
  const int rows = store_->slots.size() / kItemsInRow;
  glActiveTexture(GL_TEXTURE0 + kItemsUnit);
  glBindTexture(GL_TEXTURE_2D, items_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kItemsInRow * kItemVectors, rows, 0, GL_RGBA, GL_FLOAT, nullptr);
  // The new texture storage has no content, so the next Flush must upload every row from data_.
  dirtyFirst_ = 0;
  dirtyEnd_ = rows;
  return store_->slots.Take(1);
}

void GlMeshes::SetItem(int slot, const glm::vec4 (&data)[kItemVectors]) {
  glm::vec4* known = &data_[static_cast<std::size_t>(slot) * kItemVectors];
  if (std::memcmp(known, data, sizeof data) == 0) return;
  std::memcpy(known, data, sizeof data);
  const int row = slot / kItemsInRow;
  // An empty range must not take part in the minimum, or its 0 would pull in all rows from the
  // top. Changes in rows 2 and 9 give the range 2 to 10, end excluded, with the rows between them.
  dirtyFirst_ = dirtyEnd_ > dirtyFirst_ ? std::min(dirtyFirst_, row) : row;
  dirtyEnd_ = std::max(dirtyEnd_, row + 1);
}

void GlMeshes::Flush() {
  // The texture is bound even if nothing has changed, so that it is in its unit for the draw.
  glActiveTexture(GL_TEXTURE0 + kItemsUnit);
  glBindTexture(GL_TEXTURE_2D, items_);
  if (dirtyEnd_ > dirtyFirst_) {
    constexpr int kRow = kItemsInRow * kItemVectors;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, dirtyFirst_, kRow, dirtyEnd_ - dirtyFirst_, GL_RGBA, GL_FLOAT,
                    &data_[static_cast<std::size_t>(dirtyFirst_) * kRow]);
  }
  dirtyFirst_ = dirtyEnd_ = 0;
}

void GlMeshes::Bind(const std::vector<std::uint32_t>& indices) {
  // The index buffer binding belongs to the vertex array, so the array has to be bound first.
  glBindVertexArray(array_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(std::uint32_t), indices.data(),
               GL_STREAM_DRAW);
}

}  // namespace engine
