#include "runtime/files/digest.h"

#include <md5.h>

#include <cstdint>
#include <fstream>

#include "runtime/files/files.h"

namespace rt {
namespace {

class Sum {
  public:
    Sum() { MD5Init(&context_); }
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
    Sum sum;
    sum.add(bytes.data(), bytes.size());
    return sum.end();
}

std::optional<Digest> md5_of_file(const std::filesystem::path& file) {
    if (!file_exists(file)) return {};  // reading a pipe or a device might never end
    std::ifstream in(file, std::ios::binary);
    Sum sum;
    for (std::array<char, 1 << 16> some; in.good();) {
        in.read(some.data(), some.size());
        sum.add(some.data(), static_cast<std::size_t>(in.gcount()));
    }
    if (!in.eof()) return {};
    return sum.end();
}

}  // namespace rt
