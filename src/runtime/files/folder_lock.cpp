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

/// Some network disks also tell of locks that another computer has.
bool is_held_here(int file) {
    struct stat facts {};
    std::ifstream locks("/proc/locks");
    if (!locks || fstat(file, &facts) != 0) return true;
    const std::string number = ":" + std::to_string(facts.st_ino) + " ";
    for (std::string line; std::getline(locks, line);)
        if (line.find(number) != line.npos) return true;
    return false;
}

}  // namespace

// A call is nothing but a new date of the file that both have open.

FolderLock::FolderLock(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    const std::filesystem::path lock = folder / "lock";
    constexpr int kFlags = O_RDONLY | O_CLOEXEC | O_NONBLOCK;
    file_ = open(lock.c_str(), kFlags);
    // A stranger's link to nothing would have it made there.
    if (file_ < 0) file_ = open(lock.c_str(), kFlags | O_CREAT | O_NOFOLLOW, 0644);
    if (file_ < 0) return;
    taken_ = flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && is_held_here(file_);
    changes_ = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    if (inotify_add_watch(changes_, lock.c_str(), IN_ATTRIB) < 0 && changes_ >= 0)
        close(std::exchange(changes_, -1));  // an account may have too many; the file is asked then
    heard_ = last_call();
}

FolderLock::~FolderLock() {
    if (changes_ >= 0) close(changes_);
    if (file_ >= 0) close(file_);
}

void FolderLock::call() const { futimens(file_, nullptr); }

bool FolderLock::called() {
    // The file itself would be asked for in every frame, and a slow disk would hold the game.
    std::array<char, 4096> changes;
    if (changes_ >= 0 && read(changes_, changes.data(), changes.size()) <= 0) return false;
    const std::int64_t last = last_call();
    const bool again = last != heard_;
    heard_ = last;
    return again;
}

std::int64_t FolderLock::last_call() const {
    struct stat facts {};
    if (file_ < 0 || fstat(file_, &facts) != 0) return heard_;  // a disk that is away calls nobody
    return facts.st_mtim.tv_sec * 1'000'000'000 + facts.st_mtim.tv_nsec;
}

}  // namespace rt
