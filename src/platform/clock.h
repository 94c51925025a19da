#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Play time, and a time of day that a changed device clock can't fool: it is made sure of after
// every pause, from a date server or else from how long the device has been on.

namespace seirinki {
struct GameLib;

/// Takes over the machine's clocks; the world's time is in milliseconds since 1970. The host does
/// so at the start of every frame.
void read_clocks(GameLib& app, double running_seconds, std::int64_t world_time);

/// Whole seconds that the program has been running, in milliseconds.
std::int64_t currentTimeMillis(const GameLib& app);

/// Play time in milliseconds: as last stored, and now. At 999:59:59 it stands still.
inline constexpr std::int64_t kLongestPlay = 3'599'999'000;
std::int64_t get_game_time(const GameLib& app);
std::int64_t now_get_game_time(const GameLib& app);

/// The true time of day, in milliseconds since 1970 (UTC).
std::int64_t getUtcTime(const GameLib& app);
/// Whether somebody has vouched for it since the last pause: the date server, or without one the
/// device.
bool is_time_sure(const GameLib& app);

/// The game is being left: remembers when.
void suspendTimeSave(GameLib& app);

/// Makes sure of the time after a pause, and then looks after growing plants. A date server may
/// take some frames to answer; one that is late, or says anything but "2024-01-02 03:04" in
/// Japanese time, is done without.
void keepUtcTimeReset(GameLib& app);
/// Takes the server's answer when there is one. Once a frame.
void watch_date_request(GameLib& app);

/// Counts a violation when the device clock is 50 minutes off, and restarts running plants.
void utcTimeInjusticeChk(GameLib& app);

/// Plants grow on twelve timers.
void set_ueki_time(GameLib& app, int timer);
/// Lets so many hours more have passed for one.
void hasten_ueki(GameLib& app, int timer, int hours);
/// Restarts those that seem to have started in the future.
void ueki_time_reset_chk(GameLib& app);
/// Hours (part 0), minutes (1) or seconds (2) that are left.
int ueki_time_get(const GameLib& app, int timer, int part);

/// Remembers the time of a harvest in the system record.
void syuukaku_time_keep(GameLib& app);
/// Counts a violation when that time lies ahead of us.
void syuukaku_time_err_chk(GameLib& app);

}  // namespace seirinki
