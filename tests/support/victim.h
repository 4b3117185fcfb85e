#pragma once

#include <spawn.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <csignal>
#include <stdexcept>
#include <string>

// Runs the test DISABLED_Victim of a suite in a separate process, to kill it.
class Victim {
 public:
  explicit Victim(const std::string& suite) {
    const std::string filter = "--gtest_filter=" + suite + ".DISABLED_Victim";
    const char* arguments[] = {"victim", "--gtest_also_run_disabled_tests", "--gtest_brief=1", filter.c_str(),
                               nullptr};
    if (::posix_spawn(&id_, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ) != 0)
      throw std::runtime_error("no victim");
  }
  Victim(const Victim&) = delete;
  ~Victim() { Kill(); }

  // Makes the victim end with its parent process. Called by the victim itself.
  static void DieWithParent() { ::prctl(PR_SET_PDEATHSIG, SIGKILL); }

  bool isAlive() const {
    siginfo_t ended{};
    return id_ > 0 && ::waitid(P_PID, static_cast<id_t>(id_), &ended, WEXITED | WNOHANG | WNOWAIT) == 0 &&
           ended.si_pid == 0;
  }
  // Returns false if the process had already ended by itself.
  bool Kill() {
    if (id_ <= 0) return false;
    ::kill(id_, SIGKILL);
    int status = 0;
    ::waitpid(std::exchange(id_, 0), &status, 0);
    return WIFSIGNALED(status);
  }

 private:
  pid_t id_ = 0;
};
