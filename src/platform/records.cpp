#include "platform/records.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <string>
#include <utility>
#include <vector>

#include "runtime/log.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kTries = 5;

/// An open file that closes itself.
class File {
  public:
    File(const std::string& path, int flags)
        : number_(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~File() { close(); }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    explicit operator bool() const { return number_ >= 0; }

    bool read(std::span<char> bytes) {
        while (!bytes.empty()) {
            const ssize_t got = ::read(number_, bytes.data(), bytes.size());
            if (got < 0 && errno == EINTR) continue;
            if (got <= 0) return false;
            bytes = bytes.subspan(static_cast<std::size_t>(got));
        }
        return true;
    }

    bool write(std::span<const char> bytes) {
        while (!bytes.empty()) {
            const ssize_t put = ::write(number_, bytes.data(), bytes.size());
            if (put < 0 && errno == EINTR) continue;
            if (put <= 0) return false;
            bytes = bytes.subspan(static_cast<std::size_t>(put));
        }
        return true;
    }

    /// Waits until all of it is on the disk.
    bool settle() { return fsync(number_) == 0; }

    /// Only a file that closes without an error has been written.
    bool close() {
        const int number = std::exchange(number_, -1);
        return number < 0 || ::close(number) == 0;
    }

    std::size_t size() const {
        struct stat about {};
        return fstat(number_, &about) == 0 ? static_cast<std::size_t>(about.st_size) : 0;
    }

  private:
    int number_;
};

std::string path_of(const GameLib& app, int record) {
    return app.sys->mem_path + "savedata" + std::to_string(record);
}

bool read_whole(const std::string& path, std::vector<char>& bytes) {
    for (int i = 0; i < kTries; ++i) {
        File file(path, O_RDONLY);
        if (!file) continue;
        bytes.resize(file.size());
        if (file.read(bytes)) return true;
    }
    return false;
}

/// Puts a new file in the old one's place, once it is on the disk.
bool replace_file(const std::string& folder, const std::string& path, std::span<const char> bytes) {
    const std::string fresh = path + ".new";
    File file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file) return false;
    const bool written = file.write(bytes) && file.settle() && file.close();
    if (!written || std::rename(fresh.c_str(), path.c_str()) != 0) {
        unlink(fresh.c_str());
        return false;
    }
    // The new name has to reach the disk as well. The record counts as stored either way.
    if (File directory(folder, O_RDONLY | O_DIRECTORY); directory) directory.settle();
    return true;
}

}  // namespace

int setRecord(GameLib& app, int record, std::span<const std::int8_t> data) {
    const std::string path = path_of(app, record);
    std::vector<char> bytes;
    if (!read_whole(path, bytes)) bytes.clear();
    bytes.resize(std::max(bytes.size(), data.size()));
    std::copy(data.begin(), data.end(), bytes.begin());

    for (int i = 0; i < kTries; ++i) {
        if (replace_file(app.sys->mem_path, path, bytes)) return static_cast<int>(data.size());
    }
    rt::log("record " + std::to_string(record) + " could not be stored");
    return -1;
}

int getRecord(const GameLib& app, int record, std::span<std::int8_t> data) {
    std::vector<char> bytes;
    if (!read_whole(path_of(app, record), bytes)) return -1;
    const std::size_t count = std::min(bytes.size(), data.size());
    std::copy_n(bytes.begin(), count, data.begin());
    return static_cast<int>(count);
}

int data_idx_save_short(GameLib& app, int record, std::span<const std::int16_t> shorts) {
    std::vector<std::int8_t> bytes;
    bytes.reserve(shorts.size() * 2);
    for (const int value : shorts) {
        bytes.push_back(static_cast<std::int8_t>(value));
        bytes.push_back(static_cast<std::int8_t>(value >> 8));
    }
    return setRecord(app, record, bytes);
}

int data_idx_load_short(const GameLib& app, int record, std::span<std::int16_t> shorts) {
    std::vector<std::int8_t> bytes(shorts.size() * 2);
    const int count = std::max(0, getRecord(app, record, bytes)) / 2;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i)
        shorts[i] = static_cast<std::int16_t>((bytes[2 * i] & 0xFF) | bytes[2 * i + 1] * 256);
    return count;
}

RecordState record_state(const GameLib& app, int record) {
    const std::string path = path_of(app, record);
    struct stat about {};
    if (stat(path.c_str(), &about) != 0)
        return errno == ENOENT ? RecordState::absent : RecordState::unreadable;
    if (about.st_size == 0) return RecordState::absent;
    std::vector<char> bytes;
    return read_whole(path, bytes) ? RecordState::readable : RecordState::unreadable;
}

bool _initRecordStore(GameLib& app) {
    const RecordState state = record_state(app, record::system);
    const bool first_start = state == RecordState::absent;
    app.gamIniFlg = app.gamIniFlg2 = app.gamIniFlg3 = first_start;
    return state != RecordState::unreadable;
}

}  // namespace seirinki
