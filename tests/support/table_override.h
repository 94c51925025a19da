#pragma once

#include "devtools/table_reload.h"

/// Replaces one of the game's tables during the lifetime of this object.
template <class Table>
class TableOverride {
  public:
    TableOverride(const Table& table, const Table& replacement) : table_(table), original_(table) {
        seirinki::overwrite_table(&table, &replacement, sizeof replacement);
    }
    ~TableOverride() { seirinki::overwrite_table(&table_, &original_, sizeof original_); }
    TableOverride(const TableOverride&) = delete;
    TableOverride& operator=(const TableOverride&) = delete;

  private:
    const Table& table_;
    const Table original_;
};
