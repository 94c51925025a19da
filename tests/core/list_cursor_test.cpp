/*
 * Checks next_selection with a table of cases. Each row fills a fresh Selection with the kind,
 * size and start index of a list, sends one key and compares the returned index. The row's text is
 * printed when it fails.
 */
#include "core/list_cursor.h"

#include <gtest/gtest.h>

#include "input/keys.h"

namespace seirinki {
namespace {

TEST(ListCursor, MovesThroughEveryKindOfList) {
    struct Case {
        const char* what;
        int kind, count, columns, closed, from;
        std::int64_t key;
        int to;
    };
    // With 7 items in 3 columns, the last row holds only item 6. Going up from 1, closed rows find
    // no item 7 in that column and stop at 4, while open rows give 6.
    for (const Case& c : {
             Case{"a single item stays", 0, 1, 1, 0, 0, kDown, 0},
             Case{"an empty list stays", 0, 0, 1, 0, 0, kDown, 0},
             Case{"up from the first", 0, 5, 1, 0, 0, kUp, 4},
             Case{"down from the last", 0, 5, 1, 0, 4, kDown, 0},
             Case{"a row goes right", 1, 3, 1, 0, 2, kRight, 0},
             Case{"both ways: right goes back", 3, 3, 1, 0, 1, kRight, 0},
             Case{"closed rows: up lands above a gap", 2, 7, 3, 1, 1, kUp, 4},
             Case{"closed rows: down stays in its column", 2, 7, 3, 1, 5, kDown, 2},
             Case{"closed rows: alone in its row", 2, 7, 3, 1, 6, kRight, 6},
             Case{"closed rows: left wraps in a row", 2, 7, 3, 1, 3, kLeft, 5},
             Case{"open rows: down past the end", 2, 7, 3, 0, 5, kDown, 0},
             Case{"open rows: up past the start", 2, 7, 3, 0, 1, kUp, 6},
         }) {
        Selection list;
        list.selVec = c.kind;
        list.selMax = c.count;
        list.selXlen = c.columns;
        list.selLoopMode = c.closed;
        list.selNum = c.from;
        EXPECT_EQ(next_selection(list, c.key), c.to) << c.what;
    }
}

}  // namespace
}  // namespace seirinki
