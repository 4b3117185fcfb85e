#include "screens/home/announcer.h"

#include <algorithm>

#include "app/analytics/analytics.h"
#include "app/boot/app_manager.h"
#include "app/purchases/purchase_manager.h"
#include "engine/scene/now.h"
#include "field/blocks/city_block.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_visits.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/players.h"
#include "network/request/outbox.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "screens/destinations/boxes.h"
#include "screens/home/box_arrival.h"
#include "screens/home/home_camera.h"
#include "screens/home/home_notes.h"
#include "screens/home/view/tutorial_bar.h"
#include "screens/home/walk_on_map.h"
#include "screens/notes/refused_words_window.h"
#include "state/game/efficacies/running_efficacy.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/found_boxes.h"
#include "state/game/session/tutorial.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/field_messages.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"
#include "ui/productions/production.h"
#include "ui/text/localize_manager.h"

namespace screens {

using framework::WhileAlive;
using masterdata::MessageEventType;
using masterdata::TutorialKind;
using state::TutorialGuideKind;

void Announcer::Begin() {
  SetEnabled(true);
  rank_ = game_.work.playerWork()->rank();
  game_.work.efficacies().onTimerFinish.Add(
      *this, [this](const std::string& name, int icon, int seconds) { OnEfficacyTime(name, icon, seconds); });
  if (auto* log = ui::AcquisitionLogManager::instance()) {
    log->onValueAdded.Add(*this, [this, log](auto type) {
      using Type = ui::AcquisitionLogManager::ItemType;
      screen_->m_Home->SetWalkingPoints(true);
      if (type == Type::WalkStone) log->OpenStatusWalkStone();
      if (type == Type::Qmp) log->OpenStatusWalkingPoints();
    });
  }
  map_.city->states().onVisited.Add(*this, [this] { hasRidden_ = true; });
  // Announces boxes that stayed closed at the last visit, because other events came first.
  if (!game_.work.boxes().unseen().empty()) game_.work.announces().EnqueueCriterionBoxReward();
  // Begins a tutorial that waits, or continues one that another screen has interrupted.
  game_.work.tutorial().Request(TutorialKind::None);
  if (const auto step = game_.work.tutorial().guide; step != TutorialGuideKind::None) Guide(step);
}

// Queues the first unread message. Time decides about it, and passes while the map is open. What a new rank
// adds waits until the map opens again, because the rank has news of its own.
void Announcer::SeekMessage() {
  for (const auto& message : game_.tables.GetMessage(int(MessageEventType::Field), rank_)) {
    if (!game_.save.progress.CheckMessageHistory(message->id))
      return game_.work.announces().EnqueueField(message);
  }
}

// Shows one event at a time. It waits while a window is open, while something flies to the player, while
// controls fade in, and once the player has chosen another screen. It also waits while the player reads or
// places a note, which would close if a box opened, paints one block after another, or looks at a walk.
void Announcer::OnUpdate() {
  JoinRanks();
  WatchBoxes();
  const bool isGaining = IsGaining();
  if (screen_->isBusy() || screen_->m_View->isHeld() || screen_->m_Home->isInputLocked() ||
      ui::Dialog::IsAnyOpen() || object().Get<HomeNotes>()->IsNoteOpen() || map_.boxEffects->IsBusy() ||
      isGaining || IsPaintingFromAfar() || object().Get<WalkOnMap>()->IsWatched())
    return;
  const auto announce = game_.work.announces().Dequeue();
  if (announce) return std::visit([this](const auto& kind) { Show(kind); }, *announce);
  if (ShowRefusedWords()) return;
  if (game_.work.tutorial().kind() != TutorialKind::None) return;
  if (std::exchange(hasRidden_, false) && DoBlocksGlow())
    screen_->ExplainOnce(HomeScreen::Topic::Rides, ui::ClientText("HOME_RIDE_MESSAGE"));
  if (screen_->fieldMode() == FieldMode::Normal) SeekMessage();
}

// Whether energy flies to the player. During auto paint on a fast train, it does so all the time: then,
// nothing waits for it.
bool Announcer::IsGaining() {
  constexpr double kLongest = 5;  // seconds
  const double now = engine::GameTime();
  if (map_.energyBalls->aliveCount() == 0) gainedAll_ = now;
  return now > gainedAll_ && now < gainedAll_ + kLongest;
}

bool Announcer::IsPaintingFromAfar() {
  constexpr double kRest = 3;  // seconds after the last block until the painting counts as finished
  const double now = engine::GameTime();
  const int painted = map_.city->replies().remotePaintCount;
  const bool seeksNext = now < paintingEnds_ && !map_.rig->gestures().MayClick();
  if (std::exchange(paintedFromAfar_, painted) < painted || seeksNext)
    paintingEnds_ = std::max(paintingEnds_, now + kRest);
  return screen_->fieldMode() == FieldMode::Remote && now < paintingEnds_;
}

// Whether the player can see blocks that a ride has left behind. Those in the circle don't count, nor those
// at another place: after a leap, they are painted as soon as the server knows that it was no ride.
bool Announcer::DoBlocksGlow() const {
  constexpr float kSight = 500;  // metres
  const auto* player = field::PlayerFigure(map_);
  if (player == nullptr) return false;
  const glm::vec3 here = player->position();
  const float near = 2 * game_.work.circle().radius();
  return std::ranges::any_of(map_.city->BlocksNear(here, kSight), [&](const field::CityBlock* block) {
    return block->visited() && !block->painted() &&
           !map_.city->visits().Overlaps(block->uniqId(), here, near);
  });
}

Announcer::Busy Announcer::HoldWithMenus() {
  screen_->m_Home->SetMenuBlock(true);
  const Busy busy = screen_->Hold();
  return Busy(this, [busy, home = engine::Ref<HomeView>(*screen_->m_Home)](void*) {
    if (home) home->SetMenuBlock(false);
  });
}

// ---- What has happened

// Celebrates completed areas. A large painting completes many areas at the same time: they share one
// celebration, that of the largest area.
void Announcer::Show(const state::BlockBonusAnnounce& announce) {
  std::vector all{announce};
  std::ranges::move(game_.work.announces().TakeAll<state::BlockBonusAnnounce>(), std::back_inserter(all));
  float points = 0;
  for (const auto& [bonus] : all) {
    if (bonus.reward) points += static_cast<float>(bonus.reward->count) * bonus.reward->premiumRatio;
  }
  const auto& largest = std::ranges::max_element(all, {}, [](const auto& one) {
                          return one.blockBonuses.block ? one.blockBonuses.block->lv : 0;
                        })->blockBonuses.block;
  ui::BlockBonusProduction::Show(largest ? largest->name : "", static_cast<int>(all.size()) - 1,
                                 [busy = HoldWithMenus(), points = static_cast<int>(points)] {
                                   auto* log = ui::InformationLogManager::instance();
                                   if (log != nullptr && points > 0) log->AddBlockBonusReward(0, points, 1);
                                 });
}

// Announces boxes that had to wait. A player who rides or runs past several boxes sees them open together at
// the end of the ride; a player who reads about something else, or is in a tutorial, sees them a moment
// later.
void Announcer::WatchBoxes() {
  constexpr float kWalk = 10;  // km/h; a faster player rides or runs
  constexpr double kRest = 4;  // seconds without all that until the boxes open
  const double now = engine::GameTime();
  const auto* player = field::PlayerFigure(map_);
  const bool isFast = player != nullptr && player->speedKPH() > kWalk,
             isLesson = game_.work.tutorial().guide > TutorialGuideKind::Rank0;
  if (isFast || isLesson || screen_->isBusy() || game_.work.announces().ExistsRankup())
    boxesOpen_ = now + kRest;
  if (now < boxesOpen_ || !std::exchange(boxesWait_, false)) return;
  game_.work.announces().EnqueueCriterionBoxReward();
}

// Opens the boxes that the player has found, unless an earlier visit to their screen has opened them all.
void Announcer::Show(const state::CriterionBoxRewardAnnounce&) {
  constexpr float kStay = .9f;  // seconds in which the closed boxes are shown
  if (game_.work.boxes().unseen().empty()) return;
  boxesWait_ = engine::GameTime() < boxesOpen_;
  if (boxesWait_) return;
  const auto open = [this, busy = HoldWithMenus()] {
    if (screen_->m_Home->isOpen()) screen_->Visit(TreasureBoxOpening());
  };
  if (BringBoxes(map_, game_)) {
    Run(framework::CallAfterSeconds(kStay, open));
  } else {
    open();
  }
}

void Announcer::Show(const state::PlaceLvupAnnounce& announce) {
  ui::PlaceLvupProduction::Show(announce.prefabId, [busy = HoldWithMenus()] {});
}

void Announcer::Show(const state::StampRallyCompleteAnnounce& announce) {
  ui::StampRallyCompleteProduction::Show(
      announce.name, WhileAlive(*this, [this, busy = HoldWithMenus(), costume = announce.costume] {
        OfferCostume(costume, busy);
      }));
}

// Offers to wear a costume in its first colour. Its other colours are on the screen of the player's costumes.
void Announcer::OfferCostume(std::int32_t itemId, const Busy& busy) {
  const auto& rows = game_.tables.skinDictionary();
  const auto row = std::ranges::find(rows, itemId, &masterdata::Skin::itemId);
  if (row == rows.end()) return;
  const auto wear = [this, busy, skinId = row->id] {
    const auto request = screen_->Request();
    game_.work.ChangePlayer({}, skinId, request.Answer([] {}), request.Refusal([] {
      ui::MessageBox::Show(ui::ClientText("PLAYER_SKIN_REFUSED"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
                           ui::MessageBox::kWarning);
    }));
  };
  ui::NewCostumeDialog::Show(state::SkinWork(*row, true), WhileAlive(*this, wear), [busy] {});
}

void Announcer::Show(const state::GameFunctionAnnounce&) { screen_->m_Home->RestoreMenuItems(); }

void Announcer::Show(const state::FieldAnnounce& announce) {
  if (announce.message->tutorialKind != 0)
    RequestTutorial(static_cast<TutorialKind>(announce.message->tutorialKind));
  ui::FieldMessageDialog::Show(ui::LocalizeManager::instance()->GetLanguageText(*announce.message),
                               [busy = HoldWithMenus(), id = announce.message->id,
                                &progress = game_.save.progress] { progress.SetMessageHistory(id); });
}

void Announcer::Show(const state::RefusedPurchaseAnnounce& announce) {
  using ui::MessageBox;
  MessageBox::Show(
      app::PurchaseErrorText(app::PurchaseManager::FailureReason::BuyWalkStoneFailed), announce.product,
      [busy = HoldWithMenus()] {}, MessageBox::kWarning);
}

// Shows texts that the player has written and the server has refused since.
bool Announcer::ShowRefusedWords() {
  auto& outbox = *network::Outbox::instance();
  const auto refused = outbox.FirstRefused();
  if (refused == nullptr) return false;
  const auto forget = [&outbox, refused, busy = HoldWithMenus()] { outbox.Forget(refused); };
  const std::string words = WordsOf(*refused);
  if (words.empty()) {
    forget();
  } else {
    RefusedWordsWindow::Show(refused->refusal, words, forget);
  }
  return true;
}

// ---- A new rank

void Announcer::Show(const state::RankupAnnounce& announce) {
  celebrated_ = announce;
  JoinRanks();
  // A player without an account gets one now, so that the progress isn't lost together with the device.
  const bool signsIn = game_.save.account.accountProvider.empty();
  if (signsIn) {
    game_.save.account.PrepareReconnectAccount();
    game_.save.account.Save();
  }
  const auto finish = [this, signsIn, busy = HoldWithMenus()] {
    OnRanksShown(*std::exchange(celebrated_, std::nullopt));
    if (signsIn) app::AppManager::instance()->HotReset();
  };
  const auto tell = [this, finish] {
    screen_->m_Home->SetRankup(celebrated_->oldRank, celebrated_->newRank, WhileAlive(*this, finish),
                               WhileAlive(*this, [this] { circleGrows_ = true; }));
  };
  ui::RankupProduction::Show(celebrated_->oldRank, celebrated_->newRank, WhileAlive(*this, tell));
}

// Adds ranks that are gained during a celebration to the same window.
void Announcer::JoinRanks() {
  if (!celebrated_ || !game_.work.announces().ExistsRankup()) return;
  celebrated_->newRank = game_.work.announces().TakeAll<state::RankupAnnounce>().back().newRank;
  ui::RankUpDialog::Add(celebrated_->newRank);
}

void Announcer::OnRanksShown(const state::RankupAnnounce& ranks) {
  game_.save.progress.SetCelebratedRank(ranks.newRank);
  HomeView& home = *screen_->m_Home;
  home.SetWalkingPoints(true);
  home.RestoreMenuItems();
  home.SetEfficacies();
  if (game_.work.tutorial().kind() == TutorialKind::Rank0) home.SetTutorialLock(false);
  const auto before = game_.tables.GetPlayerRank(ranks.oldRank),
             now = game_.tables.GetPlayerRank(ranks.newRank);
  if (before && now && before->harvest != now->harvest) map_.city->selection().RefreshAll();
  const auto* character = field::PlayerFigure(map_);
  if (std::exchange(circleGrows_, false) && character != nullptr)
    map_.effects->CreateEffectOneShot("RankUpCircle", {character->position()});
  for (int rank = ranks.oldRank + 1; rank <= ranks.newRank; ++rank) {
    for (const auto& message : game_.tables.GetMessage(int(MessageEventType::RankUp), rank)) {
      if (message->tutorialKind != 0) RequestTutorial(static_cast<TutorialKind>(message->tutorialKind));
    }
  }
}

// ---- Tutorials

void Announcer::RequestTutorial(TutorialKind kind) {
  constexpr float kLook = 8;  // seconds
  auto& tutorial = game_.work.tutorial();
  if (!tutorial.Request(kind)) return;
  // A lesson leads the map back to the player, who first looks at the recorded walk that it still shows.
  const auto begin = [this, &tutorial] { Guide(tutorial.guide); };
  if (!screen_->visit.distanceBeforeWalk) return begin();
  Run(framework::CallAfterSeconds(kLook, begin));
}

void Announcer::EndTutorial() {
  game_.work.tutorial().End();
  RequestTutorial(TutorialKind::None);
}

void Announcer::Guide(TutorialGuideKind step) {
  game_.work.tutorial().guide = step;
  game_.work.announces().EnqueueTutorialGuide(step);
}

// Shows a step of a tutorial: in a window, or in a bar until the player has done what it says.
void Announcer::Show(const state::TutorialGuideAnnounce& announce) {
  using enum state::TutorialGuideKind;
  HomeView& home = *screen_->m_Home;
  const TutorialGuideKind step = announce.kind;
  if (step == Rank0) {
    // What a new rank unlocks in the meantime can be used.
    home.SetTutorialLock(game_.work.playerWork()->isBeginner() && !TutorialBar::IsAtSea(map_));
    app::Analytics::LogTutorialBegin();
    home.ShowTutorialMessage(step, WhileAlive(*this, [this](bool) {
                               screen_->m_Home->SetTutorialLock(false);
                               app::Analytics::LogTutorialComplete();
                               EndTutorial();
                             }));
  } else if (step == RemotePaint) {
    screen_->SetFieldMode(FieldMode::Remote);  // another screen may have interrupted it
    home.SetTutorialLock(true);
    home.ShowTutorialMessage(step, WhileAlive(*this, [this](bool isSkipped) {
                               screen_->m_Home->SetTutorialLock(false);
                               if (isSkipped) return EndRemotePaint();
                               game_.work.tutorial().End();  // learned, even if the game is closed now
                               Guide(RemotePainted);
                             }));
  } else if (step == (screen_->fieldMode() == FieldMode::Remote ? RemoteMode : NormalMode)) {
    GoOnFrom(step);  // the player has found the button without the window
  } else {
    // The window tells about a button that is only visible while the menu is open.
    if (step == RemoteMode && !home.m_MainMenu->isOpened()) home.OnClickRootMenu();
    ui::TutorialGuideMessageDialog::Show(
        step, WhileAlive(*this, [this, step, busy = HoldWithMenus()] { GoOnFrom(step); }));
  }
}

void Announcer::GoOnFrom(TutorialGuideKind step) {
  using enum state::TutorialGuideKind;
  if (step == RemoteMode) {
    // The map may show a recorded walk. Beside the player there are blocks to paint, unless the walk has
    // ended at sea.
    if (!TutorialBar::IsAtSea(map_)) screen_->camera().ReturnToPlayer();
    screen_->SetFieldMode(FieldMode::Remote);
    app::Analytics::LogRemotePaintTutorialBegin();
    Guide(RemoteModeSuccess);
  } else if (step == RemoteModeSuccess) {
    Guide(RemotePaint);
  } else if (step == RemotePainted && screen_->fieldMode() == FieldMode::Remote) {
    constexpr double kChoice = 5;  // seconds to choose another block before the lesson leads back
    paintingEnds_ = engine::GameTime() + kChoice;
    Guide(NormalMode);  // the player may also have gone back without it
  } else {
    EndRemotePaint();
  }
}

void Announcer::EndRemotePaint() {
  if (screen_->fieldMode() == FieldMode::Remote) screen_->ReturnToNormalMode();
  app::Analytics::LogRemotePaintTutorialComplete();
  EndTutorial();
}

// ---- Efficacies

void Announcer::OnEfficacyTime(const std::string& name, int icon, int seconds) {
  constexpr int kDay = 86400, kHour = 3600, kMinute = 60;
  auto* log = ui::InformationLogManager::instance();
  // After the device has slept, less time may be left than the reminder says: it is skipped then.
  const auto isLate = [&](const auto& running) {
    const auto row = state::RowOf(game_.tables, running.second);
    return row && state::ServerText(row->nameTextId) == name &&
           state::EndOf(running.second) - state::Now() <= seconds - kMinute;
  };
  if (log == nullptr || (seconds > 0 && std::ranges::any_of(game_.work.efficacies().byKind(), isLate)))
    return;
  if (seconds >= kDay) return log->AddEfficacyAfterDays(icon, name, seconds / kDay);
  if (seconds >= kHour) return log->AddEfficacyAfterHours(icon, name, seconds / kHour);
  if (seconds > 0) return log->AddEfficacyAfterMinutes(icon, name, seconds / kMinute);
  log->AddEfficacyFinish(icon, name);
  game_.work.GetPlayer(WhileAlive(*this, [this] {
    screen_->m_Home->SetEfficacies();
    screen_->m_Home->SetRangePaint();
    map_.city->selection().UpdateAllMinimumMark();
  }));
}

}  // namespace screens
