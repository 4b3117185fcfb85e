#include "engine/render/picture.h"

#include <SDL_image.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/files/files.h"
#include "engine/render/picture_head.h"

namespace engine {

namespace {

constexpr int kLargest = 8192;  // pixels per side

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

Surface ToSurface(const Texture& picture) {
  Surface surface(
      SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32));
  for (int y = 0; surface != nullptr && y < picture.height; ++y) {
    std::copy_n(&picture.pixels[static_cast<std::size_t>(y) * picture.width * 4], picture.width * 4,
                static_cast<std::uint8_t*>(surface->pixels) + static_cast<std::size_t>(y) * surface->pitch);
  }
  return surface;
}

template <class Save>
std::vector<std::uint8_t> Encode(const Texture& picture, const Save& save) {
  const Surface surface = ToSurface(picture);
  std::vector<std::uint8_t> data(static_cast<std::size_t>(picture.width) * picture.height * 5 + 65536);
  SDL_RWops* to = SDL_RWFromMem(data.data(), static_cast<int>(data.size()));
  const bool saved = surface != nullptr && to != nullptr && save(surface.get(), to) == 0;
  data.resize(saved ? SDL_RWtell(to) : 0);
  if (to != nullptr) SDL_RWclose(to);
  return data;
}

using Data = std::span<const std::uint8_t>;

// Converts a picture for print (CMYK) to RGB. The image library returns the inverse of yellow, magenta, cyan
// and black in the channels for red, green, blue and alpha.
void MixInks(Texture& picture) {
  for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
    std::uint8_t* pixel = &picture.pixels[i];
    std::swap(pixel[0], pixel[2]);
    for (int k = 0; k < 3; ++k) pixel[k] = static_cast<std::uint8_t>(pixel[k] * pixel[3] / 255);
    pixel[3] = 255;
  }
}

// Decodes a picture after checking its size. `type` is only needed for a format that can't be recognised by
// its data.
std::shared_ptr<Texture> Decode(Data data, const PictureHead& head, const char* type, std::string_view name) {
  Surface surface;
  if (head.width > 0 && head.height > 0 && std::max(head.width, head.height) <= kLargest) {
    surface.reset(IMG_LoadTyped_RW(SDL_RWFromConstMem(data.data(), static_cast<int>(data.size())), 1, type));
  }
  if (surface != nullptr) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (surface == nullptr) {
    spdlog::warn("{} is no picture that can be shown", name);
    return nullptr;
  }
  auto picture = std::make_shared<Texture>(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y) {
    std::copy_n(
        static_cast<const std::uint8_t*>(surface->pixels) + static_cast<std::size_t>(y) * surface->pitch,
        surface->w * 4, &picture->pixels[static_cast<std::size_t>(y) * surface->w * 4]);
  }
  if (head.isForPrint) MixInks(*picture);
  return Upright(std::move(picture), head.orientation);
}

}  // namespace

std::shared_ptr<Texture> DecodePicture(std::span<const std::uint8_t> data, std::string_view name) {
  return Decode(data, ReadPictureHead(data), nullptr, name);
}

std::shared_ptr<Texture> ReadPicture(const std::filesystem::path& file) {
  const std::string text = ReadFile(file).value_or("");
  const Data data(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
  std::string type = file.extension().string();
  std::ranges::transform(type, type.begin(), [](unsigned char c) { return std::tolower(c); });
  return type == ".tga" ? Decode(data, ReadTgaHead(data), "TGA", file.string())
                        : DecodePicture(data, file.string());
}

std::vector<std::uint8_t> EncodePng(const Texture& picture) {
  return Encode(picture, [](SDL_Surface* surface, SDL_RWops* to) { return IMG_SavePNG_RW(surface, to, 0); });
}

bool WritePng(const std::filesystem::path& file, const Texture& picture) {
  const auto png = EncodePng(picture);
  return WriteFile(file, {reinterpret_cast<const char*>(png.data()), png.size()});
}

std::vector<std::uint8_t> EncodeJpeg(const Texture& picture, int quality) {
  return Encode(picture,
                [=](SDL_Surface* surface, SDL_RWops* to) { return IMG_SaveJPG_RW(surface, to, 0, quality); });
}

std::shared_ptr<Texture> Resized(const Texture& picture, int width, int height) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  auto resized = std::make_shared<Texture>(width, height);
  // The source pixels that a new pixel covers on one axis, and their weights. They reach at least one pixel
  // to each side, so that enlarging is bilinear.
  struct Span {
    int first;
    std::vector<float> weights;
  };
  const auto spans = [](int from, int to) {
    std::vector<Span> spans(to);
    const float scale = static_cast<float>(from) / to, reach = std::max(scale, 1.f);
    for (int i = 0; i < to; ++i) {
      const float centre = (i + .5f) * scale;
      const int first = std::clamp(static_cast<int>(std::floor(centre - reach)), 0, from - 1);
      const int last = std::clamp(static_cast<int>(std::ceil(centre + reach)), first, from - 1);
      float total = 0;
      spans[i].first = first;
      for (int k = first; k <= last; ++k) {
        const float weight = std::max(0.f, 1 - std::abs(k + .5f - centre) / reach);
        spans[i].weights.push_back(weight);
        total += weight;
      }
      for (float& weight : spans[i].weights)
        weight = total > 0 ? weight / total : 1.f / spans[i].weights.size();
    }
    return spans;
  };
  const auto columns = spans(picture.width, width), rows = spans(picture.height, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      float sum[4]{};
      for (std::size_t r = 0; r < rows[y].weights.size(); ++r) {
        for (std::size_t c = 0; c < columns[x].weights.size(); ++c) {
          const std::size_t at =
              (static_cast<std::size_t>(rows[y].first + r) * picture.width + columns[x].first + c) * 4;
          for (int i = 0; i < 4; ++i)
            sum[i] += picture.pixels[at + i] * rows[y].weights[r] * columns[x].weights[c];
        }
      }
      for (int i = 0; i < 4; ++i) {
        resized->pixels[(static_cast<std::size_t>(y) * width + x) * 4 + i] =
            static_cast<std::uint8_t>(std::lround(sum[i]));
      }
    }
  }
  return resized;
}

}  // namespace engine
