#include "engine/render/gl_textures.h"

#include <algorithm>

namespace engine {

namespace {

struct Format {
  GLint internal;
  GLenum external, type;
  int bytes;
};

Format FormatOf(PixelFormat format) {
  switch (format) {
    case PixelFormat::R8:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
    case PixelFormat::Depth24:
      return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, 0};
    default:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
  }
}

}  // namespace

GlTextures::~GlTextures() {
  for (const auto& [parts, frame] : frames_) glDeleteFramebuffers(1, &frame.name);
}

// Rows lie from the top in memory and from the bottom on the card.
void GlTextures::Upload(const Texture& texture, int firstRow, int endRow, bool whole) {
  const Format f = FormatOf(texture.format);
  const std::size_t row = static_cast<std::size_t>(texture.width) * f.bytes;
  std::vector<std::uint8_t> flipped(row * (endRow - firstRow));
  for (int y = firstRow; y < endRow; ++y) {
    std::copy_n(&texture.pixels[y * row], row, &flipped[(endRow - 1 - y) * row]);
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  if (whole) {
    glTexImage2D(GL_TEXTURE_2D, 0, f.internal, texture.width, texture.height, 0, f.external, f.type,
                 flipped.data());
  } else {
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.height - endRow, texture.width, endRow - firstRow,
                    f.external, f.type, flipped.data());
  }
}

GLuint GlTextures::Use(const Texture& texture) {
  auto* known = dynamic_cast<GlTexture*>(texture.gpu.get());
  const bool isNew = known == nullptr;
  const bool isWhole = isNew || known->version != texture.version;
  if (!isWhole && texture.dirtyEnd <= texture.dirtyFirst) return known->name;
  if (isNew) {
    auto made = std::make_shared<GlTexture>();
    glGenTextures(1, &made->name);
    known = made.get();
    texture.gpu = std::move(made);
  }
  glBindTexture(GL_TEXTURE_2D, known->name);
  if (isNew) {
    const GLint filter = texture.filter == Filter::Linear ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = texture.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    if (texture.format == PixelFormat::R8 && !texture.drawn) {
      const GLenum from[] = {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B};
      for (const GLenum part : from) glTexParameteri(GL_TEXTURE_2D, part, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
  }
  if (texture.drawn) {
    const Format f = FormatOf(texture.format);
    glTexImage2D(GL_TEXTURE_2D, 0, f.internal, texture.width, texture.height, 0, f.external, f.type, nullptr);
  } else if (isWhole) {
    Upload(texture, 0, texture.height, true);
  } else {
    Upload(texture, texture.dirtyFirst, texture.dirtyEnd, false);
  }
  texture.dirtyFirst = texture.dirtyEnd = 0;
  known->version = texture.version;
  return known->name;
}

void GlTextures::Bind(const Target& target) {
  if (target.isScreen()) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return;
  }
  const GLuint colour = target.colour != nullptr ? Use(*target.colour) : 0;
  const GLuint depth = target.depth != nullptr ? Use(*target.depth) : 0;
  // The card reuses the names of textures that are gone.
  std::erase_if(frames_, [](const auto& entry) {
    const Frame& frame = entry.second;
    const bool gone = (entry.first.first != 0 && frame.colour.expired()) ||
                      (entry.first.second != 0 && frame.depth.expired());
    if (gone) glDeleteFramebuffers(1, &frame.name);
    return gone;
  });
  const auto [entry, isNew] = frames_.try_emplace({colour, depth});
  Frame& frame = entry->second;
  if (isNew) {
    glGenFramebuffers(1, &frame.name);
    if (target.colour != nullptr) frame.colour = target.colour->gpu;
    if (target.depth != nullptr) frame.depth = target.depth->gpu;
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame.name);
  if (!isNew) return;
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour, 0);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
}

}  // namespace engine
