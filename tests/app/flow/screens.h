#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "app/flow/sequence_manager.h"
#include "app/flow/sequence_setting.h"
#include "engine/input/input.h"
#include "ui/roots/back_key.h"

namespace app {

// The screen flow with simple screens that log each call. "Plain" is a template without a screen.
struct Screens {
  class Screen : public SequenceBase {
   public:
    explicit Screen(Screens& world, std::string name) : world_(world), name_(std::move(name)) {}
    void Bootstrap(std::any& parameters, bool forward) override {
      Note(forward ? "Bootstrap" : "Bootstrap back");
      if (parameters.has_value()) Note("with " + std::any_cast<std::string>(parameters));
    }
    void Backup(std::any& parameters) override {
      Note("Backup");
      parameters = "what " + name_ + " left";
    }
    void ConnectFinish(bool success) override { Note(success ? "answer" : "no answer"); }
    bool IsInitialized() override { return !world_.notReady.contains(name_); }
    bool IsFinalized() override { return ++finalizing_ > 2; }
    void Open() override { Note("Open"); }
    void Close() override { Note("Close"); }

   private:
    void Note(const std::string& what) {
      world_.log.push_back(name_ + " " + what);
      if (world_.onNote) world_.onNote(world_.log.back());
    }
    Screens& world_;
    std::string name_;
    int finalizing_ = 0;
  };

  Screens() {
    for (const char* name : {"A", "B", "C", "D", "Home", "Shop", "Spot", "Start", "Near", "Next", "Bad"})
      Add(name);
    for (const char* name : {"Far", "Given up", "Stuck"}) Add(name, FadeGroup::Viewer);
    Add("Loading", FadeGroup::Loading);
    AddSequence({.name = "Plain", .build = [](engine::Object&) {}});
    flow.changeScene = [](const std::string&) -> engine::Steps { co_return; };
    flow.fade = {.Out = [this] { fadeFrames = 3; },
                 .In = [this] { fadeFrames = 3; },
                 .isPlaying = [this] { return fadeFrames > 0; }};
  }

  void Add(const std::string& name, FadeGroup group = FadeGroup::Map,
           decltype(SequenceSetting::connect) connect = nullptr, bool waitsForReply = true) {
    AddSequence({.name = name,
                 .build = [this, name](engine::Object& o) { o.Add<Screen>(*this, name); },
                 .group = group,
                 .connect = std::move(connect),
                 .waitsForReply = waitsForReply});
  }
  void Step(int frames = 1) {
    while (frames-- > 0) {
      fadeFrames = std::max(0, fadeFrames - 1);
      engine.Step(1 / 30.f);
    }
  }
  void Settle() { Step(40); }
  bool Request(const std::string& name, bool stack, bool overwrite) {
    return flow.RequestChange(SequenceManager::Destination(name), stack, overwrite);
  }
  void Enter(const std::string& name, bool stack = false) {
    Request(name, stack, false);
    Settle();
  }
  std::vector<std::string> TakeLog() { return std::exchange(log, {}); }
  std::size_t count() const { return flow.object().children().size(); }

  engine::Engine engine;
  engine::Input input{engine};
  ui::BackKey& backKey = engine::Object::Create("back key").Add<ui::BackKey>();
  SequenceManager& flow = engine::Object::Create("flow").Add<SequenceManager>();
  std::set<std::string> notReady;
  int fadeFrames = 0;
  std::vector<std::string> log;
  std::function<void(const std::string&)> onNote;
};

}  // namespace app
