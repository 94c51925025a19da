#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/files/files.h"

namespace rt {

/// Many named files in one. The bytes of a bundle are
///
///     8       "BUNDLE1\n"
///     4       number of files
///     then for each file, in any order:
///     4 4     where its bytes start, counted from the start of the bundle, and how many they are
///     2 …     length of its name, and the name
///     then the bytes of the files
///
/// with all numbers little-endian. Nothing in it is trusted: a bundle whose list does not fit its
/// size is refused as a whole.
class Bundle {
  public:
    static constexpr std::string_view kMark = "BUNDLE1\n";

    /// None, and a line in the log, when the file is missing or damaged.
    static std::unique_ptr<Bundle> open(const std::filesystem::path& file);

    bool has(std::string_view name) const;
    /// One of its files, or its beginning; missing when it holds none of that name.
    FileContent read(std::string_view name, std::size_t most = kWhole) const;
    static constexpr std::size_t kWhole = std::numeric_limits<std::size_t>::max();
    /// Where one of its files lies, for what is read piece by piece.
    std::optional<FilePlace> place(std::string_view name) const;
    std::vector<std::string> names() const;

  private:
    struct Entry {
        std::string name;
        std::uint32_t start;
        std::uint32_t size;
    };

    const Entry* find(std::string_view name) const;

    std::filesystem::path file_;
    std::vector<Entry> entries_;  ///< sorted by name
};

}  // namespace rt
