#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "network/request/order.h"

namespace network {

class BaseRequest;

// One order on its way: sent, and repeated until it has its outcome.
//
//   Begin ──▶ Attempt ──▶ an answer ──▶ read, and over
//                ▲     └▶ a failure ──▶ claimed by the service, or refused: over
//                └────── later ◀─────── else
//
// What becomes of a failure:
//   a state of the whole session        → its dialog
//   the service claims the error        → nothing more
//   the game's service refuses a change → it ends, with a dialog that leads back to the title; whoever
//                                         doesn't wait for it any longer reads a notice
//   it doesn't know who asks            → the same dialog, where a player waits; the change stays
//   otherwise                           → it is repeated until it succeeds, quickly while a player waits
class Exchange : public std::enable_shared_from_this<Exchange> {
 public:
  // Where the player asks again for something before it has succeeded, and doesn't wait for the first time
  // any longer, it isn't sent a second time, and the new order gets the answer.
  static void Begin(std::shared_ptr<BaseRequest> request, Order order);

  static bool IsAnyWaitedFor();

  // A change has been answered that was sent more than once. The server may have made that answer long ago:
  // others have since told of what came after.
  static inline engine::Event<> onOldReply;

  Exchange(std::shared_ptr<BaseRequest> request, Order order, std::shared_ptr<Wait> wait)
      : request_(std::move(request)), order_(std::move(order)), wait_(std::move(wait)) {}

 private:
  using Connector = framework::Connector;

  static std::vector<std::shared_ptr<Exchange>> All();  // in the order in which they began
  static bool TakeUp(const std::shared_ptr<BaseRequest>& request, Order& order,
                     const std::shared_ptr<Wait>& wait);

  void Keep();
  void Attempt();
  void OnFinish(Connector* connector);
  void OnError(Connector* connector);
  void OnAnswer(Connector& connector);
  void Settle();

  // -- Failures
  void Fail(int status, std::string debugText, Connector* connector);
  void OnFailure(ErrorInfo errorInfo);
  bool CheckServerRequiredError(ErrorInfo& errorInfo);
  void RetryLater(const ErrorInfo& errorInfo);
  void Refuse(const ErrorInfo& errorInfo);
  void GiveUp(ErrorInfo errorInfo);
  std::function<void()> Retry();
  // Tells the service of a failure, perhaps for the second time.
  std::function<void()> Tell(const ErrorInfo& errorInfo);

  bool isWaitedFor() const { return wait_ != nullptr && !wait_->isLeft; }
  bool isLeft() const { return wait_ != nullptr && wait_->isLeft; }

  static inline std::vector<std::weak_ptr<Exchange>> all_;

  std::shared_ptr<BaseRequest> request_;  // what reads the answer may be a part of it
  Order order_;
  std::shared_ptr<Wait> wait_;  // none: the game has asked by itself
  int errorCount_ = 0;
  bool isRepeated_ = false;  // the server may have answered long ago
  bool isOpen_ = false;      // an answer may still come
};

}  // namespace network
