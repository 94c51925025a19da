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

#include "runtime/files/digest.h"
#include "runtime/files/files.h"
#include "runtime/log.h"
#include "runtime/run_async.h"
#include "state/game_system.h"

namespace seirinki {

struct RecordStore {
    struct PendingRecord {
        std::string path;
        NewRecord record;
    };

    /// What this program last read from the file of a record, and what it last wrote to it. Both
    /// are needed: if a USB stick or a network folder disappears while a record is written, the
    /// file may contain the new data although writing it seemed to fail.
    struct LastContent {
        std::vector<std::int8_t> last_read, last_written;
    };

    std::map<std::string, LastContent>
        watched_records;  ///< records that change whenever the game is played
    dev_t disk = 0;       ///< the disk with these records, or 0 if unknown
    std::atomic<bool> is_overtaken = false;
    std::optional<bool> background_result;
    std::vector<PendingRecord> pending_records;  ///< records that arrived while the disk was busy
    std::future<bool> background_write;
    /// Records that are stored together, but whose disk disappeared before all of them had replaced
    /// their old files.
    std::vector<NewRecord> interrupted_records;
    std::string
        transaction_path;  ///< path of the record `transaction`, which lists `interrupted_records`
    /// The record may still list records; `finish_interrupted_transaction` empties it.
    bool has_transaction = false;
    /// Replacing the last file isn't permitted (another user may own it).
    bool is_replacing_forbidden = false;
    std::string blocking_path;  ///< the file that keeps the game from starting

    ~RecordStore();
};

namespace {

namespace fs = std::filesystem;

constexpr int kMaxFileTries = 5;
constexpr std::string_view kRecordName = "savedata";

std::string record_path(const GameLib& app, int record) {
    return app.sys->mem_path + std::string(kRecordName) + std::to_string(record);
}
std::string backup_path(const std::string& path) { return path + ".old"; }

// The seal: a marker and the digest of all bytes before it. Records of older versions have no seal.

constexpr std::string_view kSealMarker = "\nsealed\n";
constexpr std::size_t kSealBytes = kSealMarker.size() + sizeof(rt::Digest);

void add_seal(rt::Bytes& bytes) {
    const rt::Digest digest = rt::md5(bytes);
    std::ranges::copy(rt::as_bytes(kSealMarker), std::back_inserter(bytes));
    std::ranges::copy(digest, std::back_inserter(bytes));
}

/// Whether at least half of the bytes match. That is enough, because a damaged seal doesn't mean
/// that the sealed data is damaged.
bool mostly_matches(std::span<const std::byte> found, std::span<const std::byte> expected) {
    std::size_t matching_bytes = 0;
    for (std::size_t i = 0; i < expected.size(); ++i) matching_bytes += found[i] == expected[i];
    return 2 * matching_bytes >= expected.size();
}

enum class SealState { none, broken, intact };

/// Removes the seal from the end of `bytes` and returns its state.
SealState remove_seal(rt::Bytes& bytes) {
    if (bytes.size() < kSealBytes) return SealState::none;
    const auto content = std::span(bytes).first(bytes.size() - kSealBytes);
    const auto found = std::span(bytes).last(kSealBytes);
    const bool is_whole = mostly_matches(found.subspan(kSealMarker.size()), rt::md5(content));
    if (!is_whole && !mostly_matches(found, rt::as_bytes(kSealMarker))) return SealState::none;
    bytes.resize(content.size());
    return is_whole ? SealState::intact : SealState::broken;
}

StoredRecord read_record_file(const std::string& path) {
    using Outcome = rt::FileContent::Outcome;
    rt::FileContent content = rt::read_file(path);
    for (int i = 1; i < kMaxFileTries && content.outcome == Outcome::failed; ++i)
        content = rt::read_file(path);
    if (content.outcome == Outcome::missing) return {RecordState::absent};
    if (content.outcome == Outcome::failed) return {RecordState::unreadable};
    const bool empty = content.bytes.empty();  // a record is never empty
    const SealState seal = remove_seal(content.bytes);
    StoredRecord record{
        .state = empty || seal == SealState::broken ? RecordState::damaged : RecordState::readable,
        .is_intact = seal == SealState::intact};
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
fs::path resolve_write_path(const std::string& path) {
    const fs::path target = rt::resolve_links(path);
    if (target == path) return target;
    const StoredRecord existing = read_record_file(target);
    if (existing.state == RecordState::absent || existing.state == RecordState::unreadable)
        return {};
    if (target.filename().string().starts_with(kRecordName)) return target;
    // Only records have a seal. An empty file counts as damaged, but has none.
    const bool has_broken_seal = existing.state == RecordState::damaged && !existing.data.empty();
    const bool is_record = existing.is_intact || has_broken_seal;
    return is_record ? target : fs::path(path);
}

/// Writes a record with its seal. Returns false if that fails or `target` is empty.
bool write_record_to(const fs::path& target, std::span<const std::int8_t> data) {
    if (target.empty()) return false;
    rt::Bytes bytes(data.size());
    std::ranges::copy(std::as_bytes(data), bytes.begin());
    add_seal(bytes);
    for (int i = 0; i < kMaxFileTries; ++i)
        if (rt::write_file(target, bytes)) return true;
    return false;
}

bool write_record_file(const std::string& path, std::span<const std::int8_t> data) {
    return write_record_to(resolve_write_path(path), data);
}

/// Whether a record is a save. Each record has a backup copy next to it. For a save, this is the
/// previous save, because players may want to go back to it. For any other record, the backup copy
/// has the same content as the record, so that a damaged byte doesn't cost any star stones.
bool is_save(int record) { return record >= record::first_slot && record <= record::auto_save; }

/// Keeps the old file as the backup copy of a save. If possible, creates a hard link to it, which
/// takes no extra space on the disk until the new save replaces the old one. If the disk is full,
/// the existing backup copy is kept. It is also kept if the old file may be corrupted: a file
/// without a seal only counts as intact if it is as long as the new save.
void back_up_save(const std::string& path, const StoredRecord& old, std::size_t bytes) {
    const bool has_usual_length = old.state == RecordState::readable && old.data.size() == bytes;
    if (!old.is_intact && !has_usual_length) return;
    const std::string new_backup = backup_path(path) + ".new";
    std::error_code ignored;
    fs::remove(new_backup, ignored);
    std::error_code link_error;  // not supported by most USB sticks
    fs::create_hard_link(fs::canonical(path, ignored), new_backup, link_error);
    if (!link_error || fs::copy_file(path, new_backup, ignored))
        fs::rename(new_backup, backup_path(path), ignored);
    // If both names are links to the same file, renaming does nothing, and the new name remains.
    fs::remove(new_backup, ignored);
}

/// Returns the new content of a record. If the old record was longer, its end is appended, because
/// `setRecord` only replaces as many bytes as it gets. If the longer record has no valid seal, its
/// end may be corrupted, so it is dropped.
std::vector<std::int8_t> with_old_tail(std::vector<std::int8_t> data, const StoredRecord& old) {
    if (old.is_intact && old.data.size() > data.size())
        data.insert(data.end(), old.data.begin() + static_cast<std::ptrdiff_t>(data.size()),
                    old.data.end());
    return data;
}

void update_backup(const std::string& path, const std::vector<std::int8_t>& data) {
    const StoredRecord copy = read_record_file(backup_path(path));
    if (!copy.is_intact || copy.data != data) write_record_file(backup_path(path), data);
}

/// Reads the record that a new one replaces. If bad sectors make it unreadable, its backup copy is
/// used instead, except for saves, whose backup copy is the previous save.
StoredRecord read_replaced_record(const std::string& path, int record) {
    StoredRecord old = read_record_file(path);
    if (old.state != RecordState::unreadable || is_save(record)) return old;
    StoredRecord copy = read_record_file(backup_path(path));
    return copy.is_intact ? copy : old;
}

void remember_written_data(RecordStore& store, const std::string& path,
                           const std::vector<std::int8_t>& data) {
    if (const auto entry = store.watched_records.find(path); entry != store.watched_records.end())
        entry->second.last_written = data;
}

/// Stores this data as the last known content of a record, because the disk may disappear before
/// the stored file can be read again.
void remember_stored_data(RecordStore& store, const std::string& path,
                          const std::vector<std::int8_t>& data) {
    if (const auto entry = store.watched_records.find(path); entry != store.watched_records.end())
        entry->second.last_read = data;
}

/// Notes that the disk has stored what this program last wrote to a record, if the record shows
/// this. The disk may have done so without confirming it.
void confirm_last_write(RecordStore& store, const std::string& path, const StoredRecord& current) {
    const auto entry = store.watched_records.find(path);
    if (entry == store.watched_records.end() || !current.is_intact) return;
    auto& [last_read, last_written] = entry->second;
    if (current.data == last_written) last_read = last_written;
}

/// Whether somebody else has changed a record since this program last read or stored it. Only an
/// intact record counts, because a corrupted one contains nobody's progress. Call
/// `confirm_last_write` first.
bool was_changed_elsewhere(const RecordStore& store, const std::string& path,
                           const StoredRecord& current) {
    const auto entry = store.watched_records.find(path);
    return entry != store.watched_records.end() && current.is_intact &&
           current.data != entry->second.last_read;
}

bool check_watched_records(RecordStore& store);

/// Checks whether somebody has played elsewhere. Returns whether the record may be overwritten. An
/// unreadable record may contain somebody's progress, and so may a record on a disk that has only
/// just become available.
bool check_before_replacing(RecordStore& store, const std::string& path, const StoredRecord& old) {
    if (old.state == RecordState::unreadable) return false;
    confirm_last_write(store, path, old);
    if (!was_changed_elsewhere(store, path, old)) return true;
    // If `old` is a copy, it may just be out of date. Only the record itself shows whether somebody
    // has played elsewhere. If so, this call sets `is_overtaken`.
    check_watched_records(store);
    return false;
}

/// Stores a record and updates its backup copy. Returns false if the record wasn't stored.
bool store_record(RecordStore& store, const std::string& path, const NewRecord& record) {
    const StoredRecord old = read_replaced_record(path, record.id);
    if (!check_before_replacing(store, path, old)) return false;
    const std::vector<std::int8_t> content = with_old_tail(record.data, old);
    const bool is_game_save = is_save(record.id),
               is_unchanged = old.is_intact && old.data == content;
    if (is_game_save && !is_unchanged) back_up_save(path, old, content.size());
    remember_written_data(store, path, content);
    if (!is_unchanged && !write_record_file(path, content)) return false;
    remember_stored_data(store, path, content);
    if (!is_game_save) update_backup(path, content);
    return true;
}

RecordStore& record_store(const GameLib& app) {
    if (!app.sys->records) app.sys->records = std::make_shared<RecordStore>();
    return *app.sys->records;
}

std::vector<NewRecord> unfinished_records(const StoredRecord& transaction);

/// Returns the disk that contains a file. If the file's folder is missing, for example because its
/// disk was removed, returns the disk of the nearest parent folder that exists.
dev_t disk_id(const std::string& path) {
    std::error_code ignored;
    fs::path folder = fs::absolute(path, ignored).parent_path();
    struct stat status {};
    while (stat(folder.c_str(), &status) != 0 && folder.has_relative_path())
        folder = folder.parent_path();
    return status.st_dev;
}

/// Notes which disk contains a record that has just been read. If the disk has been disconnected
/// since then, the path leads to a different one, so the last known disk is kept.
void remember_disk(RecordStore& store, const std::string& path) {
    std::error_code ignored;
    struct stat folder {};
    const bool is_known = stat(fs::absolute(path, ignored).parent_path().c_str(), &folder) == 0 &&
                          rt::file_exists(path);
    if (is_known) store.disk = folder.st_dev;
}

/// Whether the disk with all records, such as a USB stick or a network folder, has been
/// disconnected, so that only an empty folder remains in its place. Records must not be stored in
/// that folder: when the disk returns, it would hide them, and the game would take the older
/// records on the disk for those of another computer. If the folder contains records although it is
/// on a different disk, that disk has replaced the old one.
bool is_disk_missing(const RecordStore& store) {
    if (store.disk == 0 || disk_id(store.watched_records.begin()->first) == store.disk)
        return false;
    return std::ranges::none_of(store.watched_records, [](const auto& record) {
        std::error_code ignored;
        return fs::exists(fs::symlink_status(record.first, ignored));
    });
}

/// Sets `is_overtaken` if somebody has played with these records on another computer. This is also
/// the case if `transaction` lists a purchase that was begun there and isn't completely stored yet:
/// finishing it later would overwrite the records of this program. Also notes which disk contains
/// the records. Returns whether records may be stored now.
bool check_watched_records(RecordStore& store) {
    for (const auto& [path, last_content] : store.watched_records) {
        const StoredRecord current = read_record_file(path);
        confirm_last_write(store, path, current);
        if (was_changed_elsewhere(store, path, current))
            store.is_overtaken = true;
        else if (current.is_intact)
            remember_disk(store, path);
    }
    if (store.has_transaction) return !store.is_overtaken;
    const StoredRecord transaction = read_record_file(store.transaction_path);
    if (!unfinished_records(transaction).empty()) store.is_overtaken = true;
    // If the record `transaction` can't be read, only its size shows whether it may list an
    // unfinished purchase.
    std::error_code unknown;
    const bool may_be_unfinished = transaction.state == RecordState::unreadable &&
                                   fs::file_size(store.transaction_path, unknown) != 0;
    return !store.is_overtaken && !may_be_unfinished;
}

void start_watching_records(const GameLib& app) {
    RecordStore& store = record_store(app);
    store.is_overtaken = false;
    store.transaction_path = record_path(app, record::transaction);
    for (const int record : {record::system, record::auto_save, record::premium}) {
        const std::string path = record_path(app, record);
        StoredRecord last = read_replaced_record(path, record);
        if (!last.is_intact) last.data.clear();
        store.watched_records[path].last_read = std::move(last.data);
    }
    // Try again, because a network share that is waking up may only respond now.
    for (auto& [path, last_content] : store.watched_records) {
        if (StoredRecord current = read_record_file(path); current.is_intact) {
            last_content.last_read = std::move(current.data);
            remember_disk(store, path);
        }
    }
}

/// Runs `write`, unless that would overwrite progress made elsewhere.
template <class Write>
bool store_if_allowed(RecordStore& store, Write write) {
    if (!check_watched_records(store) || is_disk_missing(store)) return false;
    const bool stored = write();
    // Check again: somebody else may have stored a record during `write`, or the first check may
    // have been unable to read a record.
    check_watched_records(store);
    return stored;
}

/// Stores the records one after the other. Returns whether all of them were stored.
bool store_pending_records(RecordStore& store,
                           const std::vector<RecordStore::PendingRecord>& records) {
    return store_if_allowed(store, [&] {
        bool all_stored = true;
        for (const auto& [path, record] : records) {
            if (store.is_overtaken) return false;
            const bool is_stored = store_record(store, path, record);
            all_stored = all_stored && is_stored;
        }
        return all_stored;
    });
}

/// Waits until all pending records are stored.
void finish_writing(RecordStore& store) {
    if (store.background_write.valid()) store.background_result = store.background_write.get();
    if (!store.pending_records.empty())
        store.background_result =
            store_pending_records(store, std::exchange(store.pending_records, {}));
}

bool is_writing(const RecordStore& store) {
    return store.background_write.valid() &&
           store.background_write.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
}

/// Writes in the background, so that no frame has to wait.
void start_writing(RecordStore& store) {
    store.background_write =
        rt::run_async([&store, records = std::exchange(store.pending_records, {})] {
            return store_pending_records(store, records);
        });
}

// To store several records together, the new files are first written next to the old ones. Then the
// record `transaction` is written, which makes them valid. It contains a list of the records: first
// their count, then for each of them its record number and a 0. From then on no more disk space is
// needed. Instead of the 0, older versions stored the length and the data of each record. If
// `transaction` is empty, there is nothing to do.

fs::path staged_path(const std::string& path) {
    fs::path target = resolve_write_path(path);
    return target.empty() ? target : target += ".next";
}

/// Replaces the old file with the new one. If there is no new file, this has already happened.
bool replace_with_staged_file(RecordStore& store, const std::string& path, bool is_game_save) {
    const fs::path staged_file = staged_path(path);
    if (staged_file.empty()) return false;
    std::error_code failed;
    const fs::file_type staged_type = fs::status(staged_file, failed).type();
    if (staged_type == fs::file_type::none) return false;  // a network disk didn't respond
    const bool is_already_replaced = staged_type != fs::file_type::regular;
    if (is_already_replaced) return true;
    const StoredRecord staged_record = read_record_file(staged_file);
    // Don't use a new file whose content can't be read: the game would later mistake this record
    // for one from another computer. This check is skipped at the start of the program, when no
    // records are watched yet. There, a purchase always has to be finished.
    if (!staged_record.is_intact && store.watched_records.contains(path)) return false;
    if (is_game_save) back_up_save(path, read_record_file(path), staged_record.data.size());
    remember_written_data(store, path, staged_record.data);
    fs::rename(staged_file, resolve_write_path(path), failed);
    store.is_replacing_forbidden = failed == std::errc::operation_not_permitted;
    if (!failed && staged_record.is_intact) remember_stored_data(store, path, staged_record.data);
    return !failed;
}

/// Appends a number as four bytes, lowest byte first.
void append_number(std::vector<std::int8_t>& bytes, std::size_t number) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<std::int8_t>(number >> shift));
}

/// Returns the records that are listed in the record `transaction`, or none if it isn't valid.
std::vector<NewRecord> unfinished_records(const StoredRecord& transaction) {
    if (transaction.state != RecordState::readable) return {};
    std::span<const std::int8_t> remaining = transaction.data;
    const auto read_number = [&] {
        std::size_t number = 0;
        for (int shift = 0; shift < 32 && !remaining.empty(); shift += 8) {
            number |= static_cast<std::size_t>(static_cast<std::uint8_t>(remaining[0])) << shift;
            remaining = remaining.subspan(1);
        }
        return number;
    };
    std::vector<NewRecord> records;
    for (std::size_t records_left = read_number(); records_left > 0; --records_left) {
        if (remaining.empty()) return {};  // not written by this game
        const auto number = static_cast<int>(read_number());
        const std::size_t length = read_number();
        if (length > remaining.size()) return {};
        records.push_back(
            {number, {remaining.begin(), remaining.begin() + static_cast<std::ptrdiff_t>(length)}});
        remaining = remaining.subspan(length);
    }
    return remaining.empty() ? records : std::vector<NewRecord>();
}

/// Replaces the old files of these records with the new ones, and then updates the backup copies.
/// Returns false if a record can't be replaced; `blocking_path` is then its path.
bool finish_records(const GameLib& app, const std::vector<NewRecord>& records) {
    RecordStore& store = record_store(app);
    const bool finished = std::ranges::all_of(records, [&](const NewRecord& record) {
        const std::string path = record_path(app, record.id);
        store.blocking_path = path;
        const bool has_staged_file = record.data.empty();  // otherwise written by an older version
        return has_staged_file ? replace_with_staged_file(store, path, is_save(record.id))
                               : store_record(store, path, record);
    });
    for (const NewRecord& record : records) {
        const std::string path = record_path(app, record.id);
        if (!finished || is_save(record.id)) continue;
        if (const StoredRecord current = read_record_file(path); current.is_intact)
            update_backup(path, current.data);
    }
    return finished;
}

/// Empties the record `transaction`. Returns false if it is missing, for example because its disk
/// is missing, or if it can't be emptied.
bool clear_transaction(const GameLib& app) {
    const std::string path = record_path(app, record::transaction);
    std::error_code failed;
    if (fs::file_size(path, failed) == 0 || failed) return !failed;
    const fs::path target = resolve_write_path(path);
    // A full disk may have no room for a new file, not even for an empty one.
    if (rt::write_file(target, std::string_view())) return true;
    if (fs::is_symlink(target, failed)) return false;
    fs::resize_file(target, 0, failed);
    return !failed;
}

/// Deletes new files that no record refers to. They are left behind if the program is killed, or if
/// the disk disappears or is full during a purchase.
void delete_leftover_files(const GameLib& app) {
    for (const char* ending : {".next", ".new"}) {
        for (const fs::path& file : rt::list_files(app.sys->mem_path, ending))
            if (file.filename().string().starts_with(kRecordName)) rt::remove_file(file);
    }
}

/// Finishes a `store_atomically` that was interrupted because the disk disappeared. Call before
/// anything else is stored: otherwise the next start of the program would finish the purchase and
/// overwrite the newer records. Also call before anything is read, because until then the files
/// have the content from before the purchase.
bool finish_interrupted_transaction(const GameLib& app) {
    RecordStore& store = record_store(app);
    if (!store.has_transaction) return true;
    return store_if_allowed(store, [&] {
        if (!finish_records(app, store.interrupted_records)) return false;
        // If the record `transaction` is missing, because somebody has deleted it or restored older
        // records, write an empty one.
        const fs::path transaction_path = record_path(app, record::transaction);
        const bool is_cleared =
            clear_transaction(app) || rt::write_file(transaction_path, std::string_view());
        if (!is_cleared) return false;
        store.has_transaction = false;
        store.interrupted_records.clear();
        delete_leftover_files(app);
        return true;
    });
}

bool finish_writing(const GameLib& app) {
    finish_writing(record_store(app));
    return finish_interrupted_transaction(app);
}

/// Whether a new file is missing although the record `transaction` has just been written. If the
/// game starts on another computer at that moment, it deletes all new files that aren't listed yet.
bool is_staged_file_deleted(const GameLib& app, const std::vector<NewRecord>& records) {
    const bool is_missing = std::ranges::any_of(records, [&](const NewRecord& record) {
        const fs::path staged_file = staged_path(record_path(app, record.id));
        std::error_code ignored;
        if (staged_file.empty() ||
            fs::status(staged_file, ignored).type() != fs::file_type::not_found)
            return false;
        // The other computer may also have found the list, and moved the file into place.
        const StoredRecord current = read_record_file(record_path(app, record.id));
        const std::size_t size = std::min(current.data.size(), record.data.size());
        return !std::ranges::equal(std::span(current.data).first(size), record.data);
    });
    // If `transaction` is missing too, the disk has only been disconnected.
    return is_missing && rt::file_exists(record_path(app, record::transaction));
}

/// Writes a new record next to the old file.
bool stage_record(const GameLib& app, const NewRecord& record) {
    const std::string path = record_path(app, record.id);
    const StoredRecord old = read_replaced_record(path, record.id);
    return check_before_replacing(record_store(app), path, old) &&
           write_record_to(staged_path(path), with_old_tail(record.data, old));
}

/// Returns the content of the record `transaction` for these records.
std::vector<std::int8_t> transaction_list(const std::vector<NewRecord>& records) {
    std::vector<std::int8_t> list;
    append_number(list, records.size());
    for (const NewRecord& record : records) {
        append_number(list, static_cast<std::size_t>(record.id));
        append_number(list, 0);
    }
    return list;
}

/// Carries out `store_atomically`. Returns whether the records are stored, or will be as soon as
/// the disk is available again.
bool store_all_or_none(const GameLib& app, std::vector<NewRecord> records) {
    RecordStore& store = record_store(app);
    // Write-protected records come first. If one of them can't be replaced, no file has changed
    // yet, and nothing has to be undone.
    std::ranges::stable_partition(records, [&](const NewRecord& record) {
        return access(record_path(app, record.id).c_str(), W_OK) != 0;
    });
    const bool all_staged = std::ranges::all_of(
        records, [&](const NewRecord& record) { return stage_record(app, record); });
    const bool is_committed =
        all_staged &&
        write_record_file(record_path(app, record::transaction), transaction_list(records)) &&
        !is_staged_file_deleted(app, records);
    std::vector<NewRecord> staged_records;  // without data, which is in the staged files
    for (const NewRecord& record : records) staged_records.push_back({record.id});
    const bool finished = is_committed && finish_records(app, staged_records);
    // Once the first file has been replaced, the others have to follow as soon as possible.
    const bool is_half_replaced =
        is_committed && !finished && !store.is_replacing_forbidden &&
        !rt::file_exists(staged_path(record_path(app, records.front().id)));
    const bool is_list_cleared = !is_half_replaced && clear_transaction(app);
    // The list was only written if all new files were staged.
    store.has_transaction = all_staged && !is_list_cleared;
    if (store.has_transaction) {  // `finish_interrupted_transaction` finishes it later
        if (is_committed) store.interrupted_records = std::move(staged_records);
        return is_committed;
    }
    for (const NewRecord& record : records)
        rt::remove_file(staged_path(record_path(app, record.id)));
    return finished;
}

/// Finishes a `store_atomically` that was interrupted before this start of the program. This has to
/// happen before anybody continues playing, because later it would overwrite their progress.
bool finish_previous_transaction(const GameLib& app) {
    RecordStore& store = record_store(app);
    const std::string path = record_path(app, record::transaction);
    store.blocking_path = path;
    const StoredRecord transaction = read_record_file(path);
    std::vector<NewRecord> unfinished_list = unfinished_records(transaction);
    std::error_code unknown;
    // Bad sectors may make the list in `transaction` unreadable. But it is only filled while all
    // the new files exist, so every new file is valid.
    if (transaction.state == RecordState::unreadable && fs::file_size(path, unknown) > 0)
        for (int number = 0; number < record::transaction; ++number)
            unfinished_list.push_back({number});
    if (unknown || !finish_records(app, unfinished_list)) return false;
    store.has_transaction = !clear_transaction(app) && !unfinished_list.empty();
    store.interrupted_records.clear();
    delete_leftover_files(app);
    return true;
}

}  // namespace

RecordStore::~RecordStore() { finish_writing(*this); }

int setRecord(GameLib& app, int record, std::span<const std::int8_t> data) {
    const NewRecord new_record{record, {data.begin(), data.end()}};
    RecordStore& store = record_store(app);
    const bool stored = finish_writing(app) && store_if_allowed(store, [&] {
                            return store_record(store, record_path(app, record), new_record);
                        });
    return stored ? static_cast<int>(data.size()) : -1;
}

void store_in_background(GameLib& app, std::vector<NewRecord> records) {
    RecordStore& store = record_store(app);
    if (!finish_interrupted_transaction(app)) {
        store.background_result = false;
        return;
    }
    for (NewRecord& record : records) {
        std::erase_if(store.pending_records, [&](const RecordStore::PendingRecord& older) {
            return older.record.id == record.id;
        });
        store.pending_records.push_back({record_path(app, record.id), std::move(record)});
    }
    if (!is_writing(store)) start_writing(store);
}

std::optional<bool> poll_background_write(GameLib& app) {
    RecordStore* store = app.sys->records.get();
    if (!store || is_writing(*store)) return {};
    if (!store->pending_records.empty()) {
        start_writing(*store);
        return {};
    }
    finish_writing(*store);
    return std::exchange(store->background_result, std::nullopt);
}

bool was_played_elsewhere(const GameLib& app) { return record_store(app).is_overtaken; }

void check_played_elsewhere(const GameLib& app) {
    finish_writing(app);
    check_watched_records(record_store(app));
}

bool store_atomically(GameLib& app, const std::vector<NewRecord>& records) {
    return finish_writing(app) &&
           store_if_allowed(record_store(app), [&] { return store_all_or_none(app, records); });
}

NewRecord system_record(const GameLib& app) {
    return {record::system, {app.sys_save.begin(), app.sys_save.end()}};
}

bool store_system_record(GameLib& app) { return setRecord(app, record::system, app.sys_save) >= 0; }

bool can_store(const GameLib& app) {
    // Writes as many bytes as a save has, because a full disk still accepts an empty file.
    constexpr std::size_t kSaveBytes = 32'000;
    const fs::path test_file = staged_path(record_path(app, record::system));
    return !test_file.empty() && rt::write_file(test_file, std::string(kSaveBytes, ' ')) &&
           rt::remove_file(test_file);
}

StoredRecord read_record(const GameLib& app, int record, RecordCopy copy) {
    const bool finished = finish_writing(app) || record_store(app).interrupted_records.empty();
    const std::string path = record_path(app, record);
    // A purchase has changed this record, but the new file hasn't replaced the old one yet.
    std::error_code unknown;
    if (!finished && fs::status(staged_path(path), unknown).type() != fs::file_type::not_found)
        return {RecordState::unreadable};
    StoredRecord stored = read_record_file(copy == RecordCopy::current ? path : backup_path(path));
    // The contents of a missing disk are unknown.
    if (stored.state == RecordState::absent && is_disk_missing(record_store(app)))
        stored.state = RecordState::unreadable;
    return stored;
}

namespace {

/// Returns the last known content of a record that can't be read now. If the record were treated as
/// missing, a new one would soon overwrite it.
StoredRecord last_known_record(const GameLib& app, int record) {
    const RecordStore& store = record_store(app);
    const auto entry = store.watched_records.find(record_path(app, record));
    if (entry == store.watched_records.end() || entry->second.last_read.empty())
        return {RecordState::unreadable};
    return {RecordState::readable, true, entry->second.last_read};
}

/// Returns the backup copy of a record that isn't intact, or the record itself if the copy is no
/// better.
StoredRecord backup_or_record(const GameLib& app, int record, StoredRecord stored) {
    StoredRecord copy = read_record(app, record, RecordCopy::previous);
    // Records of older versions have no seal, but then their backup copies have none either.
    const bool is_older_version = !copy.is_intact && (stored.state == RecordState::readable ||
                                                      stored.state == RecordState::unreadable);
    if (is_older_version || copy.state != RecordState::readable) return stored;
    rt::log_once("record " + std::to_string(record) +
                 " is damaged; its backup copy is used instead");
    return copy;
}

}  // namespace

int getRecord(const GameLib& app, int record, std::span<std::int8_t> data) {
    StoredRecord stored = read_record(app, record);
    bool can_use_backup = true;
    if (stored.state == RecordState::unreadable) {
        // Until an interrupted purchase is finished, all copies have the content from before it.
        const bool is_purchase_interrupted = !record_store(app).interrupted_records.empty();
        if (!is_purchase_interrupted) stored = last_known_record(app, record);
        can_use_backup = !is_purchase_interrupted && !is_save(record);
    }
    if (!stored.is_intact && can_use_backup)
        stored = backup_or_record(app, record, std::move(stored));
    if (stored.state == RecordState::absent || stored.state == RecordState::unreadable) return -1;
    const std::size_t count = std::min(stored.data.size(), data.size());
    std::copy_n(stored.data.begin(), count, data.begin());
    return static_cast<int>(count);
}

std::vector<std::int8_t> to_bytes(std::span<const std::int16_t> shorts) {
    std::vector<std::int8_t> bytes;
    bytes.reserve(shorts.size() * 2);
    for (const int value : shorts) {
        bytes.push_back(static_cast<std::int8_t>(value));
        bytes.push_back(static_cast<std::int8_t>(value >> 8));
    }
    return bytes;
}

int data_idx_save_short(GameLib& app, int record, std::span<const std::int16_t> shorts) {
    return setRecord(app, record, to_bytes(shorts));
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
    RecordStore& store = record_store(app);
    store.watched_records.clear();
    store.disk = 0;
    if (!finish_previous_transaction(app)) return false;
    start_watching_records(app);
    const StoredRecord copy = read_record(app, record::system, RecordCopy::previous);
    RecordState system = read_record(app, record::system).state;
    store.blocking_path = record_path(app, record::system);
    if (copy.is_intact || system == RecordState::absent) {  // the copy is used instead
        store.blocking_path = backup_path(store.blocking_path);
        system = copy.state;
    }
    const bool unreadable = system == RecordState::unreadable;
    std::array<std::int8_t, 1> first_byte{};  // enough to find out whether there is a record
    app.gamIniFlg = !unreadable && getRecord(app, record::system, first_byte) <= 0;
    return !unreadable;
}

std::string blocking_record_path(const GameLib& app) { return record_store(app).blocking_path; }

}  // namespace seirinki
