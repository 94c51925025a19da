#pragma once

#include <cstddef>

namespace seirinki {

/// The address of a table that was generated from text files. If these files change while the game
/// runs, `devtools/table_reload.cpp` replaces the table.
struct GeneratedTable {
    const char* name;
    const void* table;
    std::size_t size;
};

}  // namespace seirinki

/// All generated tables; the last entry is empty.
extern "C" const seirinki::GeneratedTable seirinki_made_tables[];
