#pragma once

#include <array>
#include <cstddef>
#include <span>

namespace rt {

/// An MD5 digest. It tells damaged files from whole ones; it is no protection against forgery.
using Digest = std::array<std::byte, 16>;

Digest md5(std::span<const std::byte> bytes);

}  // namespace rt
