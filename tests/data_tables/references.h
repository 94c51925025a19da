#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// A kind of thing that numbers refer to, such as "item", and whether a number belongs to one.
struct Target {
    const char* name;
    bool (*exists)(int number);
};

/// A table column whose numbers refer to something: a row of another table, a picture, a value of
/// the saved game.
struct Reference {
    struct Cell {
        int row;
        int number;
    };
    std::string_view table;
    Target target;
    std::vector<Cell> cells;
};

/// Returns all such columns of the design tables, apart from those that `complaints` checks.
std::vector<Reference> references();

/// Returns "table row: no item 400" for each number that refers to nothing.
std::vector<std::string> strays(const std::vector<Reference>& references);

}  // namespace seirinki
