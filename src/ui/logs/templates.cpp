#include "ui/logs/templates.h"

#include "ui/efficacies/efficacy_icon.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using theme::Icon;

namespace {

constexpr Colour kPlate = theme::Rgb(0x1C2546, .96f);  // the lines' background: navy, also by day
constexpr float kLeft = 12, kGap = 8;

// The look of a log's lines, and the direction in which new lines push the older ones.
struct PlateLook {
  float height, textSize, textWidth;
  float direction;  // new lines push the older ones: 1 up, -1 down
};

TweenTransition& AddSlide(Object& object, float seconds) {
  auto& tween = object.Add<TweenTransition>();
  tween.m_Absolute = true;
  tween.m_ResetOnBegin = true;
  tween.m_ShowsStart = false;
  tween.m_AnimationTime = seconds;
  tween.m_AnimationCurve = Curve({{0, 0, 0, 2.5f}, {1, 1, 0, 0}});
  tween.SetEnabled(false);
  return tween;
}

Text& AddWords(Object& plate, const char* name, const PlateLook& look, const Colour& colour) {
  Text& text = theme::AddText(plate, name, "", look.textSize, colour, TextAnchor::MiddleLeft);
  text.rect().SetPivot({0, .5f});
  text.rect().Place({0, .5f}, {look.height, 0}, {look.textWidth, look.height});
  return text;
}

template <class Graphic>
Graphic& AddPicture(Object& plate, const char* name, float height) {
  Object& object = Object::Create(name, &plate);
  RectOf(object).Place({0, .5f}, {height / 2, 0}, glm::vec2(height * .7f));
  auto& picture = object.Add<Graphic>();
  picture.SetTakesHits(false);
  return picture;
}

void BuildPlate(Object& object, const PlateLook& look) {
  RectOf(object).SetPivot({0, .5f});
  RectOf(object).Place({0, 0}, {0, 0}, {0, look.height});
  auto& item = object.Add<NoticeLogItem>();
  Image& plate = theme::AddArea(object, "Plate", {0, look.height}, kPlate, look.height / 2);
  plate.rect().SetPivot({0, .5f});
  plate.rect().SetAnchors({0, .5f});
  plate.SetTakesHits(false);
  item.m_ImagePlate = plate;
  // Seen only by night, when a window below the notice is as dark.
  Image& rim = theme::AddShape(plate.object(), "Rim", {0, 0}, theme::RoundedLine(look.height / 2),
                               {glm::vec3(kPlate), .4f});
  rim.rect().Fill();
  rim.SetTakesHits(false);
  item.m_ImageItemBackground = AddPicture<Image>(plate.object(), "ItemBackground", look.height);
  item.m_RawImageItemIcon = AddPicture<GamePicture>(plate.object(), "ItemIcon", look.height);
  item.m_ImageIcon = AddPicture<Image>(plate.object(), "Icon", look.height);
  item.m_ImageIcon->role = Graphic::Role::Ink;
  item.m_TextMessage = AddWords(plate.object(), "Message", look, theme::kOnColour);
  item.m_TextName = AddWords(plate.object(), "Name", look, theme::Rgb(0xC9D3D9));
  item.m_TextName->SetFontSize(theme::kLeastSize);  // most names then fit beside the message
  item.m_FadeinAnimation = AddSlide(plate.object(), .25f);
  item.m_FadeoutAnimation = AddSlide(plate.object(), .25f);
  auto& added = AddSlide(object, .2f);
  added.m_Absolute = false;
  added.m_End = {0, look.direction * (look.height + kGap), 0};
  item.m_AddedAnimation = added;
}

// Places the lines of a log at a corner of the screen.
void SetUp(NoticeLogManager& log, Object& object, glm::vec2 corner, glm::vec2 place, const PlateLook& look) {
  RectOf(object).Fill();
  Object& lines = Object::Create("Lines", &object);
  RectOf(lines).SetPivot({0, 0});
  RectOf(lines).Place(corner, place, {0, 0});
  log.m_Transform = lines;
  log.m_Prefab.name = "Notice";
  log.m_Prefab.build = [look](Object& o) { BuildPlate(o, look); };
}

// Adds a counter that slides in from beyond the right edge of the screen.
void AddCounter(AcquisitionLogManager::Counter& counter, Object& object, float down, Icon icon,
                const Colour& colour) {
  constexpr float kWidth = 190, kHeight = 52;
  Image& plate = theme::AddArea(object, "Counter", {}, kPlate, kHeight / 2);
  plate.rect().SetPivot({1, .5f});
  plate.rect().Place({1, 1}, {0, -down}, {kWidth, kHeight});
  plate.SetTakesHits(false);
  theme::AddIcon(plate.object(), icon, colour, 36).rect().Place({0, .5f}, {30, 0}, {36, 36});
  Text& text = theme::AddText(plate.object(), "Text", "0", theme::kTextSize, theme::kOnColour,
                              TextAnchor::MiddleRight);
  text.rect().Fill(54, 0, 20, 0);
  counter.m_Text = text;
  auto& slide = AddSlide(plate.object(), .2f);
  slide.m_Start = {kWidth + 20, -down, 0};
  slide.m_End = {-kLeft, -down, 0};
  counter.m_Tween = slide;
}

using Pictures = std::map<int, SpriteTable<int>::Setting>;
SpriteTable<int>::Setting Picture(Icon icon, const Colour& colour) { return {theme::Picture(icon), colour}; }

constexpr Colour kStone = theme::Rgb(0x7FD4F2), kPoints = theme::Rgb(0x7BE0A8), kGold = theme::Rgb(0xFFD166),
                 kExp = theme::Rgb(0xFFA45C);

}  // namespace

void BuildAcquisitionLog(Object& object, const state::GameWork& work) {
  auto& log = object.Add<AcquisitionLogManager>(work);
  SetUp(log.m_NoticeLogManager, object, {0, 0}, {98, 220},  // beside the buttons of the map
        {.height = 36, .textSize = 18, .textWidth = 286, .direction = 1});
  log.m_NoticeLogManager.m_SoundId = "SE_ICON_SET";
  log.m_NoticeLogManager.m_MostShown = 3;  // few, because the arrow to the blocks painted last is below them
  log.m_Icons = Pictures{{AcquisitionLogManager::Gold, Picture(Icon::Star, kGold)},
                         {AcquisitionLogManager::Qmp, Picture(Icon::Walk, kPoints)},
                         {AcquisitionLogManager::WalkStone, Picture(Icon::Stone, kStone)},
                         {AcquisitionLogManager::RankExp, Picture(Icon::Star, kExp)}};
  AddCounter(log.m_Counters[0], object, 46, Icon::Star, kGold);
  AddCounter(log.m_Counters[1], object, 104, Icon::Walk, kPoints);
  AddCounter(log.m_Counters[2], object, 162, Icon::Stone, kStone);
}

void BuildInformationLog(Object& object) {
  auto& log = object.Add<InformationLogManager>();
  log.m_Group = object.Add<CanvasGroup>();
  SetUp(log.m_NoticeLogManager, object, {0, 1}, {kLeft, -230},
        {.height = 60, .textSize = 20, .textWidth = 340, .direction = -1});
  log.m_NoticeLogManager.m_DisplayTime = 4;
  log.m_NoticeLogManager.m_MostShown = 3;
  log.m_NoticeLogManager.m_SoundId = "SE_INFO_LOG";
  Pictures efficacies;
  for (const auto type : masterdata::kEfficacyIcons)
    efficacies[static_cast<int>(type)] = Picture(LookOf(type)->icon, kPoints);
  log.m_EfficacyIcons = efficacies;
  log.m_Icons = Pictures{{InformationLogManager::PaintPercent, Picture(Icon::Brush, kPoints)},
                         {InformationLogManager::PresentBox, Picture(Icon::Gift, kExp)},
                         {InformationLogManager::Quest, Picture(Icon::Star, kGold)},
                         {InformationLogManager::TreasureBoxSlot, Picture(Icon::Lock, kGold)},
                         {InformationLogManager::Qmp, Picture(Icon::Walk, kPoints)},
                         {InformationLogManager::WalkStone, Picture(Icon::Stone, kStone)},
                         {InformationLogManager::Spot, Picture(Icon::Place, kExp)},
                         {InformationLogManager::Connection, Picture(Icon::Again, kStone)}};
}

}  // namespace ui
