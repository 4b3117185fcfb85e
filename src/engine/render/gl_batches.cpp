/*
 * Turns sorted items into draw calls in two steps. Prepare groups neighbours into runs, plans
 * where each program input comes from and fills the shared buffers; Draw then points the
 * attributes at that data and issues one call. Runs refer to the planned inputs by index, so Draw
 * works only with runs of the latest Prepare. Small meshes are moved to world coordinates on the
 * CPU, which lets items with different places share a call, while a mesh with its own buffers
 * forms a run alone and is placed by a uniform.
 */
#include "engine/render/gl_batches.h"

#include <algorithm>
#include <cstring>
#include <glm/gtc/type_ptr.hpp>

#include "engine/render/mesh.h"

namespace engine {

namespace {

constexpr std::size_t kOwnBuffersFrom = 2048;  // vertices; copying fewer is cheaper than one more draw call

using ProgramInput = GlProgram::Input;

// A mesh without positions but with a GPU resource also counts, since there is nothing on the CPU
// side to copy.
bool HasOwnBuffers(const Mesh& mesh) {
  return mesh.positions.size() >= kOwnBuffersFrom || (mesh.positions.empty() && mesh.gpu != nullptr);
}

// Clamps the item's range to the mesh. With 300 indices, a firstIndex of 240 and an indexCount of
// 90 give 60; an indexCount of 0 means all that follow firstIndex.
std::size_t IndexCount(const DrawItem& item) {
  const std::size_t first = std::min<std::size_t>(item.firstIndex, item.mesh->indices.size());
  const std::size_t left = item.mesh->indices.size() - first;
  return item.indexCount != 0 ? std::min<std::size_t>(item.indexCount, left) : left;
}

// A float fills all four components, so that numbers and vectors can be compared and copied alike.
// A value that is missing or of another type becomes zero.
glm::vec4 ValueOf(const GlItem& item, const ProgramInput& input) {
  if (input.source == ProgramInput::kLayer) return glm::vec4(item.item->layer);
  const auto* value = item.shader->Find(*item.item, input.value);
  if (value == nullptr) return glm::vec4(0);
  if (const auto* number = std::get_if<float>(value)) return glm::vec4(*number);
  if (const auto* vector = std::get_if<glm::vec4>(value)) return *vector;
  return glm::vec4(0);
}

// Whether two items can be drawn with the same uniforms.
bool SameUniforms(const GlItem& a, const GlItem& b) {
  if (a.item->material == b.item->material && a.item->own == b.item->own) return true;
  // Only the uniforms of a's program are compared, so both items must have the same program. A
  // value that neither item has counts as equal, one that only one of them has does not.
  return std::ranges::all_of(a.program->uniforms, [&](const GlProgram::Uniform& uniform) {
    const auto* x = a.shader->Find(*a.item, uniform.value);
    const auto* y = b.shader->Find(*b.item, uniform.value);
    return x == y || (x != nullptr && y != nullptr && *x == *y);
  });
}

std::size_t BytesOf(const ProgramInput& input) {
  switch (input.source) {
    case ProgramInput::kPosition:
    case ProgramInput::kNormal:
    case ProgramInput::kLocal:
      return sizeof(glm::vec3);
    case ProgramInput::kUv:
      return sizeof(glm::vec2);
    case ProgramInput::kColour:
      return sizeof(std::uint32_t);
    default:
      return input.components * sizeof(float);
  }
}

// With w = 1 the translation is added, as points need; with w = 0 it drops out, as directions
// need.
void WritePlaced(const std::vector<glm::vec3>& values, const glm::mat4& place, float w, float* to) {
  const glm::vec3 x(place[0]), y(place[1]), z(place[2]), t = glm::vec3(place[3]) * w;
  for (const glm::vec3& v : values) {
    const glm::vec3 placed = x * v.x + y * v.y + z * v.z + t;
    *to++ = placed.x;
    *to++ = placed.y;
    *to++ = placed.z;
  }
}

// An array whose length differs from count is ignored as a whole, so that exactly count elements
// are written and the next item's data starts where it was planned.
template <class T>
void WriteOr(const std::vector<T>& values, std::size_t count, const T& missing, std::byte* to) {
  if (values.size() == count) {
    std::memcpy(to, values.data(), count * sizeof(T));
  } else {
    std::fill_n(reinterpret_cast<T*>(to), count, missing);
  }
}

}  // namespace

GlBatches::GlBatches(std::shared_ptr<GlTrash> trash) : trash_(std::move(trash)) {
  glGenBuffers(1, &vertexBuffer_);
  glGenBuffers(1, &indexBuffer_);
}

GlBatches::~GlBatches() {
  glDeleteBuffers(1, &vertexBuffer_);
  glDeleteBuffers(1, &indexBuffer_);
}

std::span<const GlBatches::Run> GlBatches::Prepare(std::span<const GlItem> items) {
  runs_.clear();
  inputs_.clear();
  vertexBytes_ = indexCount_ = 0;
  for (std::size_t first = 0, end; first < items.size(); first = end) {
    end = first + 1;
    const GlItem& head = items[first];
    Run run;
    if (HasOwnBuffers(*head.item->mesh)) {
      run.mesh = &GlMesh::Of(*head.item->mesh, trash_);
    } else {
      // Each item is compared with the one before it; as equality carries over, the whole run
      // shares the uniforms of its head. The program is checked first because SameUniforms relies
      // on it.
      while (end < items.size() && items[end].program == head.program && items[end].blended == head.blended &&
             !HasOwnBuffers(*items[end].item->mesh) && SameUniforms(items[end - 1], items[end])) {
        ++end;
      }
    }
    run.items = items.subspan(first, end - first);
    Plan(run);
    runs_.push_back(run);
  }
  // Without indices from small meshes there is nothing to upload, and glMapBufferRange rejects a
  // length of zero.
  if (indexCount_ == 0) return runs_;

  // Each frame gets new storage, so that it doesn't wait until the last frame is drawn.
  const auto open = [](GLenum target, GLuint buffer, std::size_t size) {
    glBindBuffer(target, buffer);
    glBufferData(target, static_cast<GLsizeiptr>(size), nullptr, GL_STREAM_DRAW);
    // Mapping without synchronisation depends on the new storage from glBufferData; in the old one
    // it could overwrite vertices that are still being drawn.
    return glMapBufferRange(target, 0, static_cast<GLsizeiptr>(size),
                            GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT | GL_MAP_UNSYNCHRONIZED_BIT);
  };
  auto* vertices = static_cast<std::byte*>(open(GL_ARRAY_BUFFER, vertexBuffer_, vertexBytes_));
  auto* indices = static_cast<std::uint32_t*>(
      open(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_, indexCount_ * sizeof(std::uint32_t)));
  if (vertices == nullptr || indices == nullptr) throw std::runtime_error("no memory for drawing");
  for (const Run& run : runs_) {
    if (run.mesh == nullptr) Write(run, vertices, indices + run.indexAt);
  }
  glUnmapBuffer(GL_ARRAY_BUFFER);
  glUnmapBuffer(GL_ELEMENT_ARRAY_BUFFER);
  return runs_;
}

void GlBatches::Plan(Run& run) {
  // The sizes of a run with its own buffers stay zero, so it takes no room in the shared ones. The
  // vertices have to be counted before PlanInput, which reserves space by them.
  if (run.mesh == nullptr) {
    for (const GlItem& item : run.items) {
      run.vertices += item.item->mesh->positions.size();
      run.indices += IndexCount(*item.item);
    }
  }
  run.indexAt = indexCount_;
  indexCount_ += run.indices;
  run.firstInput = inputs_.size();
  for (const ProgramInput& input : run.items[0].program->inputs) inputs_.push_back(PlanInput(run, input));
}

GlBatches::Input GlBatches::PlanInput(const Run& run, const ProgramInput& input) {
  // Small meshes always provide all attributes that the program takes. Any other combination would be
  // compiled separately, in the middle of the game.
  const auto has = [&](auto Mesh::* values) {
    return run.mesh == nullptr || !(run.items[0].item->mesh.get()->*values).empty();
  };
  Input planned;
  switch (input.source) {
    case ProgramInput::kPosition:
    case ProgramInput::kLocal:
      planned.isArray = true;
      break;
    case ProgramInput::kNormal:
      planned.isArray = has(&Mesh::normals);
      // Used for meshes with their own buffers but no normals; for small meshes Write stores the
      // same direction for each vertex.
      planned.value = {0, 1, 0, 0};
      break;
    case ProgramInput::kUv:
      planned.isArray = has(&Mesh::uvs);
      break;
    case ProgramInput::kColour:
      planned.isArray = has(&Mesh::colours);
      planned.value = glm::vec4(1);
      break;
    default:
      // Values of 2, 2 and 5 in a run need an array, while 2, 2 and 2 are passed once as a
      // constant. A run of one item never needs an array here.
      planned.value = ValueOf(run.items[0], input);
      planned.isArray = std::ranges::any_of(
          run.items.subspan(1), [&](const GlItem& i) { return ValueOf(i, input) != planned.value; });
  }
  // Each input gets a block of its own for the whole run. For 100 vertices at the start of the
  // buffer, positions take bytes 0 to 1199 and uvs, if next, 1200 to 1999.
  if (run.mesh == nullptr && planned.isArray) {
    planned.at = vertexBytes_;
    vertexBytes_ += run.vertices * BytesOf(input);
  }
  return planned;
}

void GlBatches::Write(const Run& run, std::byte* vertices, std::uint32_t* indices) const {
  const auto& inputs = run.items[0].program->inputs;
  // Vertices of the run's earlier items; this shifts both the place in each block and the indices.
  std::size_t done = 0;
  for (const GlItem& item : run.items) {
    const Mesh& mesh = *item.item->mesh;
    const std::size_t count = mesh.positions.size();
    for (std::size_t i = 0; i < inputs.size(); ++i) {
      const Input& planned = inputs_[run.firstInput + i];
      if (!planned.isArray) continue;
      std::byte* to = vertices + planned.at + done * BytesOf(inputs[i]);
      switch (inputs[i].source) {
        case ProgramInput::kPosition:
          WritePlaced(mesh.positions, item.item->place, 1, reinterpret_cast<float*>(to));
          break;
        case ProgramInput::kNormal:
          if (mesh.normals.size() == count) {
            WritePlaced(mesh.normals, item.item->place, 0, reinterpret_cast<float*>(to));
          } else {
            WriteOr({}, count, glm::vec3(0, 1, 0), to);
          }
          break;
        case ProgramInput::kLocal:
          WriteOr(mesh.positions, count, {}, to);
          break;
        case ProgramInput::kUv:
          WriteOr(mesh.uvs, count, {}, to);
          break;
        case ProgramInput::kColour:
          WriteOr(mesh.colours, count, ~0u, to);
          break;
        default: {
          const glm::vec4 value = ValueOf(item, inputs[i]);
          const std::size_t size = BytesOf(inputs[i]);
          // Copies only the leading components that the program takes, such as x and y for an
          // input of two.
          for (std::size_t v = 0; v < count; ++v) std::memcpy(to + v * size, &value, size);
        }
      }
    }
    const std::size_t used = IndexCount(*item.item);
    const std::uint32_t* from = mesh.indices.data() + item.item->firstIndex;
    // Indices count from the start of the run, not of the buffer, because Draw points the
    // attributes at the run's own blocks. After an item of 24 vertices, index 3 becomes 27.
    for (std::size_t i = 0; i < used; ++i) *indices++ = from[i] + static_cast<std::uint32_t>(done);
    done += count;
  }
}

std::size_t GlBatches::Draw(const Run& run) {
  const GlProgram& program = *run.items[0].program;
  // Vertices of small meshes are already in world coordinates, so the identity keeps them from
  // being placed twice.
  const glm::mat4 place = run.mesh != nullptr ? run.items[0].item->place : glm::mat4(1);
  glUniformMatrix4fv(program.place, 1, GL_FALSE, glm::value_ptr(place));

  glBindBuffer(GL_ARRAY_BUFFER, run.mesh != nullptr ? run.mesh->vertexBuffer : vertexBuffer_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, run.mesh != nullptr ? run.mesh->indexBuffer : indexBuffer_);
  for (std::size_t i = 0; i < program.inputs.size(); ++i) {
    const ProgramInput& input = program.inputs[i];
    Input from = inputs_[run.firstInput + i];
    // The offsets now come from the mesh's own buffer, and positions keep the 0 that PlanInput
    // left. Sources after kColour in the enum stay constants, as do attributes that the mesh
    // lacks.
    if (run.mesh != nullptr) {
      using Source = ProgramInput::Source;
      if (input.source == Source::kNormal) from.at = run.mesh->normals;
      if (input.source == Source::kUv) from.at = run.mesh->uvs;
      if (input.source == Source::kColour) from.at = run.mesh->colours;
      from.isArray = from.at != GlMesh::kNone && input.source <= Source::kColour;
    }
    if (!from.isArray) {
      // With its array disabled, an attribute takes the constant set here for all vertices. An
      // array left enabled by an earlier run would be read instead.
      glDisableVertexAttribArray(input.location);
      glVertexAttrib4fv(input.location, glm::value_ptr(from.value));
      continue;
    }
    // Colours are four bytes that are normalised, so that 255 arrives as 1.0; all other inputs are
    // floats.
    const bool bytes = input.source == ProgramInput::kColour;
    const int components = bytes ? 4 : static_cast<int>(BytesOf(input) / sizeof(float));
    glEnableVertexAttribArray(input.location);
    glVertexAttribPointer(input.location, components, bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, bytes, 0,
                          reinterpret_cast<const void*>(from.at));
  }

  std::size_t first = run.indexAt, count = run.indices;
  // The same clamping as in IndexCount, but by the count of the GPU mesh, as the CPU arrays may be
  // empty.
  if (run.mesh != nullptr) {
    const DrawItem& item = *run.items[0].item;
    const std::size_t all = run.mesh->indexCount;
    first = std::min<std::size_t>(item.firstIndex, all);
    count = item.indexCount != 0 ? std::min<std::size_t>(item.indexCount, all - first) : all - first;
  }
  if (count != 0) {
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * sizeof(std::uint32_t)));
  }
  return count / 3;
}

}  // namespace engine
