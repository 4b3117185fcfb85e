#include "framework/http/curl_transfer.h"

#include <algorithm>
#include <cerrno>
#include <stdexcept>
#include <system_error>

namespace framework {
namespace {

constexpr long kConnectSeconds = 60;
// A transfer that stays slower than kCrawlBytesPerSecond for kCrawlSeconds is ended.
constexpr long kCrawlBytesPerSecond = 100, kCrawlSeconds = 120;
constexpr std::size_t kMaxHeaderSize = 256 << 10;

std::string_view Trim(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\r\n");
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

// Returns the path and query of a URL, without the fragment.
std::string TargetOf(const std::string& url) {
  const auto host = url.find("://") + 3;
  const auto begin = std::min(url.find_first_of("/?#", host), url.size());
  const std::string target = url.substr(begin, url.find('#', begin) - begin);
  return target.starts_with('/') ? target : "/" + target;
}

}  // namespace

CurlTransfer::CurlTransfer(Request request, const BodyLimits& limits)
    : Transfer(std::move(request)), limits_(limits) {
  const auto add = [this](const std::string& line) {
    sentHeaders_ = curl_slist_append(sentHeaders_, line.c_str());
  };
  // A name without a value suppresses the header that curl adds by itself. The caller's own header, if any,
  // is still sent.
  add("Expect:");
  if (this->request.form.empty()) add("Content-Type:");
  for (const auto& [name, value] : this->request.headers) {
    add(value.empty() ? name + ";" : name + ": " + value);
  }
}

CurlTransfer::~CurlTransfer() {
  Drop();
  curl_slist_free_all(sentHeaders_);
}

void CurlTransfer::Drop() {
  curl_easy_cleanup(std::exchange(easy_, nullptr));
  curl_mime_free(std::exchange(form_, nullptr));
}

CURL* CurlTransfer::Begin() {
  easy_ = curl_easy_init();
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy_, option, value); };
  set(CURLOPT_URL, request.url.c_str());
  // Sends the path exactly as given: curl would encode it again, which breaks signatures.
  set(CURLOPT_REQUEST_TARGET, TargetOf(request.url).c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_PROXY, "");  // ignores proxies set in the environment: they can't reach a local server
  set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
  set(CURLOPT_SSL_VERIFYPEER, 1L);
  set(CURLOPT_SSL_VERIFYHOST, 2L);
  set(CURLOPT_HTTPHEADER, sentHeaders_);
  set(CURLOPT_ACCEPT_ENCODING, "gzip");
  if (request.method != Method::Get) {
    SetBody();
    set(CURLOPT_CUSTOMREQUEST, NameOf(request.method));
    // When a reused connection turns out to be dead, curl sends the request a second time by itself. That
    // must not happen to a purchase.
    set(CURLOPT_FRESH_CONNECT, 1L);
  }

  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // a pending name look-up must not hold up the other transfers
  set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
  set(CURLOPT_LOW_SPEED_LIMIT, kCrawlBytesPerSecond);
  set(CURLOPT_LOW_SPEED_TIME, kCrawlSeconds);
  set(CURLOPT_ERRORBUFFER, errorText_);
  set(CURLOPT_HEADERFUNCTION, &OnHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_WRITEFUNCTION, &OnBody);
  set(CURLOPT_WRITEDATA, this);
  return easy_;
}

void CurlTransfer::SetBody() {
  if (request.form.empty()) {
    const std::string_view body = request.body ? *request.body : std::string_view("");
    curl_easy_setopt(easy_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    curl_easy_setopt(easy_, CURLOPT_POSTFIELDS, body.data());
    return;
  }
  form_ = curl_mime_init(easy_);
  for (const FormDataFile& file : request.form) {
    curl_mimepart* part = curl_mime_addpart(form_);
    curl_mime_name(part, file.fieldName.c_str());
    curl_mime_filename(part, file.fileName.c_str());
    curl_mime_type(part, file.mimeType.c_str());
    curl_mime_data(part, file.data.data(), file.data.size());
  }
  curl_easy_setopt(easy_, CURLOPT_MIMEPOST, form_);
}

void CurlTransfer::End(CURLcode result) {
  if (result == CURLE_OK) {
    try {
      Complete();
    } catch (const std::exception& e) {
      TakeError(e);
      result = CURLE_WRITE_ERROR;
    }
  }
  if (result != CURLE_OK) {
    long sent = 0;
    curl_easy_getinfo(easy_, CURLINFO_REQUEST_SIZE, &sent);
    code = diskFull_ ? kDiskFull : sent == 0 ? kNeverConnected : kConnectionBroken;
    if (error.empty()) error = *errorText_ != '\0' ? errorText_ : curl_easy_strerror(result);
    body.clear();
  }
  part_.reset();
  Drop();
  SetDone();
}

void CurlTransfer::Complete() {
  if (StoresFile()) {
    if (!part_) part_.emplace(request.file);  // an empty body gets a file too
    part_->Commit();
  }
  long status = 0;
  curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
  code = static_cast<int>(status);
}

bool CurlTransfer::StoresFile() const {
  long status = 0;
  curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
  return status == 200 && !request.file.empty();
}

void CurlTransfer::TakeHeader(std::string_view line) {
  headerSize_ += line.size();
  if (headerSize_ > kMaxHeaderSize) throw std::runtime_error("the reply's headers are too long");
  if (line.starts_with("HTTP/")) {  // the status line; an interim reply (1xx) may precede the final one
    headers.clear();
  } else if (const auto colon = line.find(':'); colon != line.npos) {
    headers.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
  }
}

void CurlTransfer::TakeBody(std::string_view bytes) {
  const bool toFile = StoresFile();
  bodySize_ += bytes.size();
  const std::size_t limit = toFile ? limits_.file : limits_.memory;
  if (bodySize_ > limit) throw std::runtime_error("the reply is too large");
  if (toFile) {
    if (!part_) part_.emplace(request.file);
    part_->Write(bytes);
  } else {
    body += bytes;
  }
}

void CurlTransfer::TakeError(const std::exception& e) {
  error = e.what();
  const auto* system = dynamic_cast<const std::system_error*>(&e);
  const int reason = system != nullptr ? system->code().value() : 0;
  constexpr int kRefusals[] = {ENOSPC, EDQUOT, EFBIG, EROFS, EACCES, EPERM};
  diskFull_ = std::ranges::count(kRefusals, reason) > 0;
}

// Exceptions must not pass through curl, which is C. Returning a smaller count makes curl end the transfer.
std::size_t CurlTransfer::OnHeader(char* line, std::size_t, std::size_t size, void* self) {
  auto& transfer = *static_cast<CurlTransfer*>(self);
  try {
    transfer.TakeHeader({line, size});
    return size;
  } catch (const std::exception& e) {
    transfer.TakeError(e);
    return 0;
  }
}

std::size_t CurlTransfer::OnBody(char* bytes, std::size_t, std::size_t size, void* self) {
  auto& transfer = *static_cast<CurlTransfer*>(self);
  try {
    transfer.TakeBody({bytes, size});
    return size;
  } catch (const std::exception& e) {
    transfer.TakeError(e);
    return CURL_WRITEFUNC_ERROR;
  }
}

}  // namespace framework
