#include "framework/threads/thread.h"

#include <utility>

namespace framework {

Thread::Thread(std::function<Return()> update)
    : m_Thread([this, update = std::move(update)] { Loop(update); }) {}

Thread::~Thread() {
  Stop();
  Wait();
}

void Thread::Wait() {
  if (m_Thread.joinable()) m_Thread.join();
}

void Thread::Loop(const std::function<Return()>& update) {
  for (;;) {
    {
      std::unique_lock lock(m_LockObject);
      m_Changed.wait(lock, [&] { return m_Run || !m_Alive; });
      if (!m_Alive) break;
    }
    switch (update()) {
      case Return::Continue:
        break;
      case Return::Suspend:
        Suspend();
        break;
      case Return::Stop:
        Stop();
        break;
    }
  }
  Set(m_End, true);
}

void Thread::Set(bool& flag, bool value) {
  {
    std::lock_guard lock(m_LockObject);
    flag = value;
  }
  m_Changed.notify_all();
}

bool Thread::Get(const bool& flag) const {
  std::lock_guard lock(m_LockObject);
  return flag;
}

}  // namespace framework
