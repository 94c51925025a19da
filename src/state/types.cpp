/*
 * Reports an index outside a `CheckedArray`, whose accessor calls this just before it resets and
 * returns its spare value.
 */
#include "state/types.h"

#include <cstdlib>
#include <string>

#include "runtime/log.h"

namespace seirinki {

void report_bad_index(std::ptrdiff_t index, std::size_t size) {
    rt::log_once("element " + std::to_string(index) + " of an array with " + std::to_string(size) +
                 " elements was accessed");
#ifdef _GLIBCXX_ASSERTIONS
    std::abort();
#endif
}

}  // namespace seirinki
