#include "data_tables/references.h"

#include <gmock/gmock.h>

namespace seirinki {
namespace {

TEST(References, LeadSomewhere) { EXPECT_THAT(strays(references()), testing::IsEmpty()); }

/// In every column, a number that refers to nothing is reported with its table and row.
TEST(References, ThatLeadNowhereAreNamed) {
    constexpr int kNowhere = 30000;
    for (Reference& column : references()) {
        if (column.cells.empty()) continue;
        Reference::Cell& broken = column.cells[column.cells.size() / 2];
        broken.number = kNowhere;
        const std::string told = std::string(column.table) + " " + std::to_string(broken.row) +
                                 ": refers to " + column.target.name +
                                 " 30000, which doesn't exist";
        EXPECT_THAT(strays({column}), testing::ElementsAre(told));
    }
}

}  // namespace
}  // namespace seirinki
