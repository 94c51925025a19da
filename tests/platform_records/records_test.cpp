#include "platform/records.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <pthread.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <memory>
#include <random>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include "runtime/files/files.h"
#include "runtime/files/folder_lock.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

using Bytes = std::vector<std::int8_t>;

constexpr int kFirstSlot = record::first_slot, kSecondSlot = kFirstSlot + 1,
              kThirdSlot = kFirstSlot + 2;

/// The files that contain the records.
const std::string kSystemFile = "savedata0", kFirstSlotFile = "savedata2",
                  kSecondSlotFile = "savedata3", kAutosaveFile = "savedata102",
                  kPremiumFile = "savedata103", kTransactionFile = "savedata106";

/// Returns the record `transaction` of an older version that was killed during a purchase: the
/// number of records that still have to be stored (one), its number and length, and its bytes 7,
/// 7, 7.
Bytes interrupted_transaction(int record) {
    return {1, 0, 0, 0, static_cast<std::int8_t>(record), 0, 0, 0, 3, 0, 0, 0, 7, 7, 7};
}

/// While true, nothing is written to the disk, for a minute at most.
std::atomic<bool> disk_is_busy = false;
/// Called once, after a record has been moved to its final place in the folder.
std::function<void()> on_stored;
/// While true, starting a thread fails, as if the account had reached its limit.
std::atomic<bool> no_more_threads = false;
/// The record that the disk refuses to replace, or empty.
std::string refused_file;
bool is_write_protected = false;  ///< the file also counts as write-protected
/// The next time this record is replaced, the disk writes it but is disconnected before it can
/// report success.
std::string unconfirmed_file;
std::function<void()> on_disk_loss;
/// Number of reads that fail, as on a network share that is waking up.
std::atomic<int> failing_reads = 0;
/// Called once, after a file has been read.
std::function<void()> on_read;
/// While true, every lock fails, as if another computer held it.
std::atomic<bool> is_locked_elsewhere = false;

/// The records that a purchase changes.
constexpr int kPurchaseRecords[] = {record::auto_save, record::premium};

struct StoredGame : TestGame {
    TemporaryFolder folder;
    StoredGame() { sys.mem_path = folder.path().string() + "/"; }

    Bytes read(int record) const {
        Bytes bytes(100'000);
        bytes.resize(static_cast<std::size_t>(std::max(0, getRecord(app, record, bytes))));
        return bytes;
    }
    /// Stores both records of a purchase, filled with `value`. Returns false if that failed.
    bool store_purchase(std::int8_t value) const {
        return store_atomically(
            app, {{record::auto_save, Bytes(30, value)}, {record::premium, Bytes(30, value)}});
    }
    /// Runs `work` in a separate process and returns the process id.
    template <class Work>
    static pid_t run_in_child(Work work) {
        const pid_t child = fork();
        if (child == 0) {
            work();
            _exit(0);
        }
        return child;
    }
};

}  // namespace

/// These functions replace those of the system.
int fsync(int file) {
    for (int i = 0; i < 6'000 && disk_is_busy; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    disk_is_busy = false;
    const auto end = static_cast<int>(syscall(SYS_fsync, file));
    struct stat facts {};
    if (on_stored && fstat(file, &facts) == 0 && S_ISDIR(facts.st_mode))
        std::exchange(on_stored, {})();
    return end;
}
int rename(const char* from, const char* to) noexcept {
    if (!unconfirmed_file.empty() && std::string_view(to).ends_with(unconfirmed_file)) {
        unconfirmed_file = {};
        renameat(AT_FDCWD, from, AT_FDCWD, to);
        on_disk_loss();
        errno = EIO;
        return -1;
    }
    if (refused_file.empty() || !std::string_view(to).ends_with(refused_file))
        return renameat(AT_FDCWD, from, AT_FDCWD, to);
    errno = EACCES;
    return -1;
}
ssize_t read(int file, void* to, std::size_t bytes) {
    if (failing_reads <= 0) {
        const ssize_t count = syscall(SYS_read, file, to, bytes);
        if (on_read) std::exchange(on_read, {})();
        return count;
    }
    --failing_reads;
    errno = EIO;
    return -1;
}
int access(const char* file, int how) noexcept {
    const bool refuses = is_write_protected && std::string_view(file).ends_with(refused_file);
    return refuses ? -1 : faccessat(AT_FDCWD, file, how, 0);
}
int flock(int file, int how) noexcept {
    // Like NFS, refuses to lock a file that isn't open for writing.
    if ((fcntl(file, F_GETFL) & O_ACCMODE) == O_RDONLY) {
        errno = EBADF;
        return -1;
    }
    if (!is_locked_elsewhere) return static_cast<int>(syscall(SYS_flock, file, how));
    errno = EWOULDBLOCK;
    return -1;
}
int pthread_create(pthread_t* thread, const pthread_attr_t* how, void* (*work)(void*),
                   void* with) noexcept {
    static const auto own =
        reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    return no_more_threads ? EAGAIN : own(thread, how, work, with);
}

TEST(Records, ShorterWritesKeepTheTail) {
    StoredGame game;
    EXPECT_EQ(setRecord(game.app, kFirstSlot, Bytes(400, 1)), 400);
    EXPECT_EQ(setRecord(game.app, kFirstSlot, Bytes(356, 2)), 356);
    Bytes expected(400, 2);
    std::fill(expected.begin() + 356, expected.end(), 1);
    EXPECT_EQ(game.read(kFirstSlot), expected);
    EXPECT_TRUE(std::filesystem::exists(game.folder / kFirstSlotFile));
}

/// A wrong byte in a file is either harmless, or the game detects it and reads the backup copy. For
/// saves, this is the previous save. For the purse, it is never an older state.
TEST(Records, DamagedBytesAreDetected) {
    StoredGame game;
    for (const int record : {record::system, record::premium, record::roulette}) {
        const std::string file = "savedata" + std::to_string(record);
        for (const std::int8_t stones : {1, 2}) setRecord(game.app, record, Bytes(40, stones));
        std::fstream(game.folder / file, std::ios::in | std::ios::out | std::ios::binary) << "?";
        EXPECT_EQ(game.read(record), Bytes(40, 2)) << record;
    }
    const Bytes before(40, 1), now(40, 2);
    setRecord(game.app, kFirstSlot, before);
    setRecord(game.app, kFirstSlot, now);
    const std::filesystem::path file = game.folder / kFirstSlotFile;
    const rt::Bytes whole = rt::read_file(file).bytes;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        for (const std::byte wrong : {std::byte(0), std::byte(1), std::byte(0xff)}) {
            rt::Bytes bytes = whole;
            bytes[i] = wrong;
            rt::write_file(file, bytes);
            const bool content = i < now.size();
            const StoredRecord found = read_record(game.app, kFirstSlot);
            EXPECT_EQ(found.state, content ? RecordState::damaged : RecordState::intact) << i;
            EXPECT_EQ(game.read(kFirstSlot), content ? before : now) << i;
        }
    }
    rt::write_file(file, std::span(whole).first(50));
    EXPECT_NE(read_record(game.app, kFirstSlot).data, now)
        << "a record whose end is missing shouldn't count as intact";
    rt::write_file(file, std::string_view());
    EXPECT_EQ(read_record(game.app, kFirstSlot).state, RecordState::damaged)
        << "an empty file should count as a damaged record";
    rt::write_file(file, "an older one has no seal");
    EXPECT_EQ(read_record(game.app, kFirstSlot).state, RecordState::unsealed);
}

/// If a file is cut off, overwritten, unreadable or missing, the game reads its backup copy. For
/// records that all saves share, this copy has the newest content, not the previous one.
TEST(Records, BackupReplacesDamagedOrMissingFiles) {
    StoredGame game;
    for (const int record : {record::system, record::premium, record::roulette}) {
        const std::filesystem::path file = game.folder / ("savedata" + std::to_string(record));
        for (const std::string& wreck : {std::string(1, '\1'), std::string(64, '\0')}) {
            for (const std::int8_t stones : {1, 2}) setRecord(game.app, record, Bytes(40, stones));
            rt::write_file(file, wreck);
            EXPECT_EQ(game.read(record), Bytes(40, 2)) << record;
            setRecord(game.app, record, Bytes(40, 3));
            EXPECT_EQ(game.read(record), Bytes(40, 3)) << record;
            std::filesystem::remove(file);
            EXPECT_EQ(game.read(record), Bytes(40, 3)) << record;
            // Simulate damaged sectors: the game can't read a file of this size.
            rt::write_file(file, wreck);
            std::filesystem::resize_file(file, 1u << 30);
            EXPECT_TRUE(_initRecordStore(game.app));
            EXPECT_EQ(game.read(record), Bytes(40, 3)) << record;
            setRecord(game.app, record, Bytes(40, 4));
            EXPECT_EQ(read_record(game.app, record).data, Bytes(40, 4)) << record;
        }
    }
    rt::write_file(game.folder / kSystemFile, "an older one has no seal");
    std::filesystem::remove(game.folder / (kSystemFile + ".old"));
    EXPECT_EQ(game.read(record::system).size(), 24u);
}

/// After a purchase that changed several records is complete, its stored contents must not be
/// applied again.
TEST(Records, FinishedPurchaseIsNotAppliedAgain) {
    StoredGame game;
    ASSERT_TRUE(
        store_atomically(game.app, {{kFirstSlot, Bytes(30, 1)}, {kSecondSlot, Bytes(30, 1)}}));
    setRecord(game.app, kFirstSlot, Bytes(30, 9));
    const std::filesystem::path file = game.folder / kTransactionFile;
    for (const std::string bytes : {"", "\x01", "\x02", "\xff\xff\xff\xff"}) {
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary) << bytes;
        ASSERT_TRUE(_initRecordStore(game.app));
        EXPECT_EQ(game.read(kFirstSlot), Bytes(30, 9));
    }
    // A list with a wrong length must be ignored: its only record has 3 bytes, but 6 bytes follow.
    std::string old("\x01\0\0\0\x02\0\0\0\x03\0\0\0abcdef", 18);
    rt::write_file(file, old);
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(game.read(kFirstSlot), Bytes(30, 9));
}

/// The game was killed during a purchase. The next start has to finish the purchase first, and
/// fails as long as the list of its records can't be read or the disk is full.
TEST(Records, InterruptedPurchaseIsFinishedAtTheNextStart) {
    StoredGame game;
    setRecord(game.app, record::transaction, interrupted_transaction(kFirstSlot));
    const auto transaction_file = game.folder / kTransactionFile, aside = game.folder / "aside";
    std::filesystem::rename(transaction_file, aside);
    std::filesystem::create_directory(transaction_file);
    EXPECT_FALSE(_initRecordStore(game.app))
        << "opening the saved records should fail while an unfinished purchase can't be read";
    EXPECT_EQ(blocking_record_path(game.app), transaction_file);
    std::filesystem::remove(transaction_file);
    std::filesystem::rename(aside, transaction_file);
    std::filesystem::create_directory(game.folder / (kFirstSlotFile + ".new"));
    std::filesystem::create_directory(game.folder / (kTransactionFile + ".new"));
    EXPECT_FALSE(_initRecordStore(game.app));
    std::filesystem::remove(game.folder / (kFirstSlotFile + ".new"));
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(game.read(kFirstSlot), Bytes(3, 7));
    setRecord(game.app, kFirstSlot, Bytes(3, 9));
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(game.read(kFirstSlot), Bytes(3, 9))
        << "the finished purchase should not be applied again";
}

TEST(Records, FullDiskStoresAllRecordsOrNone) {
    StoredGame game;
    for (const int record : {record::system, kFirstSlot, record::auto_save})
        setRecord(game.app, record, Bytes(30, 1));
    const pid_t child = game.run_in_child([&] {
        signal(SIGXFSZ, SIG_IGN);
        const rlimit room{10'000, 10'000};
        setrlimit(RLIMIT_FSIZE, &room);
        const bool stored = store_atomically(game.app, {{kFirstSlot, Bytes(30, 2)},
                                                        {record::system, Bytes(30, 2)},
                                                        {record::auto_save, Bytes(20'000, 2)}});
        _exit(stored ? 1 : 0);
    });
    int result = -1;
    waitpid(child, &result, 0);
    EXPECT_EQ(result, 0);
    EXPECT_TRUE(_initRecordStore(game.app));
    for (const int record : {record::system, kFirstSlot, record::auto_save})
        EXPECT_EQ(game.read(record), Bytes(30, 1)) << record;
}

TEST(Records, KilledPurchaseLeavesNoFiles) {
    StoredGame game;
    setRecord(game.app, kFirstSlot, Bytes(30, 1));
    for (const std::string& left :
         {kFirstSlotFile + ".next", kSystemFile + ".next.new", kAutosaveFile + ".old.new"})
        rt::write_file(game.folder / left, "never said to count");
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(rt::list_files(game.folder.path(), "").size(), 1u);
    EXPECT_EQ(game.read(kFirstSlot), Bytes(30, 1));
}

TEST(Records, SpecialFilesDontBlockTheGame) {
    StoredGame game;
    ASSERT_EQ(mkfifo((game.folder / kFirstSlotFile).c_str(), 0600), 0);
    EXPECT_EQ(read_record(game.app, kFirstSlot).state, RecordState::unreadable);
    const std::filesystem::path target = "elsewhere" / std::filesystem::path(kSecondSlotFile);
    rt::write_file(game.folder / target, "");
    std::filesystem::create_symlink(target, game.folder / kSecondSlotFile);
    for (const std::int8_t value : {1, 2}) {
        setRecord(game.app, kSecondSlot, Bytes(4, value));
        EXPECT_EQ(game.read(kSecondSlot), Bytes(4, value));
    }
    EXPECT_TRUE(std::filesystem::is_symlink(game.folder / kSecondSlotFile));
    EXPECT_TRUE(std::filesystem::is_regular_file(game.folder / target));
}

/// A folder of saves from another person may contain links to any of the player's files.
TEST(Records, LinksToForeignFilesAreNotFollowed) {
    StoredGame game;
    const TemporaryFolder own;
    rt::write_file(own / "letter", "dear friend");
    for (const std::string& name :
         {kSystemFile, kSystemFile + ".old", kFirstSlotFile, kAutosaveFile, kAutosaveFile + ".next",
          kPremiumFile + ".new", kTransactionFile})
        std::filesystem::create_symlink(own / "letter", game.folder / name);
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_TRUE(can_store(game.app));
    for (const int record : {record::system, kFirstSlot, record::premium})
        setRecord(game.app, record, Bytes(30, 1));
    EXPECT_TRUE(game.store_purchase(1));
    for (const int record : {record::system, kFirstSlot, record::auto_save, record::premium})
        EXPECT_EQ(game.read(record), Bytes(30, 1)) << record;
    EXPECT_EQ(rt::as_text(rt::read_file(own / "letter").bytes), "dear friend");
    // The game must not create a new file through a link either: a stranger could have chosen its
    // contents, so it could do harm there.
    for (const std::string& name : {kSystemFile + ".old", kPremiumFile, std::string("lock")}) {
        std::filesystem::remove(game.folder / name);
        std::filesystem::create_symlink(own / "savedata.desktop", game.folder / name);
    }
    const rt::FolderLock lock(game.folder.path());
    for (const int record : {record::system, record::premium})
        setRecord(game.app, record, Bytes(30, 2));
    EXPECT_FALSE(store_atomically(
        game.app, {{record::system, Bytes(30, 3)}, {record::premium, Bytes(30, 3)}}));
    EXPECT_EQ(rt::list_files(own.path()).size(), 1u);
}

/// The game accepts links to records of older versions, although these records have no checksum.
TEST(Records, LinksToOlderRecordsAreKept) {
    StoredGame game;
    const TemporaryFolder shared;
    for (const std::string& name : {kSystemFile, kFirstSlotFile}) {
        rt::write_file(shared / name, "an older one has no seal");
        std::filesystem::create_symlink(shared / name, game.folder / name);
    }
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_TRUE(can_store(game.app));
    EXPECT_EQ(game.read(record::system).size(), 24u);
    setRecord(game.app, kFirstSlot, Bytes(30, 1));
    EXPECT_GT(std::filesystem::file_size(shared / kFirstSlotFile), 30u);
    std::filesystem::rename(shared / kFirstSlotFile, shared / "away");  // as when its disk is away
    EXPECT_EQ(setRecord(game.app, kFirstSlot, Bytes(30, 2)), -1);
    std::filesystem::rename(shared / "away", shared / kFirstSlotFile);
    EXPECT_EQ(setRecord(game.app, kFirstSlot, Bytes(30, 3)), 30);
    EXPECT_TRUE(std::filesystem::is_symlink(game.folder / kFirstSlotFile));
}

/// The previous save is kept even if the game can't create hard links, as on USB sticks and between
/// two disks.
TEST(Records, PreviousSaveIsKeptWithoutHardLinks) {
    StoredGame game;
    const std::filesystem::path elsewhere = "/dev/shm/savedata2-" + std::to_string(getpid());
    rt::write_file(elsewhere, "");
    std::filesystem::create_symlink(elsewhere, game.folder / kFirstSlotFile);
    for (const std::int8_t value : {1, 2}) setRecord(game.app, kFirstSlot, Bytes(30, value));
    EXPECT_EQ(read_record(game.app, kFirstSlot, RecordCopy::previous).data, Bytes(30, 1));
    std::filesystem::remove(elsewhere);
}

TEST(Records, SlowDiskDoesNotBlockTheGame) {
    const TemporaryFolder folder;
    for (const bool ends : {false, true}) {
        auto game = std::make_unique<StoredGame>();
        game->sys.mem_path = folder.path().string() + "/";
        disk_is_busy = true;
        for (const std::int8_t value : {1, 2, 3})
            store_in_background(game->app, {{record::auto_save, Bytes(30, value)}});
        EXPECT_FALSE(poll_background_write(game->app));
        EXPECT_TRUE(disk_is_busy) << "the game shouldn't wait for the disk";
        disk_is_busy = false;
        if (ends) game = std::make_unique<StoredGame>();
        game->sys.mem_path = folder.path().string() + "/";
        EXPECT_EQ(game->read(record::auto_save), Bytes(30, 3));
        EXPECT_EQ(read_record(game->app, record::auto_save, RecordCopy::previous).data,
                  Bytes(30, 1));
    }
}

TEST(Records, AreStoredWithoutNewThreads) {
    StoredGame game;
    no_more_threads = true;
    store_in_background(game.app, {{record::auto_save, Bytes(30, 1)}});
    EXPECT_EQ(poll_background_write(game.app), true);
    no_more_threads = false;
    EXPECT_EQ(game.read(record::auto_save), Bytes(30, 1));
}

TEST(Records, UnchangedRecordsAreNotWrittenAgain) {
    StoredGame game;
    EXPECT_EQ(setRecord(game.app, record::system, Bytes(30, 1)), 30);
    disk_is_busy = true;
    EXPECT_EQ(setRecord(game.app, record::system, Bytes(30, 1)), 30);
    EXPECT_TRUE(disk_is_busy.exchange(false)) << "an unchanged record shouldn't be written again";
}

TEST(Records, FolderLockAllowsOneGame) {
    const TemporaryFolder folder;
    auto first = std::make_unique<rt::FolderLock>(folder.path());
    const rt::FolderLock second(folder.path());
    EXPECT_FALSE(first->is_taken());
    EXPECT_TRUE(second.is_taken());
    EXPECT_FALSE(first->was_focus_requested());
    usleep(20'000);  // the dates of files have a low resolution
    second.request_focus();
    EXPECT_TRUE(first->was_focus_requested());
    EXPECT_FALSE(first->was_focus_requested());
    first.reset();
    EXPECT_FALSE(rt::FolderLock(folder.path()).is_taken());
    is_locked_elsewhere = true;
    EXPECT_FALSE(rt::FolderLock(folder.path()).is_taken())
        << "a lock that a game on another computer holds shouldn't stop this game";
    is_locked_elsewhere = false;
}

/// Several computers share the folder. A game that was left open on one of them must not overwrite
/// what was played on another one.
TEST(Records, NewerRecordsFromAnotherComputerAreKept) {
    StoredGame open, elsewhere;
    elsewhere.sys.mem_path = open.sys.mem_path;
    for (const int record : {record::system, record::auto_save, record::premium}) {
        ASSERT_TRUE(_initRecordStore(open.app));
        EXPECT_EQ(setRecord(open.app, record, Bytes(30, 1)), 30);
        check_played_elsewhere(open.app);
        EXPECT_FALSE(was_played_elsewhere(open.app)) << record;

        setRecord(elsewhere.app, record, Bytes(30, 2));
        store_in_background(open.app, {{record, Bytes(30, 3)}});
        EXPECT_EQ(open.read(record), Bytes(30, 2));
        EXPECT_TRUE(was_played_elsewhere(open.app)) << record;
        EXPECT_EQ(setRecord(open.app, kFirstSlot, Bytes(30, 3)), -1);
        EXPECT_FALSE(store_atomically(open.app, {{record, Bytes(30, 3)}}));
        EXPECT_EQ(open.read(record), Bytes(30, 2));
    }
    // The network share answers only after the game has looked at all records.
    ASSERT_TRUE(_initRecordStore(open.app));
    setRecord(elsewhere.app, record::auto_save, Bytes(30, 4));
    failing_reads = 15;
    store_in_background(open.app,
                        {{record::auto_save, Bytes(30, 3)}, {record::system, Bytes(30, 3)}});
    EXPECT_EQ(open.read(record::auto_save), Bytes(30, 4));
    EXPECT_EQ(open.read(record::system), Bytes(30, 2));
    EXPECT_EQ(failing_reads, 0);
    // The same test with star stones that were bought on the other computer, which changes only the
    // purse.
    for (const int first : {record::premium, record::auto_save}) {
        ASSERT_TRUE(_initRecordStore(open.app));
        const Bytes bought(30, static_cast<std::int8_t>(first));
        setRecord(elsewhere.app, record::premium, bought);
        failing_reads = 15;
        for (const int record : {first, record::premium}) setRecord(open.app, record, Bytes(30, 3));
        EXPECT_EQ(open.read(record::premium), bought) << first;
        EXPECT_EQ(failing_reads, 0);
    }
    // On the other computer, an older version was killed during a purchase. Older versions stored
    // the data of the new save in the record `transaction` itself.
    setRecord(elsewhere.app, record::auto_save, Bytes(30, 5));
    setRecord(elsewhere.app, record::transaction, interrupted_transaction(record::auto_save));
    EXPECT_TRUE(_initRecordStore(open.app));
    EXPECT_EQ(open.read(record::auto_save)[0], 7);
}

/// A game whose folder is a link to a disk that can disappear.
struct GameOnDisk : StoredGame {
    const std::filesystem::path disk = folder / "disk", removed_disk = folder / "away";
    GameOnDisk() {
        std::filesystem::create_directory(disk);
        std::filesystem::create_directory_symlink(disk, folder / "games");
        sys.mem_path = (folder / "games").string() + "/";
    }
    void disconnect_disk() const { std::filesystem::rename(disk, removed_disk); }
    void reconnect_disk() const { std::filesystem::rename(removed_disk, disk); }
};

TEST(Records, AreRecognisedAfterTheDiskWasDisconnected) {
    GameOnDisk game;
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 1)), 30);
    game.disconnect_disk();
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 2)), -1);
    game.reconnect_disk();
    on_stored = [&] { game.disconnect_disk(); };
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 3)), 30);
    game.reconnect_disk();
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 4)), 30);
    // The disk disappears again, this time during a purchase: the new records are in place, but not
    // yet their backup copies.
    const std::function<void()> leave = [&] {
        const bool placed = std::filesystem::exists(game.disk / kTransactionFile) &&
                            !std::filesystem::exists(game.disk / (kAutosaveFile + ".next"));
        placed ? game.disconnect_disk() : void(on_stored = leave);
    };
    on_stored = leave;
    store_atomically(game.app, {{record::system, Bytes(30, 5)}, {record::auto_save, Bytes(30, 5)}});
    game.reconnect_disk();
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 6)), 30);
    EXPECT_FALSE(was_played_elsewhere(game.app));
    // The game starts while a network share is waking up, so the first attempts to read fail.
    failing_reads = 15;
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(failing_reads, 0);
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 7)), 30);
    EXPECT_FALSE(was_played_elsewhere(game.app));
    // The disk fails while the copy is stored. Next time, only this older copy can be read.
    refused_file = kSystemFile + ".old";
    EXPECT_EQ(setRecord(game.app, record::system, Bytes(30, 7)), 30);
    refused_file = {};
    const auto system = game.disk / kSystemFile;
    const auto size = std::filesystem::file_size(system);
    std::filesystem::resize_file(system, 1u << 30);  // larger than the game ever reads
    setRecord(game.app, record::system, Bytes(30, 8));
    EXPECT_FALSE(was_played_elsewhere(game.app));
    std::filesystem::resize_file(system, size);
    EXPECT_EQ(setRecord(game.app, record::system, Bytes(30, 9)), 30);
}

/// When a disk is removed, the empty folder where it was mounted remains. The game must not store
/// anything in it.
TEST(Records, NothingIsStoredInTheEmptyMountFolder) {
    StoredGame game;
    const std::filesystem::path disk = "/dev/shm/seirinki-" + std::to_string(getpid());
    const auto games = game.folder / "games", beneath = game.folder / "beneath";
    const auto link_saves_to = [&](const std::filesystem::path& there) {
        std::filesystem::remove(games);
        std::filesystem::create_directories(there);
        std::filesystem::create_directory_symlink(there, games);
    };
    game.sys.mem_path = games.string() + "/";
    link_saves_to(disk);
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 1)), 30);
    link_saves_to(beneath);
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 2)), -1);
    EXPECT_EQ(read_record(game.app, record::auto_save).state, RecordState::unreadable);
    link_saves_to(disk);
    on_read = [&] { link_saves_to(beneath); };
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 2)), -1)
        << "the disk was removed right after the game had read a record";
    link_saves_to(disk);
    for (const int record : kPurchaseRecords)
        EXPECT_EQ(setRecord(game.app, record, Bytes(30, 3)), 30);
    EXPECT_FALSE(was_played_elsewhere(game.app));
    // If the player copies a save into this empty folder, the game continues with it as with
    // another disk. The same is true if the player starts a new game there.
    std::filesystem::copy(disk / kAutosaveFile, beneath);
    link_saves_to(beneath);
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 4)), 30);
    link_saves_to(disk);
    ASSERT_TRUE(_initRecordStore(game.app));
    std::filesystem::remove_all(beneath);
    link_saves_to(beneath);
    ASSERT_TRUE(_initRecordStore(game.app));
    link_saves_to(disk);
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 5)), -1)
        << "the game shouldn't store anything in a folder that it hasn't read";
    link_saves_to(beneath);
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 6)), 30);
    std::filesystem::remove_all(disk);
}

/// The disk disappears during a purchase, when the new records are ready and the list that names
/// them is stored. The game has to finish the purchase before it stores anything else.
TEST(Records, InterruptedPurchaseIsFinishedBeforeOtherWrites) {
    for (const std::string then : {"stored", "stored meanwhile", "read", "restored"}) {
        SCOPED_TRACE(then);
        GameOnDisk game;
        ASSERT_TRUE(_initRecordStore(game.app));
        const std::function<void()> leave = [&] {
            const bool named = std::filesystem::exists(game.disk / kTransactionFile);
            named ? game.disconnect_disk() : void(on_stored = leave);
        };
        on_stored = leave;
        const Bytes bought(30, 1), newer(30, 2);
        EXPECT_TRUE(store_atomically(
            game.app,
            {{record::system, bought}, {record::auto_save, bought}, {record::premium, bought}}));
        store_in_background(game.app, {{record::auto_save, newer}});
        while (!poll_background_write(game.app)) {
        }
        game.reconnect_disk();
        if (then == "read") {
            EXPECT_EQ(game.read(record::premium), bought)
                << "the purchase should be complete, or the player would pay again";
        }
        if (then == "restored") {  // from a backup that is older than all purchases
            for (const std::string& name : {kTransactionFile, kPremiumFile + ".next"})
                std::filesystem::remove(game.disk / name);
            EXPECT_EQ(setRecord(game.app, record::premium, bought), 30)
                << "records should be stored again once a restored backup has removed the "
                   "unfinished purchase";
        }
        if (then == "stored meanwhile")
            store_in_background(game.app, {{record::auto_save, newer}});
        else
            setRecord(game.app, record::auto_save, newer);
        EXPECT_EQ(game.read(record::auto_save), newer);
        EXPECT_FALSE(was_played_elsewhere(game.app));
        ASSERT_TRUE(_initRecordStore(game.app));
        EXPECT_EQ(game.read(record::auto_save), newer)
            << "the next start shouldn't bring the older record back";
        EXPECT_EQ(game.read(record::premium), bought);
    }
}

/// The disk took a record, but disappeared before it could report success. The game must recognise
/// the record as its own.
TEST(Records, UnconfirmedWritesAreRecognised) {
    GameOnDisk game;
    on_disk_loss = [&] { game.disconnect_disk(); };
    ASSERT_TRUE(_initRecordStore(game.app));
    for (const int record : kPurchaseRecords) setRecord(game.app, record, Bytes(30, 1));
    unconfirmed_file = kAutosaveFile;
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 2)), -1);
    game.reconnect_disk();
    unconfirmed_file =
        kAutosaveFile + ".old";  // disappears again, this time before it has the new record
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 6)), -1);
    game.reconnect_disk();
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 3)), 30);
    unconfirmed_file = kTransactionFile;
    EXPECT_FALSE(game.store_purchase(4));
    game.reconnect_disk();
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 5)), 30);
    EXPECT_FALSE(was_played_elsewhere(game.app));
    ASSERT_TRUE(_initRecordStore(game.app));
    EXPECT_EQ(game.read(record::auto_save), Bytes(30, 5))
        << "the next start shouldn't bring the older record back";
    EXPECT_EQ(game.read(record::premium), Bytes(30, 1));
}

/// A purchase on another computer was interrupted when its new records were ready. It has to be
/// finished before the game continues on this computer.
TEST(Records, PurchaseFromAnotherComputerIsFinishedFirst) {
    for (const bool names_are_readable : {true, false}) {
        StoredGame game;
        for (const int record : kPurchaseRecords) setRecord(game.app, record, Bytes(30, 1));
        ASSERT_TRUE(_initRecordStore(game.app));
        const auto transaction_file = game.folder / kTransactionFile;
        const pid_t elsewhere = game.run_in_child([&] {
            const std::function<void()> leave = [&] {
                rt::file_exists(transaction_file) ? _exit(0) : void(on_stored = leave);
            };
            on_stored = leave;
            game.store_purchase(2);
        });
        waitpid(elsewhere, nullptr, 0);
        if (names_are_readable) {
            for (const int failing : {15, 0}) {  // at first, no record and no list can be read
                failing_reads = failing;
                EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 3)), -1)
                    << "storing should fail, because finishing the purchase later would overwrite "
                       "the record";
            }
            EXPECT_TRUE(was_played_elsewhere(game.app));
        } else {  // simulates damaged sectors: the game can't read a file of this size
            std::filesystem::resize_file(transaction_file, 1u << 30);
        }
        ASSERT_TRUE(_initRecordStore(game.app));
        for (const int record : kPurchaseRecords)
            EXPECT_EQ(game.read(record), Bytes(30, 2)) << record;
        EXPECT_EQ(std::filesystem::file_size(transaction_file), 0u);
    }
}

/// During a purchase, the disk refuses to replace one of the records, permanently or only for a
/// moment. The purchase must be stored completely or not at all.
TEST(Records, PurchaseIsNeverStoredPartly) {
    StoredGame game;
    for (const int record : kPurchaseRecords) setRecord(game.app, record, Bytes(30, 1));
    refused_file = kTransactionFile;
    EXPECT_FALSE(game.store_purchase(2));
    refused_file = {};
    EXPECT_EQ(setRecord(game.app, record::auto_save, Bytes(30, 1)), 30);
    EXPECT_TRUE(rt::list_files(game.folder.path(), ".next").empty())
        << "unused `.next` files should be deleted, or they would fill the disk";
    refused_file = kPremiumFile;
    is_write_protected = true;
    EXPECT_FALSE(game.store_purchase(2));
    for (const int record : kPurchaseRecords) EXPECT_EQ(game.read(record), Bytes(30, 1)) << record;
    is_write_protected = false;
    EXPECT_TRUE(game.store_purchase(2));
    EXPECT_EQ(game.read(record::premium), Bytes())
        << "the old record shouldn't be readable, or the player would get the price back";
    const auto next = game.folder / (kPremiumFile + ".next"), aside = game.folder / "aside";
    std::filesystem::rename(next, aside);
    std::filesystem::create_symlink(next, next);  // as if the disk can't report whether it exists
    EXPECT_EQ(game.read(record::premium), Bytes());
    std::filesystem::remove(next);
    std::filesystem::rename(aside, next);
    refused_file = {};
    for (const int record : kPurchaseRecords) EXPECT_EQ(game.read(record), Bytes(30, 2)) << record;
    // The game starts on another computer, which deletes the new file of the first record.
    StoredGame elsewhere;
    elsewhere.sys.mem_path = game.sys.mem_path;
    on_stored = [&] { _initRecordStore(elsewhere.app); };
    EXPECT_FALSE(game.store_purchase(3));
    for (const int record : kPurchaseRecords) EXPECT_EQ(game.read(record), Bytes(30, 2)) << record;
    EXPECT_TRUE(game.store_purchase(3));
}

TEST(Records, MissingRecordLeavesTheBufferUnchanged) {
    StoredGame game;
    Bytes bytes(4, 7);
    EXPECT_EQ(getRecord(game.app, kSecondSlot, bytes), -1);
    EXPECT_EQ(bytes, Bytes(4, 7));

    std::array<std::int16_t, 3> numbers{1, -2, 300}, read{9, 9, 9};
    EXPECT_EQ(data_idx_load_short(game.app, record::premium, read), 0);
    EXPECT_EQ(read[0], 9);
    EXPECT_EQ(data_idx_save_short(game.app, record::premium, numbers), 6);
    EXPECT_EQ(game.read(record::premium), (Bytes{1, 0, -2, -1, 44, 1}));
    EXPECT_EQ(data_idx_load_short(game.app, record::premium, read), 3);
    EXPECT_EQ(read, numbers);
}

TEST(Records, OnlyAMissingSystemRecordIsAFirstStart) {
    StoredGame game;
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_TRUE(game.app.gamIniFlg);

    std::filesystem::create_directory(game.folder / kSystemFile);  // exists, but can't be read
    EXPECT_FALSE(_initRecordStore(game.app));
    EXPECT_FALSE(game.app.gamIniFlg);
    std::filesystem::rename(game.folder / kSystemFile, game.folder / (kSystemFile + ".old"));
    EXPECT_FALSE(_initRecordStore(game.app))
        << "opening the saved records should fail if the backup copy can't be read either";

    std::filesystem::remove(game.folder / (kSystemFile + ".old"));
    setRecord(game.app, record::system, game.app.sys_save);
    EXPECT_TRUE(_initRecordStore(game.app));
    EXPECT_FALSE(game.app.gamIniFlg);
    std::filesystem::remove(game.folder / kSystemFile);  // make this record unreadable again
    std::filesystem::create_directory(game.folder / kSystemFile);
    EXPECT_EQ(game.read(record::system).size(), game.app.sys_save.size())
        << "the backup copy should be read, or the player would lose all settings";
}

/// The numbers of the last save that a process has begun and finished, up to the moment when it is
/// killed.
struct SaveProgress {
    std::atomic<int> begun = 0, stored = 0;
};

/// Returns the contents of a slot, filled with the number of the save.
Bytes numbered_record(int i) { return Bytes(29'000, static_cast<std::int8_t>(i % 100)); }

/// Saves until the process is killed. With `is_disk_full`, every second save is too large for the
/// disk.
void save_until_killed(StoredGame& game, SaveProgress& saves, bool is_disk_full) {
    // Hide the log, which would report each failure.
    if (!freopen("/dev/null", "w", stderr)) _exit(1);
    signal(SIGXFSZ, SIG_IGN);
    const rlimit room{50'000, 50'000};  // no file can grow larger, as on a full disk
    if (is_disk_full) setrlimit(RLIMIT_FSIZE, &room);
    for (int i = saves.stored + 1;; ++i) {
        if (is_disk_full && setRecord(game.app, kThirdSlot, Bytes(60'000, 1)) != -1) _exit(1);
        saves.begun = i;
        if (setRecord(game.app, kFirstSlot, numbered_record(i)) != 29'000) _exit(1);
        saves.stored = i;
    }
}

TEST(Records, SurviveBeingKilledDuringManySaves) {
    const char* save_count_text = std::getenv("SAVES");
    const int save_count = save_count_text ? std::atoi(save_count_text) : 50;
    void* shared = mmap(nullptr, sizeof(SaveProgress), PROT_READ | PROT_WRITE,
                        MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    SaveProgress& saves = *new (shared) SaveProgress;
    for (const bool little_room : {false, true}) {
        StoredGame game;
        saves.begun = saves.stored = 0;
        setRecord(game.app, kFirstSlot, numbered_record(0));
        setRecord(game.app, kSecondSlot, Bytes(29'000, 99));
        std::mt19937 random(1);
        unsigned longest = 20'000;  // µs until a process is killed, at most
        for (int kills = 0; kills < 10 || saves.stored < save_count; ++kills) {
            const int before = saves.begun = saves.stored.load();
            const pid_t child =
                game.run_in_child([&] { save_until_killed(game, saves, little_room); });
            while (saves.begun == before && waitpid(child, nullptr, WNOHANG) == 0) usleep(100);
            usleep(random() % longest);
            kill(child, SIGKILL);
            int end = 0;
            waitpid(child, &end, 0);
            ASSERT_TRUE(WIFSIGNALED(end)) << "the process ended by itself, because a save failed";

            const Bytes found = game.read(kFirstSlot);
            const int begun = saves.begun, stored = saves.stored;
            ASSERT_TRUE(found == numbered_record(stored) || found == numbered_record(begun))
                << stored;
            saves.stored = found == numbered_record(begun) ? begun : stored;
            if (saves.stored == before) longest += longest / 4;  // a busy machine saves slowly
        }
        EXPECT_EQ(game.read(kSecondSlot), Bytes(29'000, 99));
        EXPECT_EQ(game.read(kThirdSlot), Bytes());
    }
    munmap(shared, sizeof(SaveProgress));
}

TEST(Records, SurviveAFullDisk) {
    StoredGame game;
    setRecord(game.app, kFirstSlot, Bytes(29'000, 1));
    const pid_t child = game.run_in_child([&] {
        signal(SIGXFSZ, SIG_IGN);
        const rlimit room{10'000, 10'000};
        setrlimit(RLIMIT_FSIZE, &room);
        const bool told = !can_store(game.app);
        _exit(told && setRecord(game.app, kFirstSlot, Bytes(29'000, 2)) == -1 ? 0 : 1);
    });
    int result = -1;
    waitpid(child, &result, 0);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(game.read(kFirstSlot), Bytes(29'000, 1));
    EXPECT_FALSE(std::filesystem::exists(game.folder / (kFirstSlotFile + ".new")));
}
