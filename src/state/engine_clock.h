#pragma once

#include <memory>
#include <string>

#include "state/types.h"

namespace rt {
class HttpRequest;
}

namespace seirinki {

/// Clocks in milliseconds. The first three are read by the host at the start of every frame; nobody
/// else asks the machine for the time. Times of day count from 1970, in UTC.
struct EngineClock {
    int64_t running_time = 0;  ///< since the program started
    int64_t device_time = 0;   ///< what the device takes for the time of day
    int64_t uptime = 0;  ///< since the device was switched on, sleep included; nobody can set it

    int64_t keepUtcTime = 0;         ///< the true time when it was last made sure of …
    int64_t keepUtcLocalTime = 0;    ///< … with the device's time …
    int64_t keepUtcUptime = 0;       ///< … and its uptime at that moment
    int64_t keepSuspendUtcTime = 0;  ///< the device's time when the game was last left …
    int64_t keepDriveTime = 0;       ///< … and its uptime
    bool keepSuspendUtcTimeSaveFlg =
        false;  ///< the game was left since the last answer of the server

    int64_t noticed_turn = 0;  ///< by how much the device's clock is known to be turned since then

    std::string date_host;                          ///< address of the date server; empty for none
    double date_patience = 10;                      ///< seconds that it may take
    std::shared_ptr<rt::HttpRequest> date_request;  ///< the question that is still open
};

}  // namespace seirinki
