#pragma once

#include <any>
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "app/flow/sequence_base.h"
#include "engine/scene/event.h"
#include "framework/objects/singleton.h"

namespace app {

// Owns the one current screen ("sequence") and changes it, one change at a time. What a screen needs stands
// in its SequenceSetting. One object of the first scene owns it and outlives all scenes.
//
//   closing ──▶ destroying ──▶ changing scene ──▶ creating ──▶ opening ──▶ fading in ──▶ next request
//      ▲             └ onto the back-key stack, if asked for        │
//      └──────────────── from any step, by a change that overwrites ┘
//
// The server call of the new screen runs beside all steps up to its opening.
class SequenceManager : public framework::SingletonBehaviour<SequenceManager> {
 public:
  // A screen that was asked for; shared by its request, the manager and its entry on the back-key stack.
  struct Destination {
    // By the struct that has its name and what it needs: SpotDetail{.spot = id}.
    template <class Given>
      requires requires { Given::kName; }
    Destination(Given given) : name(Given::kName), parameters(std::move(given)) {}
    // By a name from a list, with nothing else.
    explicit Destination(std::string name) : name(std::move(name)) {}

    std::string name;
    std::any parameters;
  };

  // `stack`: the screen that is left can be come back to. `overwrite`: a running change is given up at once
  // for the oldest request, else it is finished first. False, without effect, where there is no such screen.
  bool RequestChange(Destination destination, bool stack, bool overwrite);
  // To the screen that was left last. False where there is none.
  bool Back();
  // The player doesn't wait any longer for the screen that is to open. False where there is nothing to go
  // back to.
  bool TurnBack();
  bool canTurnBack() const;
  // With what Back would make the screen below anew; none where there is none.
  std::any* GetBackParameters() const;
  // What its screens were waiting for won't come any more, as the game is torn down: drops all requests, and
  // a running change ends without waiting.
  void ClearRequest();

  const std::string& sequenceName() const;  // empty before the first screen
  bool isChanging() const { return playing_ != nullptr; }
  bool fades() const { return fades_; }  // the change that runs, or ran last, goes through a colour

  // Brings up the engine scene of a screen. Filled at start-up.
  std::function<engine::Steps(std::string sequenceName)> changeScene;
  engine::Event<const std::string&> onPreCreate, onOpen;  // name of the screen
  engine::Event<const std::string&> onPreDestroy;         // name of its object

  // What covers the screen during a change: a colour that fades over it, or its last picture.
  struct Fade {
    std::function<engine::Steps()> Hold = []() -> engine::Steps { co_return; };
    std::function<void()> Out = [] {};
    std::function<void()> In = [] {};
    std::function<bool()> isPlaying = [] { return false; };
  };
  Fade fade;

 protected:
  void OnDestroySingleton() override;

 private:
  enum class ConnectionState { None, Wait, Success, Failure };  // of the server call
  struct Request {
    std::shared_ptr<Destination> destination;
    bool stack = false;
    bool forward = true;
    // Kept here, so that the late answer to a change that was given up reaches no other screen.
    ConnectionState connectionState = ConnectionState::None;
    bool isOpening = false;  // the new screen waits for what it shows
    bool isLeft = false;     // before it could open
    bool mayWait = true;
  };
  using RequestPtr = std::shared_ptr<Request>;

  void Enqueue(std::shared_ptr<Destination> destination, bool stack, bool forward);
  void Next();
  static void Connect(const RequestPtr& request);

  engine::Steps Change(RequestPtr request);
  engine::Steps CloseStep(Request& request);
  engine::Steps DestroyStep(Request& request);
  engine::Steps ChangeSceneStep(Request& request);
  engine::Steps CreateStep(Request& request);
  engine::Steps OpenStep(Request& request);
  engine::Steps FadeInStep(Request& request);
  engine::Until Still(const Request& request, std::function<bool()> condition = nullptr) const;
  // Calls the current screen, whose failure doesn't stop the change.
  void Tell(const char* what, const std::function<void(SequenceBase&)>& call);

  std::deque<RequestPtr> requests_;
  RequestPtr playing_;  // the change that runs
  engine::Routine chain_;
  bool overwriteChange_ = false;
  bool fades_ = true;
  engine::Ref<SequenceBase> currentSequence_;
  std::shared_ptr<Destination> current_;
  std::shared_ptr<void> lockBackKeyWhileChangeSequence_;  // from one screen to the next
};

}  // namespace app
