#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

namespace Fwk::Network {

class WebRequestBridge;

// Receives the body of a transfer, and says where it goes on its way. Owned by the request.
class DownloadHandler {
 public:
  enum class Target {
    Memory,
    Cache,  // the URL's file in the file cache, from where it is read back
    File,   // the handler's own file, and no further
  };

  virtual ~DownloadHandler() = default;
  virtual Target target() const = 0;
  virtual std::filesystem::path path() const { return {}; }

  // False for an empty piece.
  virtual bool ReceiveData(std::string piece) = 0;
  virtual void CompleteContent() = 0;
  // The whole body; none before the request is done.
  virtual const std::string* data() = 0;
};

// Keeps the body in memory and unpacks it when the reply says that it is packed.
class DownloadHandlerMaybeCompressedBuffer : public DownloadHandler {
 public:
  static constexpr std::size_t kMaxUnpacked = 64 << 20;

  explicit DownloadHandlerMaybeCompressedBuffer(const WebRequestBridge& parent) : m_ParentRequest(parent) {}

  Target target() const override { return Target::Memory; }
  bool ReceiveData(std::string piece) override;
  // Throws when the body can't be unpacked.
  void CompleteContent() override;
  const std::string* data() override;

 private:
  const WebRequestBridge& m_ParentRequest;
  std::optional<std::string> m_Stream = "";
  std::optional<std::string> m_Buffer;
};

// The same for a body that is kept in the file cache.
class CacheableDownloadHandler : public DownloadHandlerMaybeCompressedBuffer {
 public:
  using DownloadHandlerMaybeCompressedBuffer::DownloadHandlerMaybeCompressedBuffer;
  Target target() const override { return Target::Cache; }

  // Until when a reply may be served from the cache: its date plus max-age, or else a year from now.
  static std::chrono::system_clock::time_point GetExpireFrom(const WebRequestBridge& bridge);
};

// The body stays in a file of the caller's choice.
class DownloadHandlerFile : public DownloadHandler {
 public:
  explicit DownloadHandlerFile(std::filesystem::path path) : path_(std::move(path)) {}
  Target target() const override { return Target::File; }
  std::filesystem::path path() const override { return path_; }
  bool ReceiveData(std::string) override { return false; }
  void CompleteContent() override {}
  const std::string* data() override { return nullptr; }

 private:
  std::filesystem::path path_;
};

}  // namespace Fwk::Network
