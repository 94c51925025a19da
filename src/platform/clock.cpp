#include "platform/clock.h"

#include <time.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <optional>

#include "platform/records.h"
#include "runtime/net/http.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr std::int64_t kSecond = 1000, kOneMinute = 60 * kSecond, kHour = 60 * kOneMinute;
constexpr std::int64_t kTolerance = 50 * kOneMinute;  // tolerated error of a clock

struct Date {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
};

std::int64_t time_of(const Date& date) {
    using namespace std::chrono;
    const sys_days day = year{date.year} / date.month / date.day;
    return day.time_since_epoch() / 1ms + date.hour * kHour + date.minute * kOneMinute +
           date.second * kSecond;
}

Date date_of(std::int64_t time) {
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
std::optional<int> number_at(std::string_view text, std::size_t at, std::size_t count, int least,
                             int most) {
    if (text.size() < at + count) return {};
    const char *first = text.data() + at, *end = first + count;
    int number = -1;
    if (std::from_chars(first, end, number).ptr != end || number < least || number > most)
        return {};
    return number;
}

std::optional<std::int64_t> read_date(std::string_view text) {
    const auto year = number_at(text, 0, 4, 2000, 9999), month = number_at(text, 5, 2, 1, 12);
    const auto day = number_at(text, 8, 2, 1, 31), hour = number_at(text, 11, 2, 0, 23);
    const auto minute = number_at(text, 14, 2, 0, 59);
    if (!year || !month || !day || !hour || !minute) return {};
    return time_of({*year, *month, *day, *hour, *minute}) - 9 * kHour;
}

void settle_clock(EngineClock& clock, std::int64_t true_time) {
    clock.keepUtcTime = true_time;
    clock.keepUtcLocalTime = clock.device_time;
    clock.keepUtcUptime = clock.uptime;
}

std::int64_t time_by_uptime(const EngineClock& clock) {
    return clock.keepSuspendUtcTime + clock.uptime - clock.keepDriveTime;
}

/// Continues the true time with the device's uptime until the date server responds, so that plants
/// don't ripen if the player changes the device's clock meanwhile.
void bridge_time(EngineClock& clock) {
    if (clock.keepUtcTime)
        settle_clock(clock, clock.keepUtcTime + clock.uptime - clock.keepUtcUptime);
    else if (clock.keepSuspendUtcTimeSaveFlg)
        settle_clock(clock, time_by_uptime(clock));
}

/// Continues the true time if no date server responds: the time at which the game was left, plus
/// the device's uptime since then. Before the game is first left, only the device's clock is
/// available.
void reckon_time(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (clock.keepSuspendUtcTimeSaveFlg) {
        settle_clock(clock, time_by_uptime(clock));
        utcTimeInjusticeChk(app);
    } else if (!clock.keepUtcTime && clock.date_host.empty()) {
        settle_clock(clock, clock.device_time);
    }
    ueki_time_reset_chk(app);
}

std::string date_question(const GameLib& app) {
    std::string question = "/link/get_date.php?pname=rpg1&lang=";
    question += app.sys->japan ? "ja" : "en";
    question += "&device=" + rt::escape_uri(app.sys->model_name);
    question += "&dbg=0&ver=" + app.sys->ver_str2;
    return question;
}

Date start_of(const GameLib& app, int timer) {
    return {get(app, place::plant_start_year[timer]),   get(app, place::plant_start_month[timer]),
            get(app, place::plant_start_day[timer]),    get(app, place::plant_start_hour[timer]),
            get(app, place::plant_start_minute[timer]), get(app, place::plant_start_second[timer])};
}

void set_start(GameLib& app, int timer, std::int64_t time) {
    const Date start = date_of(time);
    set(app, place::plant_start_year[timer], start.year);
    set(app, place::plant_start_month[timer], start.month);
    set(app, place::plant_start_day[timer], start.day);
    set(app, place::plant_start_hour[timer], start.hour);
    set(app, place::plant_start_minute[timer], start.minute);
    set(app, place::plant_start_second[timer], start.second);
}

bool is_growing(const GameLib& app, int timer) {
    return get(app, place::plant_timer_on[timer]) > 0;
}

}  // namespace

void read_clocks(GameLib& app, double running_seconds, std::int64_t world_time) {
    timespec since_boot{};
    clock_gettime(CLOCK_BOOTTIME, &since_boot);
    EngineClock& clock = *app.sys;
    clock.running_time = static_cast<std::int64_t>(running_seconds * 1000);
    clock.uptime = since_boot.tv_sec * kSecond + since_boot.tv_nsec / 1'000'000;
    clock.device_time = world_time;
}

std::int64_t currentTimeMillis(const GameLib& app) {
    return app.sys->running_time / kSecond * kSecond;
}

std::int64_t get_game_time(const GameLib& app) { return get(app, place::play_time_ms); }

std::int64_t now_get_game_time(const GameLib& app) {
    // Play time is paused while the game is in the background. This matters because the game can be
    // saved and closed while it is in the background.
    const std::int64_t now = app.suspendTime ? app.suspendTime : currentTimeMillis(app);
    return std::min(get_game_time(app) + now - app.startGameTime, kLongestPlay);
}

std::int64_t getUtcTime(const GameLib& app) {
    const EngineClock& clock = *app.sys;
    return clock.keepUtcTime + clock.device_time - clock.keepUtcLocalTime;
}

bool is_time_sure(const GameLib& app) {
    const EngineClock& clock = *app.sys;
    return clock.keepUtcTime && (clock.date_host.empty() || !clock.keepSuspendUtcTimeSaveFlg);
}

void suspendTimeSave(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (clock.keepSuspendUtcTimeSaveFlg) return;
    clock.keepSuspendUtcTimeSaveFlg = true;
    clock.keepSuspendUtcTime = clock.device_time;
    clock.keepDriveTime = clock.uptime;
    clock.noticed_turn = 0;
}

void keepUtcTimeReset(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (!clock.date_host.empty()) {
        bridge_time(clock);
        const rt::HttpLimits limits{clock.date_patience, 1024};
        clock.date_request =
            std::make_shared<rt::HttpRequest>(clock.date_host + date_question(app), limits);
        return;
    }
    reckon_time(app);
}

void watch_date_request(GameLib& app) {
    EngineClock& clock = *app.sys;
    if (!clock.date_request || !clock.date_request->done()) return;
    const auto request = std::move(clock.date_request);
    const auto time = request->error().empty() ? read_date(request->text()) : std::nullopt;
    if (!time) return reckon_time(app);
    clock.keepSuspendUtcTimeSaveFlg = false;
    settle_clock(clock, *time);
    ueki_time_reset_chk(app);
}

void utcTimeInjusticeChk(GameLib& app) {
    // A clock that stays wrong is only counted once.
    std::int64_t& noticed = app.sys->noticed_turn;
    const std::int64_t ahead = app.sys->device_time - app.sys->keepUtcTime - noticed;
    if (ahead >= -kTolerance && ahead < kTolerance) return;
    noticed += ahead;
    add(app, place::clock_violations, 1);
    set(app, place::clock_violation_counted, 1);
    store_system_record(app);
    for (int timer = 0; timer < place::plant_timer_on.count; ++timer)
        if (is_growing(app, timer)) set_ueki_time(app, timer);
}

void set_ueki_time(GameLib& app, int timer) { set_start(app, timer, getUtcTime(app)); }

void hasten_ueki(GameLib& app, int timer, int hours) {
    set_start(app, timer, time_of(start_of(app, timer)) - hours * kHour);
}

void ueki_time_reset_chk(GameLib& app) {
    for (int timer = 0; timer < place::plant_timer_on.count; ++timer) {
        if (is_growing(app, timer) && time_of(start_of(app, timer)) > getUtcTime(app))
            set_ueki_time(app, timer);
    }
}

int ueki_time_get(const GameLib& app, int timer, int part) {
    const std::int64_t grown = getUtcTime(app) - time_of(start_of(app, timer));
    const std::int64_t left = get(app, place::plant_growing_minutes[timer]) * kOneMinute - grown;
    if (left < 0 || grown >= 24 * kHour) return 0;
    switch (part) {
        case 0:
            return static_cast<int>(left / kHour);
        case 1:
            return static_cast<int>(left / kOneMinute % 60);
        case 2:
            return static_cast<int>(left / kSecond % 60);
        default:
            return 0;
    }
}

void syuukaku_time_keep(GameLib& app) {
    const Date now = date_of(getUtcTime(app));
    const int parts[] = {now.year, now.month, now.day, now.hour, now.minute};
    for (int i = 0; i < 5; ++i) set(app, place::thaw_clock[i], parts[i]);
    store_system_record(app);
}

void syuukaku_time_err_chk(GameLib& app) {
    int parts[5];
    for (int i = 0; i < 5; ++i) parts[i] = get(app, place::thaw_clock[i]);
    if (parts[0] == 0) return;
    const std::int64_t kept = time_of({parts[0], parts[1], parts[2], parts[3], parts[4]});
    if (getUtcTime(app) - kept >= -kTolerance) return;
    syuukaku_time_keep(app);
    if (get(app, place::clock_violation_counted))
        set(app, place::clock_violation_counted, 0);
    else
        add(app, place::clock_violations, 1);
    store_system_record(app);
}

}  // namespace seirinki
