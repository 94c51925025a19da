/*
 * Logs a message and returns exit code 1, ignoring its arguments.
 */
#include "core/program.h"

#include "runtime/log.h"

namespace seirinki {

int run_program(int, char**) {
    rt::log("seirinki: nothing to play yet");
    return 1;
}

}  // namespace seirinki
