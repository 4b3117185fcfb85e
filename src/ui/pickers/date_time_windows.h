#pragma once

#include <limits>

#include "engine/canvas/names.h"
#include "framework/clock/time_manager.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// The first and the last moment that the server can store, in Unix seconds. 0 means that there is no date.
constexpr std::int32_t kFirstMoment = 1, kLastMoment = std::numeric_limits<std::int32_t>::max();

// Called with the new date. Each window changes only its part, the day or the time. Isn't called if the
// player goes back.
using OnSetDate = std::function<void(framework::DateTime date)>;

// Shows a month of the calendar, in which the player taps a day. It contains only days that can be stored.
class DateWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "DateWindow", .locksWhileMoving = true};
  static void Show(framework::DateTime date, OnSetDate onSet);

  // -- Parts of the template
  struct Day {
    engine::Ref<engine::Image> area;
    engine::Ref<engine::Text> number;
  };
  std::vector<Day> m_Days;  // the days of six weeks
  engine::Wired<engine::Text> m_TextMonth{"m_TextMonth"};
  void OnClickDay(int place);
  void OnClickMonth(int step);
  void OnClickBack() { Decide(nullptr); }

  DateWindow() : Dialog(kKind) {}

 private:
  void ShowMonth();
  void OnBackKey() override { OnClickBack(); }

  framework::DateTime date_{};
  std::chrono::year_month month_{};
  OnSetDate onSet_;
};

class TimeWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "TimeWindow", .locksWhileMoving = true};
  static void Show(framework::DateTime date, OnSetDate onSet);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextTime{"m_TextTime"};
  engine::Wired<engine::Slider> m_Hour{"m_Hour"}, m_Minute{"m_Minute"};
  void OnSlide();
  void OnClickSet();
  void OnClickBack() { Decide(nullptr); }

  TimeWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickBack(); }

  framework::DateTime date_{};
  OnSetDate onSet_;
};

}  // namespace ui
