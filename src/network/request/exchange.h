#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "network/request/order.h"

namespace network {

class BaseRequest;

// Sends an order, and repeats it until it has an outcome.
//
//   Begin ──▶ Attempt ──▶ an answer ──▶ is read: done
//                ▲     └▶ a failure ──▶ is handled by the service, or refused: done
//                └────── retry ◀─────── otherwise
//
// How a failure is handled:
//   it affects the whole session          → its dialog is shown
//   the service's onFailure handles it    → nothing more
//   the game's server refuses a change    → the exchange ends, with a dialog that leads back to the title, or
//                                           with a notice if the player no longer waits
//   the server doesn't know the player    → the same dialog if the player waits; the change is kept
//   any other failure                     → the order is sent again, quickly while the player waits
class Exchange : public std::enable_shared_from_this<Exchange> {
 public:
  // Starts an exchange. If an equal request is still running, for which the player has stopped waiting, no
  // second one is sent: the running exchange passes its answer to the new order.
  static void Begin(std::shared_ptr<BaseRequest> request, Order order);

  static bool IsAnyWaitedFor();

  // Raised when a change that was sent more than once is answered. The server may have made that answer long
  // ago, and other replies may have brought newer data since.
  static inline engine::Event<> onOldReply;

  Exchange(std::shared_ptr<BaseRequest> request, Order order, std::shared_ptr<Wait> wait)
      : request_(std::move(request)), order_(std::move(order)), wait_(std::move(wait)) {}

 private:
  using Connector = framework::Connector;

  static std::vector<std::shared_ptr<Exchange>> All();  // running exchanges, oldest first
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
  // Returns a callback that passes the failure to the order's onFailure, which may already know it.
  std::function<void()> Tell(const ErrorInfo& errorInfo);

  bool isWaitedFor() const { return wait_ != nullptr && !wait_->isLeft; }
  bool isLeft() const { return wait_ != nullptr && wait_->isLeft; }

  static inline std::vector<std::weak_ptr<Exchange>> all_;

  std::shared_ptr<BaseRequest> request_;  // kept alive, because `read` may use it
  Order order_;
  std::shared_ptr<Wait> wait_;  // null: the game itself asked, and no player waits
  int errorCount_ = 0;
  bool isRepeated_ = false;  // the order was sent before, so the answer may be old
  bool isOpen_ = false;      // an answer may still come
};

}  // namespace network
