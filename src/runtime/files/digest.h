#pragma once

#include <array>
#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>

namespace rt {

/// An MD5 digest. It tells damaged files from whole ones; it is no protection against forgery.
using Digest = std::array<std::byte, 16>;

Digest md5(std::span<const std::byte> bytes);
/// The digest of a whole file, which is read in pieces to save memory; none when it can't be read.
std::optional<Digest> md5_of_file(const std::filesystem::path& file);

}  // namespace rt
