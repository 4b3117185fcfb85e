#include "framework/threads/thread.h"

#include <utility>

namespace framework {

Thread::Thread(std::function<Return()> update)
    : thread_([this, update = std::move(update)] { Loop(update); }) {}

Thread::~Thread() {
  Stop();
  Wait();
}

void Thread::Wait() {
  if (thread_.joinable()) thread_.join();
}

void Thread::Loop(const std::function<Return()>& update) {
  for (;;) {
    {
      std::unique_lock lock(mutex_);
      changed_.wait(lock, [&] { return run_ || !alive_; });
      if (!alive_) break;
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
  Set(end_, true);
}

void Thread::Set(bool& flag, bool value) {
  {
    std::lock_guard lock(mutex_);
    flag = value;
  }
  changed_.notify_all();
}

bool Thread::Get(const bool& flag) const {
  std::lock_guard lock(mutex_);
  return flag;
}

}  // namespace framework
