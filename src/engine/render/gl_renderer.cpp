#include <epoxy/gl.h>
#include <malloc.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <array>
#include <bit>
#include <chrono>
#include <cstring>
#include <deque>
#include <glm/geometric.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <unordered_map>
#include <vector>

#include "engine/render/compile_ahead.h"
#include "engine/render/gl_batches.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"

namespace engine {

namespace {

constexpr int kFirstBlendedQueue = 2500;
constexpr std::size_t kTrianglesAtOnce = 12'000;

// Maps signed numbers to unsigned ones and keeps their order.
std::uint64_t Rank(int number) { return static_cast<std::uint32_t>(number) ^ 1u << 31; }

// Draws with OpenGL ES 3.0. Combines items into few large draw calls, which are fast on a phone and with
// Mesa's software driver.
class GlRenderer : public Renderer {
 public:
  GlRenderer();
  ~GlRenderer() override;

  void AddShader(const std::string& name, const Shader& shader) override;
  void Draw(const View& view, std::span<const DrawItem> items) override;
  void Run(const CommandList& commands) override;
  std::shared_ptr<Texture> Read(const Target& target) override;
  void EndFrame() override;
  void CompileAhead() { compilesAhead_ = true; }

 private:
  // A combination of a shader and settings for which drivers compile separate code.
  struct Use {
    std::string shader;
    unsigned set = 0;  // a bit for each optional value that is set
    bool blended = false, toScreen = true, varied = true;
  };
  void AddUses(const std::string& name, const Shader& shader);
  void Rehearse(const Use& use);
  void Open(const View& view);
  void Sort(const View& view, std::span<const DrawItem> items);
  GlShader& Find(const std::string& name);
  void DrawRun(const GlBatches::Run& run);
  void SetUniforms(const GlItem& item);
  void Copy(const std::shared_ptr<Texture>& from, const Target& to);
  void FreeTrash();

  std::shared_ptr<GlTrash> trash_ = std::make_shared<GlTrash>();
  GlTextures textures_{trash_};
  GlBatches batches_{trash_};
  std::unordered_map<std::string, std::unique_ptr<GlShader>> shaders_;
  std::vector<GlItem> sorted_;
  std::unordered_map<const Material*, std::uint64_t> materials_;
  GLuint vertexArray_ = 0, frameBuffer_ = 0;
  Target current_;  // target that was drawn into last
  bool isSoftware_ = false, compilesAhead_ = false;
  std::deque<Use> untried_;
  std::shared_ptr<Mesh> wholeView_ = std::make_shared<Mesh>();
  std::shared_ptr<const Material> plain_;  // copies a picture unchanged
};

GlRenderer::GlRenderer() {
  isSoftware_ = IsSoftwareDriver();
  if (isSoftware_) {
    // The driver allocates and frees about ten megabytes per frame. Keeping that memory avoids thousands of
    // page faults.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_TOP_PAD, 64 << 20);
  }
  glGenVertexArrays(1, &vertexArray_);
  glBindVertexArray(vertexArray_);
  glGenBuffers(1, &frameBuffer_);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBuffer_);
  glFrontFace(GL_CW);
  glDepthFunc(GL_LEQUAL);

  for (const auto& [name, shader] : BuiltInShaders()) AddShader(name, shader);
  auto plain = std::make_shared<Material>();
  plain->shader = "Copy";
  plain_ = std::move(plain);
  wholeView_->positions = {{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}};
  wholeView_->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  wholeView_->indices = {0, 1, 2, 0, 2, 3};
}

GlRenderer::~GlRenderer() {
  FreeTrash();
  glDeleteBuffers(1, &frameBuffer_);
  glDeleteVertexArrays(1, &vertexArray_);
}

void GlRenderer::AddShader(const std::string& name, const Shader& shader) {
  shaders_[name] = std::make_unique<GlShader>(name, shader);
  AddUses(name, shader);
}

void GlRenderer::AddUses(const std::string& name, const Shader& shader) {
  for (const bool toScreen : {true, false}) {
    for (unsigned set = 0; set < 1u << shader.optional.size(); ++set) {
      for (const bool varied : {false, true}) {
        untried_.push_back({name, set, false, toScreen, varied});
        if (shader.blend == Shader::Blend::ByQueue) untried_.push_back({name, set, true, toScreen, varied});
      }
    }
  }
}

// Makes the driver compile the code for one use, by drawing two triangles without any extent. If
// `use.varied`, the triangles differ in all values, and the size of their texture isn't a power of two.
void GlRenderer::Rehearse(const Use& use) {
  static const auto corner = [] {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions.resize(3, glm::vec3(0));
    mesh->indices = {0, 1, 2};
    return mesh;
  }();
  static const auto odd = std::make_shared<Texture>(3, 3), even = std::make_shared<Texture>(2, 2);
  static const Target kTexture{Texture::Drawn(4, 4, PixelFormat::Rgba8),
                               Texture::Drawn(4, 4, PixelFormat::Depth24)};
  auto material = std::make_shared<Material>();
  material->shader = use.shader;
  material->queue = use.blended ? kFirstBlendedQueue : 0;
  const GlShader& shader = Find(use.shader);
  for (std::size_t i = 0; i < shader.shader.optional.size(); ++i) {
    if ((use.set & 1u << i) != 0)
      material->values.Set(ValueId(shader.shader.optional[i]), use.varied ? odd : even);
  }
  std::array<DrawItem, 2> items;
  std::array<Values, 2> own;
  for (DrawItem& item : items) {
    item.mesh = corner;
    item.material = material;
  }
  const GlProgram& program = Find(use.shader).ProgramFor(items[0]);
  for (const GlProgram::Uniform& uniform : program.uniforms) {
    if (uniform.type == GL_SAMPLER_2D) material->values.Set(uniform.value, use.varied ? odd : even);
  }
  if (use.varied) {
    for (const GlProgram::Input& input : program.inputs) {
      if (input.source != GlProgram::Input::kValue) continue;
      for (int i = 0; i < 2; ++i) own[i].Set(input.value, glm::vec4(float(i)));
    }
    for (int i = 0; i < 2; ++i) items[i].own = &own[i];
  }
  View view;
  if (!use.toScreen) view.target = kTexture;
  Draw(view, items);
}

GlShader& GlRenderer::Find(const std::string& name) {
  const auto found = shaders_.find(name);
  if (found != shaders_.end()) return *found->second;
  spdlog::error("there is no shader {}; Unlit takes its place", name);
  AddShader(name, shaders_.at("Unlit")->shader);
  return *shaders_.at(name);
}

void GlRenderer::Open(const View& view) {
  textures_.Bind(view.target);
  current_ = view.target;
  const glm::vec2 size = view.target.size();
  const glm::ivec2 from(size * glm::vec2(view.viewport.x, view.viewport.y) + .5f);
  const glm::ivec2 to(size * glm::vec2(view.viewport.x + view.viewport.z, view.viewport.y + view.viewport.w) +
                      .5f);
  glViewport(from.x, from.y, to.x - from.x, to.y - from.y);

  if (view.clear == Clear::Nothing) return;
  const bool whole = view.viewport == glm::vec4(0, 0, 1, 1);
  if (!whole) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
  }
  glDepthMask(GL_TRUE);
  glClearColor(view.background.r, view.background.g, view.background.b, view.background.a);
  glClear(GL_DEPTH_BUFFER_BIT | (view.clear == Clear::Colour ? GL_COLOR_BUFFER_BIT : 0));
  if (!whole) glDisable(GL_SCISSOR_TEST);
}

// Sorts items by queue and order. Within them, solid items are sorted by material and from near to far, so
// that hidden parts cost little, and blended ones from far to near. Items without depth keep the order of the
// list.
void GlRenderer::Sort(const View& view, std::span<const DrawItem> items) {
  const glm::vec3 viewpoint = glm::inverse(view.view)[3];
  sorted_.clear();
  materials_.clear();
  const Material* material = nullptr;
  GlShader* shader = nullptr;
  std::uint64_t number = 0;  // number of the material, which keeps its items together; unused without depth
  for (const DrawItem& item : items) {
    if (item.material.get() != material) {
      material = item.material.get();
      shader = &Find(material->shader);
      if (shader->shader.depth) number = materials_.emplace(material, materials_.size()).first->second;
    }
    GlItem& sorted = sorted_.emplace_back();
    sorted.item = &item;
    sorted.shader = shader;
    sorted.program = &shader->ProgramFor(item);
    const Shader::Blend blend = shader->shader.blend;
    sorted.blended = blend == Shader::Blend::ByQueue ? material->queue >= kFirstBlendedQueue
                                                     : blend != Shader::Blend::Never;
    sorted.key.first = Rank(material->queue) << 32 | Rank(item.order);
    if (!shader->shader.depth) continue;
    const glm::vec3 centre = item.place * glm::vec4(item.mesh->bounds.centre(), 1);
    const std::uint64_t distance = std::bit_cast<std::uint32_t>(glm::distance(centre, viewpoint));
    sorted.key.second = sorted.blended ? ~distance : number << 32 | distance;
  }
  if (!std::ranges::is_sorted(sorted_, {}, &GlItem::key)) std::ranges::stable_sort(sorted_, {}, &GlItem::key);
}

void GlRenderer::Draw(const View& view, std::span<const DrawItem> items) {
  Open(view);
  if (items.empty()) return;
  const GlFrame frame(view);
  glBindBuffer(GL_UNIFORM_BUFFER, frameBuffer_);
  glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
  Sort(view, items);
  std::size_t flushed = count_.triangles;
  for (const GlBatches::Run& run : batches_.Prepare(sorted_)) {
    DrawRun(run);
    // The software driver fills pixels on its own threads, but only after a flush. Flushing early lets them
    // work while this thread goes on. Each flush costs about .2 ms, because the unfinished picture is read
    // again.
    if (!isSoftware_ || count_.triangles - flushed < kTrianglesAtOnce) continue;
    glFlush();
    flushed = count_.triangles;
  }
  count_.items += items.size();
}

void GlRenderer::DrawRun(const GlBatches::Run& run) {
  const GlItem& first = run.items[0];
  const Shader& shader = first.shader->shader;
  const auto set = [](GLenum what, bool on) {
    if (on) return glEnable(what);
    glDisable(what);
  };
  set(GL_BLEND, first.blended);
  if (first.blended) {
    const GLenum to = shader.blend == Shader::Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    glBlendFuncSeparate(GL_SRC_ALPHA, to, GL_ONE, to);
  }
  set(GL_DEPTH_TEST, shader.depth);
  glDepthMask(!first.blended);
  set(GL_CULL_FACE, !shader.bothSides);
  glUseProgram(first.program->name);
  SetUniforms(first);
  count_.triangles += batches_.Draw(run);
  ++count_.draws;
}

void GlRenderer::SetUniforms(const GlItem& item) {
  for (const GlProgram::Uniform& uniform : item.program->uniforms) {
    const Values::Value* value = item.shader->Find(*item.item, uniform.value);
    if (uniform.type == GL_SAMPLER_2D) {
      const auto* texture = value != nullptr ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
      glActiveTexture(GL_TEXTURE0 + uniform.unit);  // comes first, as Name may bind a new texture to fill it
      const GLuint name = textures_.Name(texture != nullptr ? *texture : nullptr);
      glBindTexture(GL_TEXTURE_2D, name);
      continue;
    }
    glm::vec4 number(0);
    if (value != nullptr && std::holds_alternative<float>(*value))
      number = glm::vec4(std::get<float>(*value));
    if (value != nullptr && std::holds_alternative<glm::vec4>(*value)) number = std::get<glm::vec4>(*value);
    if (uniform.type == GL_FLOAT) {
      glUniform1f(uniform.location, number.x);
    } else {
      glUniform4fv(uniform.location, 1, glm::value_ptr(number));
    }
  }
}

void GlRenderer::Run(const CommandList& commands) {
  for (const Command& command : commands) {
    ++count_.commands;
    // The screen may be multisampled, which rules out a copy: the texture is drawn instead.
    const auto& through = command.through == nullptr && command.to.isScreen() ? plain_ : command.through;
    if (through == nullptr) {
      Copy(command.from, command.to);
      continue;
    }
    std::shared_ptr<Texture> from = command.from != nullptr ? command.from : current_.colour;
    if (from == nullptr || from == command.to.colour) {
      // A texture can't be read while it is drawn into, so a copy of it is read.
      const glm::ivec2 size = current_.size();
      from = Texture::Drawn(size.x, size.y, PixelFormat::Rgba8);
      Copy(command.from, {from, nullptr});
    }
    Values picture;
    picture.Set(ValueId("_MainTex"), from);
    DrawItem item;
    item.mesh = wholeView_;
    item.material = through;
    item.own = &picture;
    View view;
    view.target = command.to;
    Draw(view, {&item, 1});
  }
}

void GlRenderer::Copy(const std::shared_ptr<Texture>& from, const Target& to) {
  const Target source = from != nullptr ? Target{from, nullptr} : current_;
  const glm::ivec2 size = source.size(), target = to.size();
  textures_.Bind(source);
  GLint read = 0;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &read);
  textures_.Bind(to);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, read);
  glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, target.x, target.y, GL_COLOR_BUFFER_BIT,
                    size == target ? GL_NEAREST : GL_LINEAR);
  current_ = to;
}

std::shared_ptr<Texture> GlRenderer::Read(const Target& target) {
  textures_.Bind(target);
  const glm::ivec2 size = target.size();
  auto picture = std::make_shared<Texture>(size.x, size.y);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture->pixels.data());
  // OpenGL returns the lowest row first.
  const std::size_t row = static_cast<std::size_t>(size.x) * 4;
  std::uint8_t* const pixels = picture->pixels.data();
  std::vector<std::uint8_t> kept(row);
  for (int y = 0; y < size.y / 2; ++y) {
    std::uint8_t *const upper = pixels + row * y, *const lower = pixels + row * (size.y - 1 - y);
    std::memcpy(kept.data(), upper, row);
    std::memcpy(upper, lower, row);
    std::memcpy(lower, kept.data(), row);
  }
  return picture;
}

void GlRenderer::EndFrame() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds kShare(20);  // time for compiling shaders in a frame
  const Count drawn = count_;
  for (const auto begin = Clock::now();
       compilesAhead_ && !untried_.empty() && Clock::now() - begin < kShare;) {
    Rehearse(untried_.front());
    untried_.pop_front();
  }
  count_ = drawn;
  FreeTrash();
  if (const GLenum error = glGetError(); error != GL_NO_ERROR) spdlog::error("OpenGL error {:#x}", error);
  Renderer::EndFrame();
}

void GlRenderer::FreeTrash() {
  const GlTrash::Names names = trash_->Take();
  textures_.Free(names.textures);
  if (!names.buffers.empty())
    glDeleteBuffers(static_cast<GLsizei>(names.buffers.size()), names.buffers.data());
}

}  // namespace

void CompileAhead(Renderer& renderer) {
  if (auto* drawing = dynamic_cast<GlRenderer*>(&renderer)) drawing->CompileAhead();
}

std::unique_ptr<Renderer> MakeGlRenderer() {
  if (epoxy_gl_version() < 30) throw NoGraphics("This machine can't draw with OpenGL ES 3.0.");
  return std::make_unique<GlRenderer>();
}

}  // namespace engine
