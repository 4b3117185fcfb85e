#pragma once

#include <chrono>
#include <memory>
#include <thread>
#include <vector>

#include "framework/http/curl_plugin.h"

namespace wiring {

// The connection to the server. Replies take a number of frames, not milliseconds, so that the player's
// actions until then don't depend on the machine.
class LineInFrames : public framework::Plugin {
 public:
  struct Weather {
    int frames = 1;  // frames until a reply arrives
    bool isCut = false;
    bool losesAnswers = false;  // the server gets the requests, but the game gets no replies
  };
  explicit LineInFrames(const Weather& weather) : weather_(weather) {}

  std::shared_ptr<framework::Transfer> Send(framework::Request request) override {
    auto held = std::make_shared<Held>(request);
    held->frames = weather_.frames;
    if (!weather_.isCut) held->real = curl_.Send(std::move(request));
    return held_.emplace_back(std::move(held));
  }
  void Pass() {                                                                    // called once per frame
    std::erase_if(held_, [](const auto& held) { return held.use_count() == 1; });  // drops aborted requests
    for (const auto& held : held_) {
      if (--held->frames <= 0) held->End(weather_.isCut || weather_.losesAnswers);
    }
    std::erase_if(held_, [](const auto& held) { return held->isDone(); });
  }

 private:
  struct Held : framework::Transfer {
    using Transfer::Transfer;
    void End(bool isLost) {
      while (real != nullptr && !real->isDone()) std::this_thread::sleep_for(std::chrono::microseconds(50));
      if (real == nullptr || isLost) {
        code = real == nullptr ? kNeverConnected : kConnectionBroken;
        error = "no connection";
      } else {
        code = real->code;
        error = real->error;
        body = real->body;
        headers = real->headers;
      }
      SetDone();
    }
    std::shared_ptr<framework::Transfer> real;  // null if the request never reaches the server
    int frames = 1;
  };

  const Weather& weather_;
  framework::CurlPlugin curl_;
  std::vector<std::shared_ptr<Held>> held_;
};

}  // namespace wiring
