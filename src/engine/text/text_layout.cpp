#include "engine/text/text_layout.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/text/font.h"
#include "engine/text/line_breaks.h"
#include "engine/text/rich_text.h"
#include "engine/unicode/utf8.h"

namespace engine {

namespace {

// Heights above and below the baseline, as shares of the font size. The space above and below the em square
// is equal, so that Japanese text is in the middle.
constexpr float kAscent = .98f, kDescent = .22f;
constexpr int kLargestPicture = 256;  // pixels; larger glyphs are stretched

// A place where a line may end. `width` is the line's width with the spaces at its end, which may overflow;
// `solid` is the width without them.
struct LineEnd {
  std::size_t at = 0;  // index in the paragraph without mark-up
  float width = 0, solid = 0;
};

// Lays out one text; keeps its working memory for the next.
class Typesetter {
 public:
  void Run(std::string_view text, const TextSettings& settings, TextLayout& result) {
    settings_ = &settings;
    out_ = &result;
    result.lines.clear();
    result.size = {0, 0};
    DecodeUtf8(text, result.source);
    const std::size_t count = result.source.size();
    LaidOutCharacter plain;
    plain.bold = settings.bold;
    plain.italic = settings.italic;
    result.characters.assign(count, plain);
    sizes_.assign(count, settings.size);
    if (settings.richText && result.source.find(U'<') != result.source.npos) {
      ReadRichText(result.source, result.characters, sizes_);
    }
    Shape();
    for (std::size_t begin = 0;;) {
      const std::size_t end = std::min(result.source.find(U'\n', begin), count);
      BreakParagraph(begin, end);
      if (end == count) break;
      begin = end + 1;
    }
    Place();
  }

 private:
  bool IsDrawn(std::size_t i) const {
    return !out_->characters[i].markup && out_->source[i] >= U' ' && out_->source[i] != 0x7F;
  }

  // Finds glyphs and widths. Neighbouring characters of the same size and weight are shaped together.
  void Shape() {
    auto& characters = out_->characters;
    const std::size_t count = characters.size();
    for (std::size_t i = 0; i < count;) {
      run_.clear();
      places_.clear();
      const bool bold = characters[i].bold;
      const float size = sizes_[i];
      for (; i < count && out_->source[i] != U'\n' && characters[i].bold == bold && sizes_[i] == size; ++i) {
        if (!IsDrawn(i)) continue;
        run_ += out_->source[i];
        places_.push_back(i);
      }
      if (run_.empty()) {
        i += i < count && out_->source[i] == U'\n';
        continue;
      }
      const float wanted = std::max(1.f, std::round(size * settings_->pixelsPerUnit));
      const int pixels = std::min<float>(wanted, kLargestPicture);
      const float scale = wanted / pixels / settings_->pixelsPerUnit;
      shaped_.resize(run_.size());
      Font::Current().Shape(run_, pixels, bold, shaped_);
      for (std::size_t n = 0; n < run_.size(); ++n) {
        LaidOutCharacter& c = characters[places_[n]];
        c.glyph = shaped_[n].glyph;
        c.visible = !shaped_[n].empty && !IsSpace(run_[n]);
        c.pixels = pixels;
        c.scale = scale;
        c.advance = shaped_[n].advance * scale;
        c.pen = glm::vec2(shaped_[n].x, shaped_[n].y) * scale;
      }
    }
  }

  void BreakParagraph(std::size_t begin, std::size_t end) {
    text_.clear();
    places_.clear();
    float width = 0, solid = 0;
    for (std::size_t i = begin; i < end; ++i) {
      if (out_->characters[i].markup) continue;
      text_ += out_->source[i];
      places_.push_back(i);
      width += out_->characters[i].advance;
      if (!IsSpace(out_->source[i])) solid = width;
    }
    const float room = settings_->wrap && settings_->extent.x > 0 ? settings_->extent.x + .01f : INFINITY;
    if (solid > room) {
      ChooseLineEnds(room);
      for (const LineEnd& cut : ends_) {
        AddLine(begin, places_[cut.at], cut.solid);
        begin = places_[cut.at];
        width -= cut.width;
      }
    }
    AddLine(begin, end, std::max(0.f, width));
  }

  // Lines that end after a phrase or at a pause are easier to read, but not worth an additional line.
  void ChooseLineEnds(float room) {
    endings_ = RateLineEndings(text_);
    FindLineEnds(room, LineEnding::Word, ends_);
    LineEnding best = LineEnding::Word;
    for (const LineEnding other : {LineEnding::Phrase, LineEnding::Pause}) {
      FindLineEnds(room, other, better_);
      if (better_.size() > ends_.size()) continue;
      std::swap(ends_, better_);
      best = other;
    }
    if (PivotOf(settings_->anchor).x == .5f) Balance(room, best);
  }

  // Gives a few centred lines about the same length, which looks best.
  void Balance(float room, LineEnding best) {
    constexpr std::size_t kMostLines = 4;
    constexpr float kStep = .95f, kLeast = .5f;
    const auto cutsWord = [this](const LineEnd& end) { return endings_[end.at] < LineEnding::Word; };
    if (ends_.size() >= kMostLines || std::ranges::any_of(ends_, cutsWord)) return;
    for (float narrow = room * kStep; narrow > room * kLeast; narrow *= kStep) {
      FindLineEnds(narrow, best, better_);
      if (better_.size() > ends_.size() || std::ranges::any_of(better_, cutsWord)) return;
      std::swap(ends_, better_);
    }
  }

  // Finds the ends of all lines but the last. Places that are better than `best` count as `best`.
  void FindLineEnds(float room, LineEnding best, std::vector<LineEnd>& found) {
    found.clear();
    std::size_t first = 0;
    std::array<LineEnd, 6> latest{};  // for each LineEnding: the latest place that is at least as good
    float width = 0, solid = 0;
    const auto choose = [&](const LineEnd& here) {
      for (int kind = static_cast<int>(best); kind > 0; --kind) {
        const LineEnd& end = latest[kind];
        const bool isShort = kind == static_cast<int>(LineEnding::Pause) && end.width * 3 < room;
        if (end.at > first && !isShort) return end;
      }
      return here;
    };
    for (std::size_t i = 0; i < text_.size(); ++i) {
      const float advance = out_->characters[places_[i]].advance;
      for (int kind = static_cast<int>(endings_[i]); kind > 0; --kind) {
        latest[kind] = {i, width, solid};
      }
      while (!IsSpace(text_[i]) && width + advance > room && width > 0) {
        const LineEnd cut = choose({i, width, solid});
        found.push_back(cut);
        first = cut.at;
        width -= cut.width;
        solid = std::max(0.f, solid - cut.width);
        for (LineEnd& end : latest) {
          end.width -= cut.width;
          end.solid -= cut.width;
        }
      }
      width += advance;
      if (!IsSpace(text_[i])) solid = width;
    }
  }

  void AddLine(std::size_t first, std::size_t end, float width) {
    float size = 0;
    for (std::size_t i = first; i < end; ++i) {
      if (!out_->characters[i].markup) size = std::max(size, sizes_[i]);
    }
    if (size == 0) size = first < sizes_.size() ? sizes_[first] : settings_->size;
    TextLine line;
    line.first = first;
    line.width = width;
    line.top = -out_->size.y;
    line.height = size * (kAscent + kDescent) * (out_->lines.empty() ? 1 : settings_->lineSpacing);
    out_->size.x = std::max(out_->size.x, width);
    out_->size.y += line.height;
    out_->lines.push_back(line);
  }

  float Snapped(float units) const {
    return std::round(units * settings_->pixelsPerUnit) / settings_->pixelsPerUnit;
  }

  // Places the lines in the extent by the anchor, and the characters on their lines.
  void Place() {
    const glm::vec2 pivot = PivotOf(settings_->anchor);
    const float down = (settings_->extent.y - out_->size.y) * (1 - pivot.y);
    for (std::size_t l = 0; l < out_->lines.size(); ++l) {
      TextLine& line = out_->lines[l];
      line.top -= down;
      line.left = Snapped((settings_->extent.x - line.width) * pivot.x);
      const float size = line.height / (kAscent + kDescent) / (l == 0 ? 1 : settings_->lineSpacing);
      const float baseline = Snapped(line.top - line.height + kDescent * size);
      const std::size_t end = l + 1 < out_->lines.size() ? out_->lines[l + 1].first : out_->source.size();
      float x = line.left;
      for (std::size_t i = line.first; i < end; ++i) {
        LaidOutCharacter& c = out_->characters[i];
        c.pen += glm::vec2(x, baseline);
        x += c.advance;
      }
    }
  }

  const TextSettings* settings_ = nullptr;
  TextLayout* out_ = nullptr;
  std::vector<float> sizes_;
  std::u32string run_;
  std::u32string text_;  // text of a paragraph, without mark-up
  std::vector<std::size_t> places_;
  std::vector<LineEnding> endings_;  // before each character of that text
  std::vector<LineEnd> ends_, better_;
  std::vector<ShapedCharacter> shaped_;
};

}  // namespace

void LayOutText(std::string_view text, const TextSettings& settings, TextLayout& result) {
  static Typesetter typesetter;
  typesetter.Run(text, settings, result);
}

glm::vec2 MeasureText(std::string_view text, const TextSettings& settings) {
  static TextLayout scratch;
  LayOutText(text, settings, scratch);
  return scratch.size;
}

}  // namespace engine
