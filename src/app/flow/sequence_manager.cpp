#include "app/flow/sequence_manager.h"

#include <spdlog/spdlog.h>

#include "app/flow/sequence_setting.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/now.h"
#include "framework/objects/call.h"
#include "ui/roots/back_key.h"

namespace app {

using engine::Steps;
using engine::Until;

namespace {

// Seconds until the game stops waiting for a screen that doesn't open. Longer than any request may take.
constexpr double kPatience = 60;
// Seconds until a screen opens without the reply to its server call, if it doesn't need that.
constexpr double kPatienceWithServer = .25;

std::shared_ptr<SequenceManager::Destination> RecordOf(const std::any& parameters) {
  const auto* record = std::any_cast<std::shared_ptr<SequenceManager::Destination>>(&parameters);
  return record != nullptr ? *record : nullptr;
}

std::shared_ptr<SequenceManager::Destination> BackRecord() {
  const ui::BackKey* backKey = ui::BackKey::instance();
  return backKey != nullptr ? RecordOf(backKey->GetPopSequenceParameters()) : nullptr;
}

}  // namespace

// ---- Requests

bool SequenceManager::RequestChange(Destination destination, bool stack, bool overwrite) {
  if (!AllSequences().contains(destination.name)) {
    spdlog::error("there is no screen {}", destination.name);
    return false;
  }
  overwriteChange_ = overwrite;
  Enqueue(std::make_shared<Destination>(std::move(destination)), stack, true);
  return true;
}

void SequenceManager::Enqueue(std::shared_ptr<Destination> destination, bool stack, bool forward) {
  requests_.push_back(std::make_shared<Request>(Request{std::move(destination), stack, forward}));
  Next();
}

bool SequenceManager::Back() {
  return ui::BackKey::instance() != nullptr && ui::BackKey::instance()->PopBySequence();
}

bool SequenceManager::canTurnBack() const {
  return playing_ != nullptr && playing_->isOpening && !playing_->isLeft && BackRecord() != nullptr;
}

bool SequenceManager::TurnBack() {
  if (!canTurnBack()) return false;
  playing_->isLeft = true;
  return Back();
}

std::any* SequenceManager::GetBackParameters() const {
  const auto record = BackRecord();
  return record != nullptr ? &record->parameters : nullptr;
}

void SequenceManager::ClearRequest() {
  requests_.clear();
  if (playing_ != nullptr) playing_->mayWait = false;
}

const std::string& SequenceManager::sequenceName() const {
  static const std::string none;
  return current_ != nullptr ? current_->name : none;
}

void SequenceManager::OnDestroySingleton() {
  chain_.Stop();
  requests_.clear();
  if (currentSequence_) engine::Destroy(currentSequence_->object());
}

// ---- Changes

void SequenceManager::Next() {
  if (playing_ != nullptr && !overwriteChange_) return;
  if (requests_.empty()) return;
  const RequestPtr request = requests_.front();
  requests_.pop_front();
  playing_ = request;
  chain_.Stop();
  engine::Try("server call of " + request->destination->name, [&] { Connect(request); });
  // Runs the first steps immediately. They may already request another change that replaces this one.
  engine::Routine chain = Run(Change(request));
  if (playing_ == request) {
    chain_ = std::move(chain);
  } else {
    chain.Stop();
  }
}

void SequenceManager::Connect(const RequestPtr& request) {
  const auto& connect = SequenceSettingOf(request->destination->name).connect;
  if (!connect) return;
  request->connectionState = ConnectionState::Wait;
  connect([request] { request->connectionState = ConnectionState::Success; },
          [request] { request->connectionState = ConnectionState::Failure; });
}

Steps SequenceManager::Change(RequestPtr request) {
  static constexpr Steps (SequenceManager::* kSteps[])(Request&) = {
      &SequenceManager::CloseStep,  &SequenceManager::DestroyStep, &SequenceManager::ChangeSceneStep,
      &SequenceManager::CreateStep, &SequenceManager::OpenStep,    &SequenceManager::FadeInStep};
  for (const auto step : kSteps) {
    try {
      co_await (this->*step)(*request);
    } catch (const std::exception& e) {
      engine::LogException("change to " + request->destination->name, e);
    }
    co_await Still(*request);
  }
  overwriteChange_ = false;
  playing_ = nullptr;
  Next();
}

// Waits until the condition holds, normally without delay. If another change has replaced this one, the wait
// never ends, and the abandoned change stops here.
Until SequenceManager::Still(const Request& request, std::function<bool()> condition) const {
  return {[this, &request, condition = std::move(condition)] {
    return playing_.get() == &request && (condition == nullptr || condition());
  }};
}

void SequenceManager::Tell(const char* what, const std::function<void(SequenceBase&)>& call) {
  if (!currentSequence_) return;
  engine::Try(sequenceName() + "." + what, [&] { call(*currentSequence_); });
}

Steps SequenceManager::CloseStep(Request& request) {
  if (!currentSequence_) co_return;
  fades_ = SequenceSettingOf(sequenceName()).leftAs != SequenceSettingOf(request.destination->name).group;
  const auto lock = ui::BackKey::Hold();
  if (!fades_) co_await fade.Hold();
  co_await Still(request);
  Tell("Close", [](SequenceBase& s) { s.Close(); });
  co_await Still(request, [this] { return !currentSequence_ || currentSequence_->IsFinalized(); });
  if (fades_) {
    fade.Out();
    co_await Still(request, [this] { return !fade.isPlaying(); });
  }
  // Releases all locks of the Back key that the old screen and its windows still held.
  if (ui::BackKey* backKey = ui::BackKey::instance()) backKey->LockClear();
}

Steps SequenceManager::DestroyStep(Request& request) {
  if (!currentSequence_) co_return;
  engine::Object& object = currentSequence_->object();
  if (request.forward && request.stack) {
    Tell("Backup", [this](SequenceBase& s) { s.Backup(current_->parameters); });
    if (ui::BackKey* backKey = ui::BackKey::instance()) {
      const auto backward = [this](const std::any& parameters) {
        Enqueue(RecordOf(parameters), false, false);
      };
      backKey->PushBySequence(&object, current_, framework::WhileAlive(*this, backward));
    }
  }
  lockBackKeyWhileChangeSequence_ = ui::BackKey::Hold();
  onPreDestroy.Raise(object.name);
  engine::Destroy(object);
  currentSequence_ = nullptr;
  co_await engine::NextFrame{};
}

Steps SequenceManager::ChangeSceneStep(Request& request) { co_await changeScene(request.destination->name); }

Steps SequenceManager::CreateStep(Request& request) {
  const auto lock = std::exchange(lockBackKeyWhileChangeSequence_, nullptr);
  current_ = request.destination;
  onPreCreate.Raise(sequenceName());
  engine::Object& screen =
      engine::Instantiate(sequenceName(), &object(), SequenceSettingOf(sequenceName()).build);
  currentSequence_ = screen.Get<SequenceBase>();
  Tell("Bootstrap", [&](SequenceBase& s) { s.Bootstrap(current_->parameters, request.forward); });
  co_await engine::NextFrame{};
}

Steps SequenceManager::OpenStep(Request& request) {
  if (!currentSequence_) co_return;
  auto lock = ui::BackKey::Hold();
  request.isOpening = true;
  const bool waits = SequenceSettingOf(sequenceName()).waitsForReply;
  const double replyLate = engine::RealTime() + kPatienceWithServer;
  const auto isGivenUp = [&request] { return request.isLeft || !request.mayWait; };
  co_await Still(request, [&] {
    return request.connectionState != ConnectionState::Wait || isGivenUp() ||
           (!waits && engine::RealTime() >= replyLate);
  });
  if (request.isLeft) co_return;
  if (request.connectionState != ConnectionState::None) {
    Tell("ConnectFinish",
         [&](SequenceBase& s) { s.ConnectFinish(request.connectionState == ConnectionState::Success); });
  }
  const auto isReady = [this] { return !currentSequence_ || currentSequence_->IsInitialized(); };
  const double late = engine::RealTime() + kPatience;
  co_await Still(request, [&] { return isGivenUp() || isReady() || engine::RealTime() >= late; });
  if (request.isLeft) co_return;
  if (!isReady()) {
    if (!request.mayWait) co_return;
    spdlog::error("screen {} doesn't get ready", sequenceName());
    lock = nullptr;
    co_await Still(request, [&] { return isReady() || !requests_.empty(); });
    if (!isReady()) co_return;
  }
  lock = nullptr;
  request.isOpening = false;
  spdlog::info("screen {}", sequenceName());
  Tell("Open", [](SequenceBase& s) { s.Open(); });
  onOpen.Raise(sequenceName());
}

Steps SequenceManager::FadeInStep(Request& request) {
  // If the player has already requested another screen, this one isn't shown.
  if (!currentSequence_ || !requests_.empty()) co_return;
  const auto lock = ui::BackKey::Hold();
  fade.In();
  co_await Still(request, [this] { return !fade.isPlaying(); });
}

}  // namespace app
