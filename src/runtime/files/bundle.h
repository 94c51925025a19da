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

/// An archive that contains several named files. Format:
///
///     8       "BUNDLE1\n"
///     4       number of files
///     then for each file, in any order:
///     4 4     offset of its content from the start of the bundle, and its size in bytes
///     2 …     length of its name, and the name
///     then the contents of the files
///
/// All numbers are little-endian. The file is treated as untrusted: if the list of files doesn't
/// match the size of the bundle, the whole bundle is rejected.
class Bundle {
  public:
    static constexpr std::string_view kMagic = "BUNDLE1\n";

    /// Returns null and logs a message if the file is missing or corrupted.
    static std::unique_ptr<Bundle> open(const std::filesystem::path& file);

    bool has(std::string_view name) const;
    /// Reads the file `name` from the bundle, or only its first `max_size` bytes. The outcome is
    /// `missing` if there is no such file.
    FileContent read(std::string_view name, std::size_t max_size = kWhole) const;
    static constexpr std::size_t kWhole = std::numeric_limits<std::size_t>::max();
    /// Returns the location of the file `name` on disk, for reading it in pieces with `FilePart`.
    std::optional<FileRange> file_range(std::string_view name) const;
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
