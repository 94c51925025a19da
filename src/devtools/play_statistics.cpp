/*
 * Estimates how long a human player would need for a game that is played automatically. Frames,
 * pages, battles, puzzles and shop visits become seconds, which are added to the current quest by
 * kind of time. The sum over the quests also serves as the clock that measures the gaps between
 * scenes. `count_frame` has to run once per frame, because it advances the time, looks up the
 * quest under way and ends a scene after half a second of walking. The summaries only read the
 * results.
 */
#include "devtools/play_statistics.h"

#include <cmath>
#include <utility>

#include "devtools/play_pathfinding.h"
#include "field/actors/character_flags.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFramesPerSecond = 60;

// Extra time that a human player needs compared with an automated play, in seconds.
constexpr double kExplorationFactor = 2, kWrongTurnFactor = 1.5;  ///< factors for the walking time
/// For each use of a puzzle element, such as a lever. Includes the time that a player loses with
/// wrong attempts.
constexpr double kPuzzleSeconds = 20;
constexpr double kDecisionSeconds = 2.5, kForcedBattleSeconds = 60, kResultSeconds = 10;
constexpr double kSecondsPerLetter = 1.0 / 7,
                 kSecondsPerPage = 1;  ///< seconds; about the speed of reading aloud
/// Per character; assumes that the player talks to half of them.
constexpr double kSecondsPerPerson = 6;
constexpr double kShoppingSeconds = 240;

// Rounds to the nearest minute: 89 seconds give "1 min", 90 give "2 min".
std::string format_minutes(double seconds) {
    return std::to_string(std::lround(seconds / 60)) + " min";
}

std::string format_hours(double seconds) {
    // A tenth of an hour has 360 seconds. Rounding before the split carries correctly: 7190
    // seconds are 20 tenths, so "2.0 hours".
    const long tenths = std::lround(seconds / 360);
    return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10) + " hours";
}

}  // namespace

double PlayStatistics::total_seconds() const {
    double sum = 0;
    for (const auto& [quest, spent] : quests_) sum += spent.total();
    return sum;
}

// Training and exploring are counted at their real length; other walking is stretched by 2, or by
// 1.5 if the play explores everything.
double PlayStatistics::human_walking_factor() const {
    if (is_training || is_exploring) return 1;
    return explores_everything ? kWrongTurnFactor : kExplorationFactor;
}

// `kind` selects the field for normal play. Training takes precedence over exploring, and its time
// is dropped if the play explores everything.
void PlayStatistics::add_time(double TimeSpent::*kind, double seconds) {
    if (is_training) {
        const bool needs_training = !explores_everything;
        if (needs_training) current_quest().training += seconds;
    } else if (is_exploring) {
        current_quest().exploring += seconds;
    } else {
        current_quest().*kind += seconds;
    }
}

void PlayStatistics::add_reading_time(double seconds) {
    (is_exploring ? current_quest().exploring : current_quest().reading) += seconds;
}

void PlayStatistics::count_frame(Activity activity) {
    constexpr double kFrameSeconds = 1.0 / kFramesPerSecond;
    ++frames_;
    // Until a quest is found, the search runs on each frame, then once per second.
    if (frames_ % kFramesPerSecond == 0 || quest_ < 0) update_quest_and_conversations();
    if (quest_ < 0) return;  // still on the title screen
    switch (activity) {
        case Activity::walking:
            add_time(&TimeSpent::walking, kFrameSeconds * human_walking_factor());
            break;
        case Activity::watching:
            current_quest().reading += kFrameSeconds;
            break;
        case Activity::fighting:
            add_time(&TimeSpent::fighting, kFrameSeconds);
            // The player thinks at the beginning of each turn.
            if (last_actor_ < 0 && app_->TurnActChrIdx >= 0)
                add_time(&TimeSpent::fighting, kDecisionSeconds);
            // The thinking time is added only when the index turns from negative to valid: -1, 0,
            // 0 adds 2.5 seconds once.
            last_actor_ = app_->TurnActChrIdx;
            break;
    }
    walking_frames_ = activity == Activity::walking ? walking_frames_ + 1 : 0;
    // Equality makes this fire once per walk, at its 30th frame in a row. Shorter walks between
    // pages don't split a scene.
    if (walking_frames_ == kFramesPerSecond / 2) end_scene();
}

void PlayStatistics::update_quest_and_conversations() {
    for (int quest = 0; quest < kStoryQuests; ++quest) {
        // The first quest under way wins. If there is none, `quest_` keeps its value.
        if (get(*app_, saved::quest_states[quest]) != quest_state::under_way) continue;
        quest_ = quest;
        if (last_scene_quest_ < 0) last_scene_quest_ = quest;
        break;
    }
    const bool is_on_world_map = get(*app_, saved::map) == 0;
    if (!explores_everything && walking_frames_ > 0 && !is_on_world_map) add_conversation_time();
}

void PlayStatistics::add_conversation_time() {
    for (int num = 1; num < app_->eveChrCnt; ++num) {
        if (app_->gchr_char_type[num] != character_type::person || !is_present(*app_, num))
            continue;
        // For a person already met on this map, `try_emplace` changes nothing and returns the
        // quest of the last counted talk.
        const auto [met, is_first_time] =
            last_met_.try_emplace({get(*app_, saved::map), num}, quest_);
        if (!is_first_time && quest_ - met->second < kQuestsUntilNewDialogue) continue;
        met->second = quest_;
        current_quest().reading += kSecondsPerPerson;
    }
}

bool PlayStatistics::count_page(const std::string& page) {
    constexpr int kBytesPerLetter = 3;
    if (page == last_page_) return false;
    last_page_ = page;
    // A page of 210 bytes has 70 letters and takes 1 + 70 / 7 = 11 seconds.
    const int letters = static_cast<int>(page.size()) / kBytesPerLetter;
    ++pages_;
    letters_ += letters;
    // Has to precede `add_reading_time`, so that the gap before the scene excludes its first page.
    if (consecutive_pages_ == 0) scene_start_ = total_seconds();
    ++consecutive_pages_;
    current_quest().letters += letters;
    add_reading_time(kSecondsPerPage + kSecondsPerLetter * letters);
    return true;
}

void PlayStatistics::count_answer(const std::string& question) {
    const bool is_new = count_page(question);
    if (is_new) add_reading_time(kDecisionSeconds);
}

PlayStatistics::SceneGap PlayStatistics::gap_until(double scene_start) const {
    return {scene_start - last_scene_end_, last_scene_quest_, quest_};
}

/// Ends a sequence of pages. Fewer than `kMinPages` don't count as a scene.
void PlayStatistics::end_scene() {
    constexpr int kMinPages = 4;
    // The count restarts even for a short sequence, which leaves `last_scene_end_` alone, so the
    // gap runs on across it.
    if (std::exchange(consecutive_pages_, 0) < kMinPages) return;
    const SceneGap gap = gap_until(scene_start_);
    if (gap.seconds > longest_gap_.seconds) longest_gap_ = gap;
    // The gap has to be computed before these two fields are overwritten.
    last_scene_end_ = total_seconds();
    last_scene_quest_ = quest_;
}

void PlayStatistics::count_battle(bool is_forced) {
    ++battles_;
    (is_training ? current_quest().training : current_quest().fighting) +=
        kResultSeconds + (is_forced ? kForcedBattleSeconds : 0);
}

void PlayStatistics::count_puzzle() {
    if (explores_everything && !is_exploring) current_quest().walking += kPuzzleSeconds;
}

void PlayStatistics::count_shopping() {
    // The quest can be up to a second old, so it is refreshed before the time is added.
    update_quest_and_conversations();
    current_quest().shopping += kShoppingSeconds;
}

std::string PlayStatistics::summary() const {
    // The time since the last scene is a gap that `end_scene` hasn't recorded yet.
    const SceneGap last_gap = gap_until(total_seconds());
    const SceneGap& longest = last_gap.seconds > longest_gap_.seconds ? last_gap : longest_gap_;
    return "played " + format_minutes(frames_ / static_cast<double>(kFramesPerSecond)) + " with " +
           std::to_string(battles_) + " battles, " + std::to_string(defeats_) + " defeats and " +
           std::to_string(pages_) + " pages (" + std::to_string(letters_) +
           " letters); a human player needs " + format_hours(total_seconds()) +
           ", and the longest time without a scene is " + format_minutes(longest.seconds) +
           " (from quest " + std::to_string(longest.first_quest) + " to " +
           std::to_string(longest.last_quest) + ")";
}

// Each number is rounded on its own, so the parts may not add up: three kinds of 40 seconds show 1
// min each, but a total of 2 min.
std::string PlayStatistics::quest_summary() const {
    std::string all;
    for (const auto& [quest, spent] : quests_) {
        all += "\n  quest " + std::to_string(quest) + ": " + format_minutes(spent.total()) +
               " (walking " + format_minutes(spent.walking) + ", fights " +
               format_minutes(spent.fighting) + ", training " + format_minutes(spent.training) +
               ", scenes " + format_minutes(spent.reading) + ", shops " +
               format_minutes(spent.shopping) + ", looking around " +
               format_minutes(spent.exploring) + "), " + std::to_string(spent.letters) + " letters";
    }
    return all;
}

}  // namespace seirinki
