#pragma once

#include "engine/scene/component.h"
#include "ui/roots/waiting.h"

namespace ui {

// Asks the server for something that the player waits for. Until the first answer, the screen takes no
// touches and the back key is locked. Create a RequestLock, make the request, and let the lock go out of
// scope: the answers keep what they need.
//   const auto request = Request();  // in a screen; a window makes its own RequestLock
//   service->Post(id, request.Answer([&work = game.work](const Reply& reply) { work.Reflect(reply); },
//                                    [this](const Reply& reply) { ShowReward(reply); }),
//                 request.Refusal([this](int code) { ShowFailure(code); }));
// If the player stops waiting, the answer still takes effect: screens show the new state (Screen::ShowState),
// windows with an outdated offer close (DialogKind::offers), and after a request that changes something on
// the server, a notice on the map reports the result.
class RequestLock {
 public:
  struct Parameter {
    std::function<void()> onLeft = nullptr;  // called when the player stops waiting
    // Ids of the client texts for the notice on the map: success and refusal.
    const char* done = "LOG_LATE_DONE";
    const char* refused = "LOG_LATE_REFUSED";
    std::string subject = "";  // the value to insert into these texts
  };

  // `held` is a handle that is released with the answer, such as a lock on touches. If an owner is given,
  // `then` isn't called after the owner was destroyed.
  explicit RequestLock(std::shared_ptr<void> held) : RequestLock(std::move(held), Parameter{}) {}
  RequestLock(std::shared_ptr<void> held, Parameter parameter, engine::Component* owner = nullptr)
      : waiting_(std::make_shared<Waiting>(std::move(held), std::move(parameter.onLeft))),
        parameter_(std::move(parameter)),
        owner_(owner),
        hasOwner_(owner != nullptr),
        scope_(waiting_) {
    waiting_->notice = {parameter_.done, parameter_.refused, parameter_.subject};
  }

  // Returns a handler for success, in two steps. `reflect` updates the game's state, even if the screen is
  // gone: it must not refer to the screen. `then` continues on the screen, and is skipped if the player has
  // left it. `reflect` may return the value for the notice, if only the answer contains it.
  template <class Reflect, class Then>
  auto Answer(Reflect reflect, Then then) const {
    return Take(parameter_.done, std::move(reflect), std::move(then));
  }
  template <class Then>
  auto Answer(Then then) const {
    return Answer([](const auto&...) {}, std::move(then));
  }
  // Returns a handler for a refusal, after which nothing has changed on the server.
  template <class Reflect, class Then>
  auto Refusal(Reflect reflect, Then then) const {
    return Take(parameter_.refused, std::move(reflect), std::move(then));
  }
  template <class Then>
  auto Refusal(Then then) const {
    return Refusal([](const auto&...) {}, std::move(then));
  }

 private:
  template <class Reflect, class Then>
  auto Take(const char* news, Reflect reflect, Then then) const {
    const auto kept = std::make_shared<const Then>(std::move(then));
    waiting_->next.push_back(kept);
    return [waiting = waiting_, owner = owner_, hasOwner = hasOwner_, news, subject = parameter_.subject,
            reflect = std::move(reflect), next = std::weak_ptr(kept)](const auto&... answer) {
      std::string named = subject;
      if constexpr (std::is_void_v<decltype(reflect(answer...))>) {
        reflect(answer...);
      } else {
        named = reflect(answer...);
      }
      const auto held = waiting->End();  // before `then`, which may make another request or leave the screen
      const bool isLate = waiting->isLeft || (hasOwner && !owner);
      Waiting::onAnswer.Raise();
      if (!isLate) {
        (*next.lock())(answer...);
      } else if (waiting->hasWritten) {
        Waiting::onNews.Raise(news, named);
      }
    };
  }

  std::shared_ptr<Waiting> waiting_;  // shared by all answers of the request
  Parameter parameter_;
  engine::Ref<engine::Component> owner_;
  bool hasOwner_;
  network::Wait::Scope scope_;
};

}  // namespace ui
