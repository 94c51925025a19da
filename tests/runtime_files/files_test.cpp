/*
 * Checks reading and writing of files, the choice of the user's folders, and MD5. The tests work
 * in temporary folders with real links, environment variables and a killed child process. What
 * they ask of writing is that a file holds either its old or its new contents and that links
 * aren't followed.
 */
#include "runtime/files/files.h"

#include <gtest/gtest.h>
#include <pwd.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

#include "runtime/files/digest.h"
#include "support/temporary_folder.h"

namespace {

using Outcome = rt::FileContent::Outcome;

TEST(Files, MissingAndUnreadableFilesAreDistinguished) {
    const TemporaryFolder folder;
    EXPECT_EQ(rt::read_file(folder / "none").outcome, Outcome::missing);
    EXPECT_EQ(rt::read_file(folder.path()).outcome, Outcome::failed);
    ASSERT_TRUE(rt::write_file(folder / "a/b/file", "12345"));
    EXPECT_EQ(rt::as_text(rt::read_file(folder / "a/b/file").bytes), "12345");
    // A file above the given limit counts as failed and isn't cut, whereas `read_start` cuts on
    // purpose and accepts a file that is shorter than asked.
    EXPECT_EQ(rt::read_file(folder / "a/b/file", 4).outcome, Outcome::failed);
    EXPECT_EQ(rt::as_text(rt::read_start(folder / "a/b/file", 3).bytes), "123");
    EXPECT_EQ(rt::as_text(rt::read_start(folder / "a/b/file", 9).bytes), "12345");
    // Missing parent folders are created, as above, but neither a folder nor a file in the way is
    // replaced.
    EXPECT_FALSE(rt::write_file(folder / "a/b", "a folder is in the way"));
    EXPECT_FALSE(rt::write_file(folder / "a/b/file/c", "a file is in the way"));
}

/// The game stores downloads in folders in which other people may have put links.
TEST(Files, AreNeverWrittenThroughALink) {
    const TemporaryFolder folder;
    rt::write_file(folder / "letter", "dear friend");
    std::filesystem::create_symlink("letter", folder / "news");
    // This name has a link too, so a writer that prepares its new contents under it would be
    // caught as well. The first round meets the links, the second what the first has left.
    std::filesystem::create_symlink("letter", folder / "news.new");
    for (int i = 0; i < 2; ++i) rt::write_file(folder / "news", "anything");
    EXPECT_EQ(rt::as_text(rt::read_file(folder / "news").bytes), "anything");
    EXPECT_EQ(rt::as_text(rt::read_file(folder / "letter").bytes), "dear friend");
}

TEST(Files, KilledWriterLeavesAWholeFile) {
    const TemporaryFolder folder;
    const auto file = folder / "save";
    // The texts differ in length and letter, so a cut or mixed file matches neither.
    const std::string contents[] = {std::string(200'000, 'a'), std::string(300'000, 'b')};
    ASSERT_TRUE(rt::write_file(file, contents[0]));
    for (int round = 0; round < 40; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            // The child stays in this loop until it is killed, so it never goes on with the tests
            // of its parent.
            for (int i = 0;; ++i) rt::write_file(file, contents[i % 2]);
        }
        // The pause grows from 500 to 5843 µs, so that the signal hits different moments of
        // writing.
        usleep(static_cast<useconds_t>(500 + round * 137));
        kill(writer, SIGKILL);
        // The child has to be gone before the file is read, or it could still be changing it.
        waitpid(writer, nullptr, 0);
        const rt::FileContent found = rt::read_file(file);
        const std::string_view text = rt::as_text(found.bytes);
        ASSERT_TRUE(text == contents[0] || text == contents[1]) << text.size() << " bytes";
    }
}

TEST(Files, FoldersFollowTheUsersSettings) {
    const TemporaryFolder home;
    setenv("HOME", home.path().c_str(), 1);
    // A relative path in this variable is ignored, so the data folder falls back to the one under
    // the home folder.
    setenv("XDG_DATA_HOME", "relative/does/not/count", 1);
    setenv("XDG_CONFIG_HOME", (home / "conf").c_str(), 1);
    unsetenv("XDG_PICTURES_DIR");
    EXPECT_EQ(rt::data_folder("game"), home / ".local/share/game");
    EXPECT_EQ(rt::config_folder("game"), home / "conf/game");
    EXPECT_EQ(rt::pictures_folder(), home / "Pictures");
    // The settings file is looked up in the config folder set above, and `$HOME` in it is
    // replaced. The variable of the environment, set next, takes precedence over the file.
    rt::write_file(home / "conf/user-dirs.dirs", "# mine\nXDG_PICTURES_DIR=\"$HOME/画像\"\n");
    EXPECT_EQ(rt::pictures_folder(), home / "画像");
    setenv("XDG_PICTURES_DIR", "/elsewhere", 1);
    EXPECT_EQ(rt::pictures_folder(), "/elsewhere");
    // Without `HOME`, the home folder comes from the user's account, or is "/" if there is none.
    // These changes of the environment stay in place for later tests in the same process.
    unsetenv("HOME");
    const passwd* account = getpwuid(getuid());  // in a container, the user may have no account
    const std::filesystem::path known = account ? account->pw_dir : "/";
    EXPECT_EQ(rt::data_folder("game"), known / ".local/share/game");
}

TEST(Files, Md5OfKnownTexts) {
    const auto hex = [](std::string_view text) {
        std::string out;
        for (const std::byte b : rt::md5(rt::as_bytes(text))) {
            // Two digits and the terminating zero. The width of 2 keeps leading zeros: the byte 9
            // becomes "09".
            char two[3];
            snprintf(two, sizeof two, "%02x", static_cast<unsigned>(b));
            out += two;
        }
        return out;
    };
    EXPECT_EQ(hex(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(hex("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
}

}  // namespace
