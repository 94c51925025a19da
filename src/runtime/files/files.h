#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

using Bytes = std::vector<std::byte>;

/// The content of a file, or the reason why it could not be read.
struct FileContent {
    enum class Outcome { read, missing, failed };

    Outcome outcome = Outcome::missing;
    Bytes bytes{};

    explicit operator bool() const { return outcome == Outcome::read; }
};

/// A range of bytes in a file.
struct FileRange {
    std::filesystem::path file;
    std::size_t start = 0, size = 0;
};

/// A part of a file that is kept open and read in pieces. Its content stays the same even if the
/// file is replaced on disk.
class FilePart {
  public:
    explicit FilePart(const FileRange& range);
    ~FilePart();
    FilePart(const FilePart&) = delete;
    FilePart& operator=(const FilePart&) = delete;

    std::size_t size() const { return size_; }
    /// Reads from position `at` of the part into `to`. Returns how many bytes were read, which is
    /// fewer than `to` holds at the end.
    std::size_t read(std::size_t at, std::span<std::byte> to) const;

  private:
    int descriptor_;
    std::size_t start_, size_;
};

/// Reads a whole file. Fails if the file is larger than `max_size` bytes.
FileContent read_file(const std::filesystem::path& file, std::size_t max_size = 256u << 20);
/// Reads only the first `count` bytes of a file.
FileContent read_start(const std::filesystem::path& file, std::size_t count,
                       std::size_t max_size = 256u << 20);

/// Follows a chain of symbolic links and returns the final file, or `file` itself if it is not a
/// link.
std::filesystem::path resolve_links(std::filesystem::path file);

/// Replaces a file, creating its folder if needed. After a crash or on a full disk, the file has
/// either the old or the new content, never a mixture. A symbolic link is replaced, not followed:
/// in a folder received from another person, it could point to any file. Returns false if nothing
/// was written.
bool write_file(const std::filesystem::path& file, std::span<const std::byte> bytes);
bool write_file(const std::filesystem::path& file, std::string_view text);

/// Whether a file (not a folder) with this name exists.
bool file_exists(const std::filesystem::path& file);
/// Removes a file. Returns true if the file no longer exists afterwards.
bool remove_file(const std::filesystem::path& file);
/// Returns the files in a folder with this extension ("" for all), sorted by name.
std::vector<std::filesystem::path> list_files(const std::filesystem::path& folder,
                                              std::string_view extension = "");

/// Return the program's own folders inside the user's XDG base directories. The folders are created
/// by the first write.
std::filesystem::path data_folder(std::string_view program);    ///< for saves and similar data
std::filesystem::path config_folder(std::string_view program);  ///< for the user's settings
/// Returns the user's pictures folder.
std::filesystem::path pictures_folder();

std::span<const std::byte> as_bytes(std::string_view text);
std::string_view as_text(std::span<const std::byte> bytes);

}  // namespace rt
