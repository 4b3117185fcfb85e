#include "ui/text/application_tags.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <functional>
#include <map>

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/system.h"
#include "ui/text/localize_manager.h"
#include "ui/text/tag.h"
#include "ui/text/text_tag.h"
#include "ui/text/word_wrap.h"

namespace ui::TextTagInternal {

namespace {

struct Replacement {
  std::string text;
  bool isRichText = false;  // contains a tag that the label itself understands
};
// The text that replaces a tag. Empty if the tag can't be replaced; it then stays in the text.
using Replaced = std::optional<Replacement>;
using TagReplacer = std::function<Replaced(const Tag&)>;

Replaced Plain(std::string text) { return Replacement{std::move(text)}; }

// Parses a number that may have a sign, and white space around it.
std::optional<std::int32_t> ParseInteger(std::string_view text) {
  constexpr std::string_view kBlank = " \t\r\n\v\f";
  text.remove_prefix(std::min(text.find_first_not_of(kBlank), text.size()));
  text.remove_suffix(text.size() - (text.find_last_not_of(kBlank) + 1));
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// Returns a function that replaces a tag whose argument is a number.
template <class F>
TagReplacer OfNumber(F replace) {
  return [replace](const Tag& tag) -> Replaced {
    const auto number = ParseInteger(tag.argument);
    return number ? replace(*number) : std::nullopt;
  };
}

TagReplacer DividedBy(int unit) {
  return OfNumber([unit](int seconds) { return Plain(std::to_string(seconds / unit)); });
}

Replaced ServerText(int id) {
  const LocalizeManager* texts = LocalizeManager::instance();
  if (texts == nullptr) return std::nullopt;
  return Plain(RemoveBreakMarks(texts->GetServerText(id)));
}

Replaced ToColor(const Tag& tag) {
  if (tag.isEnd) return Plain("</color>");
  const auto* tables = Tables();
  const auto colour = tables != nullptr ? tables->textColorDefineDictionary().Find(tag.argument) : nullptr;
  if (colour == nullptr) return std::nullopt;
  return Replacement{"<color=#" + colour->color16 + "ff>", true};
}

Replaced ToSize(const Tag& tag) {
  if (tag.isEnd) return Plain("</size>");
  const auto size = ParseInteger(tag.argument);
  if (!size) return std::nullopt;
  return Replacement{fmt::format("<size={}>", *size), true};
}

Replaced ToItemName(int id) {
  const auto* tables = Tables();
  const auto item = tables != nullptr ? tables->GetItemData(id) : nullptr;
  return item != nullptr ? ServerText(item->nameTextId) : std::nullopt;
}

Replaced ToPlayerName(const Tag&) {
  const LocalizeManager* texts = LocalizeManager::instance();
  if (texts == nullptr) return std::nullopt;
  return Plain(TextTag::Literal(RemoveBreakMarks(texts->m_PlayerName())));
}

Replaced ToSystemText(const Tag& tag) {
  const LocalizeManager* texts = LocalizeManager::instance();
  if (tag.argument.empty() || texts == nullptr) return std::nullopt;
  return Plain(RemoveBreakMarks(texts->GetClientText(tag.argument)));
}

// Formats a length in metres, or from 1,000 metres on in kilometres, cut to one decimal.
Replaced ToLength(int metres) {
  const int tenths = metres / 100;
  if (metres < 1000) return Plain(std::to_string(metres));
  return Plain(tenths % 10 == 0 ? std::to_string(tenths / 10)
                                : fmt::format("{}.{}", tenths / 10, tenths % 10));
}

// The tags for the properties of an item's effects. A number is added to each name: ITEM_EFC_NAME_1 is the
// name of the first effect.
using EfficacyText = Replaced (*)(const masterdata::FieldEfficacyData&);
struct EfficacyTag {
  const char* name;
  EfficacyText text;
};
constexpr EfficacyTag kEfficacyTags[] = {
    {"ITEM_EFC_NAME", [](const auto& e) { return ServerText(e.nameTextId); }},
    {"ITEM_EFC_VAL", [](const auto& e) { return Plain(std::to_string(e.efficacyValue)); }},
    {"ITEM_EFC_COF", [](const auto& e) { return Plain(fmt::format("{:.7g}", e.efficacyCoefficient + 1)); }},
    {"ITEM_EFC_PER",
     [](const auto& e) { return Plain(std::to_string(std::lround(std::abs(e.efficacyCoefficient * 100)))); }},
    {"ITEM_EFC_TIME_DURATION", [](const auto& e) { return Plain(std::to_string(e.efficacyDuration)); }},
};

// Returns a property of one of the item's effects. Only field effects have texts; a missing row counts as an
// empty one.
Replaced ToEfficacy(int itemId, int slot, EfficacyText text) {
  const auto* tables = Tables();
  const auto item = tables != nullptr ? tables->GetItemData(itemId) : nullptr;
  const auto group = item != nullptr ? tables->GetEfficacyGroup(item->efficacyGroupId) : nullptr;
  if (group == nullptr) return std::nullopt;
  const std::pair<int, int> slots[] = {{group->efficacyClass1, group->efficacyDataId1},
                                       {group->efficacyClass2, group->efficacyDataId2},
                                       {group->efficacyClass3, group->efficacyDataId3}};
  const auto [efficacyClass, id] = slots[slot];
  if (efficacyClass != static_cast<int>(masterdata::EfficacyClass::Field)) return std::nullopt;
  const auto efficacy = tables->GetFieldEfficacyData(id);
  return text(efficacy != nullptr ? *efficacy : masterdata::FieldEfficacyData{});
}

const std::map<std::string, TagReplacer>& Replacers() {
  static const std::map<std::string, TagReplacer> replacers = [] {
    std::map<std::string, TagReplacer> all{
        {"COLOR", ToColor},
        {"SIZE", ToSize},
        {"ITEM_NAME", OfNumber(ToItemName)},
        {"PLAYER_NAME", ToPlayerName},
        {"SYSTEM_NAME", ToSystemText},
        {"TIME_S2M", DividedBy(60)},
        {"TIME_S2H", DividedBy(60 * 60)},
        {"TIME_S2D", DividedBy(24 * 60 * 60)},
        {"LEN_M2KM", OfNumber(ToLength)},
    };
    for (const EfficacyTag& tag : kEfficacyTags) {
      for (int slot = 0; slot < 3; ++slot) {
        all.emplace(fmt::format("{}_{}", tag.name, slot + 1),
                    OfNumber([text = tag.text, slot](int id) { return ToEfficacy(id, slot, text); }));
      }
    }
    return all;
  }();
  return replacers;
}

}  // namespace

std::string ReplaceApplicationTags(const std::string& text, bool& needsRichText, int depth) {
  constexpr int kDepths = 10;
  if (depth >= kDepths || text.find('[') == text.npos) return text;
  std::string result = text;
  std::vector<std::size_t> open;
  for (std::size_t i = 0; i < result.size(); ++i) {
    if (IsBracket(result, i, '[')) {
      open.push_back(i);
    } else if (IsBracket(result, i, ']') && !open.empty()) {
      const Tag tag(result, open.back(), i);
      open.pop_back();
      const auto replacer = Replacers().find(tag.name);
      if (replacer == Replacers().end()) continue;
      const auto replacement = replacer->second(tag);
      if (!replacement) continue;
      needsRichText |= replacement->isRichText;
      const std::string inserted = ReplaceApplicationTags(replacement->text, needsRichText, depth + 1);
      result.replace(tag.start, i + 1 - tag.start, inserted);
      i = tag.start + inserted.size() - 1;
    }
  }
  return result;
}

}  // namespace ui::TextTagInternal
