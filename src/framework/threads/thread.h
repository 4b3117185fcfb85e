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

  void Start() { Set(m_Run, true); }
  void Resume() { Start(); }
  void Suspend() { Set(m_Run, false); }
  void Stop() { Set(m_Alive, false); }
  void Wait();  // until it has ended

  bool IsAlive() const { return Get(m_Alive) || !Get(m_End); }
  bool IsRun() const { return Get(m_Run); }

 private:
  void Loop(const std::function<Return()>& update);
  void Set(bool& flag, bool value);
  bool Get(const bool& flag) const;

  mutable std::mutex m_LockObject;
  std::condition_variable m_Changed;
  bool m_Run = false, m_Alive = true, m_End = false;
  std::thread m_Thread;  // the last to be made: it uses the others
};

}  // namespace framework
