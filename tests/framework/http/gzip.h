#pragma once

#include <zlib.h>

#include <string>

constexpr std::size_t kGzipHeader = 10;  // bytes
// Compresses with gzip. With Z_FULL_FLUSH in place of Z_FINISH, the stream has no end, and what follows its
// header of kGzipHeader bytes may be repeated.
inline std::string Gzip(const std::string& bytes, int flush = Z_FINISH) {
  z_stream stream{};
  deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, 16 + MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
  std::string packed(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, flush);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}
