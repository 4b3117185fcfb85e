#include <span>

#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"
#include "ui/text/tag.h"
#include "ui/text/text_tag.h"

namespace ui::TextTag {

namespace {

struct SplitTag {
  TagKind kind;
  std::string_view start, end;  // `end` is empty for tags without a label
};
constexpr SplitTag kLinkTags[] = {
    {TagKind::Image, "[IMAGE:", ""},
    {TagKind::Link, "[LINK:", "[/LINK]"},
    {TagKind::LinkImage, "[LINK_IMAGE:", "[/LINK_IMAGE]"},
    {TagKind::HelpDesk, "[ZENDESK:", "[/ZENDESK]"},
};
constexpr SplitTag kColorTags[] = {{TagKind::Back, "[BACK:", ""}};
constexpr SplitTag kUrlTags[] = {{TagKind::Url, "[URL:", ""}};

Value NotEmpty(std::string_view text) { return text.empty() ? Value() : Value(text); }

// Splits a text into pieces, in their order. If a tag has no closing bracket, the rest of the text is
// dropped.
std::vector<SplitData> Split(std::string_view text, std::span<const SplitTag> tags) {
  std::vector<SplitData> pieces;
  while (!text.empty()) {
    const SplitTag* tag = nullptr;
    std::size_t start = text.npos;
    for (const SplitTag& t : tags) {
      if (const std::size_t at = text.find(t.start); at < start) start = at, tag = &t;
    }
    if (start > 0) pieces.push_back({TagKind::Message, {}, Value(text.substr(0, start))});
    if (tag == nullptr) break;
    text.remove_prefix(start + tag->start.size());
    const std::size_t close = text.find(']');
    if (close == text.npos) break;
    SplitData piece{tag->kind, NotEmpty(text.substr(0, close)), {}};
    text.remove_prefix(close + 1);
    if (const std::size_t end = tag->end.empty() ? text.npos : text.find(tag->end); end != text.npos) {
      piece.message = NotEmpty(text.substr(0, end));
      text.remove_prefix(end + tag->end.size());
    }
    pieces.push_back(std::move(piece));
  }
  return pieces;
}

// Returns the text without the tags, and passes their arguments to `onTag`.
template <class F>
std::string TakeTags(std::string_view text, std::span<const SplitTag> tags, F onTag) {
  std::string plain;
  for (const SplitData& piece : Split(text, tags)) {
    if (piece.kind == TagKind::Message) {
      plain += *piece.message;
    } else {
      onTag(piece.tagData);
    }
  }
  return plain;
}

}  // namespace

std::vector<SplitData> SplitLink(std::string_view text) { return Split(text, kLinkTags); }

std::string SplitColor(std::string_view text, engine::Colour& back) {
  back = engine::Colour(1);
  return TakeTags(text, kColorTags, [&back](const Value& name) {
    const auto* tables = TextTagInternal::Tables();
    if (!name || tables == nullptr) return;
    const auto colour = tables->textColorDefineDictionary().Find(*name);
    if (colour != nullptr) back = engine::ParseColour("#" + colour->color16).value_or(back);
  });
}

std::string SplitUrl(std::string_view text, Value& url) {
  url = {};
  return TakeTags(text, kUrlTags, [&url](const Value& link) { url = link; });
}

}  // namespace ui::TextTag
