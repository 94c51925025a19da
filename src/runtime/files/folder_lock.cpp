#include "runtime/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/inotify.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <fstream>
#include <string>
#include <utility>

namespace rt {
namespace {

/// Whether the file is locked by a program on this computer. Some network file systems also report
/// the locks of other computers.
bool is_locked_locally(int file) {
    struct stat status {};
    std::ifstream locks("/proc/locks");
    if (!locks || fstat(file, &status) != 0) return true;
    const std::string inode_field = ":" + std::to_string(status.st_ino) + " ";
    for (std::string line; std::getline(locks, line);)
        if (line.find(inode_field) != line.npos) return true;
    return false;
}

/// Opens the lock file, or creates it if it is missing. Returns its descriptor, or -1.
int open_lock_file(const std::filesystem::path& lock) {
    constexpr int kFlags = O_CLOEXEC | O_NONBLOCK;
    // NFS gives an exclusive lock only on a file that is open for writing. Other file systems can
    // also lock a write-protected file.
    int file = open(lock.c_str(), kFlags | O_RDWR);
    if (file < 0) file = open(lock.c_str(), kFlags | O_RDONLY);
    // Without O_NOFOLLOW, a symbolic link placed there by another person could cause a new file to
    // be created anywhere.
    if (file < 0) file = open(lock.c_str(), kFlags | O_RDWR | O_CREAT | O_NOFOLLOW, 0644);
    return file;
}

}  // namespace

// A second program can ask the one that has locked the folder to bring its window to the front. For
// this, `request_focus` changes the modification time of the lock file, and `was_focus_requested`
// detects the change in the other program. Both programs keep the file open.

FolderLock::FolderLock(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    const std::filesystem::path lock = folder / "lock";
    file_ = open_lock_file(lock);
    if (file_ < 0) return;
    is_taken_ =
        flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && is_locked_locally(file_);
    watcher_ = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    const bool is_watching = inotify_add_watch(watcher_, lock.c_str(), IN_ATTRIB) >= 0;
    if (watcher_ >= 0 && !is_watching) {
        // No watches are left, so `was_focus_requested` checks the file in every frame instead.
        close(watcher_);
        watcher_ = -1;
    }
    last_seen_request_time_ = last_request_time();
}

FolderLock::~FolderLock() {
    if (watcher_ >= 0) close(watcher_);
    if (file_ >= 0) close(file_);
}

void FolderLock::request_focus() const { futimens(file_, nullptr); }

bool FolderLock::was_focus_requested() {
    // Checks the file's time only after inotify has reported a change. On a slow disk, checking it
    // in every frame would make the game stutter.
    std::array<char, 4096> changes;
    if (watcher_ >= 0 && read(watcher_, changes.data(), changes.size()) <= 0) return false;
    const std::int64_t request_time = last_request_time();
    const bool is_new = request_time != last_seen_request_time_;
    last_seen_request_time_ = request_time;
    return is_new;
}

std::int64_t FolderLock::last_request_time() const {
    struct stat status {};
    // If the disk doesn't respond, return the previous time, which means that nobody has requested
    // the focus.
    if (file_ < 0 || fstat(file_, &status) != 0) return last_seen_request_time_;
    return status.st_mtim.tv_sec * 1'000'000'000 + status.st_mtim.tv_nsec;
}

}  // namespace rt
