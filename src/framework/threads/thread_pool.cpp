#include "framework/threads/thread_pool.h"

#include <spdlog/spdlog.h>

#include <exception>
#include <utility>

namespace framework {

ThreadPool::ThreadPool(int workerNum) {
  for (int i = 0; i < workerNum; ++i) workerArray_.emplace_back([this] { Work(); });
}

ThreadPool::~ThreadPool() {
  {
    std::lock_guard lock(lockObject_);
    closed_ = true;
  }
  jobCame_.notify_all();
  for (std::thread& worker : workerArray_) worker.join();
}

void ThreadPool::SetJob(std::function<void()> job) {
  {
    std::lock_guard lock(lockObject_);
    jobList_.push_back(std::move(job));
  }
  jobCame_.notify_one();
}

void ThreadPool::WaitAllJob() {
  std::unique_lock lock(lockObject_);
  jobDone_.wait(lock, [&] { return jobList_.empty() && running_ == 0; });
}

void ThreadPool::Work() {
  std::unique_lock lock(lockObject_);
  for (;;) {
    jobCame_.wait(lock, [&] { return closed_ || !jobList_.empty(); });
    if (jobList_.empty()) return;
    std::function<void()> job = std::move(jobList_.front());
    jobList_.pop_front();
    ++running_;
    lock.unlock();
    try {
      job();
    } catch (const std::exception& error) {
      spdlog::error("a job failed: {}", error.what());
    }
    job = nullptr;  // what it holds goes before it counts as done
    lock.lock();
    --running_;
    jobDone_.notify_all();
  }
}

}  // namespace framework
