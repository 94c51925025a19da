#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace seirinki {

/// What a number stands for, and which numbers there are.
struct Target {
    const char* name;
    bool (*exists)(int number);
};

/// A column whose numbers lead somewhere: into another table, a picture, a saved game.
struct Reference {
    struct Cell {
        int row;
        int number;
    };
    std::string_view table;
    Target target;
    std::vector<Cell> cells;
};

/// Every such column of the design tables, apart from those that `Design` looks into.
std::vector<Reference> references();

/// "table row: no item 400" for each number that leads nowhere.
std::vector<std::string> strays(const std::vector<Reference>& references);

}  // namespace seirinki
