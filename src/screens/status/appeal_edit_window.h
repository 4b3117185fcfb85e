#pragma once

#include "engine/canvas/names.h"
#include "screens/status/appeal_work.h"
#include "ui/dialogs/dialog.h"
#include "ui/lists/list_view.h"

namespace screens {

// Lets players choose which of their badges are shown on their page.
class AppealEditWindow : public ui::Dialog {
 public:
  static constexpr ui::DialogKind kKind{.name = "AppealEditWindow", .locksWhileMoving = true};
  using OnDecide = std::function<void(const std::vector<std::int32_t>& appeals)>;
  static void Show(AppealWork appeals, OnDecide onDecide);

  // -- Parts of the template
  engine::Wired<engine::Text> m_SelectCountText{"m_SelectCountText"};
  engine::Wired<ui::ListView> m_List{"m_List"};
  void OnClickIcon(int index);
  void OnClickDecide();
  void OnClickCancel() { Decide(nullptr); }

  AppealEditWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickCancel(); }
  void SetSelectCountText();

  AppealWork appeals_;
  OnDecide onDecide_;
};

void AddAppealEditWindow();

}  // namespace screens
