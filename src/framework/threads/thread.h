#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace framework {

// Calls a function repeatedly on a separate thread, which begins suspended. A function that has nothing to do
// waits by itself or suspends the thread.
//   suspended <--Suspend, Start--> running;  Stop ends either
class Thread {
 public:
  enum class Return { Continue, Suspend, Stop };

  explicit Thread(std::function<Return()> update);
  ~Thread();  // stops the thread and waits for its end
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;

  void Start() { Set(run_, true); }
  void Resume() { Start(); }
  void Suspend() { Set(run_, false); }
  void Stop() { Set(alive_, false); }
  void Wait();  // waits until the thread has ended

  bool IsAlive() const { return Get(alive_) || !Get(end_); }
  bool IsRunning() const { return Get(run_); }

 private:
  void Loop(const std::function<Return()>& update);
  void Set(bool& flag, bool value);
  bool Get(const bool& flag) const;

  mutable std::mutex mutex_;
  std::condition_variable changed_;
  bool run_ = false, alive_ = true, end_ = false;
  std::thread thread_;  // declared last, because it uses the other members
};

}  // namespace framework
