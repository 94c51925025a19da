#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Play time, and the true time of day, on which a changed device clock has no effect. After every
// pause the game checks the true time: it asks a date server, or else goes by how long the device
// has been on.

namespace seirinki {
struct GameLib;

/// Reads the machine's clocks. `world_time` is in milliseconds since 1970. The host calls it at the
/// start of every frame.
void read_clocks(GameLib& app, double running_seconds, std::int64_t world_time);

/// How long the program has been running, in milliseconds, but rounded down to whole seconds.
std::int64_t currentTimeMillis(const GameLib& app);

/// Play time in milliseconds: as last stored, and now. At 999:59:59 it stands still.
inline constexpr std::int64_t kLongestPlay = 3'599'999'000;
std::int64_t get_game_time(const GameLib& app);
std::int64_t now_get_game_time(const GameLib& app);

/// The true time of day, in milliseconds since 1970 (UTC).
std::int64_t getUtcTime(const GameLib& app);
/// Whether the true time has been checked since the last pause: by the date server, or by the
/// device when no server is set.
bool is_time_sure(const GameLib& app);

/// Remembers when the game was left; called as its window loses the focus.
void suspendTimeSave(GameLib& app);

/// Checks the true time after a pause, and then the timers of growing plants. A date server may
/// take some frames to answer. An answer that comes too late, or isn't a time such as "2024-01-02
/// 03:04" in Japanese time, is ignored.
void keepUtcTimeReset(GameLib& app);
/// Uses the date server's answer when it has arrived. Called once a frame.
void watch_date_request(GameLib& app);

/// Counts a violation when the device's clock is 50 minutes off, and restarts the timers of all
/// growing plants.
void utcTimeInjusticeChk(GameLib& app);

/// Starts one of the twelve timers on which plants grow.
void set_ueki_time(GameLib& app, int timer);
/// Moves the start of a plant's timer so many hours back, so that it ripens sooner.
void hasten_ueki(GameLib& app, int timer, int hours);
/// Restarts the timers that seem to have started in the future.
void ueki_time_reset_chk(GameLib& app);
/// Hours (part 0), minutes (1) or seconds (2) that are left until a plant is ripe.
int ueki_time_get(const GameLib& app, int timer, int part);

/// Remembers the time of a harvest in the system record.
void syuukaku_time_keep(GameLib& app);
/// Counts a violation when the remembered harvest lies in the future.
void syuukaku_time_err_chk(GameLib& app);

}  // namespace seirinki
