/*
 * Tests whether a quest can be finished by a player who strays from its play file. The play file
 * and its alternatives are first played as written to learn a route, then the quest is played once
 * per seed with random detours. Each of these plays gets a game of its own, so nothing carries
 * over but the route and the set of faults already saved. A play that doesn't end is replayed with
 * fewer steps until a short one remains, which is written as a play file with a picture.
 */
#include "workshop/wandering.h"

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

#include "runtime/files/files.h"
#include "workshop/own_game.h"
#include "workshop/play_script.h"
#include "workshop/wanderer.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;

/// A separate game and the `Wanderer` that plays it.
struct Start {
    Start(const ProgramOptions& options, const StartPoint& start, unsigned seed)
        : game(options, start, seed) {
        player.emplace(game.machine, game.host.app(), options.assets / "story",
                       hand_named(options.hand), game.names);
        player->shut_eyes();
        player->guided = options.guided;
    }

    // Must be declared before `player`, which keeps a reference to `game.names`: members are
    // destroyed in reverse order, so the game outlives its player.
    OwnGame game;
    std::optional<Wanderer> player;
};

struct Found {
    Wanderer::Tale tale;
    rt::Image picture;
};

/// Returns the play files named in "# or FILE" lines. They show how the quest continues after a
/// different answer.
std::vector<fs::path> other_ways(const fs::path& play) {
    // The names are relative to the folder of `play`: "# or b.play" in quests/a.play gives
    // quests/b.play. A file that can't be opened gives an empty list.
    constexpr std::string_view kMark = "# or ";
    std::vector<fs::path> ways;
    std::ifstream in(play);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(kMark)) ways.push_back(play.parent_path() / line.substr(kMark.size()));
    return ways;
}

class Wandering {
  public:
    Wandering(const ProgramOptions& options)
        : options_(options),
          with_(play_begins(options.play)),
          name_(options.play.stem().string()),
          found_(options.pictures.empty() ? options.storage / "found" : options.pictures) {
        start_ = start_of(options.play);
    }

    // Returns 1 if a route can't be learned or if at least one play is a dead end. A play that is
    // merely stuck, without being lost, is printed but leaves the result at 0.
    int run() {
        try {
            route_ = learn(options_.play, start_);
            for (const fs::path& way : other_ways(options_.play))
                route_.add(learn(way, start_of(way)));
        } catch (const std::runtime_error& error) {
            std::cout << name_ << ": the play fails even without detours: " << error.what()
                      << std::endl;
            return 1;
        }
        int stuck = 0;
        // Seed 5 with `wander` 3 plays the seeds 5, 6 and 7.
        for (unsigned seed = first(); seed < first() + options_.wander; ++seed) stuck += play(seed);
        return stuck ? 1 : 0;
    }

  private:
    unsigned first() const { return options_.seed.value_or(1); }

    Route learn(const fs::path& play, const StartPoint& start) const {
        return Start(options_, start, first()).player->learn(read_whole_play(play));
    }

    Found wander(const std::vector<std::string>& begin, int detours, unsigned seed) {
        Start start(options_, start_, seed);
        Found found{start.player->wander(route_, begin, detours, seed), {}};
        // The picture has to be taken here, because the game is gone once `start` leaves this
        // scope.
        if (!found.tale.ended) found.picture = start.player->picture();
        return found;
    }

    /// Makes the party run (S[408]) in every second play. Most players run as soon as they know
    /// how.
    static std::vector<std::string> pace_of(unsigned seed) {
        return {"set S[408]=" + std::to_string(seed % 2)};
    }

    bool play(unsigned seed) {
        // The number of detours: one for every `kOften` steps of the route, but at least `kLeast`.
        constexpr int kLeast = 8, kOften = 8;
        // 120 stops give 15 detours; 40 stops would give 5, so `kLeast` raises them to 8.
        const int stops = static_cast<int>(route_.stops.size());
        Found found = wander(pace_of(seed), std::max(kLeast, stops / kOften), seed);
        const std::string who = name_ + " " + std::to_string(seed) + ": ";
        // Faults come before `shorten`, which replaces the tale: `fault.steps` counts the steps of
        // this play, not those of a shorter one.
        for (const Wanderer::Fault& fault : found.tale.faults) tell(fault, found.tale, seed);
        if (found.tale.ended) {
            tell_missed(found.tale, who);
            std::cout << who << "ended" << std::endl;
            return false;
        }
        found = shorten(std::move(found), seed);
        const fs::path file = found_ / (name_ + "_" + std::to_string(seed) + ".play");
        write(found, file, seed);
        std::cout << who << (found.tale.lost ? "DEAD END at " : "the party can't continue at ")
                  << found.tale.cell << "; " << found.tale.goal << "; " << found.tale.why << "; "
                  << file.string() << std::endl;
        return found.tale.lost;
    }

    /// Reports scenes of the original route that were never played. Ignores dialogue that follows
    /// an answer, because the play may have given a different one.
    void tell_missed(const Wanderer::Tale& tale, const std::string& who) const {
        constexpr int kScene = 10;
        const std::set<std::string> heard(tale.pages.begin(), tale.pages.end());
        int lines = 0;
        // Runs one index past the last page, so that a gap reaching to the end of the text is
        // reported too.
        for (std::size_t i = 0; i <= route_.pages.size(); ++i) {
            if (i < route_.pages.size() && !heard.contains(route_.pages[i])) {
                ++lines;
                continue;
            }
            // If pages 12 to 21 were missed, `i` is 22 and `lines` is 10, so the gap begins at
            // page 12.
            if (lines >= kScene && !route_.pages[i - lines].starts_with("> "))
                std::cout << who << "the play has skipped " << lines
                          << " lines of the quest's text, beginning with "
                          << route_.pages[i - lines] << std::endl;
            lines = 0;
        }
    }

    /// Shortens a play that got stuck: removes failed steps, then each detour that isn't needed to
    /// get stuck.
    Found shorten(Found found, unsigned seed) {
        // Copies, because `found` is replaced below while `kept` and the detours still refer to
        // the indices of the original play.
        const std::vector<std::string> all = found.tale.steps;
        const std::vector<std::size_t> ends = found.tale.detours;
        std::vector<bool> kept(all.size(), true);
        // Replays the remaining steps without the chosen ones and with no new detours. If the
        // quest then ends, the chosen steps were needed and are restored; otherwise the shorter
        // play becomes the base for the next attempt.
        const auto leave_out = [&](const std::function<bool(std::size_t)>& step) {
            const std::vector<bool> before = kept;
            std::vector<std::string> left;
            for (std::size_t i = 0; i < all.size(); ++i) {
                kept[i] = kept[i] && !step(i);
                if (kept[i]) left.push_back(all[i]);
            }
            Found shorter = wander(left, 0, seed);
            if (shorter.tale.ended)
                kept = before;
            else
                found = std::move(shorter);
        };
        leave_out([&](std::size_t i) { return all[i].starts_with("try "); });
        // With the ends 3, 7, 12 and 15, this tries to drop steps 3 to 6, then 12 to 14. A detour
        // that was still open when the play stopped has no end and stays.
        for (std::size_t i = 0; i + 1 < ends.size(); i += 2)
            leave_out([&](std::size_t step) { return step >= ends[i] && step < ends[i + 1]; });
        return found;
    }

    /// Reports a fault. Saves the first play in which it occurred, to reproduce it.
    void tell(const Wanderer::Fault& fault, const Wanderer::Tale& tale, unsigned seed) {
        std::cout << name_ << ' ' << seed << ": " << fault.what << "; at " << fault.cell;
        // `told_` spans all seeds, so a repeated fault is printed again but gets no second file.
        // Its size numbers the files.
        if (told_.insert(fault.what).second) {
            const fs::path file = found_ / (name_ + "_" + std::to_string(seed) + "_fault_" +
                                            std::to_string(told_.size()) + ".play");
            const auto steps = std::span(tale.steps).first(fault.steps);
            write(file, fault.what + "; at " + fault.cell, {steps.begin(), steps.end()}, seed);
            std::cout << "; " << file.string();
        }
        std::cout << std::endl;
    }

    void write(const Found& found, const fs::path& file, unsigned seed) const {
        const std::string& why = found.tale.why;
        // Only the first line of the remark gets its "# " from the other `write`, so further lines
        // bring their own, and `why` is cut at its first line break.
        write(file,
              "The party is stuck at " + found.tale.cell + ".\n# Goal in the menu: " +
                  found.tale.goal + "\n# Last step that failed: " + why.substr(0, why.find('\n')),
              found.tale.steps, seed);
        // Comes after the play file, whose `write` creates the folder.
        rt::write_png(fs::path(file).replace_extension(".png"), found.picture);
    }

    void write(const fs::path& file, const std::string& remark,
               const std::vector<std::string>& steps, unsigned seed) const {
        fs::create_directories(file.parent_path());
        std::ofstream out(file);
        out << "# " << remark << "\n# with";
        for (const std::string& word : with_) out << ' ' << word;
        out << " --seed " << seed << '\n';
        for (const std::string& step : steps) out << step << '\n';
        // The suffix keeps a replay's shot from having the same name as the picture saved with the
        // play.
        out << "print cell goal people text\nshot " << file.stem().string() << "_again.png\n";
    }

    const ProgramOptions& options_;
    std::vector<std::string> with_;
    std::string name_;
    fs::path found_;
    StartPoint start_;
    Route route_;
    std::set<std::string> told_;
};

}  // namespace

int wander(const ProgramOptions& options) { return Wandering(options).run(); }

}  // namespace seirinki
