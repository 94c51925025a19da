#pragma once

#include <array>
#include <cstddef>
#include <string_view>

#include "data/table.h"

namespace seirinki {

/// A text in a row of a table. Use it like a `std::string_view`. The compiler rejects constant
/// tables whose rows contain string views themselves.
class FixedText {
  public:
    constexpr FixedText() = default;
    constexpr FixedText(const char* chars) : chars_(chars) {}

    constexpr operator std::string_view() const { return chars_; }
    constexpr bool empty() const { return *chars_ == '\0'; }
    friend constexpr bool operator==(FixedText text, std::string_view other) {
        return std::string_view(text) == other;
    }

  private:
    const char* chars_ = "";
};

/// The lines of a text, from top to bottom. Unused lines are empty.
template <std::size_t N>
using Lines = std::array<FixedText, N>;

/// Makes the names in the rows of a table readable like a separate list.
template <class Row>
struct Names {
    const List<Row>& rows;

    constexpr std::string_view operator[](std::ptrdiff_t row) const { return rows[row].name; }
    constexpr int size() const { return rows.size(); }
};
template <class Row>
Names(const List<Row>&) -> Names<Row>;

/// Like `Names`, but for any other column of a table.
template <class Row, class Cell>
struct Column {
    const List<Row>& rows;
    Cell Row::*cell;

    constexpr Cell operator[](std::ptrdiff_t row) const { return rows[row].*cell; }
    constexpr int size() const { return rows.size(); }
};
template <class Row, class Cell>
Column(const List<Row>&, Cell Row::*) -> Column<Row, Cell>;

}  // namespace seirinki
