#include "data_tables/references.h"

#include <gmock/gmock.h>

namespace seirinki {
namespace {

TEST(References, AreAllValid) {
    EXPECT_THAT(find_invalid_references(references()), testing::IsEmpty());
}

/// In every column, a number that refers to nothing is reported with its table and row.
TEST(References, InvalidOnesAreReported) {
    constexpr int kInvalidId = 30000;
    for (ReferenceColumn& column : references()) {
        if (column.cells.empty()) continue;
        ReferenceColumn::Cell& broken = column.cells[column.cells.size() / 2];
        broken.id = kInvalidId;
        const std::string message = std::string(column.table) + " " + std::to_string(broken.row) +
                                    ": refers to " + column.target.name +
                                    " 30000, which doesn't exist";
        EXPECT_THAT(find_invalid_references({column}), testing::ElementsAre(message));
    }
}

}  // namespace
}  // namespace seirinki
