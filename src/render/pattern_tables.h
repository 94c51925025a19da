#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

/// The positions of all patterns in their sheets, as the artists' list gives them
/// ("pictures/patterns.txt").
class PatternLists {
  public:
    /// A table whose rows all have the same length and stand one after the other in `cells`.
    struct Rows {
        int columns = 4;
        std::vector<std::int16_t> cells;

        int size() const { return static_cast<int>(cells.size()) / columns; }
        /// Returns an empty row when there is none of this number.
        std::span<const std::int16_t> operator[](int row) const;
    };
    struct Size {
        int width = 0, height = 0;
    };

    PatternLists() = default;
    /// Reads "sheet NAME WIDTH HEIGHT" and "table NAME ROWS COLUMNS" with its rows. Throws
    /// std::runtime_error with the line's number when a line makes no sense.
    explicit PatternLists(std::string_view text);

    /// Empty for an unknown name.
    const Rows& table(std::string_view name) const;
    /// Size of a sheet in the units of its patterns; its picture may have more pixels. 0 when
    /// unknown.
    Size sheet(std::string_view name) const;

  private:
    std::map<std::string, Rows, std::less<>> tables_;
    std::map<std::string, Size, std::less<>> sheets_;
};

/// The lists that drawing works with: `pattern_lists(app).table("chr_ptn")[7]`.
const PatternLists& pattern_lists(const GameLib& app);

}  // namespace seirinki
