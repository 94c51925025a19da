#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Play time, and the true time of day, which doesn't change if the player changes the device's
// clock. After every pause the game checks the true time with a date server, or else with the
// device's uptime.

namespace seirinki {
struct GameLib;

/// Reads the machine's clocks. `utc_time` is in milliseconds since 1970. The host calls this
/// function at the start of every frame.
void read_clocks(GameLib& app, double running_seconds, std::int64_t utc_time);

/// Returns how long the program has been running, in milliseconds, rounded down to whole seconds.
std::int64_t currentTimeMillis(const GameLib& app);

/// Return the play time in milliseconds: the last stored value, and the current one. It stops at
/// 999:59:59.
inline constexpr std::int64_t kMaxPlayTimeMs = 3'599'999'000;
std::int64_t get_game_time(const GameLib& app);
std::int64_t now_get_game_time(const GameLib& app);

/// Returns the true time of day, in milliseconds since 1970 (UTC).
std::int64_t getUtcTime(const GameLib& app);
/// Whether the true time has been checked since the last pause, by the date server or, if none is
/// set, by the device.
bool is_time_verified(const GameLib& app);

/// Stores the time at which the game was left. Call when the window loses the focus. Further calls
/// have no effect until a date server has responded.
void suspendTimeSave(GameLib& app);

/// Checks the true time after a pause, and then the timers of growing plants. A date server may
/// take several frames to respond. A response is ignored if it is late, or if it isn't a time such
/// as "2024-01-02 03:04" (Japanese time).
void keepUtcTimeReset(GameLib& app);
/// Uses the response of the date server once it has arrived. Call once per frame.
void update_date_request(GameLib& app);

/// If the device's clock is wrong by 50 minutes or more, counts a violation and restarts the timers
/// of all growing plants.
void utcTimeInjusticeChk(GameLib& app);

/// Starts one of the twelve timers for growing plants.
void set_ueki_time(GameLib& app, int timer);
/// Moves the start of a plant's timer back by this number of hours, so that the plant ripens
/// sooner.
void advance_plant_timer(GameLib& app, int timer, int hours);
/// Restarts all timers whose start is in the future.
void ueki_time_reset_chk(GameLib& app);
/// The values for `unit` of `ueki_time_get`.
namespace time_unit {
enum : int { hours, minutes, seconds };
}
/// Returns one part of the time until a plant is ripe: its hours, minutes or seconds.
int ueki_time_get(const GameLib& app, int timer, int unit);

/// Stores the current time as that of the last harvest in the thaw room.
void syuukaku_time_keep(GameLib& app);
/// If the stored time of the harvest is more than 50 minutes in the future, replaces it with the
/// current time and counts a violation, unless `utcTimeInjusticeChk` has already counted one.
void syuukaku_time_err_chk(GameLib& app);

}  // namespace seirinki
