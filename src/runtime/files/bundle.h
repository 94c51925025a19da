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

/// An archive that holds many named files in one. Its bytes are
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
    /// Reads the file `name` in the bundle, or its first `most` bytes. The outcome is `missing`
    /// when there is no such file.
    FileContent read(std::string_view name, std::size_t most = kWhole) const;
    static constexpr std::size_t kWhole = std::numeric_limits<std::size_t>::max();
    /// Where the file `name` lies on the disk, for reading it piece by piece (`FilePart`).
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
