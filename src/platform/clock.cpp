/*
 * Keeps the true time as an anchor: a known time together with the device's clock and uptime at
 * that moment. The current time is the anchor plus what the device's clock has advanced since.
 * After a pause the anchor is first moved on by uptime, then replaced by the date server's answer
 * or, without one, by an estimate. Plant timers and the harvest time are stored as calendar fields
 * and compared with this time, so `read_clocks` has to run before the rest in each frame.
 */
#include "platform/clock.h"

#include <time.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <optional>

#include "platform/records.h"
#include "runtime/net/http.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr std::int64_t kMsPerSecond = 1000, kMsPerMinute = 60 * kMsPerSecond,
                       kMsPerHour = 60 * kMsPerMinute;
constexpr std::int64_t kClockToleranceMs = 50 * kMsPerMinute;  // tolerated error of a clock

struct Date {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
};

std::int64_t to_milliseconds(const Date& date) {
    using namespace std::chrono;
    // A day beyond the end of its month runs on into the next one: 31 February 2024 becomes 2
    // March.
    const sys_days day = year{date.year} / date.month / date.day;
    return day.time_since_epoch() / 1ms + date.hour * kMsPerHour + date.minute * kMsPerMinute +
           date.second * kMsPerSecond;
}

// Splits a time into UTC calendar fields and drops the milliseconds. Rounding down to the day, not
// towards zero, keeps the time of day positive even before 1970. For example, 3,661 seconds after
// midnight become 1:01:01.
Date to_date(std::int64_t time) {
    using namespace std::chrono;
    const sys_time<milliseconds> point{milliseconds{time}};
    const year_month_day day{floor<days>(point)};
    const auto seconds = static_cast<int>((point - floor<days>(point)) / 1s);
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            seconds / 3600,
            seconds / 60 % 60,
            seconds % 60};
}

/// Returns the number in the `count` digits from position `at`, if it is in the given range.
std::optional<int> parse_number_at(std::string_view text, std::size_t at, std::size_t count,
                                   int min_value, int max_value) {
    if (text.size() < at + count) return {};
    const char *first = text.data() + at, *end = first + count;
    int number = -1;
    // All digits must be used up, so "1 " is rejected for a two-digit field. `from_chars` accepts
    // a minus sign, but the lower limits exclude negative numbers.
    if (std::from_chars(first, end, number).ptr != end || number < min_value || number > max_value)
        return {};
    return number;
}

/// Parses a Japanese time such as "2024-01-02 03:04".
std::optional<std::int64_t> parse_date(std::string_view text) {
    // Japan is nine hours ahead of UTC, so "2024-01-02 03:04" becomes 18:04 on 1 January. The
    // separators aren't checked, and text after the minutes is ignored.
    constexpr std::int64_t kJapanUtcOffsetMs = 9 * kMsPerHour;
    // Position, number of digits, lowest and highest value.
    const auto year = parse_number_at(text, 0, 4, 2000, 9999),
               month = parse_number_at(text, 5, 2, 1, 12);
    const auto day = parse_number_at(text, 8, 2, 1, 31), hour = parse_number_at(text, 11, 2, 0, 23);
    const auto minute = parse_number_at(text, 14, 2, 0, 59);
    if (!year || !month || !day || !hour || !minute) return {};
    return to_milliseconds({*year, *month, *day, *hour, *minute}) - kJapanUtcOffsetMs;
}

// Sets all three parts of the anchor together. `getUtcTime` measures from the device time and
// `continue_true_time` from the uptime, so a part left at an older moment would count the time in
// between twice or not at all.
void set_true_time(EngineClock& clock, std::int64_t true_time) {
    clock.keepUtcTime = true_time;
    clock.keepUtcLocalTime = clock.device_time;
    clock.keepUtcUptime = clock.uptime;
}

std::int64_t time_by_uptime(const EngineClock& clock) {
    return clock.keepSuspendUtcTime + clock.uptime - clock.keepDriveTime;
}

/// Continues the true time with the device's uptime until the date server responds, so that plants
/// don't ripen if the player changes the device's clock meanwhile.
void continue_true_time(EngineClock& clock) {
    // Suppose the anchor is 12:00 and the player sets the clock to 15:00 ten minutes later. The
    // uptime gives 12:10, which is now tied to a device time of 15:00, so the changed clock no
    // longer matters.
    if (clock.keepUtcTime)
        set_true_time(clock, clock.keepUtcTime + clock.uptime - clock.keepUtcUptime);
    else if (clock.keepSuspendUtcTimeSaveFlg)
        set_true_time(clock, time_by_uptime(clock));
}

/// Continues the true time if no date server responds: the time at which the game was left, plus
/// the device's uptime since then. If the device's clock differs too much from that time, counts a
/// violation. Before the game is first left, uses the device's clock, but only if no date server is
/// set. Also restarts the timers of plants whose start is in the future.
void apply_estimated_time(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (clock.keepSuspendUtcTimeSaveFlg) {
        // The new anchor has to be set before the check, which compares the device's clock with
        // `keepUtcTime`.
        set_true_time(clock, time_by_uptime(clock));
        utcTimeInjusticeChk(app);
    } else if (!clock.keepUtcTime && clock.date_host.empty()) {
        set_true_time(clock, clock.device_time);
    }
    // Comes last because it compares the starts of the plants with the time chosen above.
    ueki_time_reset_chk(app);
}

std::string date_query(const GameLib& app) {
    std::string query = "/link/get_date.php?pname=rpg1&lang=";
    query += app.sys->japan ? "ja" : "en";
    query += "&device=" + rt::escape_uri(app.sys->model_name);
    query += "&dbg=0&ver=" + app.sys->ver_str2;
    return query;
}

Date planting_time(const GameLib& app, int timer) {
    return {get(app, saved::plant_start_year[timer]),   get(app, saved::plant_start_month[timer]),
            get(app, saved::plant_start_day[timer]),    get(app, saved::plant_start_hour[timer]),
            get(app, saved::plant_start_minute[timer]), get(app, saved::plant_start_second[timer])};
}

void set_planting_time(GameLib& app, int timer, std::int64_t time) {
    const Date start = to_date(time);
    set(app, saved::plant_start_year[timer], start.year);
    set(app, saved::plant_start_month[timer], start.month);
    set(app, saved::plant_start_day[timer], start.day);
    set(app, saved::plant_start_hour[timer], start.hour);
    set(app, saved::plant_start_minute[timer], start.minute);
    set(app, saved::plant_start_second[timer], start.second);
}

bool is_growing(const GameLib& app, int timer) {
    return get(app, saved::plant_timer_on[timer]) > 0;
}

}  // namespace

void read_clocks(GameLib& app, double running_seconds, std::int64_t utc_time) {
    // CLOCK_BOOTTIME also runs while the device sleeps. A clock that stops then would make the
    // true time fall behind after a pause.
    timespec since_boot{};
    clock_gettime(CLOCK_BOOTTIME, &since_boot);
    EngineClock& clock = *app.sys;
    clock.running_time = static_cast<std::int64_t>(running_seconds * kMsPerSecond);
    clock.uptime = since_boot.tv_sec * kMsPerSecond + since_boot.tv_nsec / 1'000'000;
    clock.device_time = utc_time;
}

std::int64_t currentTimeMillis(const GameLib& app) {
    const std::int64_t whole_seconds = app.sys->running_time / kMsPerSecond;
    return whole_seconds * kMsPerSecond;
}

std::int64_t get_game_time(const GameLib& app) { return get(app, saved::play_time_ms); }

std::int64_t now_get_game_time(const GameLib& app) {
    // Play time is paused while the game is in the background. This matters because the game can be
    // saved and closed while it is in the background.
    const std::int64_t now = app.suspendTime ? app.suspendTime : currentTimeMillis(app);
    // With one hour stored, a start at 5,000 ms and a current time of 65,000 ms, the result is
    // 3,660,000 ms.
    return std::min(get_game_time(app) + now - app.startGameTime, kMaxPlayTimeMs);
}

std::int64_t getUtcTime(const GameLib& app) {
    const EngineClock& clock = *app.sys;
    // A constant error of the device's clock cancels out, as only the difference from the anchor
    // counts. A change of the clock after anchoring does show here until the anchor is renewed.
    return clock.keepUtcTime + clock.device_time - clock.keepUtcLocalTime;
}

bool is_time_verified(const GameLib& app) {
    const EngineClock& clock = *app.sys;
    // A time of 0 means that none is known yet. With a date server, leaving the game sets the
    // flag, and only a valid response clears it.
    return clock.keepUtcTime && (clock.date_host.empty() || !clock.keepSuspendUtcTimeSaveFlg);
}

void suspendTimeSave(GameLib& app) {
    EngineClock& clock = *app.sys;
    // The first departure stays the reference for `time_by_uptime`. Overwriting it with a later
    // device time would let a changed clock into the estimate.
    if (clock.keepSuspendUtcTimeSaveFlg) return;
    clock.keepSuspendUtcTimeSaveFlg = true;
    clock.keepSuspendUtcTime = clock.device_time;
    clock.keepDriveTime = clock.uptime;
    clock.counted_clock_error = 0;
}

void keepUtcTimeReset(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (!clock.date_host.empty()) {
        // The request takes several frames, so the game needs a usable time until the response
        // arrives.
        continue_true_time(clock);
        const rt::HttpLimits limits{.timeout_seconds = clock.date_timeout_seconds,
                                    .max_bytes = 1024};
        clock.date_request =
            std::make_shared<rt::HttpRequest>(clock.date_host + date_query(app), limits);
        return;
    }
    apply_estimated_time(app);
}

void update_date_request(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (!clock.date_request || !clock.date_request->is_done()) return;
    // Moving the request out leaves the member empty, so a response is handled once.
    const auto request = std::move(clock.date_request);
    // A failed request and an unreadable response both lead to the estimate.
    const auto time = request->error().empty() ? parse_date(request->text()) : std::nullopt;
    if (!time) return apply_estimated_time(app);
    // The server's time replaces the estimate, so the next departure may store a new reference.
    clock.keepSuspendUtcTimeSaveFlg = false;
    set_true_time(clock, *time);
    ueki_time_reset_chk(app);
}

void utcTimeInjusticeChk(GameLib& app) {
    // A clock that stays wrong is only counted once.
    std::int64_t& counted_error = app.sys->counted_clock_error;
    // If the true time is 12:00 and the device shows 14:00, the error of two hours is counted and
    // remembered. While the clock stays so, the remainder is 0. Setting it back to the true time
    // leaves minus two hours, which counts as a new violation.
    const std::int64_t clock_error = app.sys->device_time - app.sys->keepUtcTime - counted_error;
    if (clock_error >= -kClockToleranceMs && clock_error < kClockToleranceMs) return;
    counted_error += clock_error;
    add(app, saved::clock_violations, 1);
    set(app, saved::clock_violation_counted, 1);
    store_system_record(app);
    for (int timer = 0; timer < saved::plant_timer_on.count; ++timer)
        if (is_growing(app, timer)) set_ueki_time(app, timer);
}

void set_ueki_time(GameLib& app, int timer) { set_planting_time(app, timer, getUtcTime(app)); }

void advance_plant_timer(GameLib& app, int timer, int hours) {
    // Going through milliseconds carries over into the date: 01:00 on 1 March 2024 minus three
    // hours is 22:00 on 29 February.
    set_planting_time(app, timer, to_milliseconds(planting_time(app, timer)) - hours * kMsPerHour);
}

void ueki_time_reset_chk(GameLib& app) {
    for (int timer = 0; timer < saved::plant_timer_on.count; ++timer) {
        // A start in the future would make the elapsed time negative, and the plant would take
        // longer than its full growing time.
        if (is_growing(app, timer) && to_milliseconds(planting_time(app, timer)) > getUtcTime(app))
            set_ueki_time(app, timer);
    }
}

// Each part is rounded down. A plant that needs 90 minutes and started 20 minutes and 30 seconds
// ago has 1 hour, 9 minutes and 30 seconds left. All three parts are also 0 during the last second
// before it is ripe.
int ueki_time_get(const GameLib& app, int timer, int unit) {
    constexpr std::int64_t kMaxGrowingMs = 24 * kMsPerHour;  // after a day, every plant is ripe
    const std::int64_t elapsed = getUtcTime(app) - to_milliseconds(planting_time(app, timer));
    const std::int64_t remaining =
        get(app, saved::plant_growing_minutes[timer]) * kMsPerMinute - elapsed;
    if (remaining < 0 || elapsed >= kMaxGrowingMs) return 0;
    switch (unit) {
        case time_unit::hours:
            return static_cast<int>(remaining / kMsPerHour);
        case time_unit::minutes:
            return static_cast<int>(remaining / kMsPerMinute % 60);
        case time_unit::seconds:
            return static_cast<int>(remaining / kMsPerSecond % 60);
        default:
            return 0;
    }
}

void syuukaku_time_keep(GameLib& app) {
    const Date now = to_date(getUtcTime(app));
    // Seconds aren't stored, so the harvest reads back up to a minute early, far within the
    // tolerance.
    const int parts[] = {now.year, now.month, now.day, now.hour, now.minute};
    for (int i = 0; i < static_cast<int>(std::size(parts)); ++i)
        set(app, saved::thaw_harvest_time[i], parts[i]);
    store_system_record(app);
}

void syuukaku_time_err_chk(GameLib& app) {
    const auto part = [&](int i) { return get(app, saved::thaw_harvest_time[i]); };
    const Date harvest{part(0), part(1), part(2), part(3), part(4)};
    if (harvest.year == 0) return;  // there was no harvest yet
    const std::int64_t time_since_harvest = getUtcTime(app) - to_milliseconds(harvest);
    if (time_since_harvest >= -kClockToleranceMs) return;
    // Replacing the stored time also keeps the next check from finding the same harvest in the
    // future again.
    syuukaku_time_keep(app);
    // `utcTimeInjusticeChk` may already have counted this violation.
    if (get(app, saved::clock_violation_counted))
        set(app, saved::clock_violation_counted, 0);
    else
        add(app, saved::clock_violations, 1);
    store_system_record(app);
}

}  // namespace seirinki
