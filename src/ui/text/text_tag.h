#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/text/colour.h"
#include "engine/text/text_measure.h"

// The mark-up in texts of the game and of the server:
//   [COLOR:red]…[/COLOR]  [SIZE:24]…[/SIZE]  [ITEM_NAME:1001]  [PLAYER_NAME]  [SYSTEM_NAME:id]
//   [TIME_S2M:n] [TIME_S2H:n] [TIME_S2D:n]  [LEN_M2KM:n]  [ITEM_EFC_NAME_1:1001] and similar ones
//   [CN]centred lines[/CN]  [RT]lines at the right[/RT]  [RR] where a line may end
// Names of tags must be written exactly like this. A tag that can't be replaced stays as written. Tags may be
// nested; the innermost is replaced first.
namespace ui::TextTag {

// Replaces all tags but those for the layout ([CN], [RT], [RR]), which need the label.
std::string Replace(const std::string& text);
// Replaces all tags, for the label that will show the text:
//   label.SetText(Replace(label, text));
std::string Replace(engine::TextMeasure& label, const std::string& text);

// Replaces [VALUE:0], [VALUE:1] and [VALUE:2] by the values that are given, and removes break marks. Pass
// texts that players have written through Literal first.
using Value = std::optional<std::string>;
std::string ReplaceValue(std::string text, const Value& value1 = {}, const Value& value2 = {},
                         const Value& value3 = {});

// Returns a text that looks the same, but in which nothing is read as mark-up.
std::string Literal(std::string_view text);

std::string RemoveWordWrapTags(std::string text);

// -- Texts that a window lays out piece by piece

enum class TagKind { Message, Image, Link, LinkImage, HelpDesk, Back, Url };

struct SplitData {
  TagKind kind;
  Value tagData;  // the argument: a picture's address, a link, a place in the help desk
  Value message;  // the plain text, or the tag's label
  bool operator==(const SplitData&) const = default;
};

// Splits a text at these tags:
//   [IMAGE:address]  [LINK:link]label[/LINK]  [LINK_IMAGE:address]label[/LINK_IMAGE]
//   [ZENDESK:target]label[/ZENDESK]
std::vector<SplitData> SplitLink(std::string_view text);
// Returns the text without its [BACK:colour name]. Sets `back` to that colour, or to white if there is none.
std::string SplitColor(std::string_view text, engine::Colour& back);
// Returns the text without its [URL:link]. Sets `url` to that link, or empties it if there is none.
std::string SplitUrl(std::string_view text, Value& url);

}  // namespace ui::TextTag
