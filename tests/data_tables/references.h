#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// A kind of object that is referred to by number, such as "item", and a check whether a number is
/// valid.
struct Target {
    const char* name;
    bool (*exists)(int number);
};

/// A table column that contains references: to rows of another table, to images or to values in the
/// save.
struct Reference {
    struct Cell {
        int row;
        int number;
    };
    std::string_view table;
    Target target;
    std::vector<Cell> cells;
};

/// Returns all columns of the design tables that contain references, except those that `complaints`
/// checks.
std::vector<Reference> references();

/// Returns a line such as "table row: refers to item 400, which doesn't exist" for each invalid
/// reference.
std::vector<std::string> strays(const std::vector<Reference>& references);

}  // namespace seirinki
