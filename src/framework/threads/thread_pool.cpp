#include "framework/threads/thread_pool.h"

#include <utility>

#include "engine/log/exceptions.h"

namespace framework {

ThreadPool::ThreadPool(int workerCount) {
  for (int i = 0; i < workerCount; ++i) workers_.emplace_back([this] { Work(); });
}

ThreadPool::~ThreadPool() {
  {
    std::lock_guard lock(mutex_);
    closed_ = true;
  }
  jobCame_.notify_all();
  for (std::thread& worker : workers_) worker.join();
}

void ThreadPool::AddJob(std::function<void()> job) {
  {
    std::lock_guard lock(mutex_);
    jobs_.push_back(std::move(job));
  }
  jobCame_.notify_one();
}

void ThreadPool::WaitForAllJobs() {
  std::unique_lock lock(mutex_);
  jobDone_.wait(lock, [&] { return jobs_.empty() && running_ == 0; });
}

void ThreadPool::Work() {
  std::unique_lock lock(mutex_);
  for (;;) {
    jobCame_.wait(lock, [&] { return closed_ || !jobs_.empty(); });
    if (jobs_.empty()) return;
    std::function<void()> job = std::move(jobs_.front());
    jobs_.pop_front();
    ++running_;
    lock.unlock();
    engine::Try("a job", job);
    job = nullptr;  // destroys its captures before the job counts as done
    lock.lock();
    --running_;
    jobDone_.notify_all();
  }
}

}  // namespace framework
