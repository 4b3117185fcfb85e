/*
 * Provides the machine's fonts: Fontconfig finds the files, HarfBuzz shapes and FreeType draws.
 * OpenSystemFont hands out a SystemFont only after its Open has succeeded, which Shape and Draw
 * rely on. Shape splits a text into runs that one face can show, as chosen by Faces, and ShapeRun
 * writes their glyphs into the result. Each glyph's number also carries the index of its face, by
 * which Draw finds that face again. Faces keep the size last set, so both methods set it before
 * they use one.
 */
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>
#include <spdlog/spdlog.h>

#include <cmath>
#include <optional>
#include <string>
#include <unordered_map>

#include "engine/text/font.h"

namespace engine {

namespace {

// Makes a deleter of a C function. The function is part of the type, so a Held is as small as a
// plain pointer, and unique_ptr doesn't call it for null.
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

// Returns the Japanese font or, for a character that it lacks, another font that has it. The path is empty if
// there is none.
FontFile FindFont(FcConfig* config, int weight, std::optional<char32_t> character = std::nullopt) {
  const Held<FcPattern, FcPatternDestroy> wanted(FcPatternCreate());
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("Noto Sans CJK JP"));
  FcPatternAddString(wanted.get(), FC_LANG, reinterpret_cast<const FcChar8*>("ja"));
  FcPatternAddInteger(wanted.get(), FC_WEIGHT, weight);
  if (character) {
    const Held<FcCharSet, FcCharSetDestroy> characters(FcCharSetCreate());
    FcCharSetAddChar(characters.get(), *character);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters.get());
    // Draw gives an empty picture for pixels that aren't grey, so a font without colours is
    // preferred.
    FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);
  }
  // Fontconfig needs both calls before a match: first the rules of the configuration, then
  // defaults for what is still open.
  FcConfigSubstitute(config, wanted.get(), FcMatchPattern);
  FcDefaultSubstitute(wanted.get());
  FcResult result;
  const Held<FcPattern, FcPatternDestroy> found(FcFontMatch(config, wanted.get(), &result));
  FontFile file;
  FcChar8* path = nullptr;
  if (found == nullptr || FcPatternGetString(found.get(), FC_FILE, 0, &path) != FcResultMatch) return file;
  // A match is only the nearest font and may lack the character, so its own set is checked.
  // Without this, IndexFor would choose a helper that can't show the character.
  FcCharSet* has = nullptr;
  if (character && (FcPatternGetCharSet(found.get(), FC_CHARSET, 0, &has) != FcResultMatch ||
                    !FcCharSetHasChar(has, *character))) {
    return file;
  }
  // The characters at `path` belong to `found`, which goes at the end of the function, so they are
  // copied.
  file.path = reinterpret_cast<const char*>(path);
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.index);
  return file;
}

// HarfBuzz places the glyphs, FreeType draws them.
struct Face {
  Held<FT_FaceRec_, FT_Done_Face> drawn;
  Held<hb_font_t, hb_font_destroy> shaped;
  // The size that both parts were last set to, 0 before the first SetSize.
  int pixels = 0;

  bool Open(FT_Library library, const FontFile& file) {
    FT_Face face = nullptr;
    if (file.path.empty() || FT_New_Face(library, file.path.c_str(), file.index, &face) != 0) return false;
    drawn.reset(face);
    const Held<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(file.path.c_str()));
    // The lower 16 bits number the font within a collection file. In the upper ones, FreeType
    // expects the named instance of a variable font.
    const Held<hb_face_t, hb_face_destroy> shape(hb_face_create(blob.get(), file.index & 0xFFFF));
    // The font holds a reference to its face, and the face to the blob, so both local holders may
    // let go at the end.
    shaped.reset(hb_font_create(shape.get()));
    hb_ot_font_set_funcs(shaped.get());
    return true;
  }
  bool Has(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(shaped.get(), character, &glyph);
  }
  void SetSize(int size) {
    if (pixels == size) return;
    pixels = size;
    FT_Set_Pixel_Sizes(drawn.get(), 0, size);
    // HarfBuzz positions are thus in 64ths of a pixel, which ShapeRun divides out: an advance of
    // 832 is 13 pixels.
    hb_font_set_scale(shaped.get(), size * 64, size * 64);
  }
};

// The fonts of one weight: first the Japanese one, then others for characters that it lacks.
class Faces {
 public:
  bool Open(FT_Library library, FcConfig* config, int weight) {
    library_ = library;
    config_ = config;
    weight_ = weight;
    // The first face stays in the list even if it fails to open, so the other methods may be
    // called only after this returned true.
    return faces_.emplace_back().Open(library, FindFont(config, weight));
  }
  // The reference is valid until IndexFor adds a face, which may move the others.
  Face& operator[](std::size_t index) { return faces_[index]; }

  // Returns the index of the font for a character. If no font has the character, the first one shows a box.
  std::size_t IndexFor(char32_t character) {
    if (faces_[0].Has(character)) return 0;
    // An index of 0 is remembered as well, so Fontconfig is asked only once about a character that
    // no font has.
    const auto [place, isNew] = helpers_.try_emplace(character, 0);
    if (isNew) place->second = FindHelper(character);
    return place->second;
  }

 private:
  std::size_t FindHelper(char32_t character) {
    // Starts at 1 because IndexFor has already tried the first face. Fonts that are open come
    // before a new search, which also keeps the list short.
    for (std::size_t i = 1; i < faces_.size(); ++i) {
      if (faces_[i].Has(character)) return i;
    }
    Face face;
    if (!face.Open(library_, FindFont(config_, weight_, character))) return 0;
    faces_.push_back(std::move(face));
    return faces_.size() - 1;
  }

  FT_Library library_ = nullptr;
  FcConfig* config_ = nullptr;
  int weight_ = 0;
  std::vector<Face> faces_;
  std::unordered_map<char32_t, std::size_t> helpers_;  // index of the font, by character
};

// Whether a character has no shape itself, but changes that of the character before it.
bool IsAddition(char32_t character) {
  constexpr char32_t kJoiner = 0x200D, kFirstVariant = 0xFE00, kLastVariant = 0xFE0F;
  return character == kJoiner || (character >= kFirstVariant && character <= kLastVariant);
}

class SystemFont : public Font {
 public:
  bool Open() {
    FT_Library library = nullptr;
    if (FT_Init_FreeType(&library) != 0) return false;
    library_.reset(library);
    buffer_.reset(hb_buffer_create());
    // By default, a mark that belongs to another character would lose its glyph, such as ﾟ in ﾊﾟ.
    hb_buffer_set_cluster_level(buffer_.get(), HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
    config_.reset(FcInitLoadConfigAndFonts());
    if (!regular_.Open(library, config_.get(), FC_WEIGHT_REGULAR)) return false;
    // Bold is optional. Without it, FacesOf gives the regular faces to both Shape and Draw, so
    // their glyph numbers still agree.
    hasBold_ = bold_.Open(library, config_.get(), FC_WEIGHT_BOLD);
    return true;
  }

  void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) override {
    Faces& faces = FacesOf(bold);
    // ShapeRun adds to `advance` and reads `empty`, so earlier results must not remain.
    std::fill(result.begin(), result.end(), ShapedCharacter{});
    for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end) {
      const std::size_t face = faces.IndexFor(text[begin]);
      // An addition stays in the run even if the face lacks it, since HarfBuzz can join only
      // characters that it shapes together.
      const auto belongs = [&](char32_t c) { return IsAddition(c) || faces.IndexFor(c) == face; };
      for (end = begin + 1; end < text.size() && belongs(text[end]);) ++end;
      faces[face].SetSize(pixels);
      ShapeRun(*faces[face].shaped, text, begin, end, face << kFaceShift, result);
    }
  }

  GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) override {
    // Number 0x10005 is glyph 5 of face 1. `bold` must be the same as for Shape, as the regular
    // and bold faces are numbered separately.
    Face& face = FacesOf(bold)[glyph >> kFaceShift];
    face.SetSize(pixels);
    GlyphPicture picture;
    if (FT_Load_Glyph(face.drawn.get(), glyph & kGlyphMask, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0)
      return picture;
    const FT_GlyphSlot slot = face.drawn->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return picture;
    picture.width = bitmap.width;
    picture.height = bitmap.rows;
    picture.left = slot->bitmap_left;
    picture.top = slot->bitmap_top;
    picture.alpha.reserve(bitmap.width * bitmap.rows);
    for (unsigned y = 0; y < bitmap.rows; ++y) {
      // Rows are copied one by one because `pitch`, the bytes from one row to the next, can exceed
      // the width.
      const unsigned char* row = bitmap.buffer + y * bitmap.pitch;
      picture.alpha.insert(picture.alpha.end(), row, row + bitmap.width);
    }
    return picture;
  }

 private:
  // The upper bits of a glyph's number are the index of its face.
  static constexpr int kFaceShift = 16;
  // Glyph numbers in OpenType fonts have 16 bits, so they never reach into the face's index.
  static constexpr std::uint32_t kGlyphMask = (1 << kFaceShift) - 1;

  void ShapeRun(hb_font_t& font, std::u32string_view text, std::size_t begin, std::size_t end,
                std::uint32_t face, std::span<ShapedCharacter> result) {
    hb_buffer_t* buffer = buffer_.get();
    // This also drops the direction, script and language, which is why they are set for each run.
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the range to shape. So clusters count from the start of the
    // text, not of the run, and can serve as indices of `result` below.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), text.size(), begin,
                        end - begin);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, HB_SCRIPT_HAN);
    hb_buffer_set_language(buffer, japanese_);
    // Ligatures would leave characters without a glyph, and kerning would space Japanese text unevenly.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                            {HB_TAG('k', 'e', 'r', 'n'), 0, 0, HB_FEATURE_GLOBAL_END}};
    hb_shape(&font, buffer, features, std::size(features));

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
      ShapedCharacter& c = result[infos[i].cluster];
      c.advance += std::round(places[i].x_advance / 64.f);  // whole pixels keep glyphs crisp
      // If one character yields several glyphs, the first is kept, while the advances of all add
      // up.
      if (!c.empty) continue;
      c.glyph = infos[i].codepoint | face;
      c.x = places[i].x_offset / 64.f;
      c.y = places[i].y_offset / 64.f;
      c.empty = false;
    }
  }
  Faces& FacesOf(bool bold) { return bold && hasBold_ ? bold_ : regular_; }

  // Members are destroyed from last to first, so the faces go before their library. The other way
  // round, FT_Done_FreeType would free the faces first and FT_Done_Face would free them again.
  Held<FT_LibraryRec_, FT_Done_FreeType> library_;
  Held<FcConfig, FcConfigDestroy> config_;
  Held<hb_buffer_t, hb_buffer_destroy> buffer_;
  const hb_language_t japanese_ = hb_language_from_string("ja", -1);
  Faces regular_, bold_;
  bool hasBold_ = false;
};

}  // namespace

std::shared_ptr<Font> OpenSystemFont() {
  auto font = std::make_shared<SystemFont>();
  // After a failure, the font is destroyed with all that it had opened, and Font::Current turns to
  // a BoxFont.
  return font->Open() ? font : nullptr;
}

}  // namespace engine
