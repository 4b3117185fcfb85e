#include "ui/pickers/date_time_windows.h"

#include <algorithm>

#include "framework/clock/date_text.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/gestures/repeat_trigger.h"
#include "ui/pickers/templates.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"

namespace ui {

using namespace engine;
using namespace std::chrono;
using framework::DateText;
using framework::DateTime;
using enum theme::ButtonStyle;

namespace {

constexpr int kWeek = 7, kWeeks = 6;

year_month MonthOf(DateTime date) {
  const year_month_day day(floor<days>(date));
  return day.year() / day.month();
}

// Returns the first day of the calendar, which depends on the player's time zone.
local_days FirstDay() { return floor<days>(framework::OnPlayersClock(kFirstMoment)); }
local_days LastDay() { return floor<days>(framework::OnPlayersClock(kLastMoment)); }

year_month WithinCalendar(year_month month) {
  return std::clamp(month, MonthOf(FirstDay()), MonthOf(LastDay()));
}

}  // namespace

// ---- The day

void DateWindow::Show(DateTime date, OnSetDate onSet) {
  auto& window = Make<DateWindow>();
  window.date_ = date;
  window.onSet_ = std::move(onSet);
  window.month_ = WithinCalendar(MonthOf(date));
  window.ShowMonth();
  window.Open();
}

void DateWindow::ShowMonth() {
  const local_days first(month_ / 1), next((month_ + months(1)) / 1);
  const local_days begin = std::max(first, FirstDay()), end = std::min(next, LastDay() + days(1));
  m_TextMonth->SetText(DateText(first, ClientText("DATE_MONTH")));
  local_days day = first - days(weekday(first).c_encoding());
  for (const Day& place : m_Days) {
    const bool isChosen = day == floor<days>(date_);
    place.area->object().SetActive(day >= begin && day < end);
    place.area->SetColour(isChosen ? theme::kPrimary : theme::kPaperDeep);
    place.number->SetColour(isChosen ? theme::kOnColour : theme::kInk);
    place.number->SetText(DateText(day, "d"));
    day += days(1);
  }
}

void DateWindow::OnClickMonth(int step) {
  month_ = WithinCalendar(month_ + months(step));
  ShowMonth();
}

void DateWindow::OnClickDay(int place) {
  const local_days first(month_ / 1);
  const local_days day = first + days(place - static_cast<int>(weekday(first).c_encoding()));
  Decide([this, date = day + (date_ - floor<days>(date_))] { onSet_(date); });
}

// ---- The time

void TimeWindow::Show(DateTime date, OnSetDate onSet) {
  auto& window = Make<TimeWindow>();
  window.onSet_ = std::move(onSet);
  const hh_mm_ss time(date - floor<days>(date));
  window.date_ = date;
  window.m_Hour->SetSilently(static_cast<float>(time.hours().count()));
  window.m_Minute->SetSilently(static_cast<float>(time.minutes().count()));
  window.OnSlide();
  window.Open();
}

void TimeWindow::OnSlide() {
  date_ = floor<days>(date_) + hours(std::lround(m_Hour->value())) + minutes(std::lround(m_Minute->value()));
  m_TextTime->SetText(DateText(date_, "H:mm"));
}

void TimeWindow::OnClickSet() {
  Decide([this] { onSet_(date_); });
}

// ---- Templates

namespace {

void AddDays(DateWindow& w, DialogFrame& f) {
  constexpr float kDay = 60, kHeight = 48, kHead = 30;
  Object& row = f.AddRow("Days", kHead + kWeeks * kHeight);
  const auto place = [](Rect& rect, int column, float top, glm::vec2 size) {
    rect.Place({.5f, 1}, {(column - kWeek / 2) * kDay, -top - size.y / 2}, size);
  };
  for (int column = 0; column < kWeek; ++column) {
    Text& name = theme::AddText(row, "Weekday", "", 16, theme::kInkSoft);
    name.object().Add<Localize>("DATE_WEEKDAY_" + std::to_string(column));
    place(name.rect(), column, 0, {kDay, kHead});
  }
  for (int i = 0; i < kWeek * kWeeks; ++i) {
    Image& area = theme::AddArea(row, "Day", {});
    place(area.rect(), i % kWeek, kHead + i / kWeek * kHeight + 2, {kDay - 4, kHeight - 4});
    Text& number = theme::AddText(area.object(), "Number", "", theme::kSmallSize);
    number.rect().Fill();
    theme::AddControl<Button>(area.object()).onClick.AddFixed([&w, i] { w.OnClickDay(i); });
    area.object().Add<ButtonClickSound>();
    w.m_Days.push_back({area, number});
  }
}

Slider& AddUnit(TimeWindow& w, DialogFrame& f, const char* textId, float most) {
  constexpr float kName = 84, kHeight = 56;
  Object& row = f.AddRow("Unit", kHeight);
  Text& name = theme::AddText(row, "Name", "", theme::kSmallSize, theme::kInkSoft, TextAnchor::MiddleLeft);
  name.object().Add<Localize>(textId);
  name.rect().Place({0, .5f}, {kName / 2, 0}, {kName, kHeight});
  const float width = RectOf(row).size().x - kName;
  Slider& slider = theme::AddSlider(row, "Slider", width);
  RectOf(slider.object()).Place({1, .5f}, {-width / 2, 0}, {width, kHeight});
  slider.SetRange(0, most);
  slider.SetWholeNumbers(true);
  slider.onValueChanged.AddFixed([&w](float) { w.OnSlide(); });
  return slider;
}

}  // namespace

void AddDateTimeWindows() {
  AddDialog<DateWindow>({}, [](DateWindow& w, DialogFrame& f) {
    constexpr float kRound = 56;
    Object& month = f.AddRow("Month", kRound);
    w.m_TextMonth = theme::AddText(month, "TextMonth", "");
    w.m_TextMonth->rect().Fill(kRound, 0, kRound, 0);
    theme::Embolden(*w.m_TextMonth);
    for (const int step : {-1, 1}) {
      Button& button = theme::AddIconButton(month, step < 0 ? "ButtonBefore" : "ButtonNext",
                                            step < 0 ? theme::Icon::Back : theme::Icon::Next, kRound);
      const float side = step < 0 ? 0 : 1;
      RectOf(button.object()).Place({side, .5f}, {-step * kRound / 2, 0}, glm::vec2(kRound));
      button.onClick.AddFixed([&w, step] { w.OnClickMonth(step); });
      button.object().Add<ButtonClickSound>(SoundSetting::Type::Gauge);
      RepeatWhileHeld(button, .12f);
    }
    AddDays(w, f);
    f.AddButton("SYSTEM_BUTTON_BACK", Secondary, [&w] { w.OnClickBack(); });
  });
  AddDialog<TimeWindow>({}, [](TimeWindow& w, DialogFrame& f) {
    w.m_TextTime = f.AddTitle();
    w.m_Hour = AddUnit(w, f, "TIME_HOUR", 23);
    w.m_Minute = AddUnit(w, f, "TIME_MINUTE", 59);
    f.AddButton("SYSTEM_BUTTON_BACK", Secondary, [&w] { w.OnClickBack(); });
    f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickSet(); });
  });
}

}  // namespace ui
