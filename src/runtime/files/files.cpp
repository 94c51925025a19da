/*
 * Reads, replaces and lists files, mostly with POSIX calls, and works out where the user's folders
 * are. Whole-file reads go through `read_start`, which reports a file it can't read in its result,
 * and both forms of `write_file` end in one routine that writes a second file and renames it over
 * the first. `FilePart` instead keeps a descriptor open for repeated reads. The folder functions
 * combine environment variables with `home` and create nothing themselves.
 */
#include "runtime/files/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "runtime/log.h"

namespace rt {
namespace {

namespace fs = std::filesystem;

/// An open file that is closed by the destructor.
class OpenFile {
  public:
    // `O_CLOEXEC` keeps the descriptor from leaking into programs that this one starts.
    OpenFile(const fs::path& file, int flags)
        : descriptor_(open(file.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~OpenFile() {
        if (descriptor_ >= 0) close(descriptor_);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    explicit operator bool() const { return descriptor_ >= 0; }
    int descriptor() const { return descriptor_; }

  private:
    int descriptor_;
};

// `write` may accept only part of the bytes, so each round drops what was written and continues
// with the rest. If a signal interrupts the call before that, it is simply repeated.
bool write_all(int file, std::span<const std::byte> bytes) {
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes = bytes.subspan(static_cast<std::size_t>(written));
    }
    return true;
}

/// Flushes a rename in this folder to disk, so that it survives a power failure.
void sync_folder(const fs::path& folder) {
    const OpenFile open(folder, O_RDONLY | O_DIRECTORY);
    if (open) fsync(open.descriptor());
}

fs::path home() {
    const char* home = std::getenv("HOME");
    if (home && *home) return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/";
}

/// Returns the folder given by an environment variable, or `default_folder` in the home folder if
/// the variable is not set. Relative paths are ignored, as required by the XDG specification.
fs::path base_folder(const char* variable, const char* default_folder) {
    const char* value = std::getenv(variable);
    if (value && fs::path(value).is_absolute()) return value;
    return home() / default_folder;
}

}  // namespace

// If the file can't be opened, the size becomes 0, so `read` returns 0 before it uses the
// descriptor.
FilePart::FilePart(const FileRange& range)
    : descriptor_(open(range.file.c_str(), O_RDONLY | O_CLOEXEC)),
      start_(range.start),
      size_(descriptor_ < 0 ? 0 : range.size) {
    // Makes the system read the whole part into its cache now, so that later reads don't have to
    // wait for the disk.
    if (descriptor_ >= 0)
        posix_fadvise(descriptor_, static_cast<off_t>(start_), static_cast<off_t>(size_),
                      POSIX_FADV_WILLNEED);
}

FilePart::~FilePart() {
    if (descriptor_ >= 0) close(descriptor_);
}

std::size_t FilePart::read(std::size_t at, std::span<std::byte> to) const {
    if (at >= size_) return 0;
    // Stops at the end of the part, not of the file. With start 1000 and size 50, reading 16 bytes
    // at 40 gives 10 bytes from file position 1040.
    const std::size_t count = std::min(to.size(), size_ - at);
    const ssize_t got = pread(descriptor_, to.data(), count, static_cast<off_t>(start_ + at));
    return got > 0 ? static_cast<std::size_t>(got) : 0;
}

FileContent read_file(const fs::path& file, std::size_t max_size) {
    // `npos` is the largest `size_t`, so the file's own size decides how much is read.
    return read_start(file, std::string::npos, max_size);
}

FileContent read_start(const fs::path& file, std::size_t count, std::size_t max_size) {
    using Outcome = FileContent::Outcome;
    const OpenFile open(file, O_RDONLY | O_NONBLOCK);  // don't block on a pipe without a writer
    if (!open) return {errno == ENOENT || errno == ENOTDIR ? Outcome::missing : Outcome::failed};
    struct stat status;
    // `max_size` applies to the whole file, even if `count` asks for less.
    if (fstat(open.descriptor(), &status) != 0 || !S_ISREG(status.st_mode) ||
        static_cast<std::size_t>(status.st_size) > max_size) {
        return {Outcome::failed};
    }
    Bytes bytes(std::min(static_cast<std::size_t>(status.st_size), count));
    for (std::size_t at = 0; at < bytes.size();) {
        const ssize_t got = ::read(open.descriptor(), bytes.data() + at, bytes.size() - at);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) return {Outcome::failed};
        if (got == 0) bytes.resize(at);  // the file was truncated while it was being read
        at += static_cast<std::size_t>(got);
    }
    return {Outcome::read, std::move(bytes)};
}

fs::path resolve_links(fs::path file) {
    constexpr int kMaxLinks = 20;
    std::error_code none;
    // The limit ends the loop when links point at each other. A relative target counts from the
    // link's folder, while an absolute one replaces everything left of the `/`.
    for (int i = 0; i < kMaxLinks && fs::is_symlink(file, none); ++i)
        file = file.parent_path() / fs::read_symlink(file, none);
    return file;
}

bool write_file(const fs::path& file, std::span<const std::byte> bytes) {
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);
    // Stays in the same folder because `rename` can't move a file to another file system.
    fs::path new_file = file;
    new_file += ".new";
    {
        const OpenFile open(new_file, O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW);
        // The new content must reach the disk before the rename, or a power failure could leave an
        // incomplete file under the real name. The first step that fails skips the rest, so the
        // old file stays untouched.
        if (open && write_all(open.descriptor(), bytes) && fsync(open.descriptor()) == 0 &&
            std::rename(new_file.c_str(), file.c_str()) == 0) {
            sync_folder(file.parent_path());
            return true;
        }
    }
    log_once("cannot write " + file.string() + ": " + std::strerror(errno));
    unlink(new_file.c_str());
    return false;
}

bool write_file(const fs::path& file, std::string_view text) {
    return write_file(file, as_bytes(text));
}

bool file_exists(const fs::path& file) {
    std::error_code ignored;
    return fs::is_regular_file(file, ignored);
}

bool remove_file(const fs::path& file) {
    std::error_code error;
    // Removing a missing file is not an error, so that also returns true.
    fs::remove(file, error);
    return !error;
}

std::vector<fs::path> list_files(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    std::error_code error;
    // A missing folder sets `error` at once, which gives an empty list.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        const bool matches = extension.empty() || entry->path().extension() == extension;
        if (matches && file_exists(entry->path())) files.push_back(entry->path());
    }
    std::ranges::sort(files);
    return files;
}

fs::path data_folder(std::string_view program) {
    return base_folder("XDG_DATA_HOME", ".local/share") / program;
}

fs::path config_folder(std::string_view program) {
    return base_folder("XDG_CONFIG_HOME", ".config") / program;
}

fs::path pictures_folder() {
    const char* chosen = std::getenv("XDG_PICTURES_DIR");
    if (chosen && *chosen == '/') return chosen;
    // If this file is missing, the text is empty, the key isn't found and the default at the end
    // applies.
    const FileContent dirs =
        read_file(base_folder("XDG_CONFIG_HOME", ".config") / "user-dirs.dirs");
    constexpr std::string_view kKey = "XDG_PICTURES_DIR=\"";
    const std::string_view text = as_text(dirs.bytes);
    const auto found = text.find(kKey);
    if (found != text.npos) {
        const std::string_view rest = text.substr(found + kKey.size());
        const std::string_view value = rest.substr(0, rest.find('"'));
        constexpr std::string_view kHome = "$HOME/";
        // With the home folder /home/user, "$HOME/Images" becomes /home/user/Images. The slash is
        // cut off too, because appending a path that starts with one would replace the home
        // folder.
        if (value.starts_with(kHome)) return home() / value.substr(kHome.size());
        if (value.starts_with('/')) return value;
    }
    return home() / "Pictures";
}

// The result points into `text`, so it is valid only as long as those characters are.
std::span<const std::byte> as_bytes(std::string_view text) {
    return std::as_bytes(std::span(text.data(), text.size()));
}

std::string_view as_text(std::span<const std::byte> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace rt
