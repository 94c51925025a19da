#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

using Bytes = std::vector<std::byte>;

/// A whole file, or why there is none.
struct FileContent {
    enum class Outcome { read, missing, failed };

    Outcome outcome = Outcome::missing;
    Bytes bytes{};

    explicit operator bool() const { return outcome == Outcome::read; }
};

/// Where bytes lie on the disk.
struct FilePlace {
    std::filesystem::path file;
    std::size_t start = 0, size = 0;
};

/// A part of a file that is read piece by piece. It stays the same when another file takes its
/// place.
class FilePart {
  public:
    explicit FilePart(const FilePlace& place);
    ~FilePart();
    FilePart(const FilePart&) = delete;
    FilePart& operator=(const FilePart&) = delete;

    std::size_t size() const { return size_; }
    /// Returns how many bytes there were; fewer at the end.
    std::size_t read(std::size_t at, std::span<std::byte> to) const;

  private:
    int number_;
    std::size_t start_, size_;
};

/// Reads a file whole. One larger than `most` counts as failed.
FileContent read_file(const std::filesystem::path& file, std::size_t most = 256u << 20);
/// Only its first `wanted` bytes.
FileContent read_start(const std::filesystem::path& file, std::size_t wanted,
                       std::size_t most = 256u << 20);

/// Where a file lies when there is only a link to it.
std::filesystem::path behind_links(std::filesystem::path file);

/// Replaces a file whole, making its folder first. A crash or a full disk leaves either the old or
/// the new content, never a mixture. A link is replaced itself: in a folder that somebody else has
/// sent it may lead to anything. False when nothing was written.
bool write_file(const std::filesystem::path& file, std::span<const std::byte> bytes);
bool write_file(const std::filesystem::path& file, std::string_view text);

/// Whether there is a file (not a folder) of this name.
bool file_exists(const std::filesystem::path& file);
/// Removes a file; true when it is gone afterwards.
bool remove_file(const std::filesystem::path& file);
/// The files of a folder with this ending ("" for all), sorted by name.
std::vector<std::filesystem::path> list_files(const std::filesystem::path& folder,
                                              std::string_view ending = "");

/// The user's folders after the XDG conventions, each with the program's own folder inside. They
/// are made by the first write.
std::filesystem::path data_folder(std::string_view program);    ///< what must stay
std::filesystem::path config_folder(std::string_view program);  ///< what the user may edit
/// The user's own folder for pictures.
std::filesystem::path pictures_folder();

std::span<const std::byte> as_bytes(std::string_view text);
std::string_view as_text(std::span<const std::byte> bytes);

}  // namespace rt
