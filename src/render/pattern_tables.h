#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

/// The positions of all patterns in their sheets, read from "pictures/patterns.txt".
class PatternLists {
  public:
    /// A table whose rows all have the same length. `cells` contains the rows one after the other.
    struct Table {
        int columns = 4;
        std::vector<std::int16_t> cells;

        int size() const { return static_cast<int>(cells.size()) / columns; }
        /// Returns an empty row if `row` is out of range.
        std::span<const std::int16_t> operator[](int row) const;
    };
    struct Size {
        int width = 0, height = 0;
    };

    PatternLists() = default;
    /// Reads "sheet NAME WIDTH HEIGHT" and "table NAME ROWS COLUMNS" with its rows. Throws
    /// std::runtime_error with the line number if a line is invalid.
    explicit PatternLists(std::string_view text);

    /// Returns an empty table if the name is unknown.
    const Table& table(std::string_view name) const;
    /// Returns the size of a sheet in the units of its pattern coordinates, or 0 if the sheet is
    /// unknown. The image file may have a higher resolution.
    Size sheet_size(std::string_view name) const;

  private:
    std::map<std::string, Table, std::less<>> tables_;
    std::map<std::string, Size, std::less<>> sheets_;
};

/// Returns the pattern lists that all drawing functions use. Example:
/// `pattern_lists(app).table("chr_ptn")[7]`.
const PatternLists& pattern_lists(const GameLib& app);

}  // namespace seirinki
