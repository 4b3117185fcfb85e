#include <spdlog/spdlog.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/render/gl_meshes.h"
#include "engine/render/gl_textures.h"
#include "engine/render/screen.h"
#include "engine/render/window.h"

namespace engine {

namespace {

constexpr int kFirstBlendedQueue = 2500;

constexpr char kPlainVertex[] = R"(
in vec4 _Color;
out vec4 tint;
out vec2 at;
void main() { tint = colour * _Color; at = uv; Project(position); }
)";
constexpr char kPlainFragment[] = R"(
uniform sampler2D _MainTex;
in vec4 tint;
in vec2 at;
void main() {
  vec4 c = tint;
#ifdef HAS_MainTex
  c *= texture(_MainTex, at);
#endif
  pixel = vec4(Fogged(c.rgb), c.a);
}
)";
constexpr char kLitVertex[] = R"(
in vec4 _Color;
out vec4 tint;
out vec2 at;
void main() { tint = colour * _Color * vec4(Lit(normal), 1.0); at = uv; Project(position); }
)";
constexpr char kUiVertex[] = R"(
in vec4 _Color;
in vec4 _ClipRect;
out vec4 tint;
out vec2 at;
out vec2 place;
flat out vec4 clip;
void main() {
  tint = colour * _Color;
  at = uv;
  place = local.xy;
  clip = _ClipRect;
  Project(position);
}
)";
constexpr char kUiFragment[] = R"(
uniform sampler2D _MainTex;
in vec4 tint;
in vec2 at;
in vec2 place;
flat in vec4 clip;
void main() {
  if (clip.x < clip.z && (any(lessThan(place, clip.xy)) || any(greaterThan(place, clip.zw)))) discard;
  pixel = tint * texture(_MainTex, at);
}
)";
constexpr char kCopyVertex[] = R"(
out vec2 at;
void main() { at = uv; gl_Position = vec4(local.xy, 0.0, 1.0); engine_fogAmount = 0.0; }
)";
constexpr char kCopyFragment[] = R"(
uniform sampler2D _MainTex;
in vec2 at;
void main() { pixel = texture(_MainTex, at); }
)";

// Draws with OpenGL ES 3.0. Items of one shader and the same common values go into one draw, however many
// meshes, places and colours they have.
class GlRenderer : public Renderer {
 public:
  GlRenderer() {
    Shader shader{kPlainVertex, kPlainFragment, Shader::Blend::ByQueue, true, false, {"_MainTex"}, {}};
    shader.defaults.Set(ValueId("_Color"), glm::vec4(1));
    AddShader("Unlit", shader);
    shader.vertex = kLitVertex;
    AddShader("Lit", shader);
    shader.vertex = kUiVertex;
    shader.fragment = kUiFragment;
    shader.blend = Shader::Blend::Alpha;
    shader.depth = false;
    shader.bothSides = true;
    shader.optional.clear();
    AddShader("UI", shader);
    AddShader("Copy", {kCopyVertex, kCopyFragment, Shader::Blend::Never, false, true, {}, {}});
    white_ = std::make_shared<Texture>(1, 1);
    white_->pixels.assign(4, 255);
    whole_.positions = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}};
    whole_.uvs = {{0, 0}, {0, 2}, {2, 0}};
    whole_.indices = {0, 1, 2};
    glFrontFace(GL_CW);
    glDepthFunc(GL_LEQUAL);
  }

  void AddShader(const std::string& name, const Shader& shader) override {
    Entry entry{shader, {}};
    ProgramOf(name, entry, 0);  // a mistake shows now, not at the first use
    shaders_[name] = std::move(entry);
  }

  void Draw(const View& view, std::span<const DrawItem> items) override {
    Begin(view);
    Sort(items);
    meshes_.BeginDraw();
    indices_.clear();
    batches_.clear();
    for (const DrawItem* item : sorted_) Add(*item);
    if (batches_.empty()) return;
    meshes_.Bind(indices_);
    meshes_.Flush();
    const GlProgram* program = nullptr;
    for (const Batch& batch : batches_) {
      if (batch.program != program) (program = batch.program)->Use(view);
      SetUniforms(batch);
      SetState(*batch.shader, batch.queue);
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
      ++count_.draws;
    }
  }

  void Run(const CommandList& commands) override {
    for (const Command& command : commands) {
      const auto from = command.from != nullptr ? command.from : Copied(drawnLast_);
      DrawItem item;
      item.mesh = std::shared_ptr<const Mesh>(std::shared_ptr<void>(), &whole_);
      auto material = std::make_shared<Material>();
      if (command.through != nullptr) *material = *command.through;
      if (command.through == nullptr) material->shader = "Copy";
      material->values.Set(ValueId("_MainTex"), from);
      item.material = std::move(material);
      View view;
      view.target = command.to;
      Draw(view, {&item, 1});
      ++count_.commands;
    }
  }

  std::shared_ptr<Texture> Read(const Target& target) override {
    textures_.Bind(target);
    const glm::ivec2 size = target.size();
    auto picture = std::make_shared<Texture>(size.x, size.y);
    std::vector<std::uint8_t> rows(picture->pixels.size());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    const std::size_t row = static_cast<std::size_t>(size.x) * 4;
    for (int y = 0; y < size.y; ++y)
      std::copy_n(&rows[(size.y - 1 - y) * row], row, &picture->pixels[y * row]);
    return picture;
  }

 private:
  struct Entry {
    Shader shader;
    std::map<unsigned, std::unique_ptr<GlProgram>> programs;  // by which optional values are set
  };
  struct Batch {
    const Shader* shader;
    const GlProgram* program;
    const DrawItem* first;  // its common values are those of all
    int queue;
    std::size_t firstIndex, indexCount;
  };

  static const Values::Value* Find(const DrawItem& item, const Shader& shader, int id) {
    if (item.own != nullptr) {
      if (const auto* value = item.own->Find(id)) return value;
    }
    const auto* value = item.material->values.Find(id);
    return value != nullptr ? value : shader.defaults.Find(id);
  }
  static glm::vec4 Number(const Values::Value* value) {
    if (value == nullptr) return glm::vec4(0);
    if (const auto* number = std::get_if<float>(value)) return glm::vec4(*number);
    const auto* vector = std::get_if<glm::vec4>(value);
    return vector != nullptr ? *vector : glm::vec4(0);
  }

  static const GlProgram& ProgramOf(const std::string& name, Entry& entry, unsigned set) {
    auto& program = entry.programs[set];
    if (program == nullptr) {
      std::vector<std::string> defined;
      for (std::size_t i = 0; i < entry.shader.optional.size(); ++i) {
        if ((set >> i & 1) != 0) defined.push_back(entry.shader.optional[i]);
      }
      program = std::make_unique<GlProgram>(name, entry.shader, defined);
    }
    return *program;
  }

  void Begin(const View& view) {
    textures_.Bind(view.target);
    drawnLast_ = view.target;
    const glm::vec2 size = view.target.size();
    const glm::ivec4 port(glm::vec2(view.viewport) * size,
                          glm::vec2(view.viewport.z, view.viewport.w) * size);
    glViewport(port.x, port.y, port.z, port.w);
    if (view.clear == Clear::Nothing) return;
    glEnable(GL_SCISSOR_TEST);
    glScissor(port.x, port.y, port.z, port.w);
    glDepthMask(GL_TRUE);
    glClearColor(view.background.r, view.background.g, view.background.b, view.background.a);
    glClear(view.clear == Clear::Colour ? GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT : GL_DEPTH_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
  }

  // By queue and order; within those, opaque items by their look, so that few draws do.
  void Sort(std::span<const DrawItem> items) {
    sorted_.clear();
    for (const DrawItem& item : items) sorted_.push_back(&item);
    std::ranges::stable_sort(sorted_, [](const DrawItem* a, const DrawItem* b) {
      const int queueA = a->material->queue, queueB = b->material->queue;
      if (queueA != queueB) return queueA < queueB;
      if (a->order != b->order) return a->order < b->order;
      return queueA < kFirstBlendedQueue && a->material < b->material;
    });
  }

  void Add(const DrawItem& item) {
    auto found = shaders_.find(item.material->shader);
    if (found == shaders_.end()) {
      if (unknown_.insert(item.material->shader).second)
        spdlog::error("there is no shader {}", item.material->shader);
      found = shaders_.find("Unlit");
    }
    Entry& entry = found->second;
    unsigned set = 0;
    for (std::size_t i = 0; i < entry.shader.optional.size(); ++i) {
      if (Find(item, entry.shader, ValueId(entry.shader.optional[i])) != nullptr) set |= 1u << i;
    }
    const GlProgram& program = ProgramOf(found->first, entry, set);

    const GlMeshes::Copy& copy = meshes_.Use(*item.mesh);
    const glm::mat4& m = item.place;
    glm::vec4 data[kItemVectors] = {{m[0][0], m[1][0], m[2][0], m[3][0]},
                                    {m[0][1], m[1][1], m[2][1], m[3][1]},
                                    {m[0][2], m[1][2], m[2][2], m[3][2]},
                                    {item.layer, 0, 0, 0}};
    for (std::size_t i = 0; i < program.itemValues().size(); ++i) {
      data[4 + i] = Number(Find(item, entry.shader, program.itemValues()[i].id));
    }
    meshes_.SetItem(copy.slot, data);

    if (!Joins(program, entry.shader, item)) {
      batches_.push_back({&entry.shader, &program, &item, item.material->queue, indices_.size(), 0});
    }
    const std::size_t first = item.indexCount != 0 ? item.firstIndex : 0;
    const std::size_t count = item.indexCount != 0 ? item.indexCount : copy.indices.size();
    indices_.insert(indices_.end(), copy.indices.begin() + first, copy.indices.begin() + first + count);
    batches_.back().indexCount += count;
    ++count_.items;
    count_.triangles += count / 3;
  }

  // Whether the item can go into the last draw.
  bool Joins(const GlProgram& program, const Shader& shader, const DrawItem& item) const {
    if (batches_.empty() || batches_.back().program != &program) return false;
    const Batch& last = batches_.back();
    if ((last.queue >= kFirstBlendedQueue) != (item.material->queue >= kFirstBlendedQueue)) return false;
    if (last.first->material == item.material && last.first->own == nullptr && item.own == nullptr)
      return true;
    return std::ranges::all_of(program.uniforms(), [&](const GlProgram::Value& value) {
      const auto *a = Find(*last.first, shader, value.id), *b = Find(item, shader, value.id);
      return a == b || (a != nullptr && b != nullptr && *a == *b);
    });
  }

  void SetUniforms(const Batch& batch) {
    for (const GlProgram::Value& value : batch.program->uniforms()) {
      const auto* set = Find(*batch.first, *batch.shader, value.id);
      if (value.isTexture) {
        const auto* texture = set != nullptr ? std::get_if<std::shared_ptr<Texture>>(set) : nullptr;
        glActiveTexture(GL_TEXTURE0 + value.unit);
        const GLuint name = textures_.Use(texture != nullptr && *texture != nullptr ? **texture : *white_);
        glBindTexture(GL_TEXTURE_2D, name);
        continue;
      }
      const glm::vec4 v = Number(set);
      switch (value.size) {
        case 1:
          glUniform1f(value.place, v.x);
          break;
        case 2:
          glUniform2f(value.place, v.x, v.y);
          break;
        case 3:
          glUniform3f(value.place, v.x, v.y, v.z);
          break;
        default:
          glUniform4f(value.place, v.x, v.y, v.z, v.w);
      }
    }
  }

  static void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

  static void SetState(const Shader& shader, int queue) {
    const bool blended = shader.blend == Shader::Blend::ByQueue ? queue >= kFirstBlendedQueue
                                                                : shader.blend != Shader::Blend::Never;
    Switch(GL_BLEND, blended);
    const GLenum onto = shader.blend == Shader::Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    glBlendFuncSeparate(GL_SRC_ALPHA, onto, GL_ONE, onto);
    Switch(GL_DEPTH_TEST, shader.depth);
    glDepthMask(shader.depth && !blended);
    Switch(GL_CULL_FACE, !shader.bothSides);
  }

  // What stands in a target, as a texture of its own.
  std::shared_ptr<Texture> Copied(const Target& target) {
    const glm::ivec2 size = target.size();
    auto copy = Texture::Drawn(size.x, size.y, PixelFormat::Rgba8);
    const GLuint name = textures_.Use(*copy);
    textures_.Bind(target);
    glBindTexture(GL_TEXTURE_2D, name);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, size.x, size.y);
    return copy;
  }

  GlMeshes meshes_;
  GlTextures textures_;
  std::map<std::string, Entry> shaders_;
  std::set<std::string> unknown_;
  std::shared_ptr<Texture> white_;
  Mesh whole_;  // covers the target
  Target drawnLast_;
  // Kept for their memory.
  std::vector<const DrawItem*> sorted_;
  std::vector<std::uint32_t> indices_;
  std::vector<Batch> batches_;
};

}  // namespace

std::unique_ptr<Renderer> MakeGlRenderer() {
  if (epoxy_gl_version() < 30) throw NoGraphics("This machine can't draw with OpenGL ES 3.0.");
  return std::make_unique<GlRenderer>();
}

}  // namespace engine
