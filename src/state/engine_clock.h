#pragma once

#include <memory>
#include <string>

#include "state/types.h"

namespace rt {
class HttpRequest;
}

namespace seirinki {

/// Clocks in milliseconds. The host reads the first three at the start of every frame; no other
/// code asks the machine for the time. Times of day count from 1970, in UTC.
struct EngineClock {
    int64_t running_time = 0;  ///< since the program started
    int64_t device_time = 0;   ///< the time of day by the device's clock
    /// Since the device was switched on, sleep included; players can't change it.
    int64_t uptime = 0;

    int64_t keepUtcTime = 0;         ///< the true time when it was last confirmed …
    int64_t keepUtcLocalTime = 0;    ///< … with the device's time …
    int64_t keepUtcUptime = 0;       ///< … and its uptime at that moment
    int64_t keepSuspendUtcTime = 0;  ///< the device's time when the game was last left …
    int64_t keepDriveTime = 0;       ///< … and its uptime
    bool keepSuspendUtcTimeSaveFlg =
        false;  ///< the game was left since the last answer of the server

    int64_t noticed_turn = 0;  ///< change of the device's clock since then that was noticed

    std::string date_host;                          ///< address of the date server; empty for none
    double date_patience = 10;                      ///< seconds to wait for the server's answer
    std::shared_ptr<rt::HttpRequest> date_request;  ///< the request that is still unanswered
};

}  // namespace seirinki
