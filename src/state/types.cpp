#include "state/types.h"

#include <cstdlib>
#include <string>

#include "runtime/log.h"

namespace seirinki {

void tell_no_place(std::ptrdiff_t place, std::size_t size) {
    rt::log_once("place " + std::to_string(place) + " of " + std::to_string(size) +
                 " values of the game was asked for");
#ifdef _GLIBCXX_ASSERTIONS
    std::abort();
#endif
}

}  // namespace seirinki
