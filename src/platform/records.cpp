#include "platform/records.h"

#include <algorithm>
#include <array>
#include <future>
#include <string>
#include <vector>

#include "runtime/files/files.h"
#include "state/game_system.h"

namespace seirinki {

struct RecordWork {
    std::future<void> writing;  ///< its end waits for the last write
};

namespace {

constexpr int kTries = 5;

std::string path_of(const GameLib& app, int record) {
    return app.sys->mem_path + "savedata" + std::to_string(record);
}

rt::FileContent read(const std::string& path) {
    rt::FileContent content = rt::read_file(path);
    for (int i = 1; i < kTries && content.outcome == rt::FileContent::Outcome::failed; ++i)
        content = rt::read_file(path);
    return content;
}

bool store(const std::string& path, std::span<const std::int8_t> data) {
    rt::Bytes bytes = read(path).bytes;
    bytes.resize(std::max(bytes.size(), data.size()));
    std::ranges::copy(std::as_bytes(data), bytes.begin());
    for (int i = 0; i < kTries; ++i)
        if (rt::write_file(path, bytes)) return true;
    return false;
}

void finish_writing(const GameLib& app) {
    if (app.sys->records && app.sys->records->writing.valid()) app.sys->records->writing.get();
}

rt::FileContent read(const GameLib& app, int record) {
    finish_writing(app);
    return read(path_of(app, record));
}

// The record `together`: how many there are, then number, length and bytes of each.

void put(std::vector<std::int8_t>& bytes, std::size_t number) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<std::int8_t>(number >> shift));
}

std::vector<NewRecord> unfinished(const GameLib& app) {
    const rt::Bytes bytes = read(app, record::together).bytes;
    std::size_t at = 0;
    const auto take = [&] {
        std::size_t number = 0;
        for (int shift = 0; shift < 32 && at < bytes.size(); shift += 8)
            number |= static_cast<std::size_t>(bytes[at++]) << shift;
        return number;
    };
    std::vector<NewRecord> records;
    for (std::size_t left = take(); left > 0; --left) {
        const auto number = static_cast<int>(take());
        const std::size_t length = take();
        if (length > bytes.size() - at) return {};  // not ours
        std::vector<std::int8_t> data(length);
        std::copy_n(bytes.begin() + static_cast<std::ptrdiff_t>(at), length,
                    std::as_writable_bytes(std::span(data)).begin());
        at += length;
        records.push_back({number, std::move(data)});
    }
    return records;
}

bool store_all(GameLib& app, const std::vector<NewRecord>& records) {
    return std::ranges::all_of(records, [&](const NewRecord& record) {
        return setRecord(app, record.number, record.data) >= 0;
    });
}

void forget_together(GameLib& app) {
    setRecord(app, record::together, std::array<std::int8_t, 4>{});
}

}  // namespace

int setRecord(GameLib& app, int record, std::span<const std::int8_t> data) {
    finish_writing(app);
    return store(path_of(app, record), data) ? static_cast<int>(data.size()) : -1;
}

void store_meanwhile(GameLib& app, std::vector<NewRecord> records) {
    finish_writing(app);
    std::vector<std::string> paths;
    for (const NewRecord& record : records) paths.push_back(path_of(app, record.number));
    if (!app.sys->records) app.sys->records = std::make_shared<RecordWork>();
    app.sys->records->writing =
        std::async(std::launch::async, [paths = std::move(paths), records = std::move(records)] {
            for (std::size_t i = 0; i < records.size(); ++i) store(paths[i], records[i].data);
        });
}

bool store_together(GameLib& app, const std::vector<NewRecord>& records) {
    std::vector<std::int8_t> all;
    std::vector<NewRecord> before;
    put(all, records.size());
    for (const NewRecord& record : records) {
        put(all, static_cast<std::size_t>(record.number));
        put(all, record.data.size());
        all.insert(all.end(), record.data.begin(), record.data.end());
        std::vector<std::int8_t> old(record.data.size());
        if (getRecord(app, record.number, old) > 0)
            before.push_back({record.number, std::move(old)});
    }
    if (setRecord(app, record::together, all) < 0) return false;
    const bool stored = store_all(app, records);
    if (!stored) store_all(app, before);
    forget_together(app);
    return stored;
}

void store_system_record(GameLib& app) { setRecord(app, record::system, app.sys_save); }

int getRecord(const GameLib& app, int record, std::span<std::int8_t> data) {
    const rt::FileContent content = read(app, record);
    if (!content) return -1;
    const std::size_t count = std::min(content.bytes.size(), data.size());
    std::copy_n(content.bytes.begin(), count, std::as_writable_bytes(data).begin());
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
    const rt::FileContent content = read(app, record);
    if (content.outcome == rt::FileContent::Outcome::failed) return RecordState::unreadable;
    return content.bytes.empty() ? RecordState::absent : RecordState::readable;
}

bool _initRecordStore(GameLib& app) {
    if (const auto records = unfinished(app); !records.empty() && store_all(app, records))
        forget_together(app);
    const RecordState state = record_state(app, record::system);
    const bool first_start = state == RecordState::absent;
    app.gamIniFlg = first_start;
    return state != RecordState::unreadable;
}

}  // namespace seirinki
