#include "screens/kit/screen.h"

#include "app/boot/app_manager.h"
#include "app/sound/sound_manager.h"
#include "field/environment/environment.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "state/game/game.h"
#include "ui/roots/back_key.h"

namespace screens {

using app::SequenceManager;
using ui::BackKey;

// ---- The screen flow

// Leaves the screen if its data couldn't be loaded.
void Screen::ConnectFinish(bool success) {
  if (!success) Back();
}

bool Screen::IsInitialized() {
  if (isSetUp_ || decided_) return true;
  if (!IsReady() || decided_) return decided_;
  SetUp();
  ShowState();
  answerListener_ = ui::Waiting::onAnswer.Add(*this, [this] {
    if (!decided_) ShowState();
  });
  if (auto* app = app::AppManager::instance())
    dayListener_ = app->onNewDay.Add(*this, [this] {
      if (!decided_) Renew();
    });
  PushBackKey();
  return isSetUp_ = true;
}

void Screen::Open() {
  if (!decided_) m_View->Open();
}

void Screen::Close() {
  PopBackKey();
  m_View->Close();
}

void Screen::OnDestroy() {
  ui::Waiting::onAnswer.Remove(answerListener_);
  if (auto* app = app::AppManager::instance()) app->onNewDay.Remove(dayListener_);
  if (m_View) engine::Destroy(m_View->object());
}

std::shared_ptr<void> Screen::Hold() {
  m_View->Hold();
  return {this, framework::WhileAlive(*m_View, [view = &*m_View](void*) { view->Release(); })};
}

void Screen::PlayFieldMusic() const { PlayFieldMusic(game.save.settings.fieldBGMSoundId); }
void Screen::PlayFieldMusic(const std::string& soundId) const {
  if (map.environment)
    app::SoundManager::instance().Play(map.environment->GetFieldBgmSoundId(soundId), false);
}

// ---- Leaving

void Screen::Back() {
  if (decided_) return;
  decided_ = SequenceManager::instance()->Back();
  if (decided_ && m_View) m_View->Hold();
}

void Screen::Leave(Destination to, bool comesBack) {
  if (decided_) return;
  decided_ = SequenceManager::instance()->RequestChange(std::move(to), comesBack, false);
  if (decided_ && m_View) m_View->Hold();
}

// Makes the back key leave this screen. The entry belongs to the view, because the screen flow adds another
// one for the screen itself when it is covered.
void Screen::PushBackKey() {
  BackKey::instance()->Push(&m_View->object(), framework::WhileAlive(*this, [this] { OnClickBack(); }));
}
void Screen::PopBackKey() { BackKey::instance()->Pop(&m_View->object()); }

}  // namespace screens
