#pragma once

#include "framework/objects/call.h"
#include "ui/roots/waiting.h"

namespace screens {

// Holds a screen still while the server is asked: nothing is touched, and the back key waits. It ends with
// the first answer, or when the request is dropped with its callbacks, or when the player doesn't wait any
// longer.
//   const auto request = Request();
//   service->Post(id, request.Answer([&work = m_Game.work](const Reply& reply) { work.Reflect(reply); },
//                                    [this](const Reply& reply) { ShowReward(reply); }),
//                 request.Answer([this](int code) { ShowFailure(code); }));
class RequestLock {
 public:
  RequestLock(engine::Component& screen, std::shared_ptr<ui::Waiting> waiting)
      : m_Screen(screen), m_Waiting(std::move(waiting)) {}

  // In two steps. `reflect` brings the answer into the game's state, whoever still looks: it must hold
  // nothing of the screen. `then` goes on with the screen, and is dropped with it.
  template <class Reflect, class Then>
  auto Answer(Reflect reflect, Then then) const {
    return [waiting = m_Waiting, reflect = std::move(reflect),
            then = framework::WhileAlive(*m_Screen, std::move(then))](const auto&... answer) {
      reflect(answer...);
      waiting->End();  // what follows may ask again, or leave
      if (!waiting->isLeft()) then(answer...);
    };
  }
  template <class Then>
  auto Answer(Then then) const {
    return Answer([](const auto&...) {}, std::move(then));
  }

 private:
  engine::Ref<engine::Component> m_Screen;
  std::shared_ptr<ui::Waiting> m_Waiting;  // shared by all answers of the request
};

}  // namespace screens
