#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Everything that outlives the program is kept in numbered records, one file each, in the folder
// `mem_path`. A record is written whole and takes its old file's place only when it is safe on the
// disk, so there is always one to read: the old one or the new one. Behind its bytes lies a seal by
// which damage is noticed. Beside it lies "….old": of a saved game the one before, of all else the
// same once more.

namespace seirinki {
struct GameLib;

/// Numbers of the records.
namespace record {
inline constexpr int system = 0, first_slot = 2, auto_save = 102, premium = 103, roulette = 105,
                     together = 106;
}

/// Stores a record; its length, or -1 when that failed. Where the old record was longer, its tail
/// stays.
int setRecord(GameLib& app, int record, std::span<const std::int8_t> data);

/// Stores `sys_save`, the record of everything that the slots share. False when that failed.
bool store_system_record(GameLib& app);

/// Whether records can be stored, tried out without making one.
bool can_store(const GameLib& app);

/// Stores records one after the other while the game goes on: a disk takes longer than a frame.
/// What comes while it still writes is stored next, and only the newest of each. Whoever reads or
/// stores a record afterwards waits for them, and so does the end of the game.
struct NewRecord {
    int number;
    std::vector<std::int8_t> data{};
};
void store_meanwhile(GameLib& app, std::vector<NewRecord> records);
/// Whether all of them are stored, told once; nothing while they are still being written.
std::optional<bool> stored_meanwhile(GameLib& app);

/// Stores records all together or not at all, even when the disk fills up or the program is killed
/// in between: then the next start finishes what has begun.
bool store_together(GameLib& app, const std::vector<NewRecord>& records);

/// Whether somebody has played on elsewhere with these records since the start has read them, as
/// happens where several computers share the folder. Nothing is stored any more then, or it would
/// undo that: the game starts anew.
bool played_elsewhere(const GameLib& app);
/// Every write looks for it, and whoever comes back after a while.
void look_for_play_elsewhere(const GameLib& app);

/// What is there to read. Only an absent record may be made anew: one that can't be read may still
/// hold what the player paid for.
enum class RecordState { absent, readable, damaged, unreadable };
enum class Copy { last, previous };
struct StoredRecord {
    RecordState state = RecordState::absent;
    bool sealed = false;              ///< surely whole; older games have sealed nothing
    std::vector<std::int8_t> data{};  ///< as it was found, when damaged
};
StoredRecord read_record(const GameLib& app, int record, Copy copy = Copy::last);

/// Reads a record, as far as `data` has room. When it is damaged or gone, or its seal is, the copy
/// beside it stands in. What every play changes is as it was last while it can't be read. The
/// number of bytes read, or -1 when there is nothing to read: then `data` stays as it is.
int getRecord(const GameLib& app, int record, std::span<std::int8_t> data);

/// The same for an array of 16-bit numbers, and for their count. Nothing read gives 0.
int data_idx_save_short(GameLib& app, int record, std::span<const std::int16_t> shorts);
int data_idx_load_short(const GameLib& app, int record, std::span<std::int16_t> shorts);
/// Such an array as a record holds it.
std::vector<std::int8_t> bytes_of(std::span<const std::int16_t> shorts);

/// Marks the first start (`gamIniFlg`) when there is no system record yet. False when neither it nor
/// its copy can be read, or when records that belong together can't be stored to the last: the game
/// must not go on then.
bool _initRecordStore(GameLib& app);
/// The file because of which.
std::string record_in_the_way(const GameLib& app);

}  // namespace seirinki
