#pragma once

#include <array>
#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>

namespace rt {

/// An MD5 digest. It detects corrupted files, but doesn't protect against forgery.
using Digest = std::array<std::byte, 16>;

Digest md5(std::span<const std::byte> bytes);
/// Returns the digest of a file, or nothing if the file can't be read. Reads in pieces to save
/// memory.
std::optional<Digest> md5_of_file(const std::filesystem::path& file);

}  // namespace rt
