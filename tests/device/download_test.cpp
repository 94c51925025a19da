/*
 * Starts whole games against small web servers inside the test process and checks which question
 * or phase they reach and which bundles end up in the storage folder. `Installation` supplies the
 * installed files, a server function supplies good, bad or missing answers, and `StartingGame`
 * drives the game between them. A test alternates `run_to_question` with `click_button` and passes
 * on the step it has just answered, so that the same question isn't reported twice. The last test
 * differs: it starts this program again as a child that downloads without end, kills it, and
 * checks what it left behind.
 */
#include "platform/download.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "core/phases.h"
#include "platform/device_state.h"
#include "platform/download_state.h"
#include "platform/version.h"
#include "runtime/files/digest.h"
#include "runtime/resources.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/test_game.h"
#include "support/web_server.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

namespace fs = std::filesystem;

/// Steps of the check for new bundles, in `gamMod`.
enum Step : int { kAskFirst = 26, kAskRepair = 27, kCancelled = 29, kFailed = 30, kComplete = 31 };

/// The heights at which the buttons of these questions are, in pixels.
constexpr int kDownloadButton = 423, kRepairButton = 425, kContinueButton = 487, kStartButton = 495;

const fs::path kBaked = assets_folder();

std::string read_text(const fs::path& file) {
    return std::string(rt::as_text(rt::read_file(file).bytes));
}

/// Returns a small bundle without files, different for each number.
std::string small_bundle(int number) {
    // The four zero bytes come from the count constructor because a string literal would end at
    // the first of them. The number at the end makes the bytes, and so the digests, differ between
    // bundles.
    return std::string(rt::Bundle::kMagic) + std::string(4, '\0') + std::to_string(number);
}
// Gives the bytes of the MD5 digest as a string, which is the form that both the installed
// `_hs.bin` files and the server's answers have here.
std::string digest_of(const std::string& bytes) {
    const rt::Digest digest = rt::md5(rt::as_bytes(bytes));
    return std::string(rt::as_text(digest));
}

/// An installed game with small bundles that a test may damage or leave out.
struct Installation {
    explicit Installation(bool with_bundles = true) {
        for (const auto& entry : fs::directory_iterator(kBaked)) {
            const fs::path name = entry.path().filename();
            // Everything but the bundles is linked instead of copied. The bundles are written as
            // new files into the temporary folder, so a test can damage them without touching the
            // shared assets.
            if (name != "bundles") fs::create_symlink(entry.path(), folder / name);
        }
        // With `with_bundles` false the condition fails before the first pass, so no bundle and no
        // digest is written at all.
        for (int i = 0; with_bundles && i < kBundles; ++i) {
            const std::string stem = "bundles/data0" + std::to_string(i);
            rt::write_file(folder / (stem + ".bin"), small_bundle(i));
            // The digest is stored next to its bundle and isn't updated later. A test that changes
            // the `.bin` file therefore creates a mismatch that the game can find.
            rt::write_file(folder / (stem + "_hs.bin"), digest_of(small_bundle(i)));
        }
    }
    const fs::path& path() const { return folder.path(); }
    TemporaryFolder folder;
};

/// Answers with the same small bundles, as the game's folder on a file server would.
WebResponse serve_bundles(const std::string& path) {
    const std::string stem = "apk_files/RPG0000001/data0";
    // The length check protects the access to `path[stem.size()]` in the next step. Requests for
    // other files, such as the news, get a 404.
    if (!path.starts_with(stem) || path.size() <= stem.size()) return {"", 404};
    // The stem ends in `data0`, so the next character is the bundle's number: `data02_hs.bin`
    // gives '2' - '0' = 2. This works for a single digit only.
    const std::string bundle = small_bundle(path[stem.size()] - '0');
    return {path.ends_with("_hs.bin") ? digest_of(bundle) : bundle};
}

/// The whole game on its way to the title.
struct StartingGame : Game {
    StartingGame(const fs::path& assets, const fs::path& storage, const std::string& server)
        : Game({assets, storage, {.file_server = server}}) {}
    /// Shortens the time-out, for servers that don't answer. On a busy machine, good servers need
    /// longer than this.
    void shorten_timeout() { app.sys->download->timeout_seconds = 0.5; }

    bool is_question_open() const {
        // The step numbers are compared only in the download phase. Of the values from 26 to 31,
        // 28 doesn't count as a question, so `run_to_question` keeps running through it.
        if (app.gamPha != kPhaseDownload) return false;
        return app.gamMod == kAskFirst || app.gamMod == kAskRepair ||
               (app.gamMod >= kCancelled && app.gamMod <= kComplete);
    }
    /// Runs until the data has been checked or the player is asked a new question. Returns the
    /// phase or the step.
    int run_to_question(int previous_step = 0) {
        // The limit turns a game that gets stuck into a failed test instead of an endless one. The
        // loop also stops as soon as `run_frames` returns false.
        for (int i = 0; i < 200'000 && run_frames(); ++i) {
            if (app.gamPha == kPhaseLogo) return kPhaseLogo;
            // After a click the answered question can still be open for some frames. Without this
            // comparison, a call after the first question could return 26 again instead of going
            // on to 31.
            if (is_question_open() && app.gamMod != previous_step) return app.gamMod;
            // The frames run as fast as they can, so this gives the processor to other threads
            // while the download is at work.
            if (app.sys->data_download_end_flg == kDownloadRunning) std::this_thread::yield();
        }
        // No `Step` has this value, so the caller's comparison fails.
        return -1;
    }
    /// Clicks on the button at this height in the middle of the screen. Returns false if that ended
    /// the game.
    bool click_button(int y) {
        // `run_to_question` returns in the first frame in which it sees the question, so some more
        // frames pass before the click. The 568 below is half of the screen's width of 1136
        // pixels.
        run_frames(15);
        return click(568, y);
    }
};

TEST(Bundles, FirstStartDownloadsMissingBundles) {
    const WebServer server(serve_bundles);
    const Installation bare(false);
    const TemporaryFolder storage;
    {
        // The first game lives in a block of its own, so it is gone before the second one opens
        // the same storage.
        StartingGame game(bare.path(), storage.path(), server.address());
        ASSERT_EQ(game.run_to_question(), kAskFirst);
        game.click_button(kDownloadButton);
        ASSERT_EQ(game.run_to_question(kAskFirst), kComplete);
        game.click_button(kStartButton);
        EXPECT_EQ(game.run_to_question(kComplete), kPhaseLogo);
    }
    for (int i = 0; i < kBundles; ++i) {
        EXPECT_EQ(read_text(storage / ("data0" + std::to_string(i) + ".bin")), small_bundle(i));
    }
    // Now that all bundles are stored, the game sends no more requests to the server.
    const int request_count = server.request_count();
    StartingGame again(bare.path(), storage.path(), server.address());
    EXPECT_EQ(again.run_to_question(), kPhaseLogo);
    EXPECT_EQ(server.request_count(), request_count);
}

TEST(Bundles, DamagedBundleIsRepairedOrSkipped) {
    const Installation installed;
    // Opening for both reading and writing keeps the rest of the file, while writing alone would
    // empty it. The first byte is overwritten, so the digest no longer matches, and the temporary
    // stream closes at the end of the statement.
    std::fstream(installed.path() / "bundles/data02.bin", std::ios::in | std::ios::out).put('!');
    const TemporaryFolder storage;
    {
        StartingGame without_server(installed.path(), storage.path(), "");
        // Without a server address there is nothing to repair from, so the damaged bundle leads to
        // no question and the game goes on.
        EXPECT_EQ(without_server.run_to_question(), kPhaseLogo);
    }
    const WebServer server(serve_bundles);
    StartingGame game(installed.path(), storage.path(), server.address());
    ASSERT_EQ(game.run_to_question(), kAskRepair);
    game.click_button(kRepairButton);
    ASSERT_EQ(game.run_to_question(kAskRepair), kComplete);
    EXPECT_EQ(read_text(storage / "data02.bin"), small_bundle(2));
    // Only the damaged bundle is fetched: the intact one stays in the installation and gets no
    // copy in the storage.
    EXPECT_FALSE(fs::exists(storage / "data01.bin"));
}

/// Announces newer bundles, but every download fails in a different way.
class FailingServer {
  public:
    WebResponse operator()(const std::string& path) {
        const bool digest = path.ends_with("_hs.bin");
        // The first `kBundles` requests for digests belong to the search for newer bundles. They
        // get a well-formed digest that matches no installed bundle, so the game believes that
        // there is something to fetch.
        if (digest && digest_count_ < kBundles) {
            ++digest_count_;
            return {std::string(16, 'n')};
        }
        // From then on each request for a digest begins a new try, and the bundle requested after
        // it is answered by the same case. The tries are a digest that is one byte too long, an
        // answer that stops after 5 bytes and hangs, a good digest with a bundle cut off after 5
        // bytes, and finally complete answers whose contents don't match the digest.
        if (digest) ++try_count_;
        switch (try_count_) {
            case 1:
                return {"seventeen bytes !"};
            case 2:
                return {.body = std::string(16, 'n'), .body_limit = 5, .hangs = true};
            case 3:
                // `npos` leaves the digest whole, so this try gets as far as the bundle and fails
                // there.
                return {.body = std::string(16, 'n'), .body_limit = digest ? std::string::npos : 5};
            default:
                return {std::string(16, 'n')};
        }
    }

  private:
    int digest_count_ = 0, try_count_ = 0;
};

TEST(Bundles, InstalledGameStartsDespiteFailedDownloads) {
    // The lambda has to be `mutable` because each call changes the counters in its captured
    // `FailingServer`.
    const WebServer server(
        [bad = FailingServer()](const std::string& path) mutable { return bad(path); });
    const Installation installed;
    const TemporaryFolder storage;
    {
        StartingGame game(installed.path(), storage.path(), server.address());
        ASSERT_EQ(game.run_to_question(), kAskRepair);
        // The time-out is shortened after the first question because the search for newer bundles
        // has to succeed before that, even on a busy machine.
        game.shorten_timeout();
        game.click_button(kRepairButton);
        ASSERT_EQ(game.run_to_question(kAskRepair), kFailed);
        // A failed download must leave nothing under the final name, or the next start could take
        // it for a stored bundle.
        EXPECT_FALSE(fs::exists(storage / "data00.bin"));
        game.click_button(kContinueButton);
        EXPECT_EQ(game.run_to_question(kFailed), kPhaseLogo) << "the button should start the game";
    }
    // This start uses the storage that the failed game left behind, and it must reach the logo
    // without asking again.
    StartingGame next_start(installed.path(), storage.path(), server.address());
    EXPECT_EQ(next_start.run_to_question(), kPhaseLogo);
}

TEST(Bundles, GameStartsWithoutAWorkingServer) {
    const WebServer broken([](const std::string&) { return WebResponse{"out of order", 503}; });
    // The first address is a local port on which no server is expected, so the connection itself
    // fails. The second one connects, but answers each request with an error.
    for (const std::string& address : {std::string("http://127.0.0.1:1/"), broken.address()}) {
        const Installation installed;
        const TemporaryFolder storage;
        StartingGame game(installed.path(), storage.path(), address);
        EXPECT_EQ(game.run_to_question(), kPhaseLogo) << address;
    }
    // Only the second pass contacts this server. The low limit shows that the game soon gives up
    // instead of trying again and again.
    EXPECT_LE(broken.request_count(), 4);
}

TEST(Bundles, BackKeyCancelsTheDownload) {
    const WebServer server(serve_bundles);
    const Installation bare(false);
    const TemporaryFolder storage;
    StartingGame game(bare.path(), storage.path(), server.address());
    ASSERT_EQ(game.run_to_question(), kAskFirst);
    game.press(rt::Key::escape);
    // The key takes effect within `press`, so the step can be checked without running to the next
    // question.
    EXPECT_EQ(game.app.gamMod, kCancelled);
    game.click_button(kContinueButton);
    EXPECT_EQ(game.run_to_question(kCancelled), kPhaseLogo)
        << "the game should start without bundles, because it can read the unbundled files";
}

/// A server that sends single bytes would otherwise keep the player waiting for ever.
TEST(Bundles, SilentOrVerySlowServerTimesOut) {
    const Installation bare(false);
    for (const bool drips : {false, true}) {
        const WebServer server([&](const std::string& path) {
            WebResponse answer = serve_bundles(path);
            const bool is_digest = path.ends_with("_hs.bin");
            // Without `drips`, digests and bundles alike get an answer without a single byte. With
            // it, the digests are good and each bundle stops after 20 of its 100,000 bytes, so the
            // time-out is tried in both stages of a download.
            if (!drips || !is_digest)
                answer = {.body = std::string(100'000, 'x'),
                          .body_limit = drips ? 20u : 0u,
                          .hangs = true};
            return answer;
        });
        const TemporaryFolder storage;
        StartingGame game(bare.path(), storage.path(), server.address());
        ASSERT_EQ(game.run_to_question(), kAskFirst);
        game.shorten_timeout();
        game.click_button(kDownloadButton);
        // The time-out counts real seconds and not frames, so a steady clock measures it. The
        // limit of 60 seconds leaves a wide margin over time-outs of half a second.
        const auto begun = std::chrono::steady_clock::now();
        ASSERT_EQ(game.run_to_question(kAskFirst), kFailed) << drips;
        EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(60));
    }
    // The player doesn't have to wait twice: if the server didn't respond when the game looked for
    // newer bundles, the game doesn't offer to repair damaged bundles from it.
    const Installation damaged;
    std::fstream(damaged.path() / "bundles/data02.bin", std::ios::in | std::ios::out).put('!');
    const WebServer silent([](const std::string&) {
        return WebResponse{.body = "x", .body_limit = 0, .hangs = true};
    });
    const TemporaryFolder storage;
    StartingGame game(damaged.path(), storage.path(), silent.address());
    // Here the time-out is shortened before the first run, because the search for newer bundles is
    // itself the request that has to time out.
    game.shorten_timeout();
    EXPECT_EQ(game.run_to_question(), kPhaseLogo);
}

TEST(Bundles, DownloadedBundlesAreKeptWhenTheServerIsGone) {
    const Installation installed;
    const TemporaryFolder storage;
    {
        const WebServer server([](const std::string& path) {
            WebResponse answer = serve_bundles(path);
            const std::string newer = small_bundle(9);
            // Digest and bundle are both replaced, so the newer `data00` is consistent in itself
            // and differs from the installed one. The other bundles match, so it alone has to be
            // fetched.
            if (path.find("data00") != path.npos)
                answer = {path.ends_with("_hs.bin") ? digest_of(newer) : newer};
            return answer;
        });
        // Being declared after the server, this game is destroyed before it. When the block ends,
        // neither is left and only the storage remains.
        StartingGame game(installed.path(), storage.path(), server.address());
        ASSERT_EQ(game.run_to_question(), kAskRepair);
        game.click_button(kRepairButton);
        ASSERT_EQ(game.run_to_question(kAskRepair), kComplete);
    }
    // A second bundle is damaged now, so that the next start has a reason to ask for a repair that
    // can't succeed.
    std::fstream(installed.path() / "bundles/data02.bin", std::ios::in | std::ios::out).put('!');
    StartingGame game(installed.path(), storage.path(), "http://127.0.0.1:1/");
    ASSERT_EQ(game.run_to_question(), kAskRepair);
    game.click_button(kRepairButton);
    ASSERT_EQ(game.run_to_question(kAskRepair), kFailed);
    // The failed repair must not make the game fall back to the older installed copy of the bundle
    // that it had already downloaded.
    EXPECT_EQ(game.app.sys->download->bundle_files[0], storage / "data00.bin");
}

TEST(News, IsShownOnceWithoutControlCharacters) {
    const WebServer server([](const std::string& path) {
        // The bell character, the Windows line end and the run of 100 letters test that control
        // characters are removed and long lines are broken.
        return path.ends_with("news.txt") ? WebResponse{"新しい\a旅\r\n" + std::string(100, 'x')}
                                          : serve_bundles(path);
    });
    const Installation installed;
    const TemporaryFolder storage;
    StartingGame game(installed.path(), storage.path(), server.address());
    ASSERT_EQ(game.run_to_question(), kPhaseLogo);
    // Enters the phase directly, without playing the logo first.
    game.app.gamPha = kPhaseTitleSetUp;
    constexpr int kNewsFinished = 2;  // a value of `news_flg`
    // Puts the window, the pages and the flag back, so that one game can go through the news
    // twice. It then runs frames until the flag says that the news is finished or 120 real seconds
    // have passed.
    const auto wait_for_news = [&] {
        game.app.sys->device->window = DeviceState::Window::none;
        game.app.sys->device->pages.clear();
        game.app.sys->news_flg = 0;
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(120);
        while (game.app.sys->news_flg != kNewsFinished && std::chrono::steady_clock::now() < end) {
            game.machine.run_frame();
            // Both counters go back to 0 after each frame, so neither the fade nor the title's
            // animation gets ahead while the answer is on its way.
            game.app.fade_cnt = game.app.titleAnimTime = 0;
        }
        return game.app.sys->device->pages;
    };
    const auto pages = wait_for_news();
    // This has to be an assertion that ends the test, because the lines below read `pages[0]`.
    ASSERT_EQ(pages.size(), 1u);
    // The server sent two lines. The page has four because the 100 letters don't fit on one.
    EXPECT_EQ(pages[0].size(), 4u);
    EXPECT_EQ(pages[0][0], "新しい旅");
    EXPECT_TRUE(wait_for_news().empty());
}

TEST(Bundles, BakedBundlesAreCompleteAndMatchTheirLists) {
    const TemporaryFolder storage;
    TestGame game;
    const rt::Resources resources(kBaked);
    // Adding an empty name to the path gives it the separator at its end.
    game.sys.mem_path = (storage / "").string();
    bundles_init(game.app, resources);
    // The storage is empty, so each copy that is selected here has to be the installed one.
    for (int i = 0; i < kBundles; ++i) EXPECT_TRUE(select_bundle_copy(game.app, i)) << i;
    for (int no = 0; no < 14; ++no) EXPECT_TRUE(bundled_music(game.app, no)) << no;
    EXPECT_TRUE(read_bundled(game.app, "set_020"));
    EXPECT_FALSE(read_bundled(game.app, "nothing"));
}

/// Fetches bundles one after the other, in a game without a window.
void download_forever(const std::string& server, const fs::path& storage) {
    TestGame game;
    // This folder doesn't exist, so the stored bundles are the only ones that can be found.
    const rt::Resources nothing(storage / "none");
    game.sys.mem_path = (storage / "").string();
    bundles_init(game.app, nothing, server);
    rt::Clock clock;
    rt::RoutineScheduler routines(clock);
    // This loop has no exit. The parent process ends it with a signal, which can strike at any
    // point of a fetch or a write.
    for (;;) {
        start_wait_timer(game.app);
        const rt::RoutineHandle task = routines.start(data_download_task(game.app));
        while (task.running()) {
            // The clock is moved by hand, so the routines see 60 frames a second however fast the
            // loop runs.
            clock.advance(1.0F / 60);
            routines.run_frame();
        }
    }
}

TEST(Bundles, AKilledDownloadLeavesWholeFiles) {
    // This branch is taken in the child process. Its call doesn't return, so the child doesn't
    // reach the part below that starts and kills children.
    if (const char* server = std::getenv("FETCH_FROM")) {
        download_forever(server, std::getenv("FETCH_TO"));
    }
    // The server always has something new, so that every fetch writes.
    std::atomic<int> version = 0;
    // The letter changes with each version and repeats after 26: version 27 gives 'b' again, as
    // version 1 does. A neighbouring version therefore has a different digest.
    const auto body = [](int version) {
        return std::string(300'000, static_cast<char>('a' + version % 26));
    };
    const WebServer server([&](const std::string& path) {
        if (!path.ends_with("_hs.bin")) return WebResponse{body(version)};
        // A request for a digest moves on to the next version, and the bundle requested after it
        // gets that same version. With version 0, the digest is that of version 1, and so is the
        // bundle. The pair matches only because the game asks for the digest first.
        const rt::Digest digest = rt::md5(rt::as_bytes(body(++version)));
        return WebResponse{std::string(rt::as_text(digest))};
    });
    const TemporaryFolder storage;
    const char* rounds = std::getenv("KILLS");
    int stored_count = 0;
    for (int round = 0; round < (rounds ? std::atoi(rounds) : 10); ++round) {
        // The strings need names of their own, because the arrays below hold pointers into them
        // while the child is being started.
        std::string from = "FETCH_FROM=" + server.address(),
                    to = "FETCH_TO=" + storage.path().string();
        std::string filter = "--gtest_filter=Bundles.AKilledDownloadLeavesWholeFiles";
        char* arguments[] = {const_cast<char*>("device_tests"), filter.data(), nullptr};
        // The child's environment consists of these two variables alone, and the first one sends
        // it into the branch at the top of this test.
        char* variables[] = {from.data(), to.data(), nullptr};
        pid_t child = 0;
        ASSERT_EQ(posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments, variables), 0);
        const int begun = server.request_count() + 3;
        // Waits until three more requests have arrived, so that the child is at work when it is
        // killed. The limit is 30,000 pauses of a millisecond.
        for (int i = 0; i < 30'000 && server.request_count() < begun; ++i) usleep(1000);
        // Moves the kill to another moment in each round: 0, 7919, 15838 and then 3757
        // microseconds, since 23757 is reduced by 20000.
        usleep(static_cast<useconds_t>(round * 7919 % 20'000));
        kill(child, SIGKILL);
        // Waits until the child is really gone, so that it can't write while the files are
        // checked.
        waitpid(child, nullptr, 0);
        // A child killed before it stored its first bundle proves nothing, so the round isn't
        // counted. The storage is shared, so later rounds also start from what earlier kills left.
        if (!fs::exists(storage / "data00.bin")) continue;
        ++stored_count;
        TestGame next_start;
        const rt::Resources nothing(storage / "none");
        next_start.sys.mem_path = (storage / "").string();
        bundles_init(next_start.app, nothing, server.address());
        // Nothing is installed, so this succeeds only if the stored bundle is accepted as whole.
        ASSERT_TRUE(select_bundle_copy(next_start.app, 0)) << "round " << round;
    }
    std::cout << stored_count << " of the killed downloads had stored a bundle\n";
    // Without this check the test would also pass if no round had ever stored a bundle.
    EXPECT_GT(stored_count, 0);
}

}  // namespace
