/*
 * Turns the packed statistics into one record per monster. The data starts with the numbers of
 * rows and columns, two bytes each, followed by the cells row by row, four bytes each. `take`
 * shortens the caller's view, so the order of its calls decides which number each one returns.
 */
#include "data/tables/enemy_stats.h"

#include <cstddef>
#include <cstdint>

namespace seirinki {
namespace {

// Has to equal the number of fields in `EnemyStats`, because each column fills one field.
constexpr std::size_t kColumns = 15;

/// Removes a little-endian number of `count` bytes from the front of `bytes` and returns it.
int take(std::string_view& bytes, int count) {
    std::uint32_t value = 0;
    for (int i = 0; i < count; ++i) {
        // Without the cast to `unsigned char`, a byte from 0x80 on could be extended with its sign
        // and set all higher bits.
        value |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[i])) << (8 * i);
    }
    bytes.remove_prefix(count);
    // Four bytes of 0xff become -1, the mark for no drop; two-byte numbers can't become negative.
    return static_cast<int>(value);
}

}  // namespace

std::vector<EnemyStats> unpack_enemy_stats(std::string_view bytes) {
    constexpr int kCountBytes = 2, kCellBytes = 4;
    if (bytes.size() < 2 * kCountBytes) return {};
    const std::size_t rows = take(bytes, kCountBytes);
    const std::size_t columns = take(bytes, kCountBytes);
    // The header is already removed from `bytes`, so its size is compared with the cells alone.
    // Extra bytes at the end are ignored.
    if (columns != kColumns || bytes.size() < rows * columns * kCellBytes) return {};
    std::vector<EnemyStats> stats;
    stats.reserve(rows);
    const auto cell = [&bytes] { return take(bytes, kCellBytes); };
    for (std::size_t row = 0; row < rows; ++row) {
        // Braces guarantee evaluation from left to right, so the first cell becomes `hp` and the
        // last `flags`. Function arguments in parentheses would have no such order.
        stats.push_back({cell(), cell(), cell(), cell(), cell(), cell(), cell(), cell(), cell(),
                         cell(), cell(), cell(), cell(), cell(), cell()});
    }
    return stats;
}

}  // namespace seirinki
