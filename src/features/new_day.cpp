#include "features/new_day.h"

#include <algorithm>
#include <chrono>
#include <span>

#include "common/random.h"
#include "features/roulette.h"
#include "features/thaw_room.h"
#include "platform/records.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using std::chrono::days, std::chrono::milliseconds, std::chrono::sys_time;

/// Time zone of Japan. The game tells players that a new day starts at midnight, and this means
/// midnight in Japan.
constexpr std::chrono::hours kJapan{9};

/// Returns the date stored by `write_date`, in days since 1970, or 0 if there is none.
int written_day(const GameLib& app) {
    using namespace std::chrono;
    const year_month_day date{year(get(app, place::last_day_year)),
                              month(static_cast<unsigned>(get(app, place::last_day_month))),
                              day(static_cast<unsigned>(get(app, place::last_day_day)))};
    return date.ok() ? sys_days(date).time_since_epoch().count() : 0;
}

/// Returns a stored day as an unsigned number. A signed 16-bit number would overflow in 2059.
int day_of(std::int16_t noted) { return static_cast<std::uint16_t>(noted); }

/// Adds a day to the list of days on which the game was played. Returns false if the day was
/// already counted. The record has two unused values, then the latest day that was removed from the
/// list to make room, then the list itself.
bool note_day(GameLib& app, std::int64_t number) {
    auto& record = app.roulette_hensu;
    const auto noted = std::span(record).subspan(3);
    // There is no list yet if the game has been played on only one day so far. The date of that day
    // is in the record that all saves share.
    if (!data_idx_load_short(app, record::roulette, record) && !noted[0])
        noted[0] = static_cast<std::int16_t>(written_day(app));
    const auto today = static_cast<int>(std::clamp<std::int64_t>(number, 1, UINT16_MAX));
    // The day is much earlier than all days in the list, so the clock was ahead and has been
    // corrected. Start a new list.
    if (today < day_of(record[2]) - static_cast<int>(noted.size()))
        std::ranges::fill(std::span(record).subspan(2), std::int16_t{0});
    if (today <= day_of(record[2]) || std::ranges::find(noted, today, day_of) != noted.end())
        return false;
    const auto oldest = std::ranges::min_element(noted, {}, day_of);
    record[2] = std::max(record[2], *oldest, [](auto a, auto b) { return day_of(a) < day_of(b); });
    *oldest = static_cast<std::int16_t>(today);
    return true;
}

bool store_day(GameLib& app) {
    if (read_record(app, record::system).state == RecordState::absent) return true;
    return store_together(app, {{record::roulette, bytes_of(app.roulette_hensu)},
                                {record::system, {app.sys_save.begin(), app.sys_save.end()}}});
}

void begin_day(GameLib& app) {
    constexpr int kDays = 101;
    set(app, place::daily_mark, 0);
    for (int quest = 0; quest < place::daily_quests_done.count; ++quest)
        set(app, place::daily_quests_done[quest], 0);
    set(app, place::day_count, (get(app, place::day_count) + 1) % kDays);
}

/// Advances the random number generator, so that each day has different random numbers.
void stir(GameLib& app, sys_time<milliseconds> time) {
    const auto minute =
        std::chrono::hh_mm_ss(time - std::chrono::floor<days>(time)).minutes().count();
    const int steps = static_cast<int>(minute) + get(app, place::daily_random_steps);
    for (int i = 0; i < steps; ++i) srnd(app);
}

/// At the start of a day, forgets how often the computer's clock was changed. Remembers it if this
/// happened four times or more, because fewer changes aren't a sign of cheating.
void forgive_clock(GameLib& app) {
    constexpr int kTooMany = 4;
    if (get(app, place::clock_violations) < kTooMany) {
        set(app, place::clock_violations, 0);
        set(app, place::clock_violations_shown, 0);
    }
    set(app, place::violation_reset_used, 0);
}

void write_date(GameLib& app, sys_time<milliseconds> time) {
    const std::chrono::year_month_day date{std::chrono::floor<days>(time + kJapan)};
    set(app, place::last_day_year, static_cast<int>(date.year()));
    set(app, place::last_day_month, static_cast<int>(static_cast<unsigned>(date.month())));
    set(app, place::last_day_day, static_cast<int>(static_cast<unsigned>(date.day())));
}

}  // namespace

void reward_daily_bonus_chk(GameLib& app, std::int64_t utc_milliseconds) {
    constexpr int kCards = 2;
    const sys_time<milliseconds> now{milliseconds{utc_milliseconds}};
    const auto day = std::chrono::floor<days>(now + kJapan);
    if (!note_day(app, day.time_since_epoch().count())) return;
    const auto yesterday = app.sys_save;
    RouletteCntAdd(app, kCards);
    add_ticket_of_day(app);
    begin_day(app);
    forgive_clock(app);
    stir(app, now);
    write_date(app, now);
    if (!store_day(app)) app.sys_save = yesterday;  // the game tries again when it next starts
}

}  // namespace seirinki
