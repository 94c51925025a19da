/*
 * Fills a folder with saves and shared records, damages it at random and checks that the game
 * recovers what it can and stores new data reliably. The files are read into memory once, and each
 * try damages its own copy of them, writes it to the folder and starts a game there. A second
 * start then shows whether the data stored after the damage can be read. The seed decides which
 * damage is done, so a failing case can be repeated.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "platform/purse.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "runtime/files/files.h"
#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

// Damages the folder with the saves in ways that failing disks, interrupted copying and users can
// cause. DAMAGES=1000 tries more cases.

using namespace seirinki;

namespace {

using Files = std::map<std::string, std::string>;

constexpr int kSharedRecords[] = {record::system, record::premium, record::roulette};
constexpr int kPage = 4096;
constexpr int kLength = 356;  ///< of the shared records

// The position in this list is the number that `apply_random` draws and writes into the
// description. A new or moved entry changes what the existing seeds do, and `kDamageCount` has to
// stay last.
enum Damage {
    file_truncated,
    end_zeroed,
    file_zeroed,
    files_swapped,
    bytes_appended,
    file_shifted,  ///< an empty page is inserted at the start, and the last page is lost
    file_rotated,
    file_removed,
    record_removed,  ///< together with its copy
    bits_flipped,
    kDamageCount
};

// Changes only the files in memory. `damaged_names` may also contain files that kept their
// content, for example when a cut falls exactly on the end, which only makes the test demand less.
struct FolderDamage {
    Files files;
    std::minstd_rand random;
    std::set<std::string> damaged_names;
    std::string description;
    bool has_swapped_files = false;

    int random_below(std::size_t count) {
        // An empty file gives a count of zero. It is treated as one, so the result is 0 instead of
        // a division by zero.
        return static_cast<int>(random() % std::max<std::size_t>(1, count));
    }
    const std::string& random_name() {
        // There must be at least one file, which the loop that applies the damage checks.
        return std::next(files.begin(), random_below(files.size()))->first;
    }

    void apply_random() {
        // These are copies, because erasing a file also destroys its key in the map. Both names
        // can be the same, and then swapping changes nothing.
        const std::string name = random_name(), other = random_name();
        const int kind = random_below(kDamageCount);
        std::string& bytes = files[name];
        const auto size = bytes.size();
        // The start of a random page, never beyond the end of the file. For 10'000 bytes, it is 0,
        // 4096 or 8192.
        const auto page = static_cast<std::size_t>(kPage) * random_below(size / kPage + 1);
        description += " " + std::to_string(kind) + ":" + name;
        damaged_names.insert(name);
        switch (kind) {
            case file_truncated:
                // Cuts at the start of a page or at any byte, as both can happen when writing is
                // interrupted.
                bytes.resize(random_below(2) ? page : random_below(size));
                break;
            case end_zeroed:
                std::fill(bytes.begin() + static_cast<std::ptrdiff_t>(page), bytes.end(), '\0');
                break;
            case file_zeroed:
                bytes.assign(size, '\0');
                break;
            case files_swapped:
                has_swapped_files = true;
                damaged_names.insert(other);
                std::swap(bytes, files[other]);
                break;
            case bytes_appended:
                bytes.append(random_below(2) ? kPage : 1 + random_below(99),
                             random_below(2) ? '\0' : 'x');
                break;
            case file_shifted:
                // A file of 10'000 bytes keeps its length, but one of 356 bytes becomes a page of
                // zeros.
                bytes = std::string(kPage, '\0') + bytes.substr(0, size > kPage ? size - kPage : 0);
                break;
            case file_rotated:
                std::rotate(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(page),
                            bytes.end());
                break;
            case file_removed:
                files.erase(name);
                break;
            case record_removed: {
                // Removes both files whichever was drawn: `savedata2.old` and `savedata2` both
                // lead to `savedata2`. A file that is already gone is no problem for `erase`.
                const std::string file = name.substr(0, name.find('.'));
                for (const std::string& removed : {file, file + ".old"}) {
                    files.erase(removed);
                    damaged_names.insert(removed);
                }
                break;
            }
            case bits_flipped:
                // Empty files are skipped, as they have no byte to change. The same bit can be hit
                // twice, which restores it.
                for (int i = 0; i < 9 && size; ++i)
                    bytes[random_below(size)] ^= 1 << random_below(8);
        }
    }
};

struct DamageTest : testing::Test {
    TemporaryFolder folder;

    /// Starts the program again with the same folder.
    std::unique_ptr<TestGame> restart_game() const {
        auto game = std::make_unique<TestGame>();
        game->sys.mem_path = folder.path().string() + "/";
        EXPECT_TRUE(_initRecordStore(game->app));
        // Loads the settings and the purse into the new game's memory, so that later checks see
        // what the folder contains.
        getRecord(game->app, record::system, game->app.sys_save);
        data_idx_load_short(game->app, record::premium, game->app.kakin_hensu);
        return game;
    }
    // The amount of gold serves as a mark that shows after loading which save was found.
    static void save(GameLib& app, int slot, int gold) {
        constexpr int kCharacter = 3;  // travels alone
        for (int i = 0; i < 6; ++i) {
            set(app, saved::line_up[i], i == 0 ? kCharacter : -1);
            set(app, saved::party_slots[i], i == 0 ? kCharacter : -1);
        }
        set(app, saved::gold, gold);
        EXPECT_TRUE(save_manually(app, slot));
    }
    Files read_files() const {
        Files files;
        for (const auto& file : std::filesystem::directory_iterator(folder.path()))
            files[file.path().filename()] = rt::as_text(rt::read_file(file.path()).bytes);
        return files;
    }
    void write_files(const Files& files) const {
        // Files that the damage removed, or that the previous try left behind, must not remain in
        // the folder.
        for (const auto& file : std::filesystem::directory_iterator(folder.path()))
            std::filesystem::remove(file);
        for (const auto& [name, bytes] : files) rt::write_file(folder / name, bytes);
    }
};

}  // namespace

TEST_F(DamageTest, GamesSavedAfterDamageCanBeLoaded) {
    {
        const auto game = restart_game();
        // Each slot is saved three times, so it has a current and a previous save: slot 0 ends
        // with 9 after 6, slot 1 with 7 after 4, and slot 2 with 8 after 5.
        for (int gold = 1; gold <= 9; ++gold) save(game->app, gold % 3, gold);
        for (int i = 0; i < 2; ++i) {
            for (const int record : kSharedRecords)
                setRecord(game->app, record, std::vector<std::int8_t>(kLength, 7));
        }
    }
    // The first game has been destroyed by now, so it can't write to the folder any more.
    const Files undamaged = read_files();
    const char* damage_count_text = std::getenv("DAMAGES");
    const int tries = damage_count_text ? std::atoi(damage_count_text) : 60;
    for (int seed = 1; seed <= tries; ++seed) {
        FolderDamage damage{.files = undamaged, .random = std::minstd_rand(seed)};
        // Applies one to three kinds of damage, fewer if no file is left to damage.
        for (int i = damage.random_below(3); i >= 0 && !damage.files.empty(); --i)
            damage.apply_random();
        SCOPED_TRACE("seed " + std::to_string(seed) + damage.description);
        write_files(damage.files);

        auto game = restart_game();
        for (const int record : kSharedRecords) {
            // A shared record has to survive as long as its file or the copy is untouched. If both
            // were hit, nothing can be expected of it.
            const std::string name = "savedata" + std::to_string(record);
            if (damage.damaged_names.contains(name) && damage.damaged_names.contains(name + ".old"))
                continue;
            if (damage.has_swapped_files) continue;  // an undamaged file under a wrong name
            std::vector<std::int8_t> bytes(kLength);
            EXPECT_EQ(getRecord(game->app, record, bytes), kLength) << name;
            EXPECT_EQ(std::ranges::count(bytes, 7), kLength) << name;
        }
        for (const int slot : {0, 1, 2, kAutoSlot}) {
            for (const RecordCopy copy : {RecordCopy::current, RecordCopy::previous}) {
                // A damaged save may be refused. If it is accepted, it must contain one of the
                // nine amounts saved above.
                if (game_load(game->app, slot, copy) != SlotState::saved) continue;
                EXPECT_GE(get(game->app, saved::gold), 1);
                EXPECT_LE(get(game->app, saved::gold), 9);
            }
        }
        // These amounts are far above 9, so an old save can't pass for a new one.
        for (int slot = 0; slot < kSaveSlots; ++slot) save(game->app, slot, 100 + slot);
        // Adds the difference, because the damage decides what is in the purse: a balance of 2
        // gets 3 more, one of 7 loses 2.
        kakin_dat_add(game->app, 5 - kakin_dat_get(game->app), true);

        // The old game is destroyed only after the new one has started, so everything checked
        // below must already be in the files by then.
        game = restart_game();
        EXPECT_EQ(kakin_dat_get(game->app), 5);
        for (int slot = 0; slot < kSaveSlots; ++slot) {
            EXPECT_EQ(game_load(game->app, slot), SlotState::saved) << slot;
            EXPECT_EQ(get(game->app, saved::gold), 100 + slot);
        }
        EXPECT_EQ(game_load(game->app, kAutoSlot), SlotState::saved);
        // A manual save also fills the automatic slot, which therefore has the gold of the last
        // slot in the loop.
        EXPECT_EQ(get(game->app, saved::gold), 100 + kSaveSlots - 1);
        // Stops at the first bad seed, whose number and damage are in the trace.
        if (HasFailure()) break;
    }
}
