#include "engine/render/gl_objects.h"

#include <algorithm>
#include <cstring>

#include "engine/render/mesh.h"

namespace engine {

void GlTrash::AddTexture(GLuint name) {
  std::lock_guard lock(mutex_);
  names_.textures.push_back(name);
}

void GlTrash::AddBuffer(GLuint name) {
  std::lock_guard lock(mutex_);
  names_.buffers.push_back(name);
}

GlTrash::Names GlTrash::Take() {
  std::lock_guard lock(mutex_);
  return std::exchange(names_, {});
}

// ---- Textures

namespace {

struct Format {
  GLenum internal, pixels, type;
  int bytes;
};

Format FormatOf(PixelFormat format) {
  switch (format) {
    case PixelFormat::Rgba8:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
    case PixelFormat::R8:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
    case PixelFormat::Depth24:
      return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, 4};
  }
  throw std::logic_error("unknown pixel format");
}

}  // namespace

struct GlTextures::Gpu : GpuResource {
  explicit Gpu(std::shared_ptr<GlTrash> trash) : trash(std::move(trash)) { glGenTextures(1, &name); }
  ~Gpu() override { trash->AddTexture(name); }

  std::shared_ptr<GlTrash> trash;
  GLuint name = 0;
  int width = 0, height = 0;
  std::uint32_t version = 0;
};

GlTextures::GlTextures(std::shared_ptr<GlTrash> trash)
    : trash_(std::move(trash)), white_(std::make_shared<Texture>(1, 1)) {
  std::ranges::fill(white_->pixels, 255);
}

GlTextures::~GlTextures() {
  for (const auto& [parts, framebuffer] : framebuffers_) glDeleteFramebuffers(1, &framebuffer);
}

GLuint GlTextures::Name(const std::shared_ptr<Texture>& texture) {
  if (texture == nullptr) return Name(white_);
  auto gpu = std::dynamic_pointer_cast<Gpu>(texture->gpu);
  const bool fits = gpu != nullptr && gpu->trash == trash_ && gpu->width == texture->width &&
                    gpu->height == texture->height;
  if (!fits) {
    texture->gpu = gpu = std::make_shared<Gpu>(trash_);
    gpu->width = texture->width;
    gpu->height = texture->height;
    glBindTexture(GL_TEXTURE_2D, gpu->name);
    glTexStorage2D(GL_TEXTURE_2D, 1, FormatOf(texture->format).internal, texture->width, texture->height);
    const GLint filter = texture->filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture->wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    if (texture->format == PixelFormat::R8 && !texture->drawn) {
      for (const GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
        glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
  }
  if (!texture->drawn) Upload(*texture, *gpu);
  return gpu->name;
}

void GlTextures::Upload(const Texture& texture, Gpu& gpu) {
  int first = 0, end = texture.height;
  if (gpu.version == texture.version) {
    first = std::max(texture.dirtyFirst, 0);
    end = std::min(texture.dirtyEnd, texture.height);
  }
  texture.dirtyFirst = texture.dirtyEnd = 0;
  gpu.version = texture.version;
  const Format format = FormatOf(texture.format);
  const std::size_t row = static_cast<std::size_t>(texture.width) * format.bytes;
  if (first >= end || texture.pixels.size() < row * texture.height) return;

  constexpr int kAtOnce = 64;  // rows copied at a time, few enough for the processor's cache
  glBindTexture(GL_TEXTURE_2D, gpu.name);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  for (; first < end; first += kAtOnce) {
    const int next = std::min(first + kAtOnce, end);
    flipped_.resize(row * (next - first));
    for (int y = first; y < next; ++y)
      std::memcpy(&flipped_[row * (next - 1 - y)], &texture.pixels[row * y], row);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.height - next, texture.width, next - first, format.pixels,
                    format.type, flipped_.data());
  }
}

void GlTextures::Bind(const Target& target) {
  if (target.isScreen()) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return;
  }
  const GLuint colour = target.colour != nullptr ? Name(target.colour) : 0;
  const GLuint depth = target.depth != nullptr ? Name(target.depth) : 0;
  GLuint& framebuffer = framebuffers_[{colour, depth}];
  if (framebuffer != 0) {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    return;
  }
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (colour != 0) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour, 0);
  if (depth != 0) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
}

void GlTextures::Free(const std::vector<GLuint>& textures) {
  if (textures.empty()) return;
  std::erase_if(framebuffers_, [&](const auto& entry) {
    const auto& [parts, framebuffer] = entry;
    const bool gone = std::ranges::find(textures, parts.first) != textures.end() ||
                      std::ranges::find(textures, parts.second) != textures.end();
    if (gone) glDeleteFramebuffers(1, &framebuffer);
    return gone;
  });
  glDeleteTextures(static_cast<GLsizei>(textures.size()), textures.data());
}

// ---- Meshes

GlMesh::GlMesh(const Mesh& mesh, std::shared_ptr<GlTrash> trash)
    : indexCount(static_cast<GLsizei>(mesh.indices.size())),
      trash_(std::move(trash)),
      version_(mesh.version) {
  const std::size_t count = mesh.positions.size();
  std::size_t size = count * sizeof(glm::vec3);
  const auto place = [&](const auto& values, std::size_t& at) {
    if (values.size() != count) return;
    at = size;
    size += values.size() * sizeof(values[0]);
  };
  place(mesh.normals, normals);
  place(mesh.uvs, uvs);
  place(mesh.colours, colours);

  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &indexBuffer);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_STATIC_DRAW);
  const auto upload = [](const auto& values, std::size_t at) {
    if (at != kNone) glBufferSubData(GL_ARRAY_BUFFER, at, values.size() * sizeof(values[0]), values.data());
  };
  upload(mesh.positions, 0);
  upload(mesh.normals, normals);
  upload(mesh.uvs, uvs);
  upload(mesh.colours, colours);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.indices.size() * sizeof(mesh.indices[0]), mesh.indices.data(),
               GL_STATIC_DRAW);
}

GlMesh::~GlMesh() {
  trash_->AddBuffer(vertexBuffer);
  trash_->AddBuffer(indexBuffer);
}

const GlMesh& GlMesh::Of(const Mesh& mesh, const std::shared_ptr<GlTrash>& trash) {
  const auto* gpu = dynamic_cast<const GlMesh*>(mesh.gpu.get());
  if (gpu == nullptr || gpu->trash_ != trash || gpu->version_ != mesh.version) {
    auto made = std::make_shared<GlMesh>(mesh, trash);
    gpu = made.get();
    mesh.gpu = std::move(made);
    if (mesh.released) mesh.DropArrays();
  }
  return *gpu;
}

}  // namespace engine
