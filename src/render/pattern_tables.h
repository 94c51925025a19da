#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace seirinki {
struct GameLib;

/// Where the patterns lie in their sheets, as the artists' list tells it.
class PatternLists {
  public:
    /// Rows of equal length in one line of numbers.
    struct Rows {
        int columns = 4;
        std::vector<std::int16_t> cells;

        int size() const { return static_cast<int>(cells.size()) / columns; }
        /// An empty row for a number outside.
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
    /// Size on which a sheet's patterns are measured; its picture may be finer. 0 when unknown.
    Size sheet(std::string_view name) const;

  private:
    std::map<std::string, Rows, std::less<>> tables_;
    std::map<std::string, Size, std::less<>> sheets_;
};

/// The lists that drawing works with: `pattern_lists(app).table("chr_ptn")[7]`.
const PatternLists& pattern_lists(const GameLib& app);

}  // namespace seirinki
