#include "screens/field/announcer.h"

#include "app/boot/app_manager.h"
#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "save/user_data.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/logs/information_log_manager.h"
#include "ui/productions/production.h"
#include "ui/roots/ui_root.h"

namespace App::Sequence {

using Work::GameWork;
using Work::UserData;

void Announcer::EnqueueFieldMessages() {
  const GameWork& game = *GameWork::instance();
  constexpr int kField = static_cast<int>(Data::MessageEventType::Field);
  for (const auto& message : Data::Database::instance()->GetMessage(kField, game.playerWork()->rank())) {
    if (!UserData::instance().CheckMessageHistory(message->id)) game.announces().EnqueueField(message);
  }
}

void Announcer::OnUpdate() {
  const auto isWindow = [](const auto& object) { return object->template Get<UI::Dialog>() != nullptr; };
  if (m_IsShowing || !AppManager::instance()->enableGame ||
      std::ranges::any_of(UI::UIRoot::FindRoot("Root System")->children(), isWindow))
    return;
  const auto announce = GameWork::instance()->announces().Dequeue();
  if (!announce) return;
  m_IsShowing = true;
  std::visit([this](const auto& kind) { Show(kind); }, *announce);
}

std::function<void()> Announcer::Then(std::function<void()> next) {
  return Fwk::Core::WhileAlive(*this, [next = std::move(next)] {
    if (AppManager::instance()->enableGame) next();
  });
}

void Announcer::Show(const Work::RankupAnnounce& announce) {
  const auto [oldRank, newRank, oldExp, newExp] = announce;
  UI::RankupProduction::Show(oldRank, newRank, Then([oldRank, newRank, done = Done()] {
                               UI::RankUpDialog::Show(oldRank, newRank, nullptr, done, nullptr);
                             }));
}

void Announcer::Show(const Work::BlockBonusAnnounce& announce) {
  const auto& [block, reward] = announce.blockBonuses;
  UI::BlockBonusProduction::Show(block ? block->name : "", Then([reward = reward, done = Done()] {
                                   auto* log = UI::InformationLogManager::instance();
                                   if (log != nullptr && reward) {
                                     log->AddBlockBonusReward(static_cast<int>(reward->type), reward->count,
                                                              reward->premiumRatio);
                                   }
                                   done();
                                 }));
}

void Announcer::Show(const Work::PlaceLvupAnnounce& announce) {
  UI::PlaceLvupProduction::Show(announce.prefabId, Done());
}

void Announcer::Show(const Work::StampRallyCompleteAnnounce& announce) {
  UI::StampRallyCompleteProduction::Show(announce.name, Done());
}

void Announcer::Show(const Work::FieldAnnounce& announce) {
  const std::int32_t id = announce.message->id;
  UI::FieldMessageDialog::Show(UI::LocalizeManager::instance()->GetLanguageText(*announce.message),
                               Then([id, done = Done()] {
                                 UserData::instance().SetMessageHistory(id);
                                 done();
                               }));
}

}  // namespace App::Sequence
