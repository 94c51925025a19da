/*
 * Computes MD5 digests of memory and of files by feeding bytes through one small hasher class,
 * whose `end` is called once, after the last `add`.
 */
#include "runtime/files/digest.h"

#include <md5.h>

#include <cstdint>
#include <fstream>

#include "runtime/files/files.h"

namespace rt {
namespace {

class Md5Hasher {
  public:
    Md5Hasher() { MD5Init(&context_); }
    void add(const void* bytes, std::size_t count) {
        MD5Update(&context_, static_cast<const std::uint8_t*>(bytes), count);
    }
    Digest end() {
        Digest digest;
        MD5Final(reinterpret_cast<std::uint8_t*>(digest.data()), &context_);
        return digest;
    }

  private:
    MD5_CTX context_;
};

}  // namespace

Digest md5(std::span<const std::byte> bytes) {
    Md5Hasher hasher;
    hasher.add(bytes.data(), bytes.size());
    return hasher.end();
}

std::optional<Digest> md5_of_file(const std::filesystem::path& file) {
    if (!file_exists(file)) return {};  // reading a pipe or a device might never end
    std::ifstream in(file, std::ios::binary);
    Md5Hasher hasher;
    for (std::array<char, 1 << 16> buffer; in.good();) {
        in.read(buffer.data(), buffer.size());
        // The last piece is usually short: 70000 bytes come as 65536 and 4464, so hash only what
        // was read.
        hasher.add(buffer.data(), static_cast<std::size_t>(in.gcount()));
    }
    // A read error or a failed open ends the loop without reaching the end of the file.
    if (!in.eof()) return {};
    return hasher.end();
}

}  // namespace rt
