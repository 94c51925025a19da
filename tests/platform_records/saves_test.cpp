/*
 * Checks that games survive being saved, restarted, damaged and overwritten, and that the game
 * knows when only its automatic save is current. The tests build on one fixture that prepares a
 * small game state and a temporary folder. A test typically saves through the game's functions,
 * changes the files, the clock or the state in memory, then loads and compares. Tests of damage
 * write the files directly, so what they store never passes through the game's own saving code.
 */
#include "platform/saves.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <chrono>
#include <fstream>
#include <memory>
#include <thread>

#include "common/notify.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "runtime/files/files.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

/// The slot that most tests use, its record and its file.
constexpr int kSlot = 3, kSlotRecord = record::first_slot + kSlot;
// File numbers run two ahead of slot numbers: slot 3 is savedata5, and slot 0 is savedata2.
constexpr const char* kSlotFile = "savedata5";

/// The character who travels alone in these saves.
constexpr int kCharacter = 3;

// Members are destroyed in reverse order, so the folder outlasts both games. The reference to the
// app has to follow the game that it refers to.
struct SavesTest : testing::Test {
    TemporaryFolder folder;
    TestGame game, later;  // the second one is the program after a restart
    GameLib& app = game.app;

    SavesTest() {
        // Both games use the same folder but separate memory, so the later one can learn about the
        // earlier one only through files.
        game.sys.mem_path = later.sys.mem_path = folder.path().string() + "/";
        // The first of six places holds the character, and -1 marks the others as vacant.
        for (int i = 0; i < 6; ++i) {
            set(app, saved::line_up[i], i == 0 ? kCharacter : -1);
            set(app, saved::party_slots[i], i == 0 ? kCharacter : -1);
        }
        set(app, saved::gold, 123'456);
        set(app, saved::hp[kCharacter], 70'000);
        set(app, saved::level_index[kCharacter], 41);
    }

    // Replaces the whole file. The temporary stream closes at the end of the statement, so the
    // bytes are on file before the next call reads them.
    void write_file(const char* name, const std::string& bytes) {
        std::ofstream(folder / name) << bytes;
    }
};

}  // namespace

TEST_F(SavesTest, SaveCanBeLoadedAfterARestart) {
    game.sys.running_time = 3'725'900;  // an hour, two minutes and five seconds
    app.gchr_x[0] = 600;
    EXPECT_TRUE(save_manually(app, kSlot));
    EXPECT_EQ(read_record(app, kSlotRecord).data.size(), 29'000u);

    std::ifstream file(folder / kSlotFile, std::ios::binary);
    file.seekg(7000 + 2 * 469);  // gold, low byte first
    EXPECT_EQ(file.get() + 256 * file.get() + 65536 * file.get(), 123'456);

    // The restarted game begins without the system data in memory, so it fetches that record
    // before it loads a slot.
    getRecord(later.app, record::system, later.app.sys_save);
    ASSERT_EQ(game_load(later.app, kSlot), SlotState::saved);
    // Only the automatic save keeps the party's position.
    EXPECT_EQ(get(later.app, saved::player_x), 0);
    // No autosave was requested here: a manual save also writes the automatic slot.
    ASSERT_EQ(game_load(later.app, kAutoSlot), SlotState::saved);
    EXPECT_EQ(get(later.app, saved::player_x), 600);
    EXPECT_EQ(get(later.app, saved::last_slot), kSlot);
    EXPECT_EQ(later.app.scr_hensu, app.scr_hensu);
    EXPECT_EQ(later.app.scr_flg, app.scr_flg);
}

TEST_F(SavesTest, PlantsSownWithAFastClockStillGrow) {
    constexpr std::int64_t kHour = 3'600'000, kToday = 20'000 * 24 * kHour;
    game.sys.device_time = kToday + 9 * kHour;
    set(app, saved::plant_timer_on[1], 1);
    set(app, saved::plant_growing_minutes[1], 4 * 60);
    // Called while the clock is still nine hours ahead, so the plant's time stems from the fast
    // clock.
    set_ueki_time(app, 1);
    save_manually(app, 0);
    // The clock is now nine hours behind the moment of sowing. The plant must report its full 240
    // minutes, 4 hours, and not 4 + 9 = 13.
    later.sys.device_time = kToday;
    ASSERT_EQ(game_load(later.app, 0), SlotState::saved);
    EXPECT_EQ(ueki_time_get(later.app, 1, time_unit::hours), 4);
}

TEST_F(SavesTest, PendingSaveCanBeLoadedAtOnce) {
    for (const int gold : {5, 6, 7}) {
        set(app, saved::gold, gold);
        autosave(app);
        set(app, saved::gold, 0);
        // The background write may still be running, so the load must find the newest data anyway.
        // With a different amount in each round, a result left from the round before would show.
        ASSERT_EQ(game_load(app, kAutoSlot), SlotState::saved);
        EXPECT_EQ(get(app, saved::gold), gold);
    }
}

TEST_F(SavesTest, LoadingDiscardsPendingNotices) {
    // The load below needs a save to succeed. The notices come after it, so they belong to the
    // state that the load throws away.
    autosave(app);
    story_notify_req(app, "達成", "");
    game.sys.expired_effect.item = 39;
    ASSERT_EQ(game_load(app, kAutoSlot), SlotState::saved);
    EXPECT_EQ(game.sys.story_notify_cnt, 0);
    EXPECT_EQ(game.sys.expired_effect.item, -1);
}

TEST_F(SavesTest, UnsavedAutosaveProgressIsDetected) {
    const auto save_after = [&](std::int64_t played) {
        game.sys.running_time = played;
        game_save(app, now_get_game_time(app), kAutoSlot);
    };
    EXPECT_FALSE(has_progress_only_in_autosave(app)) << "there is no save yet";
    save_after(60'000);
    EXPECT_TRUE(has_progress_only_in_autosave(app));
    save_manually(app, 2);
    EXPECT_FALSE(has_progress_only_in_autosave(app));
    // The manual save was made at 60 seconds, so this one is 30 seconds ahead of it and the next
    // one is 90 seconds ahead.
    save_after(90'000);
    EXPECT_FALSE(has_progress_only_in_autosave(app))
        << "half a minute since the last manual save shouldn't count as unsaved progress";
    save_after(150'000);
    EXPECT_TRUE(has_progress_only_in_autosave(app))
        << "the game should notice that only the automatic save has the newest progress";
}

/// Two players who share a computer can have the same play time. The manual save of one doesn't
/// contain the game of the other.
TEST_F(SavesTest, SaveOfAnotherPlaythroughDoesNotCount) {
    game.sys.running_time = 60'000;
    game.sys.device_time = 1'800'000'000'000;
    store_game_start_time(app);
    save_manually(app, 2);
    // A day later, with the play time still at 60 seconds. Only the stored start time tells the
    // two games apart.
    game.sys.device_time += 86'400'000;
    store_game_start_time(app);
    game_save(app, now_get_game_time(app), kAutoSlot);
    EXPECT_TRUE(has_progress_only_in_autosave(app));
    save_manually(app, kSlot);
    EXPECT_FALSE(has_progress_only_in_autosave(app));
}

/// After a thousand hours, the play time stops counting. The game must then use other values to
/// detect whether the automatic save is newer than the others.
TEST_F(SavesTest, ProgressIsDetectedBeyondAThousandHours) {
    set(app, saved::play_time_ms, kMaxPlayTimeMs);
    save_manually(app, 2);
    EXPECT_FALSE(has_progress_only_in_autosave(app));
    // The play time stands at its limit in both saves, so this counter is what reveals the newer
    // one.
    add(app, saved::enemies_defeated, 1);
    game_save(app, now_get_game_time(app), kAutoSlot);
    EXPECT_TRUE(has_progress_only_in_autosave(app))
        << "the game should notice that only the automatic save has the newest progress";

    set(app, saved::thaw_locked, 1);
    set(app, saved::thaw_lock_seconds, 120);
    // A lock runs down with play time. At the limit no more time can pass, so saving has to
    // release it.
    app.keepGmeTime = kMaxPlayTimeMs;
    game_save(app, now_get_game_time(app), kAutoSlot);
    EXPECT_EQ(get(app, saved::thaw_locked), 0) << "the thaw room shouldn't stay locked forever";
}

TEST_F(SavesTest, DamagedSaveKeepsItsBackup) {
    for (const int gold : {5, 6}) {
        set(app, saved::gold, gold);
        ASSERT_TRUE(save_manually(app, kSlot));
    }
    // Both copies are intact at this point: the current one holds 6 and the previous one 5.
    EXPECT_FALSE(is_only_backup_intact(app, kSlot));
    // Opening for both reading and writing keeps the existing contents. One byte changes and the
    // length stays the same, so the size alone can't reveal the damage.
    std::fstream(folder / kSlotFile, std::ios::in | std::ios::out).seekp(7'100).put('\1');
    EXPECT_EQ(game_load(app, kSlot), SlotState::damaged);
    ASSERT_TRUE(is_only_backup_intact(app, kSlot));
    ASSERT_EQ(game_load(app, kSlot, RecordCopy::previous), SlotState::saved);
    EXPECT_EQ(get(app, saved::gold), 5);
    // Slot 4 was never saved, yet its file exists. Only a missing file makes a slot empty.
    write_file("savedata6", "");
    EXPECT_EQ(game_load(app, 4), SlotState::damaged)
        << "an empty file should count as a damaged save";
}

/// A damaged save without a checksum can be overwritten. None of its contents remain, neither in
/// the new save nor in its backup copy.
TEST_F(SavesTest, DamagedSlotCanBeOverwritten) {
    // A failed ASSERT leaves only this lambda and not the test, and it requires a lambda that
    // returns nothing.
    const auto save = [&](int gold) {
        set(app, saved::gold, gold);
        ASSERT_TRUE(save_manually(app, kSlot));
    };
    save(5);
    save(6);
    const rt::Bytes bytes = rt::read_file(folder / kSlotFile).bytes;
    const std::string whole(rt::as_text(bytes));
    // Three kinds of damage: a tail of zeros after 28,672 bytes, extra bytes after a complete
    // save, and nothing but zeros at the full length.
    for (const std::string& wreck : {whole.substr(0, 28'672) + std::string(352, '\0'),
                                     whole + "grown", std::string(whole.size(), '\0')}) {
        write_file(kSlotFile, wreck);
        EXPECT_EQ(game_load(app, kSlot), SlotState::damaged);
        save(7);
        // The backup must stay at 5 in all three rounds. If saving moved the wreck into the
        // backup, this load would fail.
        EXPECT_EQ(game_load(app, kSlot, RecordCopy::previous), SlotState::saved);
        EXPECT_EQ(get(app, saved::gold), 5);
        EXPECT_EQ(game_load(app, kSlot), SlotState::saved);
        EXPECT_EQ(get(app, saved::gold), 7);
    }
}

/// Data that a newer version stores at the end of a save is kept when an older version saves the
/// game.
TEST_F(SavesTest, ExtraDataOfNewerVersionsIsKept) {
    ASSERT_TRUE(save_manually(app, kSlot));
    std::vector<std::int8_t> longer = read_record(app, kSlotRecord).data;
    // Appends 100 bytes of value 9 behind the usual 29,000. The last byte is checked after the
    // game has loaded and saved the longer record.
    longer.resize(29'100, 9);
    setRecord(app, kSlotRecord, longer);
    EXPECT_EQ(game_load(app, kSlot), SlotState::saved);
    ASSERT_TRUE(save_manually(app, kSlot));
    EXPECT_EQ(read_record(app, kSlotRecord).data.back(), 9);
    EXPECT_EQ(game_load(app, kSlot), SlotState::saved);
}

TEST_F(SavesTest, NewGameHasNoAutosaveYet) {
    game_save(app, 20'000, kAutoSlot);
    EXPECT_TRUE(has_been_saved(app));
    // Resets only the part of the app that belongs to a save. The automatic save stays on disk, so
    // the two checks below must differ.
    static_cast<SavedGame&>(app) = {};  // as a new game begins
    EXPECT_TRUE(quick_save_chk(app));
    EXPECT_FALSE(has_been_saved(app));
}

TEST_F(SavesTest, FailedAutosaveIsReported) {
    // Waits for the background write and returns its result. If there are no records to poll, the
    // loop ends and the save counts as failed.
    const auto save = [&] {
        autosave(app);
        while (app.sys->records) {
            if (const auto stored = poll_background_write(app)) return *stored;
        }
        return false;
    };
    EXPECT_FALSE(has_any_save(app));
    EXPECT_TRUE(save());
    EXPECT_TRUE(has_current_autosave(app));
    EXPECT_TRUE(has_any_save(app));
    write_file("file", "no folder");
    // The path leads through a regular file as if it were a folder, so nothing can be created
    // below it, whatever the user's permissions.
    game.sys.mem_path = (folder / "file" / "").string();
    autosave(app);
    // The failure arrives from the background, so this polls for about two seconds at least before
    // giving up. A missing notice then fails the test instead of hanging it.
    for (int i = 0; i < 2'000 && game.sys.notices.waiting.empty(); ++i) {
        update_autosave_status(app);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(game.sys.notices.waiting.size(), 1u);
    EXPECT_FALSE(has_current_autosave(app));
}

TEST_F(SavesTest, SlotListDescribesEachSave) {
    set(app, saved::clear_count, 2);
    // 3,599,999 seconds are 999 hours, 59 minutes and 59 seconds. The list keeps minutes and
    // seconds in one value, 59 * 256 + 59 = 15,163.
    game_save(app, 3'599'999'000, 1);
    write_file("savedata2", "short");
    ASSERT_EQ(mkfifo((folder / kSlotFile).c_str(), 0600), 0);  // exists, but can't be read
    save_item_make(app);

    const auto& entries = app.sav_tmp_dat[1];
    EXPECT_EQ(entries[slot_entry::state], 5);
    EXPECT_EQ(entries[slot_entry::hours], 999);
    EXPECT_EQ(entries[slot_entry::minutes_seconds], 59 * 256 + 59);
    EXPECT_EQ(entries[slot_entry::character], kCharacter);
    EXPECT_EQ(entries[slot_entry::level], 41);
    // 70,000 hit points exceed 16 bits: 70,000 = 1 * 65,536 + 4,464, so the high part is 1.
    EXPECT_EQ(entries[slot_entry::hp_high], 1);
    const auto load_error = [&](int slot) {
        return static_cast<SlotState>(app.sav_tmp_dat[slot][slot_entry::load_error]);
    };
    EXPECT_EQ(load_error(0), SlotState::damaged);
    EXPECT_EQ(load_error(2), SlotState::empty);
    EXPECT_EQ(load_error(kSlot), SlotState::unreadable);
    EXPECT_EQ(game_save(app, 0, kSlot), -1) << "a slot that can't be read shouldn't be overwritten";
    EXPECT_EQ(app.sav_tmp_dat[2][slot_entry::state], 0);
    // The menu counts from one, so slot 1 appears as number 2.
    EXPECT_EQ(app.menu_one_page_data[1], "データ．  2");
}

TEST_F(SavesTest, InvalidSavesAreRejectedWithoutChanges) {
    // These are slots 0 to 2: one byte too short, then the right length with meaningless contents,
    // then the right length with only zeros.
    write_file("savedata2", std::string(28'999, '\1'));
    write_file("savedata3", std::string(29'000, '\1'));
    write_file("savedata4", std::string(29'000, '\0'));
    // Copies just the saved part of the app, to compare it after the rejected loads.
    const auto before = std::make_unique<SavedGame>(app);
    for (int slot = 0; slot < 3; ++slot)
        EXPECT_EQ(game_load(app, slot), SlotState::damaged) << slot;
    EXPECT_EQ(game_load(app, 3), SlotState::empty);
    EXPECT_EQ(app.scr_hensu, before->scr_hensu);
    EXPECT_EQ(app.scr_flg, before->scr_flg);
    EXPECT_EQ(app.gamPha, 0);
    EXPECT_FALSE(load_error_message(SlotState::damaged).empty());
}

TEST_F(SavesTest, ThawRoomUnlocksAfterItsPlayTime) {
    set(app, saved::thaw_locked, 1);
    set(app, saved::thaw_lock_seconds, 120);
    // Whole seconds count: 45,500 ms take 45 from the 120 and leave 75. The next save comes 130
    // seconds later, more than the rest, so the lock opens.
    game_save(app, 45'500, kAutoSlot);
    EXPECT_EQ(get(app, saved::thaw_lock_seconds), 75);
    game_save(app, 45'500 + 130'000, kAutoSlot);
    EXPECT_EQ(get(app, saved::thaw_locked), 0);
}
