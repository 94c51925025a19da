#include "devtools/run_random_player.h"

#include <algorithm>
#include <cstddef>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "devtools/headless_game.h"
#include "devtools/play_script.h"
#include "devtools/random_player.h"
#include "runtime/files/files.h"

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
    std::optional<RandomPlayer> player;
};

struct Run {
    RandomPlayer::Result result;
    rt::Image picture;
};

/// Returns the play files named in "# or FILE" lines. They show how the quest continues after a
/// different answer.
std::vector<fs::path> alternative_plays(const fs::path& play) {
    constexpr std::string_view kPrefix = "# or ";
    std::vector<fs::path> plays;
    std::ifstream in(play);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(kPrefix))
            plays.push_back(play.parent_path() / line.substr(kPrefix.size()));
    return plays;
}

class RandomPlayTest {
  public:
    RandomPlayTest(const ProgramOptions& options)
        : options_(options),
          start_options_(read_start_options(options.play_file)),
          name_(options.play_file.stem().string()),
          output_folder_(options.screenshot_folder.empty() ? options.storage / "found"
                                                           : options.screenshot_folder) {
        start_ = read_start_point(options.play_file);
    }

    int run() {
        try {
            route_ = record_route(options_.play_file, start_);
            for (const fs::path& play : alternative_plays(options_.play_file))
                route_.add(record_route(play, read_start_point(play)));
        } catch (const std::runtime_error& error) {
            std::cout << name_ << ": the play fails even without detours: " << error.what()
                      << std::endl;
            return 1;
        }
        int dead_ends = 0;
        for (unsigned seed = first_seed(); seed < first_seed() + options_.random_play_count; ++seed)
            dead_ends += play(seed);
        return dead_ends ? 1 : 0;
    }

  private:
    unsigned first_seed() const { return options_.seed.value_or(1); }

    Route record_route(const fs::path& play, const StartPoint& start) const {
        return Session(options_, start, first_seed())
            .player->record_route(read_expanded_play(play));
    }

    Run play_with_detours(const std::vector<std::string>& first_steps, int detours, unsigned seed) {
        Session session(options_, start_, seed);
        Run run{session.player->play_with_detours(route_, first_steps, detours, seed), {}};
        if (!run.result.is_completed) run.picture = session.player->take_screenshot();
        return run;
    }

    /// Makes the party run (S[408]) in every second play. Most players run as soon as they know
    /// how.
    static std::vector<std::string> pace_step(unsigned seed) {
        return {"set S[408]=" + std::to_string(seed % 2)};
    }

    bool play(unsigned seed) {
        // The number of detours: one for every `kStepsPerDetour` steps of the route, but at least
        // `kMinDetours`.
        constexpr int kMinDetours = 8, kStepsPerDetour = 8;
        const int waypoint_count = static_cast<int>(route_.waypoints.size());
        Run run = play_with_detours(pace_step(seed),
                                    std::max(kMinDetours, waypoint_count / kStepsPerDetour), seed);
        const std::string prefix = name_ + " " + std::to_string(seed) + ": ";
        for (const RandomPlayer::Fault& fault : run.result.faults)
            report_fault(fault, run.result, seed);
        if (run.result.is_completed) {
            report_missed_scenes(run.result, prefix);
            std::cout << prefix << "ended" << std::endl;
            return false;
        }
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
        const std::set<std::string> heard(result.pages.begin(), result.pages.end());
        int lines = 0;
        // The last pass only reports lines that are missing at the end.
        for (std::size_t i = 0; i <= route_.pages.size(); ++i) {
            if (i < route_.pages.size() && !heard.contains(route_.pages[i])) {
                ++lines;
                continue;
            }
            if (lines >= kMinLines && !route_.pages[i - lines].starts_with("> "))
                std::cout << prefix << "the play has skipped " << lines
                          << " lines of the quest's text, beginning with "
                          << route_.pages[i - lines] << std::endl;
            lines = 0;
        }
    }

    /// Shortens a play that got stuck: removes failed steps, then each detour that isn't needed to
    /// get stuck.
    Run shorten_play(Run run, unsigned seed) {
        const std::vector<std::string> all = run.result.steps;
        const std::vector<std::size_t> detour_bounds = run.result.detours;
        std::vector<bool> is_kept(all.size(), true);
        const auto try_without = [&](const std::function<bool(std::size_t)>& is_removed) {
            const std::vector<bool> before = is_kept;
            std::vector<std::string> remaining_steps;
            for (std::size_t i = 0; i < all.size(); ++i) {
                is_kept[i] = is_kept[i] && !is_removed(i);
                if (is_kept[i]) remaining_steps.push_back(all[i]);
            }
            Run shorter_run = play_with_detours(remaining_steps, 0, seed);
            if (shorter_run.result.is_completed)
                is_kept = before;
            else
                run = std::move(shorter_run);
        };
        try_without([&](std::size_t i) { return all[i].starts_with("try "); });
        for (std::size_t i = 0; i + 1 < detour_bounds.size(); i += 2)
            try_without([&](std::size_t step) {
                return step >= detour_bounds[i] && step < detour_bounds[i + 1];
            });
        return run;
    }

    /// Reports a fault. Saves the first play in which it occurred, to reproduce it.
    void report_fault(const RandomPlayer::Fault& fault, const RandomPlayer::Result& result,
                      unsigned seed) {
        std::cout << name_ << ' ' << seed << ": " << fault.description << "; at " << fault.position;
        if (reported_faults_.insert(fault.description).second) {
            const fs::path file =
                output_folder_ / (name_ + "_" + std::to_string(seed) + "_fault_" +
                                  std::to_string(reported_faults_.size()) + ".play");
            const auto steps = std::span(result.steps).first(fault.step_count);
            write_play_file(file, fault.description + "; at " + fault.position,
                            {steps.begin(), steps.end()}, seed);
            std::cout << "; " << file.string();
        }
        std::cout << std::endl;
    }

    void write_play_file(const Run& run, const fs::path& file, unsigned seed) const {
        const std::string& why = run.result.last_error;
        write_play_file(file,
                        "The party is stuck at " + run.result.position +
                            ".\n# Goal in the menu: " + run.result.goal +
                            "\n# Last step that failed: " + why.substr(0, why.find('\n')),
                        run.result.steps, seed);
        rt::write_png(fs::path(file).replace_extension(".png"), run.picture);
    }

    void write_play_file(const fs::path& file, const std::string& remark,
                         const std::vector<std::string>& steps, unsigned seed) const {
        fs::create_directories(file.parent_path());
        std::ofstream out(file);
        out << "# " << remark << "\n# with";
        for (const std::string& word : start_options_) out << ' ' << word;
        out << " --seed " << seed << '\n';
        for (const std::string& step : steps) out << step << '\n';
        out << "print cell goal people text\nshot " << file.stem().string() << "_again.png\n";
    }

    const ProgramOptions& options_;
    std::vector<std::string> start_options_;
    std::string name_;
    fs::path output_folder_;
    StartPoint start_;
    Route route_;
    std::set<std::string> reported_faults_;
};

}  // namespace

int run_random_plays(const ProgramOptions& options) { return RandomPlayTest(options).run(); }

}  // namespace seirinki
