#include "framework/http/zip_utility.h"

#include <spdlog/spdlog.h>
#include <zlib.h>

#include <array>
#include <stdexcept>

namespace framework {

GzipStream::GzipStream(Sink sink) : sink_(std::move(sink)), stream_(std::make_unique<z_stream>()) {
  constexpr int kGzipOnly = 16;
  if (inflateInit2(stream_.get(), kGzipOnly + MAX_WBITS) != Z_OK)
    throw std::runtime_error("can't start gzip");
}

GzipStream::~GzipStream() { inflateEnd(stream_.get()); }

void GzipStream::Feed(std::string_view packed) {
  std::array<char, 65536> piece;
  stream_->next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream_->avail_in = static_cast<uInt>(packed.size());
  begun_ |= !packed.empty();
  while (stream_->avail_in > 0 || stream_->avail_out == 0) {
    if (ended_) {  // another packed stream follows the first
      if (stream_->avail_in == 0) return;
      inflateReset(stream_.get());
      ended_ = false;
    }
    stream_->next_out = reinterpret_cast<Bytef*>(piece.data());
    stream_->avail_out = piece.size();
    const int result = inflate(stream_.get(), Z_NO_FLUSH);
    if (result == Z_BUF_ERROR) return;  // all taken
    if (result != Z_OK && result != Z_STREAM_END) {
      throw std::runtime_error(stream_->msg != nullptr ? stream_->msg : "damaged gzip data");
    }
    ended_ = result == Z_STREAM_END;
    sink_({piece.data(), piece.size() - stream_->avail_out});
  }
}

void GzipStream::Finish() const {
  if (begun_ && !ended_) throw std::runtime_error("gzip data ends too early");
}

std::string ZipUtility::UnzipRead(std::string_view packed, std::size_t limit) {
  try {
    std::string bytes;
    GzipStream stream([&](std::string_view piece) {
      if (bytes.size() + piece.size() > limit) throw std::runtime_error("gzip data unpacks to too much");
      bytes += piece;
    });
    stream.Feed(packed);
    stream.Finish();
    return bytes;
  } catch (const std::exception& e) {
    spdlog::warn("ex:{}", e.what());
    throw;
  }
}

}  // namespace framework
