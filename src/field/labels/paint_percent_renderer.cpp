#include "field/labels/paint_percent_renderer.h"

#include <algorithm>

#include "engine/scene/engine.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"

namespace field {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kHeight = 34, kPadding = 13, kGap = 9, kDisc = 16;
constexpr float kNameSize = 19, kPercentSize = 17;
constexpr float kFadeSeconds = .15f;

// The colours of painted shares. Each applies from its `rate`, in percent, up to the next one.
constexpr struct {
  int rate;
  Colour colour;
} kPercentColours[] = {{0, theme::kInkSoft}, {1, theme::kPrimary}, {100, theme::Rgb(0x8B6012)}};

const Colour& ColourOf(int percent) {
  const auto* reached = std::begin(kPercentColours);
  for (const auto& entry : kPercentColours) {
    if (entry.rate <= percent) reached = &entry;
  }
  return reached->colour;
}

// Returns the last part of a name, without spaces. The parts before it are the surrounding regions.
std::string ShortName(const std::string& name) {
  std::size_t end = name.find_last_not_of('|');
  if (end == std::string::npos) return name;
  const std::size_t bar = name.rfind('|', end);
  std::string last = name.substr(bar + 1, end - bar);
  for (const std::string_view space : {" ", "\u3000"}) {
    for (std::size_t at; (at = last.find(space)) != std::string::npos;) last.erase(at, space.size());
  }
  return last;
}

void PlaceAtLeft(Graphic& graphic, glm::vec2 size) {
  graphic.SetTakesHits(false);
  graphic.rect().SetPivot({0, .5f});
  graphic.rect().Place({0, .5f}, {0, 0}, size);
}

}  // namespace

void PaintPercentRenderer::Build(Object& object) {
  PaintPercentRenderer& label = object.Add<PaintPercentRenderer>();
  RectOf(object).SetAnchors({0, 0});
  label.m_Group = object.Add<CanvasGroup>();
  label.m_Group->SetTakesHits(false);  // drags that begin on a label move the map
  label.m_Group->recolouring = &theme::night;
  Image& shadow = theme::AddArea(object, "Shade", {0, 0}, theme::Rgb(0x1D2A33, .22f), kHeight / 2);
  shadow.role = Graphic::Role::Shadow;
  shadow.rect().Fill(-1, -2.5f, -1, 0);
  label.m_Paper = theme::AddArea(object, "Paper", {0, 0}, theme::kPaper, kHeight / 2);
  label.m_Paper->rect().Fill();

  Text& name = theme::AddText(object, "TextName", "", kNameSize, theme::kInk, TextAnchor::MiddleLeft);
  PlaceAtLeft(name, {10, kHeight});
  label.m_TextName = name;

  Object& percent = Object::Create("Percent", &object);
  RectOf(percent).SetPivot({0, .5f});
  RectOf(percent).Place({0, .5f}, {0, 0}, {10, kHeight});
  label.m_PercentInformation = percent;
  Image& rest = theme::AddArea(percent, "Rest", {kDisc, kDisc}, theme::kLine, kDisc / 2);
  PlaceAtLeft(rest, {kDisc, kDisc});
  Image& filled = theme::AddArea(percent, "Filled", {kDisc, kDisc}, theme::kPrimary, kDisc / 2);
  filled.role = Graphic::Role::Ink;
  PlaceAtLeft(filled, {kDisc, kDisc});
  filled.SetType(Image::Type::Filled);
  filled.SetFillWay(Image::FillWay::Radial);
  label.m_ImagePercent = filled;
  Image& full = theme::AddIcon(percent, theme::Icon::Star, theme::kOnColour, kDisc - 3);
  full.role = Graphic::Role::Ground;  // looks as if it was cut out of the disc
  PlaceAtLeft(full, {kDisc - 3, kDisc - 3});
  full.rect().SetAnchoredPosition(glm::vec2(1.5f, 0));
  label.m_ImageFull = full;
  Text& number =
      theme::AddText(percent, "TextPercent", "", kPercentSize, theme::kInkSoft, TextAnchor::MiddleLeft);
  PlaceAtLeft(number, {10, kHeight});
  number.rect().SetAnchoredPosition(glm::vec2(kDisc + 5, 0));
  label.m_TextPercent = number;
}

void PaintPercentRenderer::Initialize(const std::string& name, const GeoPoint& location, bool open,
                                      OnOpen onOpen) {
  m_TextName->SetText(ShortName(name));
  location_ = location;
  onOpen_ = std::move(onOpen);
  isOpen_ = open;
  percent_ = -1;
  isShown_ = false;
  m_Group->SetAlpha(0);
  ShowPercent();
}

void PaintPercentRenderer::SetPercent(int percent, bool isBegun) {
  if (percent == percent_ && isBegun == isBegun_) return;
  percent_ = percent;
  isBegun_ = isBegun;
  const int shown = isBegun ? std::max(1, percent) : percent;
  m_TextPercent->SetText((shown > percent ? "<" : "") + std::to_string(shown) + "%");
  m_TextPercent->SetColour(ColourOf(shown));
  m_ImagePercent->SetColour(ColourOf(shown));
  m_ImagePercent->SetFillAmount(shown * .01f);
  m_ImageFull->object().SetActive(percent > 99);
  ShowPercent();
}

void PaintPercentRenderer::SetOpen(bool open) {
  if (std::exchange(isOpen_, open) != open) ShowPercent();
}

void PaintPercentRenderer::SetNameOnly(bool nameOnly) {
  if (std::exchange(nameOnly_, nameOnly) != nameOnly) ShowPercent();
}

void PaintPercentRenderer::ShowPercent() {
  const bool open = isOpen_ && !nameOnly_;
  m_PercentInformation->SetActive(open);
  const float name = m_TextName->preferredWidth(), percent = m_TextPercent->preferredWidth();
  m_TextName->rect().Place({0, .5f}, {kPadding, 0}, {name + 2, kHeight});
  RectOf(*m_PercentInformation).SetAnchoredPosition(glm::vec2(kPadding + name + kGap, 0));
  m_TextPercent->rect().SetSize({percent + 2, kHeight});
  RectOf(object()).SetSizeDelta({2 * kPadding + name + (open ? kGap + kDisc + 5 + percent : 0), kHeight});
}

glm::vec2 PaintPercentRenderer::size() const { return FindRect(object())->size(); }

// Rounds to whole units; otherwise the letters would tremble while the map moves.
void PaintPercentRenderer::SetPosition(glm::vec2 position) {
  FindRect(object())->SetAnchoredPosition(glm::round(position));
}

std::optional<engine::Hit> PaintPercentRenderer::HitAt(glm::vec2 screen) const {
  const bool takesTaps = isShown_ && onOpen_ != nullptr;
  if (!takesTaps || !engine::FindRect(object())->ContainsScreenPoint(screen)) return {};
  return engine::Hit{.object = object()};
}

void PaintPercentRenderer::Activate() {
  object().SetActive(true);
  m_Group->SetAlpha(0);
}

void PaintPercentRenderer::OnPointerClick(PointerEvent& event) {
  if (event.isPrimary() && onOpen_) onOpen_(!m_PercentInformation->activeSelf());
}

void PaintPercentRenderer::OnLateUpdate() {
  const float target = isShown_ ? 1 : 0, step = Engine::Current().clock().delta / kFadeSeconds;
  m_Group->SetAlpha(std::clamp(target, m_Group->alpha() - step, m_Group->alpha() + step));
}

}  // namespace field
