#include "ui/dialogs/phrases.h"

#include <algorithm>
#include <vector>

#include "engine/text/line_breaks.h"
#include "engine/unicode/utf8.h"
#include "ui/text/text_tag.h"

namespace App::UI {

namespace {

// On a label that has once shown a long paragraph, which needs a straight edge.
struct Paragraph : engine::Component {
  engine::TextAnchor ownAnchor{};
};

bool IsHiragana(char32_t c) { return c >= U'\u3041' && c <= U'\u309F'; }
bool EndsPhrase(char32_t c) {
  return std::u32string_view(U"、。，．！？・）」』】").find(c) != std::u32string_view::npos;
}
bool IsJapanese(char32_t c) { return c >= 0x3000; }

// One letter between two characters is a particle, or holds a verb together, as in 切り替え.
bool HoldsTogether(std::u32string_view line, std::size_t i) {
  const bool isAlone = i > 0 && line[i - 1] >= U'\u4E00';
  return isAlone &&
         std::u32string_view(U"はがをにでとものへやかね").find(line[i]) == std::u32string_view::npos;
}

// A phrase is a noun or a verb with the particles and endings behind it. Those are written in hiragana: the
// next phrase begins with what isn't.
std::vector<std::string> Phrases(std::u32string_view line) {
  std::vector<std::string> phrases;
  std::size_t start = 0;
  for (std::size_t i = 1; i < line.size(); ++i) {
    const char32_t before = line[i - 1], next = line[i];
    if (!engine::MayPart(before, next) || !IsJapanese(before)) continue;
    if (!EndsPhrase(before) && (!IsHiragana(before) || IsHiragana(next) || HoldsTogether(line, i - 1)))
      continue;
    const bool isPolite = before == U'お' || before == U'ご';  // belongs to what follows, as in お試し
    const std::size_t end = isPolite ? i - 1 : i;
    if (end == start || !engine::MayPart(line[end - 1], line[end])) continue;
    phrases.push_back(engine::EncodeUtf8(std::u32string(line.substr(start, end - start))));
    start = end;
  }
  phrases.push_back(engine::EncodeUtf8(std::u32string(line.substr(start))));
  return phrases;
}

}  // namespace

std::string WrapPhrases(const engine::TextMeasure& label, const std::string& text) {
  const engine::TextSettings settings = label.Settings();
  const auto fits = [&](const std::string& line) { return label.Width(line, settings) <= label.rectWidth(); };
  const std::u32string all = engine::DecodeUtf8(text);
  std::string result;
  for (std::size_t begin = 0, end; begin <= all.size(); begin = end + 1) {
    end = std::min(all.find(U'\n', begin), all.size());
    std::string line;
    std::size_t pause = 0;  // where the reader may draw breath in it
    for (const std::string& phrase : Phrases(std::u32string_view(all).substr(begin, end - begin))) {
      if (!line.empty() && !fits(line + phrase)) {
        const bool isHalfFull = !fits(line.substr(0, pause) + line.substr(0, pause));
        const std::size_t cut = isHalfFull && fits(line.substr(pause) + phrase) ? pause : line.size();
        result += line.substr(0, cut) + "\n";
        line.erase(0, cut);
        pause = 0;
      }
      line += phrase;
      if (!phrase.empty() && EndsPhrase(engine::DecodeUtf8(phrase).back())) pause = line.size();
    }
    result += line;
    if (end < all.size()) result += "\n";
  }
  return result;
}

void ShowPlain(engine::Text& label, const std::string& text) {
  const std::string lines = WrapPhrases(label, text);
  const auto cut = std::ranges::count(lines, '\n') - std::ranges::count(text, '\n');
  const auto* paragraph = label.object().Get<Paragraph>();
  if (cut > 3) {
    if (paragraph == nullptr) label.object().Add<Paragraph>().ownAnchor = label.anchor();
    label.SetAnchor(engine::TextAnchor::MiddleLeft);
  } else if (paragraph != nullptr) {
    label.SetAnchor(paragraph->ownAnchor);
  }
  label.SetText(lines);
}
void ShowMarkedUp(engine::Text& label, const std::string& text) {
  ShowPlain(label, TextTag::Replace(label, text));
}

}  // namespace App::UI
