#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace framework {

// Calls a function again and again on a thread of its own; where it has nothing to do, it waits by itself or
// suspends the thread. Begins suspended.
//   suspended <--Suspend, Start--> running;  Stop ends either
class Thread {
 public:
  enum class Return { Continue, Suspend, Stop };

  explicit Thread(std::function<Return()> update);
  ~Thread();  // ends it
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;

  void Start() { Set(run_, true); }
  void Resume() { Start(); }
  void Suspend() { Set(run_, false); }
  void Stop() { Set(alive_, false); }
  void Wait();  // until it has ended

  bool IsAlive() const { return Get(alive_) || !Get(end_); }
  bool IsRunning() const { return Get(run_); }

 private:
  void Loop(const std::function<Return()>& update);
  void Set(bool& flag, bool value);
  bool Get(const bool& flag) const;

  mutable std::mutex mutex_;
  std::condition_variable changed_;
  bool run_ = false, alive_ = true, end_ = false;
  std::thread thread_;  // the last to be made: it uses the others
};

}  // namespace framework
