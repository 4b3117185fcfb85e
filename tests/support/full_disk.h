#pragma once

#include <sys/resource.h>

#include <csignal>

// While it lives, no file of the test can grow beyond some bytes: as good as a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t bytes) : m_Before(std::signal(SIGXFSZ, SIG_IGN)) {
    ::getrlimit(RLIMIT_FSIZE, &m_Limit);
    const rlimit small{bytes, m_Limit.rlim_max};
    ::setrlimit(RLIMIT_FSIZE, &small);
  }
  FullDisk(const FullDisk&) = delete;
  ~FullDisk() {
    ::setrlimit(RLIMIT_FSIZE, &m_Limit);
    std::signal(SIGXFSZ, m_Before);
  }

 private:
  rlimit m_Limit{};
  void (*m_Before)(int);
};
