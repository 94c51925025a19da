#pragma once

#include <cstdint>
#include <filesystem>

namespace rt {

/// Locks a folder, so that only one program on this computer uses it at a time. The lock is
/// released when the program ends, even after a crash. If the lock file can't be created, or the
/// file system doesn't support locks, the folder never counts as locked.
class FolderLock {
  public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// Whether another program has locked the folder.
    bool is_taken() const { return is_taken_; }
    /// Asks the program that has locked the folder to bring its window to the front.
    void request_focus() const;
    /// Whether another program has used `request_focus` since the last call of
    /// `was_focus_requested`.
    bool was_focus_requested();

  private:
    std::int64_t last_request_time() const;

    int file_ = -1;
    int watcher_ = -1;  ///< inotify descriptor for changes of the lock file; -1 if there is none
    bool is_taken_ = false;
    std::int64_t last_seen_request_time_ = 0;
};

}  // namespace rt
