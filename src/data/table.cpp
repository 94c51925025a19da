/*
 * Logs reads outside a table on behalf of the index operators in `data/table.h`.
 */
#include "data/table.h"

#include <string>

#include "runtime/log.h"

namespace seirinki {

// Not `constexpr`, so a bad index in a constant expression fails to compile instead of being
// logged.
void report_bad_row(std::string_view table) {
    rt::log_once(std::string(table) + ": an entry outside this table was read");
}

}  // namespace seirinki
