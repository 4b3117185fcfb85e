#pragma once

#include <cstdio>
#include <filesystem>
#include <string>

namespace server {

// One line a request. Of a file, the last megabytes stay: a full one becomes FILE.old, in place of the one
// before.
class RequestLog {
 public:
  // "-" is the standard output; empty keeps none.
  explicit RequestLog(std::filesystem::path file);
  ~RequestLog();
  RequestLog(const RequestLog&) = delete;
  RequestLog& operator=(const RequestLog&) = delete;

  void Write(const std::string& line);

 private:
  void Open();

  const std::filesystem::path path_;
  std::FILE* file_ = nullptr;
};

}  // namespace server
