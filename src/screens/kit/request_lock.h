#pragma once

#include <memory>

#include "framework/objects/call.h"
#include "screens/kit/screen_view.h"

namespace screens {

// Holds a screen still while the server is asked: nothing is touched, and the back key waits. It ends with
// the first answer, or when the request is dropped with its callbacks.
//   const auto request = Request();
//   service->Post(id, request.Answer([&work = m_Game.work](const Reply& reply) { work.Reflect(reply); },
//                                    [this](const Reply& reply) { ShowReward(reply); }),
//                 request.Answer([this](int code) { ShowFailure(code); }));
class RequestLock {
 public:
  RequestLock(engine::Component& screen, ScreenView& view);

  // In two steps. `reflect` brings the answer into the game's state, whoever still looks: it must hold
  // nothing of the screen. `then` goes on with the screen, and is dropped with it.
  template <class Reflect, class Then>
  auto Answer(Reflect reflect, Then then) const {
    return [hold = m_Hold, reflect = std::move(reflect),
            then = framework::WhileAlive(*m_Screen, std::move(then))](const auto&... answer) {
      auto held = std::exchange(*hold, nullptr);
      reflect(answer...);
      held = nullptr;  // what follows may ask again, or leave
      then(answer...);
    };
  }
  template <class Then>
  auto Answer(Then then) const {
    return Answer([](const auto&...) {}, std::move(then));
  }

 private:
  engine::Ref<engine::Component> m_Screen;
  std::shared_ptr<std::shared_ptr<void>> m_Hold;  // shared by all answers of the request
};

}  // namespace screens
