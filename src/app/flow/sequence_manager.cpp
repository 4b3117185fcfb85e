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

// Seconds after which a screen that doesn't get ready no longer holds the player. Longer than any request
// may take.
constexpr double kPatience = 60;
// And after which one that doesn't need the reply to its server call goes on without.
constexpr double kPatienceWithServer = .25;

std::shared_ptr<SequenceManager::Bootstrap> RecordOf(const std::any& parameters) {
  const auto* record = std::any_cast<std::shared_ptr<SequenceManager::Bootstrap>>(&parameters);
  return record != nullptr ? *record : nullptr;
}

std::shared_ptr<SequenceManager::Bootstrap> BackRecord() {
  const ui::BackKey* backKey = ui::BackKey::instance();
  return backKey != nullptr ? RecordOf(backKey->GetPopSequenceParameters()) : nullptr;
}

}  // namespace

// ---- Requests

bool SequenceManager::RequestChange(Bootstrap bootstrap, bool stack, bool overwrite) {
  if (!AllSequences().contains(bootstrap.name)) {
    spdlog::error("there is no screen {}", bootstrap.name);
    return false;
  }
  m_OverwriteChange = overwrite;
  Enqueue(std::make_shared<Bootstrap>(std::move(bootstrap)), stack, true);
  return true;
}

void SequenceManager::Enqueue(std::shared_ptr<Bootstrap> bootstrap, bool stack, bool forward) {
  m_RequestQueue.push_back(std::make_shared<Request>(Request{std::move(bootstrap), stack, forward}));
  Next();
}

bool SequenceManager::Back() {
  return ui::BackKey::instance() != nullptr && ui::BackKey::instance()->PopBySequence();
}

bool SequenceManager::canTurnBack() const {
  return m_Playing != nullptr && m_Playing->isOpening && !m_Playing->isLeft && BackRecord() != nullptr;
}

bool SequenceManager::TurnBack() {
  if (!canTurnBack()) return false;
  m_Playing->isLeft = true;
  return Back();
}

std::any* SequenceManager::GetBackParameters() const {
  const auto record = BackRecord();
  return record != nullptr ? &record->parameters : nullptr;
}

void SequenceManager::ClearRequest() {
  m_RequestQueue.clear();
  if (m_Playing != nullptr) m_Playing->mayWait = false;
}

const std::string& SequenceManager::sequenceName() const {
  static const std::string none;
  return m_CurrentBootstrap != nullptr ? m_CurrentBootstrap->name : none;
}

void SequenceManager::OnDestroySingleton() {
  m_Chain.Stop();
  m_RequestQueue.clear();
  if (m_CurrentSequence) engine::Destroy(m_CurrentSequence->object());
}

// ---- Changes

void SequenceManager::Next() {
  if (m_Playing != nullptr && !m_OverwriteChange) return;
  if (m_RequestQueue.empty()) return;
  const RequestPtr request = m_RequestQueue.front();
  m_RequestQueue.pop_front();
  m_Playing = request;
  m_Chain.Stop();
  engine::Try("server call of " + request->bootstrap->name, [&] { Connect(request); });
  // Its first calls may already ask for a change that overwrites this one.
  engine::Routine chain = Run(Change(request));
  if (m_Playing == request) {
    m_Chain = std::move(chain);
  } else {
    chain.Stop();
  }
}

void SequenceManager::Connect(const RequestPtr& request) {
  const auto& connect = SequenceSettingOf(request->bootstrap->name).connect;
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
      spdlog::error("change to {}: {}", request->bootstrap->name, e.what());
    }
    co_await Still(*request);
  }
  m_OverwriteChange = false;
  m_Playing = nullptr;
  Next();
}

// True at once as a rule. Never again for a change that was overwritten from within one of its own calls: it
// has been stopped, and ends at its next wait.
Until SequenceManager::Still(const Request& request, std::function<bool()> condition) const {
  return {[this, &request, condition = std::move(condition)] {
    return m_Playing.get() == &request && (condition == nullptr || condition());
  }};
}

void SequenceManager::Tell(const char* what, const std::function<void(SequenceBase&)>& call) {
  if (!m_CurrentSequence) return;
  engine::Try(sequenceName() + "." + what, [&] { call(*m_CurrentSequence); });
}

Steps SequenceManager::CloseStep(Request& request) {
  if (!m_CurrentSequence) co_return;
  m_Fades = SequenceSettingOf(sequenceName()).leftAs != SequenceSettingOf(request.bootstrap->name).group;
  const auto lock = ui::BackKey::Hold();
  if (!m_Fades) co_await m_Fade.Hold();
  co_await Still(request);
  Tell("Close", [](SequenceBase& s) { s.Close(); });
  co_await Still(request, [this] { return !m_CurrentSequence || m_CurrentSequence->IsFinalized(); });
  if (m_Fades) {
    m_Fade.Out();
    co_await Still(request, [this] { return !m_Fade.isPlaying(); });
  }
  // Also what the screen and its windows still held.
  if (ui::BackKey* backKey = ui::BackKey::instance()) backKey->LockClear();
}

Steps SequenceManager::DestroyStep(Request& request) {
  if (!m_CurrentSequence) co_return;
  engine::Object& object = m_CurrentSequence->object();
  if (request.forward && request.stack) {
    Tell("Backup", [this](SequenceBase& s) { s.Backup(m_CurrentBootstrap->parameters); });
    if (ui::BackKey* backKey = ui::BackKey::instance()) {
      const auto backward = [this](const std::any& parameters) {
        Enqueue(RecordOf(parameters), false, false);
      };
      backKey->PushBySequence(&object, m_CurrentBootstrap, framework::WhileAlive(*this, backward));
    }
  }
  m_LockBackKeyWhileChangeSequence = ui::BackKey::Hold();
  m_PreDestroyEvent.Raise(object.name);
  engine::Destroy(object);
  m_CurrentSequence = nullptr;
  co_await engine::NextFrame{};
}

Steps SequenceManager::ChangeSceneStep(Request& request) { co_await m_ChangeScene(request.bootstrap->name); }

Steps SequenceManager::CreateStep(Request& request) {
  const auto lock = std::exchange(m_LockBackKeyWhileChangeSequence, nullptr);
  m_CurrentBootstrap = request.bootstrap;
  m_PreCreateEvent.Raise(sequenceName());
  engine::Object& screen =
      engine::Instantiate(sequenceName(), &object(), SequenceSettingOf(sequenceName()).build);
  m_CurrentSequence = screen.Get<SequenceBase>();
  Tell("Bootstrap", [&](SequenceBase& s) { s.Bootstrap(m_CurrentBootstrap->parameters, request.forward); });
  co_await engine::NextFrame{};
}

Steps SequenceManager::OpenStep(Request& request) {
  if (!m_CurrentSequence) co_return;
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
  const auto isReady = [this] { return !m_CurrentSequence || m_CurrentSequence->IsInitialized(); };
  const double late = engine::RealTime() + kPatience;
  co_await Still(request, [&] { return isGivenUp() || isReady() || engine::RealTime() >= late; });
  if (request.isLeft) co_return;
  if (!isReady()) {
    if (!request.mayWait) co_return;
    spdlog::error("screen {} doesn't get ready", sequenceName());
    lock = nullptr;
    co_await Still(request, [&] { return isReady() || !m_RequestQueue.empty(); });
    if (!isReady()) co_return;
  }
  lock = nullptr;
  request.isOpening = false;
  spdlog::info("screen {}", sequenceName());
  Tell("Open", [](SequenceBase& s) { s.Open(); });
  m_OpenEvent.Raise(sequenceName());
}

Steps SequenceManager::FadeInStep(Request& request) {
  // Who is already on the way to another screen doesn't see this one.
  if (!m_CurrentSequence || !m_RequestQueue.empty()) co_return;
  const auto lock = ui::BackKey::Hold();
  m_Fade.In();
  co_await Still(request, [this] { return !m_Fade.isPlaying(); });
}

}  // namespace app
