#include "state/types.h"

#include <cstdlib>
#include <string>

#include "runtime/log.h"

namespace seirinki {

void tell_no_place(std::ptrdiff_t place, std::size_t size) {
    rt::log_once("element " + std::to_string(place) + " of an array with " + std::to_string(size) +
                 " elements was accessed");
#ifdef _GLIBCXX_ASSERTIONS
    std::abort();
#endif
}

}  // namespace seirinki
