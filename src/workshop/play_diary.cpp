/*
 * Converts what an automated play does into the seconds a human would need, booked to the quest
 * that is under way. `frame` refreshes the quest once a second and charges walking, watching and
 * fighting, while pages, battles, puzzles and shops add their own amounts through `now`. The sum
 * over the quests serves as a clock, on which the gaps between scenes are measured.
 */
#include "workshop/play_diary.h"

#include <cmath>
#include <utility>

#include "field/actors/bodies.h"
#include "party/quest_lists.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

constexpr int kSecond = 60;  ///< frames

// Extra time that a human player needs compared with an automated play, in seconds.
constexpr double kLooksAround = 2, kWrongTurns = 1.5;  ///< factors for the walking time
/// For each use of a puzzle element, such as a lever. Includes the time that a player loses with
/// wrong attempts.
constexpr double kRiddle = 20;
constexpr double kChooses = 2.5, kBattleGivenAway = 60, kMenusAfterBattle = 10;
// A page of 70 letters takes 1 + 70 / 7 = 11 seconds.
constexpr double kLetter = 1.0 / 7, kPage = 1;  ///< seconds; about the speed of reading aloud
constexpr double kPerson = 6;  ///< per character; assumes that the player talks to half of them
constexpr double kShopping = 240;

std::string minutes(double seconds) { return std::to_string(std::lround(seconds / 60)) + " min"; }

std::string hours(double seconds) {
    const long tenths = std::lround(seconds / 360);
    return std::to_string(tenths / 10) + "." + std::to_string(tenths % 10) + " hours";
}

}  // namespace

double PlayDiary::clock() const {
    double sum = 0;
    for (const auto& [quest, spent] : quests_) sum += spent.all();
    return sum;
}

void PlayDiary::frame(Doing doing) {
    constexpr double kFrame = 1.0 / kSecond;
    // The increment comes first so that frames before the first quest are counted too.
    if (++frames_ % kSecond == 0 || quest_ < 0) look_up();
    if (quest_ < 0) return;  // still on the title screen
    Spent& spent = now();
    double unneeded = 0;
    // A curious player needs no training, so that time goes into a local variable and is dropped.
    double& training = curious ? unneeded : spent.training;
    double& road = trains ? training : looks_around ? spent.looking : spent.walking;
    double& battle = trains ? training : looks_around ? spent.looking : spent.fighting;
    // A second of plain walking counts as 2 seconds, or as 1.5 if `curious`. Training and
    // exploring count as they are, because the play really walks those ways.
    const double detours = trains || looks_around ? 1 : curious ? kWrongTurns : kLooksAround;
    switch (doing) {
        case Doing::walking:
            road += kFrame * detours;
            break;
        case Doing::watching:
            spent.reading += kFrame;
            break;
        case Doing::fighting:
            battle += kFrame;
            // Charges one choice when the acting character goes from none (negative) to somebody.
            // `exchange` has already stored the new value when the second test reads it.
            if (std::exchange(actor_, app_->TurnActChrIdx) < 0 && actor_ >= 0) battle += kChooses;
            break;
    }
    quiet_ = doing == Doing::walking ? quiet_ + 1 : 0;
    // Tests for equality so that a scene ends once per walk, at the 30th walking frame in a row.
    // Shorter walks between pages don't split it.
    if (quiet_ == kSecond / 2) end_scene();
}

// Takes the lowest-numbered story quest that is under way. If there is none, the previous one
// stays, so time between quests is booked to the last.
void PlayDiary::look_up() {
    for (int quest = 0; quest < kStoryQuests; ++quest) {
        if (get(*app_, place::quest_states[quest]) != quest_state::under_way) continue;
        quest_ = quest;
        if (scene_quest_ < 0) scene_quest_ = quest;
        break;
    }
    // `quiet_` is above 0 only if the last frame handled was a walking one, so nobody is met
    // during scenes or fights.
    if (!curious && quiet_ > 0 && get(*app_, place::map) != 0) meet_people();
}

void PlayDiary::meet_people() {
    for (int num = 1; num < app_->eveChrCnt; ++num) {
        if (app_->gchr_char_type[num] != kind::somebody || !is_there(*app_, num)) continue;
        // `try_emplace` leaves an existing entry alone. Somebody met in quest 3 is skipped in
        // quest 7 and counts again in quest 8; skipped meetings don't move the stored quest.
        const auto [met, first] = met_.try_emplace({get(*app_, place::map), num}, quest_);
        if (!first && quest_ - met->second < kNewThingsToSay) continue;
        met->second = quest_;
        now().reading += kPerson;
    }
}

// Can be called again while a page stands, since a page equal to the last one is ignored. Letters
// are estimated from bytes, as kana and kanji take three each in UTF-8: 90 bytes count as 30
// letters.
bool PlayDiary::read(const std::string& page) {
    constexpr int kBytesPerLetter = 3;
    if (page == last_page_) return false;
    last_page_ = page;
    const int letters = static_cast<int>(page.size()) / kBytesPerLetter;
    ++pages_;
    letters_ += letters;
    // Must come before this page's time is added, or the gap before the scene would include its
    // first page.
    if (pages_in_row_++ == 0) begun_ = clock();
    now().letters += letters;
    (looks_around ? now().looking : now().reading) += kPage + kLetter * letters;
    return true;
}

// The time to choose is added only if the question is a new page, so repeated calls don't add it
// twice.
void PlayDiary::answered(const std::string& question) {
    if (read(question)) (looks_around ? now().looking : now().reading) += kChooses;
}

/// Ends a sequence of pages. Fewer than `kPagesOfScene` don't count as a scene.
void PlayDiary::end_scene() {
    constexpr int kPagesOfScene = 4;
    // The count is reset even when it is too small, so several short talks don't add up to a
    // scene.
    if (std::exchange(pages_in_row_, 0) < kPagesOfScene) return;
    // The gap runs from the end of the last scene to the first page of this one: 100 to 700
    // seconds gives 600.
    const Stretch stretch{begun_ - last_scene_, scene_quest_, quest_};
    if (stretch.seconds > longest_.seconds) longest_ = stretch;
    last_scene_ = clock();
    scene_quest_ = quest_;
}

void PlayDiary::won(bool given_away) {
    ++battles_;
    (trains ? now().training : now().fighting) +=
        kMenusAfterBattle + (given_away ? kBattleGivenAway : 0);
}

void PlayDiary::tried() {
    if (curious && !looks_around) now().walking += kRiddle;
}

void PlayDiary::shopped() {
    // The quest may have changed since the last check, up to a second ago.
    look_up();
    now().shopping += kShopping;
}

std::string PlayDiary::total() const {
    Stretch longest = longest_;
    // The stretch since the last scene hasn't been closed by `end_scene`, so it is compared here,
    // in a copy.
    if (clock() - last_scene_ > longest.seconds)
        longest = {clock() - last_scene_, scene_quest_, quest_};
    return "played " + minutes(frames_ / static_cast<double>(kSecond)) + " with " +
           std::to_string(battles_) + " battles, " + std::to_string(defeats_) + " defeats and " +
           std::to_string(pages_) + " pages (" + std::to_string(letters_) +
           " letters); a human player needs " + hours(clock()) +
           ", and the longest time without a scene is " + minutes(longest.seconds) +
           " (from quest " + std::to_string(longest.from) + " to " + std::to_string(longest.to) +
           ")";
}

std::string PlayDiary::quests() const {
    std::string all;
    for (const auto& [quest, spent] : quests_) {
        // Each line starts with a line break, so the list can follow other text directly.
        all += "\n  quest " + std::to_string(quest) + ": " + minutes(spent.all()) + " (walking " +
               minutes(spent.walking) + ", fights " + minutes(spent.fighting) + ", training " +
               minutes(spent.training) + ", scenes " + minutes(spent.reading) + ", shops " +
               minutes(spent.shopping) + ", looking around " + minutes(spent.looking) + "), " +
               std::to_string(spent.letters) + " letters";
    }
    return all;
}

}  // namespace seirinki
