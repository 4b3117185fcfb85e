#include "screens/option_setting/option_page.h"

#include "framework/objects/call.h"
#include "ui/lists/scroll_column.h"
#include "ui/theme/parts.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using ui::SoundSetting;

void OptionPage::Open(const std::function<void()>& onFinish) {
  object().SetActive(true);
  m_Tweener->Begin(false);
  m_Tweener->OnceFinished(onFinish);
  SoundSetting::PlaySound(SoundSetting::Type::Open);
}

void OptionPage::Close(const std::function<void()>& onFinish) {
  framework::Call(onClosed);
  m_Tweener->Begin(true);
  m_Tweener->OnceFinished([this, onFinish] {
    object().GetInChildren<ScrollView>()->SetNormalizedPosition(1, 1);
    object().SetActive(false);
    onFinish();
  });
  SoundSetting::PlaySound(SoundSetting::Type::Close);
}

OptionPage& AddOptionPage(Object& room, const char* titleId) {
  Object& object = Object::Create(titleId, &room);
  RectOf(object).Fill();
  theme::AddArea(object, "Paper", {}, theme::kPaper, 0).rect().Fill();
  auto& page = object.Add<OptionPage>();
  page.m_TitleId = titleId;
  object.Add<CanvasGroup>();
  page.m_Tweener = ui::AddFade(object);
  page.m_Column = ui::AddScrollColumn(object);
  object.SetActive(false);
  return page;
}

}  // namespace screens
