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

// Owns the current screen ("sequence") and changes screens, one change at a time. Each screen describes its
// needs in its SequenceSetting. One object of the first scene owns the manager, which outlives all scenes.
//
//   closing ──▶ destroying ──▶ changing scene ──▶ creating ──▶ opening ──▶ fading in ──▶ next request
//      ▲             └ onto the back-key stack, if requested      │
//      └──────────── from any step, by a change that overwrites ──┘
//
// The server call of the new screen runs in parallel to all steps up to its opening.
class SequenceManager : public framework::SingletonBehaviour<SequenceManager> {
 public:
  // A requested screen with its parameters.
  struct Destination {
    // Requests a screen by its struct, which contains the parameters: SpotDetail{.spot = id}.
    template <class Given>
      requires requires { Given::kName; }
    Destination(Given given) : name(Given::kName), parameters(std::move(given)) {}
    // Requests a screen by its name, without parameters.
    explicit Destination(std::string name) : name(std::move(name)) {}

    std::string name;
    std::any parameters;
  };

  // `stack`: the player can return to the current screen. `overwrite`: the running change is abandoned
  // immediately, otherwise it is finished first. Returns false, without any effect, if there is no screen
  // with this name.
  bool RequestChange(Destination destination, bool stack, bool overwrite);
  // Returns to the previous screen. False if there is none.
  bool Back();
  // Stops waiting for the screen that is opening, and goes back. False if there is nothing to go back to.
  bool TurnBack();
  bool canTurnBack() const;
  // The parameters with which Back would create the previous screen again; null if there is none.
  std::any* GetBackParameters() const;
  // Drops all requests and lets a running change end without waiting. Called when the game is torn down,
  // since its screens would wait for events that no longer happen.
  void ClearRequest();

  const std::string& sequenceName() const;  // empty before the first screen
  bool isChanging() const { return playing_ != nullptr; }
  bool fades() const { return fades_; }  // whether the current or last change fades through a colour

  // Loads the engine scene of a screen. Set at start-up.
  std::function<engine::Steps(std::string sequenceName)> changeScene;
  engine::Event<const std::string&> onPreCreate, onOpen;  // called with the name of the screen
  engine::Event<const std::string&> onPreDestroy;         // called with the name of the screen's root object

  // What covers the screen during a change: either a colour that fades in, or the last picture of the old
  // screen.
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
  enum class ConnectionState { None, Wait, Success, Failure };  // state of the server call
  struct Request {
    std::shared_ptr<Destination> destination;
    bool stack = false;
    bool forward = true;
    // Stored in the request, so that a late answer to an abandoned change can't affect another screen.
    ConnectionState connectionState = ConnectionState::None;
    bool isOpening = false;  // whether the new screen is still waiting for its content
    bool isLeft = false;     // whether the player left the new screen before it opened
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
  // Calls the current screen. An exception there is logged and doesn't stop the change.
  void Tell(const char* what, const std::function<void(SequenceBase&)>& call);

  std::deque<RequestPtr> requests_;
  RequestPtr playing_;  // the running change
  engine::Routine chain_;
  bool overwriteChange_ = false;
  bool fades_ = true;
  engine::Ref<SequenceBase> currentSequence_;
  std::shared_ptr<Destination> current_;
  std::shared_ptr<void> lockBackKeyWhileChangeSequence_;  // held during a change of screens
};

}  // namespace app
