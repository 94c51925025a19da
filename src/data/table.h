#pragma once

#include <cstddef>
#include <initializer_list>
#include <string_view>

namespace seirinki {

/// How a table keeps a cell: as it is, texts as plain literals.
template <class T>
struct Kept {
    using type = T;
};
template <>
struct Kept<std::string_view> {
    using type = const char*;
};

/// The cells of one row as they are written down. Rows of one table may differ in length.
template <class T>
using Cells = std::initializer_list<typename Kept<T>::type>;

/// Tells the developer, once a table, that something read outside of it.
void tell_outside(std::string_view table);

/// Read-only design data in a row. Reading outside answers `absent`, so that a wrong id from a
/// script or a damaged save can never reach foreign memory.
template <class T>
struct List {
    std::string_view name;
    Cells<T> cells;
    T absent{};

    constexpr T operator[](std::ptrdiff_t index) const {
        if (index >= 0 && index < size()) return cells.begin()[index];
        tell_outside(name);
        return absent;
    }
    constexpr int size() const { return static_cast<int>(cells.size()); }
    constexpr auto begin() const { return cells.begin(); }
    constexpr auto end() const { return cells.end(); }

    /// Is `value` one of the entries? A list that holds only its end mark counts as empty.
    constexpr bool contains(const T& value) const {
        for (const auto& cell : cells) {
            if (cell == value) return true;
        }
        return false;
    }
};

/// Rows by id, cells by column. A row outside is an empty row.
template <class T>
struct Table {
    std::string_view name;
    std::initializer_list<Cells<T>> rows;
    T absent{};

    constexpr List<T> operator[](std::ptrdiff_t row) const {
        if (row >= 0 && row < size()) return {name, rows.begin()[row], absent};
        tell_outside(name);
        return {name, {}, absent};
    }
    constexpr int size() const { return static_cast<int>(rows.size()); }
};

/// Several tables under one name, chosen by page.
template <class T>
struct Book {
    std::string_view name;
    std::initializer_list<std::initializer_list<Cells<T>>> pages;
    T absent{};

    constexpr Table<T> operator[](std::ptrdiff_t page) const {
        if (page >= 0 && page < size()) return {name, pages.begin()[page], absent};
        tell_outside(name);
        return {name, {}, absent};
    }
    constexpr int size() const { return static_cast<int>(pages.size()); }
};

}  // namespace seirinki
