#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace framework {

// Runs jobs on a few threads, in the order in which they were added.
class ThreadPool {
 public:
  explicit ThreadPool(int workerCount = 8);
  ~ThreadPool();  // waits until all jobs are done
  ThreadPool(const ThreadPool&) = delete;
  ThreadPool& operator=(const ThreadPool&) = delete;

  // A job that throws is logged and counts as done.
  void AddJob(std::function<void()> job);
  void WaitForAllJobs();

 private:
  void Work();

  std::mutex mutex_;
  std::condition_variable jobCame_, jobDone_;
  std::deque<std::function<void()>> jobs_;
  int running_ = 0;
  bool closed_ = false;
  std::vector<std::thread> workers_;  // declared last, because they use the other members
};

}  // namespace framework
