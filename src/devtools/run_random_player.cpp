/*
 * Plays a quest repeatedly with random detours and saves plays that go wrong as play files. First
 * the given play and its alternatives are played without detours and joined into one route, which
 * all later plays follow, so it has to be complete before the first seed. Then each seed gets a
 * play in a fresh game. A play that doesn't finish is replayed with steps left out, and the
 * shortest version found that still gets stuck is written together with a picture. Fault
 * descriptions are remembered across seeds, so that repeated faults don't produce more files.
 */
#include "devtools/run_random_player.h"

#include <algorithm>
#include <cstddef>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "devtools/headless_game.h"
#include "devtools/play_script.h"
#include "devtools/random_player.h"
#include "runtime/files/files.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

/// A separate game and the `RandomPlayer` that plays it.
struct Session {
    Session(const ProgramOptions& options, const StartPoint& start, unsigned seed)
        : game(options, start, seed) {
        player.emplace(game.machine, game.host.app(), options.assets / "story",
                       input_device_named(options.device), game.values);
        player->disable_drawing();
        player->prints_goals = options.guided;
    }

    HeadlessGame game;
    // Declared after `game`, because it is built from the game's parts and members are destroyed
    // in reverse order: the player goes first.
    std::optional<RandomPlayer> player;
};

// The outcome of one play. `picture` stays empty if the play was completed.
struct Run {
    RandomPlayer::Result result;
    rt::Image picture;
};

/// Returns the play files named in "# or FILE" lines. They show how the quest continues after a
/// different answer.
std::vector<fs::path> alternative_plays(const fs::path& play) {
    constexpr std::string_view kPrefix = "# or ";
    // File names are relative to the folder of `play`. Only this file is searched: "# or" lines in
    // the alternatives themselves aren't followed.
    std::vector<fs::path> plays;
    std::ifstream in(play);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(kPrefix))
            plays.push_back(play.parent_path() / line.substr(kPrefix.size()));
    return plays;
}

// Keeps what is shared between seeds. The games aren't kept here: a `Session` lives for a single
// play.
class RandomPlayTest {
  public:
    // Keeps a reference to `options`, which must outlive this object. Without a screenshot folder,
    // results go to the folder `found` in the storage folder.
    RandomPlayTest(const ProgramOptions& options)
        : options_(options),
          start_options_(read_start_options(options.play_file)),
          name_(options.play_file.stem().string()),
          output_folder_(options.screenshot_folder.empty() ? options.storage / "found"
                                                           : options.screenshot_folder),
          start_(require_start_point(options.play_file)) {}

    int run() {
        try {
            // The main play comes first, then the alternatives are added to it. An alternative may
            // begin elsewhere, so its own start point is read. If one of them fails, no random
            // play is started.
            route_ = record_route(options_.play_file, start_);
            for (const fs::path& play : alternative_plays(options_.play_file))
                route_.add(record_route(play, require_start_point(play)));
        } catch (const std::runtime_error& error) {
            std::cout << name_ << ": the play fails even without detours: " << error.what()
                      << std::endl;
            return 1;
        }
        int dead_ends = 0;
        // Seeds are consecutive: without a given seed, three plays use 1, 2 and 3.
        for (unsigned seed = first_seed(); seed < first_seed() + options_.random_play_count; ++seed)
            dead_ends += play(seed);
        return dead_ends ? 1 : 0;
    }

  private:
    unsigned first_seed() const { return options_.seed.value_or(1); }

    Route record_route(const fs::path& play, const StartPoint& start) const {
        // The temporary session lasts until the end of this statement, so the game still exists
        // while the route is recorded.
        return Session(options_, start, first_seed())
            .player->record_route(read_expanded_play(play));
    }

    Run play_with_detours(const std::vector<PlayStep>& first_steps, int detours, unsigned seed) {
        Session session(options_, start_, seed);
        Run run{session.player->play_with_detours(route_, first_steps, detours, seed), {}};
        // The picture has to be taken here, because the session and its game are destroyed on
        // return.
        if (!run.result.is_completed) run.picture = session.player->take_screenshot();
        return run;
    }

    /// Plays the quest with detours and reports the result. Returns whether the party has got into
    /// a dead end.
    bool play(unsigned seed) {
        constexpr int kMinDetours = 8, kStepsPerDetour = 8;
        const int waypoint_count = static_cast<int>(route_.waypoints.size());
        // Long quests get one detour for every eight waypoints, others the minimum: 200 waypoints
        // give 25 detours, but 40 would give 5 and are raised to 8.
        const int detours = std::max(kMinDetours, waypoint_count / kStepsPerDetour);
        // The party runs in every second play. Most players run as soon as they know how.
        const PlayStep set_pace = parse_play_step("set S[" + std::to_string(saved::dash_on.index) +
                                                  "]=" + std::to_string(seed % 2));
        Run run = play_with_detours({set_pace}, detours, seed);
        const std::string prefix = name_ + " " + std::to_string(seed) + ": ";
        // Comes before the shortening, which replaces `run`. Faults that occur during the
        // shortened replays aren't reported.
        for (const RandomPlayer::Fault& fault : run.result.faults) report_fault(fault, seed);
        if (run.result.is_completed) {
            report_missed_scenes(run.result, prefix);
            std::cout << prefix << "ended" << std::endl;
            return false;
        }
        // From here on, `run` is the shortened play. The message, the file and the return value
        // all describe that one, not the play that got stuck first.
        run = shorten_play(std::move(run), seed);
        const fs::path file = output_folder_ / (name_ + "_" + std::to_string(seed) + ".play");
        write_play_file(run, file, seed);
        std::cout << prefix
                  << (run.result.is_dead_end ? "DEAD END at " : "the party can't continue at ")
                  << run.result.position << "; " << run.result.goal << "; " << run.result.last_error
                  << "; " << file.string() << std::endl;
        return run.result.is_dead_end;
    }

    /// Reports scenes of the original route that were never played. Ignores dialogue that follows
    /// an answer, because the play may have given a different one.
    void report_missed_scenes(const RandomPlayer::Result& result, const std::string& prefix) const {
        constexpr int kMinLines = 10;
        // Lines are compared by their text alone, so a line that occurs twice in the route counts
        // as heard in both places.
        const std::set<std::string> heard_lines(result.dialogue.begin(), result.dialogue.end());
        const auto is_heard = [&](const std::string& line) { return heard_lines.contains(line); };
        const auto end = route_.dialogue.end();
        auto first_missed = std::find_if_not(route_.dialogue.begin(), end, is_heard);
        while (first_missed != end) {
            const auto next_heard = std::find_if(first_missed, end, is_heard);
            const auto count = next_heard - first_missed;
            const bool begins_with_answer = first_missed->starts_with("> ");
            if (count >= kMinLines && !begins_with_answer)
                std::cout << prefix << "the play has skipped " << count
                          << " lines of the quest's text, beginning with " << *first_missed
                          << std::endl;
            first_missed = std::find_if_not(next_heard, end, is_heard);
        }
    }

    /// Shortens a play that got stuck: removes failed steps, then each detour that isn't needed to
    /// get stuck.
    Run shorten_play(Run run, unsigned seed) {
        constexpr int kNoDetours = 0;
        using PlayedStep = RandomPlayer::PlayedStep;
        std::vector<PlayedStep> needed_steps = run.result.steps;
        // Replays the needed steps without the ones that `is_removed` selects, adding no new
        // detours. If the party is still stuck, the shorter list and its run replace the current
        // ones; otherwise both stay as they were. Any unfinished play counts as stuck, whether or
        // not it is a dead end.
        const auto try_without = [&](const std::function<bool(const PlayedStep&)>& is_removed) {
            std::vector<PlayedStep> fewer_steps = needed_steps;
            std::erase_if(fewer_steps, is_removed);
            std::vector<PlayStep> first_steps;
            for (const PlayedStep& played : fewer_steps) first_steps.push_back(played.step);
            Run shorter_run = play_with_detours(first_steps, kNoDetours, seed);
            const bool is_still_stuck = !shorter_run.result.is_completed;
            if (!is_still_stuck) return;
            needed_steps = std::move(fewer_steps);
            run = std::move(shorter_run);
        };
        // Read before the first replay, because `try_without` may replace `run` with a play that
        // was asked for no detours.
        const int detour_count = run.result.detour_count;
        try_without([](const PlayedStep& played) { return played.has_failed; });
        // Detours are numbered from 1. Each attempt builds on the removals accepted so far, and a
        // rejected one isn't tried again. With 8 detours, this function plays the quest nine
        // times, including the attempt without failed steps.
        for (int detour = 1; detour <= detour_count; ++detour)
            try_without([&](const PlayedStep& played) { return played.detour == detour; });
        return run;
    }

    /// Reports a fault. Saves the first play in which it occurred, to reproduce it.
    void report_fault(const RandomPlayer::Fault& fault, unsigned seed) {
        std::cout << name_ << ' ' << seed << ": " << fault.description << "; at " << fault.position;
        // The position isn't part of the comparison: the same description at another place is
        // printed, but gets no second file. The number in the file name is the size of the set
        // after insertion, so it counts on across seeds: if seed 1 finds the first fault and seed
        // 3 the second, their files end in `_1_fault_1.play` and `_3_fault_2.play`.
        if (reported_faults_.insert(fault.description).second) {
            const fs::path file =
                output_folder_ / (name_ + "_" + std::to_string(seed) + "_fault_" +
                                  std::to_string(reported_faults_.size()) + ".play");
            write_play_file(file, fault.description + "; at " + fault.position, fault.steps, seed);
            std::cout << "; " << file.string();
        }
        std::cout << std::endl;
    }

    void write_play_file(const Run& run, const fs::path& file, unsigned seed) const {
        // Cut at the first line break below, because further lines of the error would lack the "#
        // " and stand among the steps. Without a line break, the whole text is kept.
        const std::string& why = run.result.last_error;
        write_play_file(file,
                        "The party is stuck at " + run.result.position +
                            ".\n# Goal in the menu: " + run.result.goal +
                            "\n# Last step that failed: " + why.substr(0, why.find('\n')),
                        run.result.steps, seed);
        // Must follow the call above, which creates the folder. The picture has the same name as
        // the play file.
        rt::write_png(fs::path(file).replace_extension(".png"), run.picture);
    }

    void write_play_file(const fs::path& file, const std::string& remark,
                         const std::vector<RandomPlayer::PlayedStep>& steps, unsigned seed) const {
        fs::create_directories(file.parent_path());
        std::ofstream out(file);
        // The second line repeats the start options of the original play and adds the seed of this
        // one.
        out << "# " << remark << "\n# with";
        for (const std::string& word : start_options_) out << ' ' << word;
        out << " --seed " << seed << '\n';
        // Steps that failed are kept, but marked with "try ".
        for (const RandomPlayer::PlayedStep& played : steps)
            out << (played.has_failed ? "try " : "") << played.step.text() << '\n';
        // The added "_again" keeps a replay from overwriting the picture saved with a stuck play.
        out << "print cell goal people text\nshot " << file.stem().string() << "_again.png\n";
    }

    const ProgramOptions& options_;
    std::vector<std::string> start_options_;
    std::string name_;
    fs::path output_folder_;
    StartPoint start_;
    Route route_;
    // Descriptions of the faults from all seeds so far.
    std::set<std::string> reported_faults_;
};

}  // namespace

int run_random_plays(const ProgramOptions& options) { return RandomPlayTest(options).run(); }

}  // namespace seirinki
