#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// A kind of object that is referred to by number, such as "item", and a check whether a number is
/// valid.
struct ReferenceTarget {
    const char* name;
    bool (*exists)(int id);
};

/// A table column that contains references: to rows of another table, to images or to values in the
/// save.
struct ReferenceColumn {
    struct Cell {
        int row;
        int id;
    };
    std::string_view table;
    ReferenceTarget target;
    std::vector<Cell> cells;
};

/// Returns all columns of the design tables that contain references, except those that
/// `find_table_errors` checks.
std::vector<ReferenceColumn> references();

/// Returns a line such as "table row: refers to item 400, which doesn't exist" for each invalid
/// reference.
std::vector<std::string> find_invalid_references(const std::vector<ReferenceColumn>& references);

}  // namespace seirinki
