#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/render/texture.h"

namespace screens {

// A picture as a note carries it: small enough to be sent.
struct NotePicture {
  static constexpr std::size_t kMostBytes = 256 * 1024;
  static constexpr int kMostPixels = 6000;  // a side that long is refused

  enum class Error { Unknown, TooLarge, UnsupportedType };

  std::string name;      // of the player's file
  std::string mimeType;  // "image/jpeg" or "image/png"
  std::vector<std::uint8_t> data;
  std::shared_ptr<engine::Texture> texture;  // what it looks like

  // Of a file's name; empty for what can't be sent.
  static std::string MimeTypeOf(const std::string& fileName);

  // Makes one of a file that the player has chosen: turned upright, and as small as it has to be.
  static std::variant<Error, NotePicture> Make(const std::filesystem::path& file);
};

}  // namespace screens
