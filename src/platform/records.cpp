#include "platform/records.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <future>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "runtime/beside.h"
#include "runtime/files/digest.h"
#include "runtime/files/files.h"
#include "runtime/log.h"
#include "state/game_system.h"

namespace seirinki {

struct RecordWork {
    struct Waiting {
        std::string path;
        NewRecord record;
    };

    /// What this program last read from the file of a record, and what it last wrote to it. Both
    /// are needed: if a USB stick or a network folder disappears while a record is written, the
    /// file may contain the new data although writing it seemed to fail.
    struct Ours {
        std::vector<std::int8_t> found, sent;
    };

    std::map<std::string, Ours> watched;  ///< records that change whenever the game is played
    dev_t disk = 0;                       ///< the disk with these records, or 0 if unknown
    std::atomic<bool> overtaken = false;
    std::optional<bool> stored;
    std::vector<Waiting> waiting;  ///< records that arrived while the disk was busy
    std::future<bool> writing;
    /// Records that are stored together, but whose disk disappeared before all of them had replaced
    /// their old files.
    std::vector<NewRecord> begun;
    std::string together;    ///< path of the record `together`, which lists `begun`
    bool named = false;      ///< `together` may still list records; `finish_begun` empties it
    bool forbidden = false;  ///< replacing the last file isn't permitted (another user may own it)
    std::string in_the_way;  ///< the file that keeps the game from starting

    ~RecordWork();
};

namespace {

namespace fs = std::filesystem;

constexpr int kTries = 5;
constexpr std::string_view kRecordName = "savedata";

std::string path_of(const GameLib& app, int record) {
    return app.sys->mem_path + std::string(kRecordName) + std::to_string(record);
}
std::string previous(const std::string& path) { return path + ".old"; }

// The seal: a marker and the digest of all bytes before it. Records of older versions have no seal.

constexpr std::string_view kSealMark = "\nsealed\n";
constexpr std::size_t kSealBytes = kSealMark.size() + sizeof(rt::Digest);

void seal(rt::Bytes& bytes) {
    const rt::Digest digest = rt::md5(bytes);
    std::ranges::copy(rt::as_bytes(kSealMark), std::back_inserter(bytes));
    std::ranges::copy(digest, std::back_inserter(bytes));
}

/// Whether at least half of the bytes match. That is enough, because a damaged seal doesn't mean
/// that the sealed data is damaged.
bool agrees(std::span<const std::byte> found, std::span<const std::byte> expected) {
    std::size_t same = 0;
    for (std::size_t i = 0; i < expected.size(); ++i) same += found[i] == expected[i];
    return 2 * same >= expected.size();
}

enum class Seal { none, broken, whole };

/// Removes the seal from the end of `bytes` and returns its state.
Seal unseal(rt::Bytes& bytes) {
    if (bytes.size() < kSealBytes) return Seal::none;
    const auto content = std::span(bytes).first(bytes.size() - kSealBytes);
    const auto found = std::span(bytes).last(kSealBytes);
    const bool whole = agrees(found.subspan(kSealMark.size()), rt::md5(content));
    if (!whole && !agrees(found, rt::as_bytes(kSealMark))) return Seal::none;
    bytes.resize(content.size());
    return whole ? Seal::whole : Seal::broken;
}

StoredRecord read(const std::string& path) {
    using Outcome = rt::FileContent::Outcome;
    rt::FileContent content = rt::read_file(path);
    for (int i = 1; i < kTries && content.outcome == Outcome::failed; ++i)
        content = rt::read_file(path);
    if (content.outcome == Outcome::missing) return {RecordState::absent};
    if (content.outcome == Outcome::failed) return {RecordState::unreadable};
    const bool empty = content.bytes.empty();  // a record is never empty
    const Seal seal = unseal(content.bytes);
    StoredRecord record{
        .state = empty || seal == Seal::broken ? RecordState::damaged : RecordState::readable,
        .sealed = seal == Seal::whole};
    record.data.resize(content.bytes.size());
    std::ranges::copy(content.bytes, std::as_writable_bytes(std::span(record.data)).begin());
    return record;
}

/// Returns the path to which a record is written. If the file is a symbolic link to another record,
/// the player has probably set up this link, so it is kept and its target is written. A link to any
/// other file may have come with saves from another person, so the record replaces the link.
/// Returns an empty path if the link's target is missing or can't be read. Its disk may only be
/// missing for now. Also, a link from another person could point to a new file in a folder whose
/// files are run automatically, and the record must not be written there.
fs::path place_of(const std::string& path) {
    const fs::path place = rt::behind_links(path);
    if (place == path) return place;
    const StoredRecord there = read(place);
    if (there.state == RecordState::absent || there.state == RecordState::unreadable) return {};
    if (place.filename().string().starts_with(kRecordName)) return place;
    const bool damaged = there.state == RecordState::damaged && !there.data.empty();
    return there.sealed || damaged ? place : fs::path(path);
}

bool write_at(const fs::path& place, std::span<const std::int8_t> data) {
    rt::Bytes bytes(data.size());
    std::ranges::copy(std::as_bytes(data), bytes.begin());
    seal(bytes);
    for (int i = 0; i < kTries && !place.empty(); ++i)
        if (rt::write_file(place, bytes)) return true;
    return false;
}

bool write(const std::string& path, std::span<const std::int8_t> data) {
    return write_at(place_of(path), data);
}

/// Whether a record is a save. Each record has a backup copy next to it. For a save, this is the
/// previous save, because players may want to go back to it. For any other record, the backup copy
/// has the same content as the record, so that a damaged byte doesn't cost any star stones.
bool is_game(int record) { return record >= record::first_slot && record <= record::auto_save; }

/// Keeps the old file as the backup copy of a save. If possible, creates a hard link to it, which
/// takes no extra space on the disk until the new save replaces the old one. If the disk is full,
/// the existing backup copy is kept. It is also kept if the old file may be corrupted: a file
/// without a seal only counts as intact if it is as long as the new save.
void keep_previous(const std::string& path, const StoredRecord& old, std::size_t bytes) {
    if (!old.sealed && (old.state != RecordState::readable || old.data.size() != bytes)) return;
    const std::string fresh = previous(path) + ".new";
    std::error_code ignored;
    fs::remove(fresh, ignored);
    std::error_code no_links;  // not supported by most USB sticks
    fs::create_hard_link(fs::canonical(path, ignored), fresh, no_links);
    if (!no_links || fs::copy_file(path, fresh, ignored))
        fs::rename(fresh, previous(path), ignored);
    // If both names are links to the same file, renaming does nothing, and the new name remains.
    fs::remove(fresh, ignored);
}

/// Returns the new content of a record. If the old record was longer, its end is appended, because
/// `setRecord` only replaces as many bytes as it gets. If the longer record has no valid seal, its
/// end may be corrupted, so it is dropped.
std::vector<std::int8_t> with_tail(std::vector<std::int8_t> data, const StoredRecord& old) {
    if (old.sealed && old.data.size() > data.size())
        data.insert(data.end(), old.data.begin() + static_cast<std::ptrdiff_t>(data.size()),
                    old.data.end());
    return data;
}

void copy_beside(const std::string& path, const std::vector<std::int8_t>& data) {
    const StoredRecord copy = read(previous(path));
    if (!copy.sealed || copy.data != data) write(previous(path), data);
}

/// Reads the record that a new one replaces. If bad sectors make it unreadable, its backup copy is
/// used instead, except for saves, whose backup copy is the previous save.
StoredRecord read_old(const std::string& path, int record) {
    StoredRecord old = read(path);
    if (old.state != RecordState::unreadable || is_game(record)) return old;
    StoredRecord copy = read(previous(path));
    return copy.sealed ? copy : old;
}

void note_sent(RecordWork& work, const std::string& path, const std::vector<std::int8_t>& data) {
    if (const auto ours = work.watched.find(path); ours != work.watched.end())
        ours->second.sent = data;
}

/// Stores this data as the last known content of a record, because the disk may disappear before
/// the stored file can be read again.
void note_ours(RecordWork& work, const std::string& path, const std::vector<std::int8_t>& data) {
    if (const auto ours = work.watched.find(path); ours != work.watched.end())
        ours->second.found = data;
}

/// Whether somebody else has changed a record since this program last read or stored it. Only an
/// intact record counts, because a corrupted one contains nobody's progress. If the record turns
/// out to be what this program has sent last, also notes that the disk has stored it.
bool is_others(RecordWork& work, const std::string& path, const StoredRecord& now) {
    const auto ours = work.watched.find(path);
    if (ours == work.watched.end() || !now.sealed) return false;
    auto& [found, sent] = ours->second;
    if (now.data == sent) found = sent;  // the disk has stored it without confirming it
    return now.data != found;
}

bool look_at_records(RecordWork& work);

/// Whether a record may be overwritten. An unreadable record may contain somebody's progress, and
/// so may a record on a disk that has only just become available.
bool may_replace(RecordWork& work, const std::string& path, const StoredRecord& old) {
    if (old.state == RecordState::unreadable) return false;
    if (!is_others(work, path, old)) return true;
    // If `old` is a copy, it may just be out of date. Only the record itself shows whether somebody
    // has played elsewhere.
    look_at_records(work);
    return false;
}

bool store(RecordWork& work, const std::string& path, const NewRecord& record) {
    const StoredRecord old = read_old(path, record.number);
    if (!may_replace(work, path, old)) return false;
    const std::vector<std::int8_t> all = with_tail(record.data, old);
    const bool game = is_game(record.number), there = old.sealed && old.data == all;
    if (game && !there) keep_previous(path, old, all.size());
    note_sent(work, path, all);
    if (!there && !write(path, all)) return false;
    note_ours(work, path, all);
    if (!game) copy_beside(path, all);
    return true;
}

RecordWork& work_of_records(const GameLib& app) {
    if (!app.sys->records) app.sys->records = std::make_shared<RecordWork>();
    return *app.sys->records;
}

std::vector<NewRecord> unfinished(const StoredRecord& together);

/// Returns the disk that contains a file. If the file's folder is missing, for example because its
/// disk was removed, returns the disk of the nearest parent folder that exists.
dev_t disk_of(const std::string& path) {
    std::error_code ignored;
    fs::path folder = fs::absolute(path, ignored).parent_path();
    struct stat facts {};
    while (stat(folder.c_str(), &facts) != 0 && folder.has_relative_path())
        folder = folder.parent_path();
    return facts.st_dev;
}

/// Whether the disk with all records, such as a USB stick or a network folder, has been
/// disconnected, so that only an empty folder remains in its place. Records must not be stored in
/// that folder: when the disk returns, it would hide them, and the game would take the older
/// records on the disk for those of another computer. If the folder contains records although it is
/// on a different disk, that disk has replaced the old one.
bool is_away(const RecordWork& work) {
    if (work.disk == 0 || disk_of(work.watched.begin()->first) == work.disk) return false;
    return std::ranges::none_of(work.watched, [](const auto& record) {
        std::error_code ignored;
        return fs::exists(fs::symlink_status(record.first, ignored));
    });
}

/// Sets `overtaken` if somebody has played with these records on another computer. This is also the
/// case if `together` lists a purchase that was begun there and isn't completely stored yet:
/// finishing it later would overwrite the records of this program. Also notes which disk contains
/// the records. Returns whether records may be stored now.
bool look_at_records(RecordWork& work) {
    for (const auto& [path, ours] : work.watched) {
        const StoredRecord now = read(path);
        if (is_others(work, path, now))
            work.overtaken = true;
        else if (now.sealed)
            work.disk = disk_of(path);
    }
    if (work.named) return !work.overtaken;
    const StoredRecord together = read(work.together);
    if (!unfinished(together).empty()) work.overtaken = true;
    // If the record `together` can't be read, only its size shows whether it may list an unfinished
    // purchase.
    std::error_code unknown;
    const bool may_list =
        together.state == RecordState::unreadable && fs::file_size(work.together, unknown) != 0;
    return !work.overtaken && !may_list;
}

void begin_to_watch(const GameLib& app) {
    RecordWork& work = work_of_records(app);
    work.overtaken = false;
    work.together = path_of(app, record::together);
    for (const int record : {record::system, record::auto_save, record::premium}) {
        const std::string path = path_of(app, record);
        StoredRecord last = read_old(path, record);
        if (!last.sealed) last.data.clear();
        work.watched[path].found = std::move(last.data);
    }
    // Try again, because a network share that is waking up may only respond now.
    for (auto& [path, ours] : work.watched) {
        if (StoredRecord now = read(path); now.sealed) {
            ours.found = std::move(now.data);
            work.disk = disk_of(path);
        }
    }
}

/// Runs `write`, unless that would overwrite progress made elsewhere.
template <class Write>
bool store_ours(RecordWork& work, Write write) {
    if (!look_at_records(work) || is_away(work)) return false;
    const bool stored = write();
    // Check again: somebody else may have stored a record during `write`, or the first check may
    // have been unable to read a record.
    look_at_records(work);
    return stored;
}

bool store_waiting(RecordWork& work, const std::vector<RecordWork::Waiting>& records) {
    return store_ours(work, [&] {
        bool all = true;
        for (const auto& [path, record] : records)
            all = !work.overtaken && store(work, path, record) && all;
        return all;
    });
}

void finish_writing(RecordWork& work) {
    if (work.writing.valid()) work.stored = work.writing.get();
    if (!work.waiting.empty()) work.stored = store_waiting(work, std::exchange(work.waiting, {}));
}

bool still_writes(const RecordWork& work) {
    return work.writing.valid() &&
           work.writing.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

/// Writes in the background, so that no frame has to wait.
void begin_to_write(RecordWork& work) {
    work.writing = rt::beside([&work, records = std::exchange(work.waiting, {})] {
        return store_waiting(work, records);
    });
}

// To store several records together, the new files are first written next to the old ones. Then the
// record `together` is written, which makes them valid. It contains a list of the records: first
// their count, then for each of them its record number and a 0. From then on no more disk space is
// needed. Instead of the 0, older versions stored the length and the data of each record. If
// `together` is empty, there is nothing to do.

fs::path ready(const std::string& path) {
    fs::path place = place_of(path);
    return place.empty() ? place : place += ".next";
}

/// Replaces the old file with the new one. If there is no new file, this has already happened.
bool take_place(RecordWork& work, const std::string& path, bool game) {
    const fs::path fresh = ready(path);
    std::error_code failed;
    const fs::file_type lies_there = fs::status(fresh, failed).type();
    if (lies_there == fs::file_type::none) return false;  // a network disk didn't respond
    if (lies_there != fs::file_type::regular) return !fresh.empty();
    const StoredRecord next = read(fresh);
    // Don't use a new file whose content can't be read: the game would later mistake this record
    // for one from another computer. This check is skipped at the start of the program, when no
    // records are watched yet. There, a purchase always has to be finished.
    if (!next.sealed && work.watched.contains(path)) return false;
    if (game) keep_previous(path, read(path), next.data.size());
    note_sent(work, path, next.data);
    fs::rename(fresh, place_of(path), failed);
    work.forbidden = failed == std::errc::operation_not_permitted;
    if (!failed && next.sealed) note_ours(work, path, next.data);
    return !failed;
}

void put(std::vector<std::int8_t>& bytes, std::size_t number) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<std::int8_t>(number >> shift));
}

std::vector<NewRecord> unfinished(const StoredRecord& together) {
    if (together.state != RecordState::readable) return {};
    std::span<const std::int8_t> rest = together.data;
    const auto take = [&] {
        std::size_t number = 0;
        for (int shift = 0; shift < 32 && !rest.empty(); shift += 8, rest = rest.subspan(1))
            number |= static_cast<std::size_t>(static_cast<std::uint8_t>(rest[0])) << shift;
        return number;
    };
    std::vector<NewRecord> records;
    for (std::size_t left = take(); left > 0; --left) {
        if (rest.empty()) return {};  // not written by this game
        const auto number = static_cast<int>(take());
        const std::size_t length = take();
        if (length > rest.size()) return {};
        records.push_back(
            {number, {rest.begin(), rest.begin() + static_cast<std::ptrdiff_t>(length)}});
        rest = rest.subspan(length);
    }
    return rest.empty() ? records : std::vector<NewRecord>();
}

bool finish(const GameLib& app, const std::vector<NewRecord>& records) {
    RecordWork& work = work_of_records(app);
    const bool finished = std::ranges::all_of(records, [&](const NewRecord& record) {
        const std::string path = work.in_the_way = path_of(app, record.number);
        return record.data.empty() ? take_place(work, path, is_game(record.number))
                                   : store(work, path, record);
    });
    for (const NewRecord& record : records) {
        const std::string path = path_of(app, record.number);
        if (!finished || is_game(record.number)) continue;
        if (const StoredRecord now = read(path); now.sealed) copy_beside(path, now.data);
    }
    return finished;
}

/// Empties the record `together`. Returns false if it is missing, for example because its disk is
/// missing, or if it can't be emptied.
bool forget_together(const GameLib& app) {
    const std::string path = path_of(app, record::together);
    std::error_code failed;
    if (fs::file_size(path, failed) == 0 || failed) return !failed;
    const fs::path place = place_of(path);
    // A full disk may have no room for a new file, not even for an empty one.
    if (rt::write_file(place, std::string_view())) return true;
    if (fs::is_symlink(place, failed)) return false;
    fs::resize_file(place, 0, failed);
    return !failed;
}

/// Deletes new files that no record refers to. They are left behind if the program is killed, or if
/// the disk disappears or is full during a purchase.
void clear_leftovers(const GameLib& app) {
    for (const char* ending : {".next", ".new"}) {
        for (const fs::path& file : rt::list_files(app.sys->mem_path, ending))
            if (file.filename().string().starts_with(kRecordName)) rt::remove_file(file);
    }
}

/// Finishes a `store_together` that was interrupted because the disk disappeared. Call before
/// anything else is stored: otherwise the next start of the program would finish the purchase and
/// overwrite the newer records. Also call before anything is read, because until then the files
/// have the content from before the purchase.
bool finish_begun(const GameLib& app) {
    RecordWork& work = work_of_records(app);
    if (!work.named) return true;
    return store_ours(work, [&] {
        // If the record `together` is missing, because somebody has deleted it or restored older
        // records, write an empty one.
        const fs::path together = path_of(app, record::together);
        work.named = !finish(app, work.begun) ||
                     (!forget_together(app) && !rt::write_file(together, std::string_view()));
        if (work.named) return false;
        work.begun.clear();
        clear_leftovers(app);
        return true;
    });
}

bool finish_writing(const GameLib& app) {
    finish_writing(work_of_records(app));
    return finish_begun(app);
}

bool store_all_or_none(const GameLib& app, std::vector<NewRecord> records) {
    RecordWork& work = work_of_records(app);
    // Write-protected records come first. If one of them can't be replaced, no file has changed
    // yet, and nothing has to be undone.
    std::ranges::stable_partition(records, [&](const NewRecord& record) {
        return access(path_of(app, record.number).c_str(), W_OK) != 0;
    });
    std::vector<std::int8_t> all;
    std::vector<NewRecord> lie_ready;
    put(all, records.size());
    const bool stored = std::ranges::all_of(records, [&](const NewRecord& record) {
        const std::string path = path_of(app, record.number);
        const StoredRecord old = read_old(path, record.number);
        put(all, static_cast<std::size_t>(record.number));
        put(all, 0);
        lie_ready.push_back({record.number});
        return may_replace(work, path, old) && write_at(ready(path), with_tail(record.data, old));
    });
    const bool counts = stored && write(path_of(app, record::together), all);
    const bool finished = counts && finish(app, lie_ready);
    // Once the first file has been replaced, the others have to follow as soon as possible.
    const bool half = counts && !finished && !work.forbidden &&
                      !rt::file_exists(ready(path_of(app, records.front().number)));
    work.named = half || (!forget_together(app) && stored);
    if (work.named) {
        if (counts) work.begun = std::move(lie_ready);
        return counts;
    }
    for (const NewRecord& record : records) rt::remove_file(ready(path_of(app, record.number)));
    return finished;
}

/// Finishes a `store_together` that was interrupted before this start of the program. This has to
/// happen before anybody continues playing, because later it would overwrite their progress.
bool finish_left(const GameLib& app) {
    RecordWork& work = work_of_records(app);
    const std::string path = work.in_the_way = path_of(app, record::together);
    const StoredRecord together = read(path);
    std::vector<NewRecord> begun = unfinished(together);
    std::error_code unknown;
    // Bad sectors may make the list in `together` unreadable. But it is only filled while all the
    // new files exist, so every new file is valid.
    if (together.state == RecordState::unreadable && fs::file_size(path, unknown) > 0)
        for (int number = 0; number < record::together; ++number) begun.push_back({number});
    if (unknown || !finish(app, begun)) return false;
    work.named = !forget_together(app) && !begun.empty();
    work.begun.clear();
    clear_leftovers(app);
    return true;
}

}  // namespace

RecordWork::~RecordWork() { finish_writing(*this); }

int setRecord(GameLib& app, int record, std::span<const std::int8_t> data) {
    const NewRecord fresh{record, {data.begin(), data.end()}};
    RecordWork& work = work_of_records(app);
    const bool stored = finish_writing(app) &&
                        store_ours(work, [&] { return store(work, path_of(app, record), fresh); });
    return stored ? static_cast<int>(data.size()) : -1;
}

void store_meanwhile(GameLib& app, std::vector<NewRecord> records) {
    RecordWork& work = work_of_records(app);
    if (!finish_begun(app)) {
        work.stored = false;
        return;
    }
    for (NewRecord& record : records) {
        std::erase_if(work.waiting, [&](const RecordWork::Waiting& older) {
            return older.record.number == record.number;
        });
        work.waiting.push_back({path_of(app, record.number), std::move(record)});
    }
    if (!still_writes(work)) begin_to_write(work);
}

std::optional<bool> stored_meanwhile(GameLib& app) {
    RecordWork* work = app.sys->records.get();
    if (!work || still_writes(*work)) return {};
    if (!work->waiting.empty()) {
        begin_to_write(*work);
        return {};
    }
    finish_writing(*work);
    return std::exchange(work->stored, std::nullopt);
}

bool played_elsewhere(const GameLib& app) { return work_of_records(app).overtaken; }

void look_for_play_elsewhere(const GameLib& app) {
    finish_writing(app);
    look_at_records(work_of_records(app));
}

bool store_together(GameLib& app, const std::vector<NewRecord>& records) {
    return finish_writing(app) &&
           store_ours(work_of_records(app), [&] { return store_all_or_none(app, records); });
}

bool store_system_record(GameLib& app) { return setRecord(app, record::system, app.sys_save) >= 0; }

bool can_store(const GameLib& app) {
    // Writes as many bytes as a save has, because a full disk still accepts an empty file.
    constexpr std::size_t kGame = 32'000;
    const fs::path trial = ready(path_of(app, record::system));
    return !trial.empty() && rt::write_file(trial, std::string(kGame, ' ')) &&
           rt::remove_file(trial);
}

StoredRecord read_record(const GameLib& app, int record, Copy copy) {
    const bool finished = finish_writing(app) || work_of_records(app).begun.empty();
    const std::string path = path_of(app, record);
    // A purchase has changed this record, but the new file hasn't replaced the old one yet.
    std::error_code unknown;
    if (!finished && fs::status(ready(path), unknown).type() != fs::file_type::not_found)
        return {RecordState::unreadable};
    StoredRecord stored = read(copy == Copy::last ? path : previous(path));
    // The contents of a missing disk are unknown.
    if (stored.state == RecordState::absent && is_away(work_of_records(app)))
        stored.state = RecordState::unreadable;
    return stored;
}

int getRecord(const GameLib& app, int record, std::span<std::int8_t> data) {
    StoredRecord stored = read_record(app, record);
    bool unreadable = stored.state == RecordState::unreadable;
    if (const RecordWork& work = work_of_records(app); unreadable && work.begun.empty()) {
        // Uses the last known content. If the record were treated as missing, a new one would soon
        // overwrite it.
        const auto ours = work.watched.find(path_of(app, record));
        if (ours != work.watched.end() && !ours->second.found.empty())
            stored = {RecordState::readable, true, ours->second.found};
        unreadable = is_game(record);
    }
    if (!stored.sealed && !unreadable) {
        // Records of older versions have no seal, but then their backup copies have none either.
        StoredRecord copy = read_record(app, record, Copy::previous);
        const bool older = !copy.sealed && (stored.state == RecordState::readable ||
                                            stored.state == RecordState::unreadable);
        if (!older && copy.state == RecordState::readable) {
            rt::log_once("record " + std::to_string(record) +
                         " is damaged; its backup copy is used instead");
            stored = std::move(copy);
        }
    }
    if (stored.state == RecordState::absent || stored.state == RecordState::unreadable) return -1;
    const std::size_t count = std::min(stored.data.size(), data.size());
    std::copy_n(stored.data.begin(), count, data.begin());
    return static_cast<int>(count);
}

std::vector<std::int8_t> bytes_of(std::span<const std::int16_t> shorts) {
    std::vector<std::int8_t> bytes;
    bytes.reserve(shorts.size() * 2);
    for (const int value : shorts) {
        bytes.push_back(static_cast<std::int8_t>(value));
        bytes.push_back(static_cast<std::int8_t>(value >> 8));
    }
    return bytes;
}

int data_idx_save_short(GameLib& app, int record, std::span<const std::int16_t> shorts) {
    return setRecord(app, record, bytes_of(shorts));
}

int data_idx_load_short(const GameLib& app, int record, std::span<std::int16_t> shorts) {
    std::vector<std::int8_t> bytes(shorts.size() * 2);
    const int count = std::max(0, getRecord(app, record, bytes)) / 2;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i)
        shorts[i] = static_cast<std::int16_t>((bytes[2 * i] & 0xFF) | bytes[2 * i + 1] * 256);
    return count;
}

bool _initRecordStore(GameLib& app) {
    finish_writing(app);
    // The program reads all records again, so forget their last known content. If their disk is
    // missing now, its records count as those of another computer when the disk returns, and they
    // are not overwritten.
    RecordWork& work = work_of_records(app);
    work.watched.clear();
    work.disk = 0;
    if (!finish_left(app)) return false;
    begin_to_watch(app);
    const StoredRecord copy = read_record(app, record::system, Copy::previous);
    RecordState system = read_record(app, record::system).state;
    work.in_the_way = path_of(app, record::system);
    if (copy.sealed || system == RecordState::absent) {  // the copy is used instead
        work.in_the_way = previous(work.in_the_way);
        system = copy.state;
    }
    const bool unreadable = system == RecordState::unreadable;
    std::array<std::int8_t, 1> first{};
    app.gamIniFlg = !unreadable && getRecord(app, record::system, first) <= 0;
    return !unreadable;
}

std::string record_in_the_way(const GameLib& app) { return work_of_records(app).in_the_way; }

}  // namespace seirinki
