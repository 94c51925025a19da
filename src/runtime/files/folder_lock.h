#pragma once

#include <cstdint>
#include <filesystem>

namespace rt {

/// Keeps a folder for one program of this computer at a time. The hold ends with the program,
/// however that ends. Where the folder can't be written or its disk knows no locks, nobody holds
/// it.
class FolderLock {
  public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// Another program has the folder.
    bool taken() const { return taken_; }
    /// Asks that program to show itself.
    void call() const;
    /// Whether somebody has done so since the last question.
    bool called();

  private:
    std::int64_t last_call() const;

    int file_ = -1;
    int changes_ = -1;  ///< tells when something about the file has changed
    bool taken_ = false;
    std::int64_t heard_ = 0;
};

}  // namespace rt
