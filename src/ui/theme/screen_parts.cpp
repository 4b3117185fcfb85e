#include "ui/theme/screen_parts.h"

#include <fmt/format.h>

#include <algorithm>

#include "ui/theme/building.h"
#include "ui/theme/game_sign.h"
#include "ui/theme/text_size.h"

namespace ui::theme {

using namespace engine;

TitleBar AddTitleBar(Object& parent) {
  constexpr float kBack = 60, kSide = (kBarHeight - kBack) / 2;
  Image& bar = AddArea(parent, "TitleBar", {}, kPaper, 0);
  bar.rect().SetPivot({.5f, 1});
  bar.rect().SetAnchors({0, 1}, {1, 1});
  bar.rect().SetSizeDelta({0, kBarHeight});
  Image& line = AddArea(bar.object(), "Line", {}, kLine, 0);
  line.rect().SetAnchors({0, 0}, {1, 0});
  line.rect().SetSizeDelta({0, 2});
  Button& back = AddIconButton(bar.object(), "ButtonBack", Icon::Back, kBack);
  RectOf(back.object()).Place({0, .5f}, {kSide + kBack / 2, 0}, glm::vec2(kBack));
  Text& title = AddTitle(bar.object(), "TextTitle", "");
  title.rect().Fill(kBarHeight, 0, kBarHeight, 0);
  title.SetWrap(false);
  return {back, title};
}

std::vector<Tab> AddTabs(Object& parent, std::string name, const std::vector<std::string>& words) {
  constexpr float kHeight = 60, kMark = 6, kBadge = 10;  // kBadge: room for a badge above the text
  Object& row = Object::Create(std::move(name), &parent);
  RectOf(row).SetSizeDelta({kColumnWidth, kHeight});
  Image& line = AddArea(row, "Line", {}, kLine, 0);
  line.rect().SetAnchors({0, 0}, {1, 0});
  line.rect().SetSizeDelta({0, 2});
  auto& group = row.Add<ToggleGroup>();
  std::vector<Tab> tabs;
  for (std::size_t i = 0; i < words.size(); ++i) {
    Object& tab = Object::Create("Tab", &row);
    RectOf(tab).SetAnchors({float(i) / words.size(), 0}, {float(i + 1) / words.size(), 1});
    RectOf(tab).SetSizeDelta({0, 0});
    tab.Add<GraphicCast>();
    Image& mark = AddShape(tab, "Mark", {}, Rounded(kMark / 2), kPrimary);
    mark.rect().SetAnchors({0, 0}, {1, 0});
    mark.rect().SetSizeDelta({-kGap, kMark});
    Text& label = AddText(tab, "Text", words[i]);
    label.rect().Fill(kGap / 2, 0, kGap / 2, kBadge);
    Embolden(label);
    auto& toggle = AddControl<Toggle>(tab);
    toggle.mark = mark;
    toggle.target = label;
    toggle.SetGroup(&group);
    toggle.SetSilently(i == 0);
    tabs.push_back({toggle, label});
  }
  return tabs;
}

void StackWords(Text& title, Text& detail, float top, float bottom) {
  constexpr float kBetween = 4, kLine = 1.4f;  // kLine: height of a line as a multiple of the font size
  const auto place = [](Text& text, float from, float to) {
    Rect& rect = text.rect();
    const float left = rect.offsetMin().x, right = rect.offsetMax().x;
    rect.SetAnchors({rect.anchorMin().x, 1}, {rect.anchorMax().x, 1});
    rect.SetOffsetMin({left, -to});
    rect.SetOffsetMax({right, -from});
  };
  const float room = title.rect().parent()->size().y - top - bottom;
  place(title, top, top + room);
  place(detail, top, top + room);
  const bool isAlone = detail.text().empty();
  const float least = isAlone ? 0 : detail.fontSize() * kLine + kBetween;
  title.SetLeastFontSize(detail.fontSize());
  const float titleHeight = std::min(title.preferredHeight(), room - least);
  const float detailHeight = isAlone ? 0 : std::min(detail.preferredHeight() + kBetween, room - titleHeight);
  const float above = top + (room - titleHeight - detailHeight) / 2;
  place(title, above, above + titleHeight);
  place(detail, above + titleHeight + kBetween, above + titleHeight + detailHeight);
}

ListRow AddListRow(Object& row) {
  constexpr float kPicture = 60, kValue = 110, kLeft = kPicture + 2 * kGap;
  Image& area = AddArea(row, "Area", {});
  area.rect().Fill();
  Button& button = AddControl<Button>(area.object());
  Object& o = area.object();
  Image& picture = AddIcon(o, Icon::Place, kPrimary, kPicture);
  picture.rect().Place({0, .5f}, {kGap + kPicture / 2, 0}, glm::vec2(kPicture));
  const auto line = [&](const char* name, float from, float to, float size, const Colour& colour) {
    Text& text = AddText(o, name, "", size, colour, TextAnchor::MiddleLeft);
    text.rect().SetAnchors({0, from}, {1, to});
    text.rect().SetOffsetMin({kLeft, 0});
    text.rect().SetOffsetMax({-kValue - kGap, 0});
    return &text;
  };
  Text& title = *line("Title", .45f, .95f, kTextSize, kInk);
  Text& detail = *line("Detail", .08f, .5f, kSmallSize, kInkSoft);
  Text& value = AddText(o, "Value", "", kTextSize, kPrimary, TextAnchor::MiddleRight);
  value.rect().Place({1, .5f}, {-kGap - kValue / 2, 0}, {kValue, 48});
  Embolden(value);
  return {button, picture, title, detail, value};
}

LabelledButton AddTile(Object& parent, std::string name, Icon icon, std::string word) {
  constexpr glm::vec2 kSize(156, 132);
  Rect& card = AddCard(parent, std::move(name), kSize);
  Image& picture = AddIcon(card.object(), icon, kPrimary, 56);
  picture.rect().Place({.5f, 1}, {0, -48}, glm::vec2(56));
  Text& label = AddText(card.object(), "Text", std::move(word), kSmallSize);
  label.rect().Place({.5f, 0}, {0, 30}, {kSize.x - kGap, 48});
  Button& button = AddButtonWith(card.object(), {&picture, &label});
  button.target = card.object().Find("Paper")->Get<Graphic>();
  return {button, label, card};
}

Rect& AddCard(Object& parent, std::string name, glm::vec2 size) {
  Object& card = Object::Create(std::move(name), &parent);
  RectOf(card).SetSizeDelta(size);
  AddShadow(card, kRadius, .18f, 3);
  AddArea(card, "Paper", {}, kPaper, kRadius).rect().Fill();
  return RectOf(card);
}

Text& AddBadge(Object& parent) {
  constexpr float kSize = 32, kSides = 14;
  Image& badge = AddArea(parent, "Badge", {40, kSize}, kDanger, kSize / 2);
  badge.rect().SetAnchors({1, 1});
  badge.rect().SetAnchoredPosition(glm::vec2(-6, -6));
  badge.SetTakesHits(false);
  Text& number = AddText(badge.object(), "Number", "", kSmallSize, kOnColour);
  number.rect().Fill();
  number.SetWrap(false);
  Embolden(number);
  auto& element = badge.object().Add<LayoutElement>();
  element.SetPreferred(0, kSize);
  auto& grows = badge.object().Add<ApplyTextSizeToElement>();
  grows.m_Text = number;
  grows.m_LayoutElement = element;
  grows.m_PaddingWidth = kSides;
  badge.object().Add<ContentFitter>().SetFit(ContentFitter::Fit::Preferred,
                                             ContentFitter::Fit::Unconstrained);
  return number;
}

// Adds a badge to a tab. It is smaller than other badges, so that it doesn't touch the edge of the page.
Text& AddBadge(const Tab& tab) {
  constexpr float kSize = 26, kAbove = 2;
  Text& badge = AddBadge(tab.toggle.object());
  Object& paper = *badge.object().parent();
  RectOf(paper).Place({1, 1}, {-kSize / 2, -kSize / 2 - kAbove}, glm::vec2(kSize));
  paper.Get<LayoutElement>()->SetPreferred(0, kSize);
  paper.SetActive(false);
  return badge;
}

void SetBadge(Text& badge, int waiting) {
  badge.object().parent()->SetActive(waiting > 0);
  if (waiting > 0) badge.SetText(std::to_string(std::min(waiting, 99)));
}

Counter AddCounter(Object& parent, Icon icon, const Colour& colour) {
  constexpr float kIcon = 32, kHeight = 48;
  Object& counter = Object::Create("Counter", &parent);
  RectOf(counter).SetSizeDelta({150, kHeight});
  AddIcon(counter, icon, colour, kIcon).rect().Place({0, .5f}, {kIcon / 2, 0}, glm::vec2(kIcon));
  Text& number = AddText(counter, "Number", "", kTextSize, kInk, TextAnchor::MiddleLeft);
  number.SetWrap(false);
  number.rect().Fill(kIcon + 8, 0, 0, 0);
  return {number, RectOf(counter)};
}

Slider& AddSlider(Object& parent, std::string name, float width) {
  constexpr float kTrack = 10, kHandle = 40;
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta({width, 56});
  object.Add<GraphicCast>();  // also takes touches a little above and below the track
  // The track ends half a handle before each edge, so that the handle stays inside.
  Object& way = Object::Create("Way", &object);
  RectOf(way).SetAnchors({0, .5f}, {1, .5f});
  RectOf(way).SetSizeDelta({-kHandle, 0});
  const auto bar = [&](const char* part, const Colour& colour) {
    Object& room = Object::Create(part, &way);
    RectOf(room).SetAnchors({0, .5f}, {1, .5f});
    RectOf(room).SetSizeDelta({0, kTrack});
    Image& image = AddArea(room, "Bar", {}, colour, kTrack / 2);
    image.rect().Fill();
    return Ref<Image>(image);
  };
  bar("Track", Rgb(0xD5CFBF));
  const Ref<Image> fill = bar("Filled", kPrimary);
  fill->role = Graphic::Role::Ink;
  Image& handle = AddShape(way, "Handle", glm::vec2(kHandle), Rounded(kHandle / 2), kPrimary);
  Image& middle = AddArea(handle.object(), "Middle", {}, kOnColour, kHandle / 2 - 5);
  middle.rect().Fill(5, 5, 5, 5);
  auto& slider = AddControl<Slider>(object);
  slider.fill = fill->rect();
  slider.handle = handle.rect();
  slider.target = handle;
  return slider;
}

namespace {

// Adds the number of characters to the lower edge of a field, visible while the text is too long for it.
void AddLength(InputField& input) {
  constexpr glm::vec2 kSize(92, 24);
  Image& area = AddArea(input.object(), "Length", kSize, kPaperDeep, 8);
  area.rect().Place({1, 0}, {-kGap - kSize.x / 2, -3}, kSize);
  area.SetTakesHits(false);
  Image& line = AddShape(area.object(), "Line", {}, RoundedLine(8), kInkSoft);
  line.rect().Fill();
  line.SetTakesHits(false);
  Text& length = AddText(area.object(), "Text", "", kSmallSize, kAccentInk);
  length.rect().Fill();
  length.SetWrap(false);
  area.object().SetActive(false);
  input.onFull.AddFixed([&input, length = Ref<Text>(length)](std::size_t characters) {
    if (!length) return;
    length->object().parent()->SetActive(characters > 0);
    length->SetText(fmt::format("{}/{}", characters, input.characterLimit));
  });
}

}  // namespace

InputField& AddInputField(Object& parent, std::string name, std::string placeholder) {
  Image& area = AddArea(parent, std::move(name), {kColumnWidth, kButtonHeight}, kPaperDeep);
  Image& line = AddShape(area.object(), "Line", {}, RoundedLine(12), kInkSoft);
  line.rect().Fill();
  line.SetTakesHits(false);
  constexpr float kEdge = 8;
  Object& view = Object::Create("View", &area.object());
  RectOf(view).Fill(kGap, kEdge, kGap, kEdge);
  view.Add<Mask>();
  const auto words = [&](const char* part, std::string text, const Colour& colour) {
    Text& label = AddText(view, part, std::move(text), kTextSize, colour, TextAnchor::MiddleLeft);
    label.rect().Fill();
    return Ref<Text>(label);
  };
  auto& input = AddControl<InputField>(area.object());
  input.placeholder = words("Placeholder", std::move(placeholder), kInkSoft).get();
  input.label = words("Text", "", kInk);
  input.label->SetLeastFontSize(0);  // the text that the player types never shrinks
  AddLength(input);
  return input;
}

InputField& AddNameField(Object& parent, std::string name) {
  InputField& input = AddInputField(parent, std::move(name));
  input.characterLimit = 12;
  TakeName(input);
  return input;
}

void TakeName(InputField& input) {
  input.filter = [](std::u32string_view, std::size_t, char32_t typed) {
    constexpr char32_t kLastOfPlane = 0xFFFF, kJoiner = 0x200D, kAsText = 0xFE0E, kAsPicture = 0xFE0F;
    const bool isOfEmoji =
        typed > kLastOfPlane || typed == kJoiner || typed == kAsText || typed == kAsPicture;
    return isOfEmoji ? U'\0' : typed;
  };
}

void TakeCode(InputField& input) {
  input.filter = [](std::u32string_view, std::size_t, char32_t typed) -> char32_t {
    constexpr char32_t kWide = 0xFF00, kLastWide = 0xFF5E, kWideSpace = 0x3000;
    if (typed == U' ' || typed == kWideSpace) return 0;
    return typed > kWide && typed <= kLastWide ? typed - kWide + U' ' : typed;
  };
}

Object& AddPostmark(Object& parent, Icon icon, float size) {
  constexpr float kAskew = .24f;
  const float radius = size / 2, gap = size / 11;
  Object& mark = Object::Create("Postmark", &parent);
  RectOf(mark).SetSizeDelta(glm::vec2(size));
  mark.SetLocalRotation(glm::quat(glm::vec3(0, 0, kAskew)));
  Image& paper = AddArea(mark, "Paper", {}, Rgb(0xFFFDF8, .82f), radius);
  paper.rect().Fill();
  paper.SetTakesHits(false);
  for (const auto& [inset, width] : {std::pair(0.f, size / 20), std::pair(gap, 2.f)}) {
    Image& ring = AddShape(mark, "Ring", {}, RoundedLine(radius - inset, width), kAccent);
    ring.rect().Fill(inset, inset, inset, inset);
    ring.SetTakesHits(false);
  }
  AddIcon(mark, icon, kAccent, size / 2);
  return mark;
}

Image& AddGameSign(Object& parent, float size) {
  constexpr float kAskew = .1f;
  Image& sign = AddArea(parent, "Sign", glm::vec2(size), kPrimary, size / 4);
  sign.SetSprite(Shadow(size / 4, 1));  // a soft edge, as a tilted hard one would have steps
  sign.object().SetLocalRotation(glm::quat(glm::vec3(0, 0, kAskew)));
  AddIcon(sign.object(), Icon::Walk, kOnColour, size * .74f);
  return sign;
}

Text& AddEmptyState(Object& parent, Icon icon, std::string words) {
  Object& state = Object::Create("Empty", &parent);
  RectOf(state).SetSizeDelta({kColumnWidth, 240});
  Image& badge = AddArea(state, "Badge", glm::vec2(112), kPrimaryPale, 56);
  badge.rect().Place({.5f, 1}, {0, -56}, glm::vec2(112));
  AddIcon(badge.object(), icon, kPrimary, 64);
  Text& text = AddText(state, "Text", std::move(words), kTextSize, kInkSoft, TextAnchor::UpperCenter);
  text.rect().Place({.5f, 0}, {0, 54}, {kColumnWidth - 2 * kMargin, 108});
  return text;
}

}  // namespace ui::theme
