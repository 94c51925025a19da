#pragma once

#include <cstdint>
#include <span>

// Functions that read and write values of other widths in an array of 16-bit numbers or of bytes,
// the lowest part first. For the save areas, use the names of `state/save_map.h`; these functions
// are for other arrays and for code that calculates an index. An index outside an array reads 0,
// and writing there does nothing.

namespace seirinki {

using Shorts = std::span<std::int16_t>;
using ConstShorts = std::span<const std::int16_t>;
using Bytes = std::span<std::int8_t>;
using ConstBytes = std::span<const std::int8_t>;

/// The value of one element.
int short_get(ConstShorts shorts, int i);
void short_set(Shorts shorts, int i, int value);

/// A value of 32 bits in elements `i` and `i + 1`, or in `low` and `high`.
int sint_get(ConstShorts shorts, int i);         ///< nobody calls it yet
void sint_set(Shorts shorts, int i, int value);  ///< nobody calls it yet
int sint_get2(ConstShorts shorts, int low, int high);
void sint_set2(Shorts shorts, int low, int high, int value);

/// A value of 48 bits in three elements, never below 0.
std::int64_t slong_get(ConstShorts shorts, int i);
void slong_set(Shorts shorts, int i, std::int64_t value);

/// A value of 64 bits in four elements.
std::int64_t sint64_get(ConstShorts shorts, int i);
void sint64_set(Shorts shorts, int i, std::int64_t value);

/// One bit, counted from 1, of the `length` elements from `i` on.
int sint_bit_get(ConstShorts shorts, int i, int length, int bit);
void sint_bit_set(Shorts shorts, int i, int length, int bit, bool on);

/// One bit, counted from 0, of the `length` bytes from `i` on.
int byte_bit_get(ConstBytes bytes, int i, int length, int bit);
void byte_bit_set(Bytes bytes, int i, int length, int bit, bool on);

/// A number of `count` bytes, at most four. Only a number of four bytes can be negative.
int bdat_get(ConstBytes bytes, int i, int count);
void bdat_set(Bytes bytes, int i, int value, int count);
/// A number of two bytes that aren't neighbours.
int bdat_get2(ConstBytes bytes, int low, int high);         ///< nobody calls it yet
void bdat_set2(Bytes bytes, int low, int high, int value);  ///< nobody calls it yet

}  // namespace seirinki
