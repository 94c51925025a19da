#pragma once

#include "devtools/table_reload.h"

/// Replaces one of the game's tables during the lifetime of this object.
template <class Table>
class OtherTable {
  public:
    OtherTable(const Table& table, const Table& other) : table_(table), own_(table) {
        seirinki::overwrite_table(&table, &other, sizeof other);
    }
    ~OtherTable() { seirinki::overwrite_table(&table_, &own_, sizeof own_); }
    OtherTable(const OtherTable&) = delete;
    OtherTable& operator=(const OtherTable&) = delete;

  private:
    const Table& table_;
    const Table own_;
};
