#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/render/texture.h"

namespace screens {

// A picture for a note, small enough to be sent.
struct NotePicture {
  static constexpr std::size_t kMostBytes = 256 * 1024;
  static constexpr int kMostPixels = 6000;  // for each side; larger pictures are refused

  enum class Error { Unknown, TooLarge, UnsupportedType };

  std::string name;      // name of the player's file
  std::string mimeType;  // "image/jpeg" or "image/png"
  std::vector<std::uint8_t> data;
  std::shared_ptr<engine::Texture> texture;  // the picture for the screen

  // Returns the MIME type by the file's name, or an empty text if such a file can't be sent.
  static std::string MimeTypeOf(const std::string& fileName);

  // Reads a file that the player has chosen. Turns the picture upright, and shrinks it as far as necessary.
  static std::variant<Error, NotePicture> Make(const std::filesystem::path& file);
};

}  // namespace screens
