#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct z_stream_s;

namespace framework {

// Unpacks gzip data piece by piece and passes it on in pieces, so that the receiver decides how much is too
// much. Throws std::runtime_error when the data isn't sound.
class GzipStream {
 public:
  using Sink = std::function<void(std::string_view piece)>;

  explicit GzipStream(Sink sink);
  ~GzipStream();
  void Feed(std::string_view packed);
  // Throws when the data stopped before its end mark.
  void Finish() const;

 private:
  Sink sink_;
  std::unique_ptr<z_stream_s> stream_;
  bool begun_ = false;
  bool ended_ = false;
};

struct ZipUtility {
  // The unpacked bytes; more than `limit` of them count as an attack and are an error.
  static std::string UnzipRead(std::string_view packed, std::size_t limit);
};

}  // namespace framework
