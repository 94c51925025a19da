// A build, `--watch` and a manual bake may run in the same folder at the same time. They have to
// wait for each other, and a later run has to repair what an interrupted one has left.

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>
#include <vector>

#include "bake/baker.h"
#include "bake/map_text.h"
#include "support/temporary_folder.h"

// Each test hands jobs to `run_jobs` in a temporary folder and then looks at what is left there:
// the files, how often a job ran, or how many ran at once. Later tests call `run_jobs` several
// times on one folder, because what it does depends on what the earlier calls left behind. Here
// the two threads are joined at the end of their block, so both bakes have ended before the
// results are checked.
TEST(BakeLock, RunsInOneFolderTakeTurns) {
    const TemporaryFolder folder;
    const bake::Folders folders{folder / "content", folder / "assets"};
    std::atomic<int> running = 0, max_running = 0;
    const auto bake_once = [&] {
        const bake::Job job{.name = "one", .outputs = {folders.assets / "one"}, .run = [&] {
                                max_running = std::max<int>(max_running, ++running);
                                // Without the pause, two bakes that ignore each other could still
                                // miss one another by chance.
                                std::this_thread::sleep_for(std::chrono::milliseconds(50));
                                bake::write_file(folders.assets / "one", "whole");
                                --running;
                            }};
        EXPECT_EQ(bake::run_jobs(folders.assets, {job}), 0);
    };
    { const std::jthread first(bake_once), second(bake_once); }
    EXPECT_EQ(max_running, 1);
    EXPECT_EQ(bake::read_file(folders.assets / "one"), "whole");
}

TEST(BakeLock, JobsRunOneByOneIfOnlyOneIsAllowed) {
    const TemporaryFolder folder;
    std::atomic<int> running = 0, max_running = 0;
    std::vector<bake::Job> jobs;
    // These jobs never write their outputs; only the number running at once matters here.
    for (const char* const name : {"one", "two", "three"})
        jobs.push_back({.name = name, .outputs = {folder / name}, .run = [&] {
                            max_running = std::max<int>(max_running, ++running);
                            std::this_thread::sleep_for(std::chrono::milliseconds(50));
                            --running;
                        }});
    setenv("CMAKE_BUILD_PARALLEL_LEVEL", "1", 1);
    EXPECT_EQ(bake::run_jobs(folder.path(), jobs), 0);
    // The variable belongs to the whole process, so the limit would otherwise stay in force for
    // later tests.
    unsetenv("CMAKE_BUILD_PARALLEL_LEVEL");
    EXPECT_EQ(max_running, 1);
}

TEST(BakeLock, InterruptedOutputIsMadeAgain) {
    const TemporaryFolder folder;
    const auto file = folder / "one";
    const auto bake_it = [&](const std::string& content, bool ended) {
        // The content is also the setting, so a job with other content counts as changed and has
        // to run.
        bake::Job job{.name = "one", .outputs = {file}, .settings = content};
        job.run = [&, ended] {
            bake::write_file(file, content);
            // `_exit` ends the process inside the job, before `run_jobs` can finish its work. It
            // also skips destructors, so the child doesn't clean up objects it shares with the
            // parent.
            if (ended) _exit(0);
        };
        bake::run_jobs(folder.path(), {job});
    };
    bake_it("as it was", false);
    const pid_t run = fork();
    if (run == 0) bake_it("edited", true);
    waitpid(run, nullptr, 0);
    // If the child had written nothing, the file would still hold "as it was" and the last check
    // would prove nothing.
    ASSERT_EQ(bake::read_file(file), "edited");
    // The settings equal those of the last completed run, so comparing only with that run would
    // wrongly keep "edited".
    bake_it("as it was", false);
    EXPECT_EQ(bake::read_file(file), "as it was")
        << "the output of the interrupted run must be made again";
}

TEST(BakeLock, EmptiedOutputIsMadeAgain) {
    const TemporaryFolder folder;
    int run_count = 0;
    const auto bake_it = [&] {
        bake::Job job{.name = "place", .outputs = {folder / "words", folder / "boxes"}};
        job.run = [&] {
            bake::write_file(folder / "words", std::to_string(++run_count));
            // This output is empty by design, while "words" is empty only after the test has
            // cleared it.
            bake::write_file(folder / "boxes", "");
        };
        EXPECT_EQ(bake::run_jobs(folder.path(), {job}), 0);
        return run_count;
    };
    bake_it();
    EXPECT_EQ(bake_it(), 1) << "an empty output must not cause another run";
    bake::write_file(folder / "words", "");
    EXPECT_EQ(bake_it(), 2);
}

TEST(BakeLock, OutputIsMadeAgainWhenADynamicInputChanges) {
    const TemporaryFolder folder;
    const auto ground = folder / "ground", script = folder / "script";
    int run_count = 0;
    const auto bake_it = [&](const std::string& land) {
        // The second call writes "grass" again; a rewrite with the same content must not cause a
        // run.
        bake::write_file(ground, land);
        bake::Job job{.name = "script", .outputs = {script}};
        job.run = [&] { bake::write_file(script, std::to_string(++run_count)); };
        // The list is empty before the first run and names `ground` once after it, so the input
        // becomes known only through running the job.
        job.dynamic_inputs = [&] { return std::vector(run_count, ground); };
        EXPECT_EQ(bake::run_jobs(folder.path(), {job}), 0);
        return run_count;
    };
    EXPECT_EQ(bake_it("grass"), 1);
    EXPECT_EQ(bake_it("grass"), 1);
    EXPECT_EQ(bake_it("a wall"), 2);
}

TEST(BakeLock, ObsoleteOutputsAreRemovedAfterASuccessfulRun) {
    const TemporaryFolder folder;
    const auto bake_it = [&](const std::string& name, bool wrong) {
        const auto file = folder / name;
        const bake::Job job{.name = name, .outputs = {file}, .run = [=] {
                                // The file is written before the exception, so even a failed job
                                // leaves an output behind.
                                bake::write_file(file, "");
                                if (wrong) throw std::runtime_error("a mistake");
                            }};
        return bake::run_jobs(folder.path(), {job});
    };
    EXPECT_EQ(bake_it("old", false), 0);
    EXPECT_EQ(bake_it("renamed", true), 1);
    EXPECT_EQ(bake_it("final", false), 0);
    EXPECT_FALSE(exists(folder / "old"))
        << "an output without a job must be removed, even if a run in between had errors";
    EXPECT_FALSE(exists(folder / "renamed"))
        << "the output of a failed job must be removed once the job is gone";
}

TEST(BakeLock, MissingIncludedFilesAreNoInputs) {
    const TemporaryFolder folder;
    const auto map = folder / "m0_new.map";
    bake::write_file(map, "with twon\n");
    EXPECT_EQ(bake::map_source_files(map), std::vector{map})
        << "the list must leave out the missing file \"twon\"; the error is reported when the map "
           "is read";
}
