#include "server/request_log.h"

#include <stdexcept>
#include <system_error>
#include <utility>

namespace server {

namespace fs = std::filesystem;

RequestLog::RequestLog(fs::path file) : path_(std::move(file)) {
  if (path_ == "-") {
    file_ = stdout;
  } else if (!path_.empty()) {
    Open();
    if (file_ == nullptr) throw std::runtime_error("can't write " + path_.string());
  }
}

RequestLog::~RequestLog() {
  if (file_ != nullptr && file_ != stdout) std::fclose(file_);
}

// Other users of the machine have no business in it.
void RequestLog::Open() {
  file_ = std::fopen(path_.c_str(), "ae");
  if (file_ != nullptr && fs::is_regular_file(path_)) fs::permissions(path_, fs::perms(0600));
}

void RequestLog::Write(const std::string& line) {
  constexpr long kMost = 4 << 20;
  if (file_ == nullptr) return;
  std::fputs(line.c_str(), file_);
  std::fflush(file_);
  if (file_ == stdout || std::ftell(file_) < kMost) return;
  std::fclose(std::exchange(file_, nullptr));
  std::error_code none;
  fs::rename(path_, path_.string() + ".old", none);
  Open();
}

}  // namespace server
