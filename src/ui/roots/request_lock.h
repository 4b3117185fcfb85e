#pragma once

#include "engine/scene/component.h"
#include "ui/roots/waiting.h"

namespace ui {

// Asks the server for something that the player waits for. Until the first answer nothing is touched, and the
// back key waits. Make it, make the request, and let it go: its answers keep what they need.
//   const auto request = Request();  // of a screen; a window makes one of its own
//   service->Post(id, request.Answer([&work = game.work](const Reply& reply) { work.Reflect(reply); },
//                                    [this](const Reply& reply) { ShowReward(reply); }),
//                 request.Refusal([this](int code) { ShowFailure(code); }));
// A player who doesn't wait any longer, and has perhaps opened the same again, gets the answer in another
// way: what it has changed is drawn anew (Screen::ShowState), offers that it has overtaken close
// (DialogKind::offers), and where something was written, a notice on the map tells what has become of it.
class RequestLock {
 public:
  struct Parameter {
    std::function<void()> onLeft = nullptr;  // for a player who doesn't wait any longer
    // Client texts of that notice.
    const char* done = "LOG_LATE_DONE";
    const char* refused = "LOG_LATE_REFUSED";
    std::string subject = "";  // their value
  };

  // `held` must not be touched meanwhile. With an owner, only its own answers go on with it.
  explicit RequestLock(std::shared_ptr<void> held) : RequestLock(std::move(held), Parameter{}) {}
  RequestLock(std::shared_ptr<void> held, Parameter parameter, engine::Component* owner = nullptr)
      : waiting_(std::make_shared<Waiting>(std::move(held), std::move(parameter.onLeft))),
        parameter_(std::move(parameter)),
        owner_(owner),
        hasOwner_(owner != nullptr),
        scope_(waiting_) {
    waiting_->notice = {parameter_.done, parameter_.refused, parameter_.subject};
  }

  // In two steps. `reflect` brings the answer into the game's state, whoever still looks: it must hold
  // nothing of the screen. `then` goes on with the screen, and is dropped with it. What only the answer can
  // name in the notice, `reflect` gives back.
  template <class Reflect, class Then>
  auto Answer(Reflect reflect, Then then) const {
    return Take(parameter_.done, std::move(reflect), std::move(then));
  }
  template <class Then>
  auto Answer(Then then) const {
    return Answer([](const auto&...) {}, std::move(then));
  }
  // Nothing was done.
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
    return [waiting = waiting_, owner = owner_, hasOwner = hasOwner_, news, subject = parameter_.subject,
            reflect = std::move(reflect), then = std::move(then)](const auto&... answer) {
      std::string named = subject;
      if constexpr (std::is_void_v<decltype(reflect(answer...))>) {
        reflect(answer...);
      } else {
        named = reflect(answer...);
      }
      const auto held = waiting->End();  // what follows may ask again, or leave
      const bool isLate = waiting->isLeft || (hasOwner && !owner);
      Waiting::onAnswer.Raise();
      if (!isLate) {
        then(answer...);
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
