#pragma once

#include <memory>
#include <string>

#include "state/types.h"

namespace rt {
class HttpRequest;
}

namespace seirinki {

/// Clocks in milliseconds. The host reads the first three at the start of each frame, and no other
/// code asks the operating system for the time. Times of day are counted from 1970, in UTC.
struct EngineClock {
    int64_t running_time = 0;  ///< since the program started
    int64_t device_time = 0;   ///< time of day according to the device's clock
    /// Time since the device was switched on, including sleep. Players can't change it.
    int64_t uptime = 0;

    int64_t keepUtcTime = 0;       ///< the correct time when it was last confirmed
    int64_t keepUtcLocalTime = 0;  ///< `device_time` when `keepUtcTime` was stored
    int64_t keepUtcUptime = 0;     ///< `uptime` when `keepUtcTime` was stored
    /// `device_time` when the window first lost the focus after the date server's last response.
    int64_t keepSuspendUtcTime = 0;
    int64_t keepDriveTime = 0;  ///< `uptime` at the time of `keepSuspendUtcTime`
    /// The window has lost the focus since the date server's last response.
    bool keepSuspendUtcTimeSaveFlg = false;

    /// The error of the device's clock, in milliseconds, that `clock_violations` already includes.
    /// It is stored so that the same error isn't counted again.
    int64_t counted_clock_error = 0;

    std::string date_host;             ///< address of the date server, or empty if there is none
    double date_timeout_seconds = 10;  ///< seconds to wait for the server's answer
    /// The request that the server hasn't answered yet.
    std::shared_ptr<rt::HttpRequest> date_request;
};

}  // namespace seirinki
