#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Everything that has to be kept when the program ends is stored in numbered records, one file
// each, in the folder `mem_path`. A new record only replaces the old file once it is completely on
// the disk, so there is always an intact one: the old or the new. Each record ends with a seal,
// which reveals damage. Next to each record is a backup copy, "….old": for a save this is the
// previous save, for any other record it has the same content.

namespace seirinki {
struct GameLib;

/// Numbers of the records.
namespace record {
inline constexpr int system = 0, first_slot = 2, auto_save = 102, premium = 103, roulette = 105,
                     transaction = 106;
}

/// Stores a record. Returns its length, or -1 if that failed. If the old record was longer, its end
/// is kept.
int setRecord(GameLib& app, int record, std::span<const std::int8_t> data);

/// Stores `sys_save`, the record with everything that the slots share. Returns false if that
/// failed.
bool store_system_record(GameLib& app);

/// Whether records can be stored. Tries it without creating a record.
bool can_store(const GameLib& app);

struct NewRecord {
    int id;
    std::vector<std::int8_t> data;
};

/// Returns the record with everything that the slots share, as it is now.
NewRecord system_record(const GameLib& app);

/// Stores records in the background, because a disk takes longer than a frame. Records that arrive
/// while the disk is still busy are stored next, and only the newest version of each. Later reads
/// and writes wait until they are stored, and so does the end of the game.
void store_in_background(GameLib& app, std::vector<NewRecord> records);
/// Whether all records passed to `store_in_background` were stored. The result is returned only
/// once. Returns nothing while records are still being written. Also starts writing the records
/// that have arrived meanwhile.
std::optional<bool> poll_background_write(GameLib& app);

/// Stores either all of these records or none, even if the disk fills up or the program is killed
/// in between. If the program was killed, its next start finishes the work.
bool store_atomically(GameLib& app, const std::vector<NewRecord>& records);

/// Whether somebody has continued playing elsewhere with these records since this program read
/// them, which happens if several computers share the folder. From then on nothing is stored,
/// because that would overwrite their progress, and the game restarts.
bool was_played_elsewhere(const GameLib& app);
/// Checks whether somebody has played elsewhere. Every write does this too. Call when the player
/// returns after a while.
void check_played_elsewhere(const GameLib& app);

/// The state of a record. Only an absent record may be created anew, because an unreadable one may
/// still contain what the player has paid for.
enum class RecordState {
    absent,
    unreadable,
    damaged,
    unsealed,  ///< written by an older version, or damaged: there is no seal that would show it
    intact
};
enum class RecordCopy { current, previous };
struct StoredRecord {
    RecordState state;
    std::vector<std::int8_t> data{};  ///< the content as found, even if it is corrupted

    bool is_intact() const { return state == RecordState::intact; }
};
StoredRecord read_record(const GameLib& app, int record, RecordCopy copy = RecordCopy::current);

/// Reads a record, up to the size of `data`. If the record or its seal is missing or damaged, its
/// backup copy is used instead. If a record that changes in every game can't be read, its last
/// known content is used. Returns the number of bytes read. Returns -1 and leaves `data` unchanged
/// if there is nothing to read.
int getRecord(const GameLib& app, int record, std::span<std::int8_t> data);

/// Like `setRecord` and `getRecord`, but for an array of 16-bit numbers. `data_idx_load_short`
/// returns how many numbers it has read, which may be 0.
int data_idx_save_short(GameLib& app, int record, std::span<const std::int16_t> shorts);
int data_idx_load_short(const GameLib& app, int record, std::span<std::int16_t> shorts);
/// Converts an array of 16-bit numbers to the format of a record.
std::vector<std::int8_t> to_bytes(std::span<const std::int16_t> shorts);

/// Sets `gamIniFlg`, the flag for the first start, if there is no system record yet. Returns false
/// if neither the record nor its backup copy can be read, or if records that belong together can't
/// be stored completely. The game must not continue then.
bool _initRecordStore(GameLib& app);
/// Returns the path of the file because of which `_initRecordStore` has returned false.
std::string blocking_record_path(const GameLib& app);

}  // namespace seirinki
