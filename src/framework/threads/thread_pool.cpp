#include "framework/threads/thread_pool.h"

#include <spdlog/spdlog.h>

#include <exception>
#include <utility>

namespace framework {

ThreadPool::ThreadPool(int workerNum) {
  for (int i = 0; i < workerNum; ++i) m_WorkerArray.emplace_back([this] { Work(); });
}

ThreadPool::~ThreadPool() {
  {
    std::lock_guard lock(m_LockObject);
    m_Closed = true;
  }
  m_JobCame.notify_all();
  for (std::thread& worker : m_WorkerArray) worker.join();
}

void ThreadPool::SetJob(std::function<void()> job) {
  {
    std::lock_guard lock(m_LockObject);
    m_JobList.push_back(std::move(job));
  }
  m_JobCame.notify_one();
}

void ThreadPool::WaitAllJob() {
  std::unique_lock lock(m_LockObject);
  m_JobDone.wait(lock, [&] { return m_JobList.empty() && m_Running == 0; });
}

void ThreadPool::Work() {
  std::unique_lock lock(m_LockObject);
  for (;;) {
    m_JobCame.wait(lock, [&] { return m_Closed || !m_JobList.empty(); });
    if (m_JobList.empty()) return;
    std::function<void()> job = std::move(m_JobList.front());
    m_JobList.pop_front();
    ++m_Running;
    lock.unlock();
    try {
      job();
    } catch (const std::exception& error) {
      spdlog::error("a job failed: {}", error.what());
    }
    job = nullptr;  // what it holds goes before it counts as done
    lock.lock();
    --m_Running;
    m_JobDone.notify_all();
  }
}

}  // namespace framework
