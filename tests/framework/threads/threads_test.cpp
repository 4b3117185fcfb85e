#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <stdexcept>

#include "engine/log/exceptions.h"
#include "framework/threads/thread.h"
#include "framework/threads/thread_pool.h"
#include "tests/support/log_guard.h"
#include "tests/support/patience.h"

namespace framework {
namespace {

using std::chrono::milliseconds;

void WaitUntil(const std::function<bool()>& holds) {
  for (Patience patience; !holds() && !patience.isOver();) std::this_thread::sleep_for(milliseconds(1));
  EXPECT_TRUE(holds());
}

TEST(Thread, RunsOncePerResumeWhenItSuspendsItself) {
  std::atomic<int> runs = 0;
  Thread thread([&] {
    ++runs;
    return Thread::Return::Suspend;
  });
  std::this_thread::sleep_for(milliseconds(5));
  EXPECT_EQ(runs, 0) << "it begins suspended";
  for (int i = 1; i <= 3; ++i) {
    thread.Resume();
    WaitUntil([&] { return runs == i && !thread.IsRunning(); });
  }
}

TEST(Thread, EndsWhileSuspended) {
  Thread thread([] { return Thread::Return::Continue; });
  EXPECT_TRUE(thread.IsAlive());
  thread.Stop();
  thread.Wait();
  EXPECT_FALSE(thread.IsAlive());
}

TEST(ThreadPool, RunsAllJobsButFewAtATime) {
  ThreadPool pool(3);
  std::atomic<int> running = 0, most = 0, done = 0;
  for (int i = 0; i < 60; ++i) {
    pool.AddJob([&] {
      const int now = ++running;
      for (int seen = most; now > seen && !most.compare_exchange_weak(seen, now);) {
      }
      std::this_thread::sleep_for(milliseconds(1));
      --running;
      ++done;
    });
  }
  pool.WaitForAllJobs();
  EXPECT_EQ(done, 60);
  EXPECT_LE(most, 3);
  EXPECT_GT(most, 1);
}

TEST(ThreadPool, SurvivesAJobThatThrows) {
  ExpectError expected("a job: no such tile");
  std::string reported;
  engine::ReportExceptionsTo([&](const std::string& line) { reported = line; });
  std::atomic<bool> done = false;
  {
    ThreadPool pool(1);
    pool.AddJob([] { throw std::runtime_error("no such tile"); });
    pool.AddJob([&] { done = true; });
  }
  engine::ReportExceptionsTo(nullptr);
  EXPECT_TRUE(done) << "the pool ends after its last job";
  EXPECT_EQ(reported, "a job: no such tile");
}

}  // namespace
}  // namespace framework
