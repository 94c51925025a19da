#pragma once

#include <cstddef>
#include <initializer_list>
#include <string_view>

namespace seirinki {

/// The type in which a table stores a cell. This is the cell's own type, except that texts are
/// stored as string literals.
template <class T>
struct StoredCell {
    using type = T;
};
template <>
struct StoredCell<std::string_view> {
    using type = const char*;
};

/// The cells of one row, as written in the source. Rows of one table may differ in length.
template <class T>
using Cells = std::initializer_list<typename StoredCell<T>::type>;

/// Logs that code has read outside of a table. Each table is only reported once.
void report_bad_row(std::string_view table);

/// A read-only list of design data. An index outside the list returns `fallback`, so that an
/// invalid id from a script or a corrupted save can never access memory beyond the list.
template <class T>
struct List {
    std::string_view name;
    Cells<T> cells;
    T fallback{};

    constexpr T operator[](std::ptrdiff_t index) const {
        if (index >= 0 && index < size()) return cells.begin()[index];
        report_bad_row(name);
        return fallback;
    }
    constexpr int size() const { return static_cast<int>(cells.size()); }
    constexpr auto begin() const { return cells.begin(); }
    constexpr auto end() const { return cells.end(); }

    /// Whether `value` is one of the entries. An empty list only contains an end marker, such as
    /// 999, which doesn't equal any real value.
    constexpr bool contains(const T& value) const {
        for (const auto& cell : cells) {
            if (cell == value) return true;
        }
        return false;
    }
};

/// A table with one row per id, and one cell per column. An index outside the table returns an
/// empty row.
template <class T>
struct Table {
    std::string_view name;
    std::initializer_list<Cells<T>> rows;
    T fallback{};

    constexpr List<T> operator[](std::ptrdiff_t row) const {
        if (row >= 0 && row < size()) return {name, rows.begin()[row], fallback};
        report_bad_row(name);
        return {name, {}, fallback};
    }
    constexpr int size() const { return static_cast<int>(rows.size()); }
};

/// Several tables under one name, indexed by page.
template <class T>
struct Book {
    std::string_view name;
    std::initializer_list<std::initializer_list<Cells<T>>> pages;
    T fallback{};

    constexpr Table<T> operator[](std::ptrdiff_t page) const {
        if (page >= 0 && page < size()) return {name, pages.begin()[page], fallback};
        report_bad_row(name);
        return {name, {}, fallback};
    }
    constexpr int size() const { return static_cast<int>(pages.size()); }
};

}  // namespace seirinki
