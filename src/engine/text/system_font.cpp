#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <string>

#include "engine/text/font.h"

namespace engine {

namespace {

template <auto free>
struct Freed {
  template <class T>
  void operator()(T* t) const {
    free(t);
  }
};
template <class T, auto free>
using Held = std::unique_ptr<T, Freed<free>>;

struct FontFile {
  std::string path;
  int index = 0;
};

FontFile FindFont(FcConfig* config, int weight) {
  const Held<FcPattern, FcPatternDestroy> wanted(FcPatternCreate());
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("Noto Sans CJK JP"));
  FcPatternAddString(wanted.get(), FC_LANG, reinterpret_cast<const FcChar8*>("ja"));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, weight);
  FcConfigSubstitute(config, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result;
  const Held<FcPattern, FcPatternDestroy> found(FcFontMatch(config, wanted.get(), &result));
  FontFile file;
  FcChar8* path = nullptr;
  if (found == nullptr || FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch) return file;
  file.path = reinterpret_cast<const char*>(path);
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.index);
  return file;
}

// One weight: HarfBuzz places the glyphs, FreeType draws them.
struct Face {
  Held<FT_FaceRec_, FT_Done_Face> drawn;
  Held<hb_font_t, hb_font_destroy> shaped;
  int pixels = 0;

  bool Open(FT_Library library, const FontFile& file) {
    FT_Face face = nullptr;
    if (file.path.empty() || FT_New_Face(library, file.path.c_str(), file.index, &face) != 0) return false;
    drawn.reset(face);
    const Held<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(file.path.c_str()));
    const Held<hb_face_t, hb_face_destroy> shape(hb_face_create(blob.get(), file.index & 0xFFFF));
    shaped.reset(hb_font_create(shape.get()));
    hb_ot_font_set_funcs(shaped.get());
    return true;
  }
  void SetSize(int size) {
    if (pixels == size) return;
    pixels = size;
    FT_Set_Pixel_Sizes(drawn.get(), 0, size);
    hb_font_set_scale(shaped.get(), size * 64, size * 64);
  }
};

class SystemFont : public Font {
 public:
  bool Open() {
    FT_Library library = nullptr;
    if (FT_Init_FreeType(&library) != 0) return false;
    library_.reset(library);
    buffer_.reset(hb_buffer_create());
    const Held<FcConfig, FcConfigDestroy> config(FcInitLoadConfigAndFonts());
    if (!regular_.Open(library, FindFont(config.get(), FC_WEIGHT_REGULAR))) return false;
    hasBold_ = bold_.Open(library, FindFont(config.get(), FC_WEIGHT_BOLD));
    return true;
  }

  void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) override {
    Face& face = FaceOf(bold);
    face.SetSize(pixels);
    hb_buffer_t* buffer = buffer_.get();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), text.size(), 0,
                        text.size());
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, HB_SCRIPT_HAN);
    hb_buffer_set_language(buffer, japanese_);
    // A ligature would take a character's glyph away from it; kerning would set Japanese text unevenly.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                            {HB_TAG('k', 'e', 'r', 'n'), 0, 0, HB_FEATURE_GLOBAL_END}};
    hb_shape(face.shaped.get(), buffer, features, std::size(features));

    std::fill(result.begin(), result.end(), ShapedCharacter{});
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
      ShapedCharacter& c = result[infos[i].cluster];
      c.advance += std::round(places[i].x_advance / 64.f);  // whole pixels keep glyphs crisp
      if (!c.empty) continue;
      c.glyph = infos[i].codepoint;
      c.x = places[i].x_offset / 64.f;
      c.y = places[i].y_offset / 64.f;
      c.empty = false;
    }
  }

  GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) override {
    Face& face = FaceOf(bold);
    face.SetSize(pixels);
    GlyphPicture picture;
    if (FT_Load_Glyph(face.drawn.get(), glyph, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return picture;
    const FT_GlyphSlot slot = face.drawn->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return picture;
    picture.width = bitmap.width;
    picture.height = bitmap.rows;
    picture.left = slot->bitmap_left;
    picture.top = slot->bitmap_top;
    picture.alpha.reserve(bitmap.width * bitmap.rows);
    for (unsigned y = 0; y < bitmap.rows; ++y) {
      const unsigned char* row = bitmap.buffer + y * bitmap.pitch;
      picture.alpha.insert(picture.alpha.end(), row, row + bitmap.width);
    }
    return picture;
  }

 private:
  Face& FaceOf(bool bold) { return bold && hasBold_ ? bold_ : regular_; }

  Held<FT_LibraryRec_, FT_Done_FreeType> library_;
  Held<hb_buffer_t, hb_buffer_destroy> buffer_;
  const hb_language_t japanese_ = hb_language_from_string("ja", -1);
  Face regular_, bold_;
  bool hasBold_ = false;
};

}  // namespace

std::shared_ptr<Font> OpenSystemFont() {
  auto font = std::make_shared<SystemFont>();
  return font->Open() ? font : nullptr;
}

}  // namespace engine
