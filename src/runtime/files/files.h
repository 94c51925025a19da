#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

using Bytes = std::vector<std::byte>;

/// The content of a file, or why there is none.
struct FileContent {
    enum class Outcome { read, missing, failed };

    Outcome outcome = Outcome::missing;
    Bytes bytes{};

    explicit operator bool() const { return outcome == Outcome::read; }
};

/// A range of bytes in a file.
struct FilePlace {
    std::filesystem::path file;
    std::size_t start = 0, size = 0;
};

/// A part of a file that is kept open and read piece by piece. Its content stays the same even when
/// another file takes the file's place.
class FilePart {
  public:
    explicit FilePart(const FilePlace& place);
    ~FilePart();
    FilePart(const FilePart&) = delete;
    FilePart& operator=(const FilePart&) = delete;

    std::size_t size() const { return size_; }
    /// Reads from position `at` of the part into `to`. Returns how many bytes were read, which is
    /// fewer than `to` holds at the end.
    std::size_t read(std::size_t at, std::span<std::byte> to) const;

  private:
    int number_;
    std::size_t start_, size_;
};

/// Reads a whole file. One larger than `most` bytes counts as failed.
FileContent read_file(const std::filesystem::path& file, std::size_t most = 256u << 20);
/// Reads only the first `wanted` bytes of a file.
FileContent read_start(const std::filesystem::path& file, std::size_t wanted,
                       std::size_t most = 256u << 20);

/// The file that a symbolic link leads to, also over several links; `file` itself when it is no
/// link.
std::filesystem::path behind_links(std::filesystem::path file);

/// Replaces a whole file, creating its folder if needed. A crash or a full disk leaves either the
/// old or the new content, never a mixture. A symbolic link is replaced, not followed: in a folder
/// that came from another person, it could lead to any file. Returns false when nothing was
/// written.
bool write_file(const std::filesystem::path& file, std::span<const std::byte> bytes);
bool write_file(const std::filesystem::path& file, std::string_view text);

/// Whether there is a file (not a folder) of this name.
bool file_exists(const std::filesystem::path& file);
/// Removes a file; true when it is gone afterwards.
bool remove_file(const std::filesystem::path& file);
/// The files of a folder with this ending ("" for all), sorted by name.
std::vector<std::filesystem::path> list_files(const std::filesystem::path& folder,
                                              std::string_view ending = "");

/// The program's own folders inside the user's XDG base directories. They are created by the first
/// write.
std::filesystem::path data_folder(std::string_view program);    ///< for saved games and the like
std::filesystem::path config_folder(std::string_view program);  ///< for the user's settings
/// The user's own folder for pictures.
std::filesystem::path pictures_folder();

std::span<const std::byte> as_bytes(std::string_view text);
std::string_view as_text(std::span<const std::byte> bytes);

}  // namespace rt
