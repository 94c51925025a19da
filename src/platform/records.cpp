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

    /// A record that changes whenever the game is played, which shows whether somebody has played
    /// on another computer.
    struct WatchedRecord {
        /// The content that this program last read from the file, or has stored there.
        std::vector<std::int8_t> known_content{};
        /// The content that this program last tried to store. If a USB stick or a network folder
        /// disappears while a record is written, the file may have this content although writing it
        /// seemed to fail.
        std::vector<std::int8_t> attempted_content{};
    };

    /// A record of an unfinished transaction. Its new content is in a staged file, unless an older
    /// version has begun the transaction.
    struct UnfinishedRecord {
        int id;
        std::optional<std::vector<std::int8_t>> content_of_older_version{};
    };

    std::map<std::string, WatchedRecord> watched_records;  ///< by path
    dev_t disk = 0;  ///< the disk with the records, or 0 if unknown
    std::atomic<bool> was_played_elsewhere = false;

    std::vector<PendingRecord> pending_records;  ///< records that arrived while the disk was busy
    std::future<bool> background_write;
    std::optional<bool> background_result;

    std::string transaction_path;  ///< path of the record `transaction`
    /// The transaction that this program has begun, but not finished because its disk disappeared.
    /// If it has no records, only the record `transaction` still has to be emptied.
    std::optional<std::vector<UnfinishedRecord>> interrupted_transaction;

    std::string blocking_path;  ///< the file that keeps the game from starting

    ~RecordStore();
};

namespace {

namespace fs = std::filesystem;

constexpr int kMaxFileTries = 5;
constexpr std::string_view kRecordName = "savedata";

RecordStore& record_store(const GameLib& app) {
    if (!app.sys->records) app.sys->records = std::make_shared<RecordStore>();
    return *app.sys->records;
}

std::string record_path(const GameLib& app, int record) {
    return app.sys->mem_path + std::string(kRecordName) + std::to_string(record);
}
std::string backup_path(const std::string& path) { return path + ".old"; }
bool has_record_name(const fs::path& file) {
    return file.filename().string().starts_with(kRecordName);
}

/// Whether a record is a save. Each record has a backup copy next to it. For a save, this is the
/// previous save, because players may want to go back to it. For any other record, the backup copy
/// has the same content as the record, so that a damaged byte doesn't cost any star stones.
bool is_save(int record) { return record >= record::first_slot && record <= record::auto_save; }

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

/// Removes the seal from the end of a file's content. Returns the state of the record.
RecordState remove_seal(rt::Bytes& bytes) {
    if (bytes.empty()) return RecordState::damaged;  // a record is never empty
    if (bytes.size() < kSealBytes) return RecordState::unsealed;
    const auto content = std::span(bytes).first(bytes.size() - kSealBytes);
    const auto seal = std::span(bytes).last(kSealBytes);
    const bool has_marker =
        mostly_matches(seal.first(kSealMarker.size()), rt::as_bytes(kSealMarker));
    const bool has_valid_digest =
        mostly_matches(seal.subspan(kSealMarker.size()), rt::md5(content));
    if (!has_marker && !has_valid_digest) return RecordState::unsealed;
    bytes.resize(content.size());
    return has_valid_digest ? RecordState::intact : RecordState::damaged;
}

StoredRecord read_record_file(const std::string& path) {
    using Outcome = rt::FileContent::Outcome;
    rt::FileContent file = rt::read_file(path);
    for (int i = 1; i < kMaxFileTries && file.outcome == Outcome::failed; ++i)
        file = rt::read_file(path);
    if (file.outcome == Outcome::missing) return {RecordState::absent};
    if (file.outcome == Outcome::failed) return {RecordState::unreadable};
    StoredRecord record{remove_seal(file.bytes)};
    record.data.resize(file.bytes.size());
    std::ranges::copy(file.bytes, std::as_writable_bytes(std::span(record.data)).begin());
    return record;
}

/// Reads a record. If bad sectors make it unreadable, its backup copy is used instead, except for
/// saves, whose backup copy is the previous save.
StoredRecord read_record_or_backup(const std::string& path, int record) {
    StoredRecord stored = read_record_file(path);
    if (stored.state != RecordState::unreadable || is_save(record)) return stored;
    StoredRecord copy = read_record_file(backup_path(path));
    return copy.is_intact() ? copy : stored;
}

/// Returns the path to which a record is written. If its file is a symbolic link, this is either
/// the link's target or the link, which the record then replaces. Returns an empty path if the
/// record can't be written now.
fs::path resolve_write_path(const std::string& path) {
    const fs::path target = rt::resolve_links(path);
    if (target == path) return target;
    const StoredRecord existing = read_record_file(target);
    // The target's disk may only be missing for now. Also, a link from another person could point
    // to a new file in a folder whose files are run automatically.
    if (existing.state == RecordState::absent || existing.state == RecordState::unreadable)
        return {};
    // Only records have a seal. An empty file counts as damaged, but has none.
    const bool has_seal =
        existing.is_intact() || (existing.state == RecordState::damaged && !existing.data.empty());
    // The player has probably set up a link to another record, so the link is kept. A link to any
    // other file may have come with saves from another person, so that file must not change.
    const bool is_record = has_record_name(target) || has_seal;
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

/// Keeps the old file as the backup copy of a save. If possible, creates a hard link to it, which
/// takes no extra space on the disk until the new save replaces the old one. If the disk is full,
/// the existing backup copy is kept. It is also kept if the old file may be corrupted: a file
/// without a seal only counts as intact if it is as long as the new save.
void back_up_save(const std::string& path, const StoredRecord& old, std::size_t new_size) {
    const bool is_intact =
        old.is_intact() || (old.state == RecordState::unsealed && old.data.size() == new_size);
    if (!is_intact) return;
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

/// Updates the backup copy of a record that isn't a save.
void update_backup(const std::string& path, const std::vector<std::int8_t>& data) {
    const StoredRecord copy = read_record_file(backup_path(path));
    if (!copy.is_intact() || copy.data != data) write_record_file(backup_path(path), data);
}

// To store several records together, the new files are first staged, that is, written next to the
// old ones. Then the record `transaction` is written, which makes them valid. It contains a list of
// the records: first their count, then for each of them its record number and a 0. From then on no
// more disk space is needed. Instead of the 0, older versions stored the length and the data of
// each record. If `transaction` is empty, there is nothing to do.

using UnfinishedRecords = std::vector<RecordStore::UnfinishedRecord>;

/// Appends a number as four bytes, lowest byte first.
void append_number(std::vector<std::int8_t>& bytes, std::size_t number) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<std::int8_t>(number >> shift));
}

/// Returns the content of the record `transaction` for records whose new files are staged.
std::vector<std::int8_t> transaction_list(const UnfinishedRecords& records) {
    std::vector<std::int8_t> list;
    append_number(list, records.size());
    for (const RecordStore::UnfinishedRecord& record : records) {
        append_number(list, static_cast<std::size_t>(record.id));
        append_number(list, 0);
    }
    return list;
}

/// Returns the records that are listed in the record `transaction`, or none if it isn't valid.
UnfinishedRecords parse_transaction_list(const StoredRecord& transaction) {
    if (transaction.state == RecordState::damaged) return {};
    std::span<const std::int8_t> remaining = transaction.data;
    const auto read_number = [&] {
        std::size_t number = 0;
        for (int shift = 0; shift < 32 && !remaining.empty(); shift += 8) {
            number |= static_cast<std::size_t>(static_cast<std::uint8_t>(remaining[0])) << shift;
            remaining = remaining.subspan(1);
        }
        return number;
    };
    UnfinishedRecords records;
    for (std::size_t records_left = read_number(); records_left > 0; --records_left) {
        if (remaining.empty()) return {};  // not written by this game
        records.push_back({static_cast<int>(read_number())});
        const std::size_t length = read_number();
        if (length > remaining.size()) return {};
        const auto content = remaining.first(length);
        if (length > 0)
            records.back().content_of_older_version.emplace(content.begin(), content.end());
        remaining = remaining.subspan(length);
    }
    return remaining.empty() ? records : UnfinishedRecords();
}

enum class TransactionState {
    finished,
    unfinished,  ///< some new files may not have replaced the old ones yet
    unreadable,  ///< probably unfinished, but bad sectors make the list of its records unreadable
    unknown      ///< the disk doesn't respond
};
struct TransactionList {
    TransactionState state;
    UnfinishedRecords records{};
};

TransactionList read_transaction_list(const std::string& path) {
    const StoredRecord stored = read_record_file(path);
    if (stored.state == RecordState::unreadable) {  // only its size shows whether it lists records
        std::error_code failed;
        const std::uintmax_t size = fs::file_size(path, failed);
        if (failed) return {TransactionState::unknown};
        return {size > 0 ? TransactionState::unreadable : TransactionState::finished};
    }
    UnfinishedRecords records = parse_transaction_list(stored);
    if (records.empty()) return {TransactionState::finished};
    return {TransactionState::unfinished, std::move(records)};
}

// Several computers may share the folder with the records. It may be on a USB stick or a network
// disk, which can disappear at any time.

RecordStore::WatchedRecord* find_watched_record(RecordStore& store, const std::string& path) {
    const auto entry = store.watched_records.find(path);
    return entry == store.watched_records.end() ? nullptr : &entry->second;
}

/// Notes what this program is about to store in a record.
void note_write_attempt(RecordStore& store, const std::string& path,
                        const std::vector<std::int8_t>& content) {
    if (auto* watched = find_watched_record(store, path)) watched->attempted_content = content;
}

/// Notes that the record has been stored. The disk may disappear before it can be read again.
void note_successful_write(RecordStore& store, const std::string& path) {
    if (auto* watched = find_watched_record(store, path))
        watched->known_content = watched->attempted_content;
}

/// Notes that the last attempt to write a record was successful, if its current content shows this.
/// The disk may have disappeared before it could report success.
void confirm_last_write(RecordStore::WatchedRecord& watched, const StoredRecord& current) {
    if (current.is_intact() && current.data == watched.attempted_content)
        watched.known_content = watched.attempted_content;
}

/// Whether somebody else has changed a record since this program last read or stored it. Only an
/// intact record counts, because a corrupted one contains nobody's progress. Call
/// `confirm_last_write` first.
bool was_changed_elsewhere(const RecordStore::WatchedRecord& watched, const StoredRecord& current) {
    return current.is_intact() && current.data != watched.known_content;
}

/// Returns the disk that contains the folder of a file. If this folder is missing, for example
/// because its disk was removed, returns the disk of the nearest parent folder that exists.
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

/// Whether the disk with all records has been disconnected, so that only an empty folder remains in
/// its place. Records must not be stored in that folder: when the disk returns, it would hide them,
/// and the game would take the older records on the disk for those of another computer. If the
/// folder contains records although it is on a different disk, that disk has replaced the old one.
bool is_disk_missing(const RecordStore& store) {
    // All records are in the same folder.
    if (store.disk == 0 || disk_id(store.transaction_path) == store.disk) return false;
    return std::ranges::none_of(store.watched_records, [](const auto& record) {
        std::error_code ignored;
        return fs::exists(fs::symlink_status(record.first, ignored));
    });
}

/// Reads the watched records, notes which disk contains them, and sets `was_played_elsewhere` if
/// somebody has played with them on another computer. Returns whether records may be stored now.
bool detect_play_elsewhere(RecordStore& store) {
    for (auto& [path, watched] : store.watched_records) {
        const StoredRecord current = read_record_file(path);
        confirm_last_write(watched, current);
        if (was_changed_elsewhere(watched, current))
            store.was_played_elsewhere = true;
        else if (current.is_intact())
            remember_disk(store, path);
    }
    if (store.interrupted_transaction) return !store.was_played_elsewhere;
    // Any other unfinished transaction was begun on another computer. Finishing it later would
    // overwrite the records of this program.
    const TransactionState transaction = read_transaction_list(store.transaction_path).state;
    if (transaction == TransactionState::unfinished) store.was_played_elsewhere = true;
    return !store.was_played_elsewhere && transaction == TransactionState::finished;
}

void start_watching_records(const GameLib& app) {
    RecordStore& store = record_store(app);
    store.was_played_elsewhere = false;
    store.transaction_path = record_path(app, record::transaction);
    for (const int record : {record::system, record::auto_save, record::premium}) {
        const std::string path = record_path(app, record);
        StoredRecord stored = read_record_or_backup(path, record);
        if (!stored.is_intact()) stored.data.clear();
        store.watched_records[path].known_content = std::move(stored.data);
    }
    // Try again, because a network share that is waking up may only respond now.
    for (auto& [path, watched] : store.watched_records) {
        if (StoredRecord current = read_record_file(path); current.is_intact()) {
            watched.known_content = std::move(current.data);
            remember_disk(store, path);
        }
    }
}

/// Whether a new record may replace `old`. An unreadable record may contain somebody's progress,
/// and so may a record that was changed elsewhere. In the second case, also checks all watched
/// records.
bool can_replace(RecordStore& store, const std::string& path, const StoredRecord& old) {
    if (old.state == RecordState::unreadable) return false;
    RecordStore::WatchedRecord* watched = find_watched_record(store, path);
    if (!watched) return true;
    confirm_last_write(*watched, old);
    if (!was_changed_elsewhere(*watched, old)) return true;
    // If `old` is a backup copy, it may just be out of date. Only the records themselves show
    // whether somebody has played elsewhere.
    detect_play_elsewhere(store);
    return false;
}

/// Returns the new content of a record. If the old record was longer, its end is appended, because
/// `setRecord` only replaces as many bytes as it gets. If the longer record has no valid seal, its
/// end may be corrupted, so it is dropped.
std::vector<std::int8_t> merged_content(std::vector<std::int8_t> data, const StoredRecord& old) {
    if (old.is_intact() && old.data.size() > data.size())
        data.insert(data.end(), old.data.begin() + static_cast<std::ptrdiff_t>(data.size()),
                    old.data.end());
    return data;
}

/// Stores a record and updates its backup copy. Returns false if the record wasn't stored.
bool store_record(RecordStore& store, const std::string& path, const NewRecord& record) {
    const StoredRecord old = read_record_or_backup(path, record.id);
    if (!can_replace(store, path, old)) return false;
    const std::vector<std::int8_t> content = merged_content(record.data, old);
    const bool is_unchanged = old.is_intact() && old.data == content;
    if (is_save(record.id) && !is_unchanged) back_up_save(path, old, content.size());
    note_write_attempt(store, path, content);
    if (!is_unchanged && !write_record_file(path, content)) return false;
    note_successful_write(store, path);
    if (!is_save(record.id)) update_backup(path, content);
    return true;
}

/// Runs `write`, unless that would overwrite progress made elsewhere. Returns whether `write` has
/// stored everything.
template <class Write>
bool store_if_allowed(RecordStore& store, Write write) {
    if (!detect_play_elsewhere(store) || is_disk_missing(store)) return false;
    const bool is_stored = write();
    // Check again: somebody else may have stored a record during `write`, or the first check may
    // have been unable to read a record.
    detect_play_elsewhere(store);
    return is_stored;
}

/// Stores the records one after the other. Returns whether all of them were stored.
bool store_pending_records(RecordStore& store,
                           const std::vector<RecordStore::PendingRecord>& records) {
    return store_if_allowed(store, [&] {
        bool all_stored = true;
        for (const auto& [path, record] : records) {
            if (store.was_played_elsewhere) return false;
            if (!store_record(store, path, record)) all_stored = false;
        }
        return all_stored;
    });
}

/// Waits until all pending records are stored.
void finish_background_write(RecordStore& store) {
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

/// Returns the path of the new file that a transaction writes next to the old one, or an empty path
/// if the record can't be written now.
fs::path staged_path(const std::string& path) {
    fs::path target = resolve_write_path(path);
    return target.empty() ? target : target += ".next";
}

/// Writes the new file of a record next to the old one.
bool stage_record(const GameLib& app, const NewRecord& record) {
    const std::string path = record_path(app, record.id);
    const StoredRecord old = read_record_or_backup(path, record.id);
    return can_replace(record_store(app), path, old) &&
           write_record_to(staged_path(path), merged_content(record.data, old));
}

enum class Replacement {
    done,
    failed,
    forbidden  ///< will never succeed, because another user owns the file
};

/// Replaces the old file with the staged one. If there is no staged file, this has already
/// happened.
Replacement replace_with_staged_file(RecordStore& store, const std::string& path,
                                     bool is_game_save) {
    const fs::path staged_file = staged_path(path);
    if (staged_file.empty()) return Replacement::failed;
    std::error_code error;
    const fs::file_type type = fs::status(staged_file, error).type();
    if (type == fs::file_type::none) return Replacement::failed;  // a network disk didn't respond
    if (type != fs::file_type::regular) return Replacement::done;
    const StoredRecord staged = read_record_file(staged_file);
    const bool is_intact = staged.is_intact();
    // Don't use a staged file whose content can't be read: the game would later mistake this record
    // for one from another computer. This check is skipped at the start of the program, when no
    // records are watched yet. There, a transaction always has to be finished.
    if (!is_intact && find_watched_record(store, path)) return Replacement::failed;
    if (is_game_save) back_up_save(path, read_record_file(path), staged.data.size());
    note_write_attempt(store, path, staged.data);
    fs::rename(staged_file, resolve_write_path(path), error);
    if (error == std::errc::operation_not_permitted) return Replacement::forbidden;
    if (error) return Replacement::failed;
    if (is_intact) note_successful_write(store, path);
    return Replacement::done;
}

/// Replaces the old content of these records with the new one, and then updates the backup copies.
/// Stops at the first record that can't be replaced; `blocking_path` is then its path.
Replacement replace_records(const GameLib& app, const UnfinishedRecords& records) {
    RecordStore& store = record_store(app);
    for (const RecordStore::UnfinishedRecord& record : records) {
        const std::string path = record_path(app, record.id);
        store.blocking_path = path;
        if (const auto& content = record.content_of_older_version) {
            if (!store_record(store, path, {record.id, *content})) return Replacement::failed;
            continue;
        }
        const Replacement result = replace_with_staged_file(store, path, is_save(record.id));
        if (result != Replacement::done) return result;
    }
    for (const RecordStore::UnfinishedRecord& record : records) {
        if (is_save(record.id)) continue;
        const std::string path = record_path(app, record.id);
        if (const StoredRecord current = read_record_file(path); current.is_intact())
            update_backup(path, current.data);
    }
    return Replacement::done;
}

/// Empties the record `transaction`. Returns false if it is missing, for example because its disk
/// is missing, or if it can't be emptied.
bool clear_transaction(const GameLib& app) {
    const std::string path = record_path(app, record::transaction);
    std::error_code error;
    const std::uintmax_t size = fs::file_size(path, error);
    if (error) return false;
    if (size == 0) return true;
    const fs::path target = resolve_write_path(path);
    // A full disk may have no room for a new file, not even for an empty one.
    if (rt::write_file(target, std::string_view())) return true;
    if (fs::is_symlink(target, error)) return false;
    fs::resize_file(target, 0, error);
    return !error;
}

/// Deletes new files that no record refers to. They are left behind if the program is killed, or if
/// the disk disappears or is full during a transaction.
void delete_leftover_files(const GameLib& app) {
    for (const char* ending : {".next", ".new"}) {
        for (const fs::path& file : rt::list_files(app.sys->mem_path, ending))
            if (has_record_name(file)) rt::remove_file(file);
    }
}

/// Finishes a `store_atomically` that was interrupted because the disk disappeared. Call before
/// anything else is stored: otherwise the next start of the program would finish the transaction
/// and overwrite the newer records. Also call before anything is read, because until then the files
/// have the content from before the transaction.
bool finish_interrupted_transaction(const GameLib& app) {
    RecordStore& store = record_store(app);
    if (!store.interrupted_transaction) return true;
    return store_if_allowed(store, [&] {
        if (replace_records(app, *store.interrupted_transaction) != Replacement::done) return false;
        // If the record `transaction` is missing, because somebody has deleted it or restored older
        // records, write an empty one.
        const fs::path transaction_path = record_path(app, record::transaction);
        const bool is_cleared =
            clear_transaction(app) || rt::write_file(transaction_path, std::string_view());
        if (!is_cleared) return false;
        store.interrupted_transaction.reset();
        delete_leftover_files(app);
        return true;
    });
}

/// Waits until everything is stored that this program has begun to store. Returns false if a
/// transaction can't be finished now.
bool finish_writing(const GameLib& app) {
    finish_background_write(record_store(app));
    return finish_interrupted_transaction(app);
}

/// Whether the files have the content from before a transaction, because it can't be finished now.
bool is_transaction_interrupted(const GameLib& app) {
    const auto& transaction = record_store(app).interrupted_transaction;
    return transaction && !transaction->empty();
}

/// Whether a staged record is lost although the record `transaction` has just been written. If the
/// game starts on another computer at that moment, it deletes all staged files that aren't listed
/// yet.
bool is_staged_file_deleted(const GameLib& app, const std::vector<NewRecord>& records) {
    const auto is_lost = [&](const NewRecord& record) {
        const std::string path = record_path(app, record.id);
        const fs::path staged_file = staged_path(path);
        std::error_code ignored;
        const bool is_missing = !staged_file.empty() &&
                                fs::status(staged_file, ignored).type() == fs::file_type::not_found;
        if (!is_missing) return false;
        // The other computer may also have found the list, and moved the file into place. The
        // content then starts with the new data, and may end with that of a longer old record.
        const std::vector<std::int8_t> content = read_record_file(path).data;
        const bool is_in_place =
            content.size() >= record.data.size() &&
            std::equal(record.data.begin(), record.data.end(), content.begin());
        return !is_in_place;
    };
    // If `transaction` is missing too, the disk has only been disconnected.
    return std::ranges::any_of(records, is_lost) &&
           rt::file_exists(record_path(app, record::transaction));
}

/// How far a transaction has got.
enum class Progress {
    not_staged,     ///< not all new files could be written
    staged,         ///< all new files are written, but the list of them may not be
    committed,      ///< the list is written, too, but the transaction can still be cancelled
    half_replaced,  ///< the first old file has been replaced, so the others have to follow
    finished
};

Progress run_transaction(const GameLib& app, const std::vector<NewRecord>& records,
                         const UnfinishedRecords& staged_records) {
    const auto stage = [&](const NewRecord& record) { return stage_record(app, record); };
    if (!std::ranges::all_of(records, stage)) return Progress::not_staged;
    const bool is_committed = write_record_file(record_path(app, record::transaction),
                                                transaction_list(staged_records)) &&
                              !is_staged_file_deleted(app, records);
    if (!is_committed) return Progress::staged;
    switch (replace_records(app, staged_records)) {
        case Replacement::done:
            return Progress::finished;
        case Replacement::forbidden:  // waiting wouldn't help
            return Progress::committed;
        case Replacement::failed:
            break;
    }
    const bool is_first_replaced =
        !rt::file_exists(staged_path(record_path(app, records.front().id)));
    return is_first_replaced ? Progress::half_replaced : Progress::committed;
}

/// Carries out `store_atomically`. Returns whether the records are stored, or will be as soon as
/// the disk is available again.
bool store_all_or_none(const GameLib& app, std::vector<NewRecord> records) {
    // Write-protected records come first. If one of them can't be replaced, no file has changed
    // yet, and nothing has to be undone.
    std::ranges::stable_partition(records, [&](const NewRecord& record) {
        return access(record_path(app, record.id).c_str(), W_OK) != 0;
    });
    UnfinishedRecords staged_records;
    for (const NewRecord& record : records) staged_records.push_back({record.id});
    const Progress progress = run_transaction(app, records, staged_records);
    // Clearing the list cancels the transaction if it isn't finished.
    const bool is_list_cleared = progress != Progress::half_replaced && clear_transaction(app);
    if (is_list_cleared || progress == Progress::not_staged) {
        for (const NewRecord& record : records)
            rt::remove_file(staged_path(record_path(app, record.id)));
        return progress == Progress::finished;
    }
    // `finish_interrupted_transaction` does the rest later.
    const bool is_committed = progress != Progress::staged;
    record_store(app).interrupted_transaction =
        is_committed ? std::move(staged_records) : UnfinishedRecords();
    return is_committed;
}

/// Finishes a `store_atomically` that was interrupted before this start of the program. This has to
/// happen before anybody continues playing, because later it would overwrite their progress.
bool finish_previous_transaction(const GameLib& app) {
    RecordStore& store = record_store(app);
    store.blocking_path = record_path(app, record::transaction);
    auto [state, records] = read_transaction_list(store.blocking_path);
    if (state == TransactionState::unknown) return false;
    // The list is only filled while all staged files exist, so every staged file is valid.
    if (state == TransactionState::unreadable)
        for (int id = 0; id < record::transaction; ++id) records.push_back({id});
    if (replace_records(app, records) != Replacement::done) return false;
    const bool is_cleared = clear_transaction(app) || state == TransactionState::finished;
    store.interrupted_transaction.reset();
    if (!is_cleared) store.interrupted_transaction.emplace();
    delete_leftover_files(app);
    return true;
}

}  // namespace

RecordStore::~RecordStore() { finish_background_write(*this); }

int setRecord(GameLib& app, int record, std::span<const std::int8_t> data) {
    const NewRecord new_record{record, {data.begin(), data.end()}};
    RecordStore& store = record_store(app);
    const bool is_stored = finish_writing(app) && store_if_allowed(store, [&] {
                               return store_record(store, record_path(app, record), new_record);
                           });
    return is_stored ? static_cast<int>(data.size()) : -1;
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
    finish_background_write(*store);
    return std::exchange(store->background_result, std::nullopt);
}

bool was_played_elsewhere(const GameLib& app) { return record_store(app).was_played_elsewhere; }

void check_played_elsewhere(const GameLib& app) {
    finish_writing(app);
    detect_play_elsewhere(record_store(app));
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
    finish_writing(app);
    const std::string path = record_path(app, record);
    // If there is a staged file, the interrupted transaction changes this record.
    std::error_code unknown;
    if (is_transaction_interrupted(app) &&
        fs::status(staged_path(path), unknown).type() != fs::file_type::not_found)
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
    const auto* watched = find_watched_record(record_store(app), record_path(app, record));
    if (!watched || watched->known_content.empty()) return {RecordState::unreadable};
    return {RecordState::intact, watched->known_content};
}

/// Returns the backup copy of a record that isn't intact, or the record itself if the copy is no
/// better.
StoredRecord backup_or_record(const GameLib& app, int record, StoredRecord stored) {
    StoredRecord copy = read_record(app, record, RecordCopy::previous);
    // A copy without a seal may be corrupted, so it only replaces a record that certainly is
    // corrupted or missing.
    const bool is_better =
        copy.is_intact() ||
        (copy.state == RecordState::unsealed &&
         (stored.state == RecordState::damaged || stored.state == RecordState::absent));
    if (!is_better) return stored;
    rt::log_once("record " + std::to_string(record) +
                 " is damaged; its backup copy is used instead");
    return copy;
}

/// Returns the newest content of a record that is available now.
StoredRecord read_best_copy(const GameLib& app, int record) {
    StoredRecord stored = read_record(app, record);
    if (stored.state == RecordState::unreadable) {
        // The backup copy is from before the transaction, too.
        if (is_transaction_interrupted(app)) return stored;
        stored = last_known_record(app, record);
        if (is_save(record)) return stored;  // the backup copy is the previous save
    }
    if (stored.is_intact()) return stored;
    return backup_or_record(app, record, std::move(stored));
}

}  // namespace

int getRecord(const GameLib& app, int record, std::span<std::int8_t> data) {
    const StoredRecord stored = read_best_copy(app, record);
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
    const RecordState copy = read_record(app, record::system, RecordCopy::previous).state;
    const RecordState system = read_record(app, record::system).state;
    const bool is_copy_used = copy == RecordState::intact || system == RecordState::absent;
    const std::string path = record_path(app, record::system);
    store.blocking_path = is_copy_used ? backup_path(path) : path;
    const bool is_unreadable = (is_copy_used ? copy : system) == RecordState::unreadable;
    std::array<std::int8_t, 1> first_byte{};  // enough to find out whether there is a record
    app.gamIniFlg = !is_unreadable && getRecord(app, record::system, first_byte) <= 0;
    return !is_unreadable;
}

std::string blocking_record_path(const GameLib& app) { return record_store(app).blocking_path; }

}  // namespace seirinki
