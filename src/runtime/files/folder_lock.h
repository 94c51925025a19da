#pragma once

#include <cstdint>
#include <filesystem>

namespace rt {

/// Locks a folder, so that only one program on this computer uses it at a time. The lock ends with
/// the program, even after a crash. Where the folder can't be written to or its file system has no
/// locks, it counts as free for every program.
class FolderLock {
  public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// Whether another program has locked the folder.
    bool taken() const { return taken_; }
    /// Asks the program that has locked the folder to bring its window to the front.
    void call() const;
    /// Whether another program has used `call` since `called` was last asked.
    bool called();

  private:
    std::int64_t last_call() const;

    int file_ = -1;
    int changes_ = -1;  ///< inotify descriptor for changes of the lock file; -1: none
    bool taken_ = false;
    std::int64_t heard_ = 0;
};

}  // namespace rt
