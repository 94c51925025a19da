#include "activities/daily_bonus.h"

#include <algorithm>
#include <chrono>
#include <span>

#include "activities/roulette.h"
#include "activities/thaw_room.h"
#include "common/random.h"
#include "platform/records.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using std::chrono::days, std::chrono::milliseconds, std::chrono::sys_time;

/// Time zone of Japan. The game tells players that a new day starts at midnight, and this means
/// midnight in Japan.
constexpr std::chrono::hours kJapanUtcOffset{9};

/// Returns the date stored by `store_date`, in days since 1970, or 0 if there is none.
int last_played_day(const GameLib& app) {
    using namespace std::chrono;
    const year_month_day date{year(get(app, saved::last_day_year)),
                              month(static_cast<unsigned>(get(app, saved::last_day_month))),
                              day(static_cast<unsigned>(get(app, saved::last_day_day)))};
    return date.ok() ? sys_days(date).time_since_epoch().count() : 0;
}

/// Returns a stored day as an unsigned number. A signed 16-bit number would overflow in 2059.
int unsigned_day(std::int16_t stored_day) { return static_cast<std::uint16_t>(stored_day); }

// The record with the days on which the game was played has two unused values, then the latest day
// that was removed from the list to make room, then the list itself.
constexpr std::size_t kLatestRemovedDay = 2, kFirstPlayedDay = 3;

void load_played_days(GameLib& app) {
    // There is no list yet if the game has been played on only one day so far. The date of that day
    // is in the record that all saves share.
    std::int16_t& first_day = app.roulette_hensu[kFirstPlayedDay];
    const bool is_loaded = data_idx_load_short(app, record::roulette, app.roulette_hensu);
    if (!is_loaded && !first_day) first_day = static_cast<std::int16_t>(last_played_day(app));
}

/// Adds a day to the list of days on which the game was played. Returns false if the day was
/// already counted.
bool add_played_day(GameLib& app, std::int64_t day) {
    load_played_days(app);
    std::int16_t& latest_removed_day = app.roulette_hensu[kLatestRemovedDay];
    const auto played_days = std::span(app.roulette_hensu).subspan(kFirstPlayedDay);
    const auto today = static_cast<int>(std::clamp<std::int64_t>(day, 1, UINT16_MAX));
    // The day is much earlier than all days in the list, so the clock was ahead and has been
    // corrected. Start a new list.
    if (today < unsigned_day(latest_removed_day) - static_cast<int>(played_days.size())) {
        latest_removed_day = 0;
        std::ranges::fill(played_days, std::int16_t{0});
    }
    if (today <= unsigned_day(latest_removed_day) ||
        std::ranges::find(played_days, today, unsigned_day) != played_days.end())
        return false;
    std::int16_t& oldest_day = *std::ranges::min_element(played_days, {}, unsigned_day);
    if (unsigned_day(oldest_day) > unsigned_day(latest_removed_day))
        latest_removed_day = oldest_day;
    oldest_day = static_cast<std::int16_t>(today);
    return true;
}

/// Returns false if the records couldn't be stored.
bool store_daily_records(GameLib& app) {
    // Without a system record, the player has only looked at the game on this computer so far.
    // Don't store anything, because it could replace the player's records from another computer.
    if (read_record(app, record::system).state == RecordState::absent) return true;
    return store_atomically(app,
                            {{record::roulette, to_bytes(app.roulette_hensu)}, system_record(app)});
}

void advance_day(GameLib& app) {
    constexpr int kDayCountLimit = 101;
    set(app, saved::first_victory_state, 0);
    for (int quest = 0; quest < saved::daily_quests_done.count; ++quest)
        set(app, saved::daily_quests_done[quest], 0);
    set(app, saved::day_count, (get(app, saved::day_count) + 1) % kDayCountLimit);
}

/// Advances the random number generator, so that each day has different random numbers.
void advance_random_numbers(GameLib& app, sys_time<milliseconds> time) {
    const auto minute =
        std::chrono::hh_mm_ss(time - std::chrono::floor<days>(time)).minutes().count();
    const int steps = static_cast<int>(minute) + get(app, saved::daily_random_steps);
    for (int i = 0; i < steps; ++i) srnd(app);
}

/// At the start of a day, forgets how often the computer's clock was changed. Remembers it if this
/// happened four times or more, because fewer changes aren't a sign of cheating.
void reset_clock_violations(GameLib& app) {
    constexpr int kCheatingViolations = 4;
    if (get(app, saved::clock_violations) < kCheatingViolations) {
        set(app, saved::clock_violations, 0);
        set(app, saved::clock_violations_shown, 0);
    }
    set(app, saved::violation_reset_used, 0);
}

void store_date(GameLib& app, sys_time<milliseconds> time) {
    const std::chrono::year_month_day date{std::chrono::floor<days>(time + kJapanUtcOffset)};
    set(app, saved::last_day_year, static_cast<int>(date.year()));
    set(app, saved::last_day_month, static_cast<int>(static_cast<unsigned>(date.month())));
    set(app, saved::last_day_day, static_cast<int>(static_cast<unsigned>(date.day())));
}

}  // namespace

void reward_daily_bonus_chk(GameLib& app, std::int64_t utc_milliseconds) {
    constexpr int kDailyRouletteCards = 2;
    const sys_time<milliseconds> now{milliseconds{utc_milliseconds}};
    const auto day = std::chrono::floor<days>(now + kJapanUtcOffset);
    if (!add_played_day(app, day.time_since_epoch().count())) return;
    const auto previous_record = app.sys_save;
    RouletteCntAdd(app, kDailyRouletteCards);
    add_daily_ticket(app);
    advance_day(app);
    reset_clock_violations(app);
    advance_random_numbers(app, now);
    store_date(app, now);
    if (!store_daily_records(app))
        app.sys_save = previous_record;  // the game tries again when it next starts
}

}  // namespace seirinki
