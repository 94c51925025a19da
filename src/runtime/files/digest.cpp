#include "runtime/files/digest.h"

#include <md5.h>

#include <cstdint>

namespace rt {

Digest md5(std::span<const std::byte> bytes) {
    MD5_CTX context;
    MD5Init(&context);
    MD5Update(&context, reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
    Digest digest;
    MD5Final(reinterpret_cast<std::uint8_t*>(digest.data()), &context);
    return digest;
}

}  // namespace rt
