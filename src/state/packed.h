#pragma once

#include <cstdint>
#include <span>

// Functions that read and write numbers of other sizes in an array of 16-bit numbers or bytes. The
// lowest part of each number is stored first. For values in a save, use the names in
// `state/save_layout.h` instead. These functions are for other arrays, and for code that calculates
// an index. Reading outside an array returns 0, and writing outside an array does nothing.

namespace seirinki {

using Shorts = std::span<std::int16_t>;
using ConstShorts = std::span<const std::int16_t>;
using Bytes = std::span<std::int8_t>;
using ConstBytes = std::span<const std::int8_t>;

/// Read and write a single element.
int short_get(ConstShorts shorts, int i);
void short_set(Shorts shorts, int i, int value);

/// Read and write a 32-bit value, stored in the elements `i` and `i + 1`, or `low` and `high`.
int sint_get(ConstShorts shorts, int i);         ///< not called yet
void sint_set(Shorts shorts, int i, int value);  ///< not called yet
int sint_get2(ConstShorts shorts, int low, int high);
void sint_set2(Shorts shorts, int low, int high, int value);

/// Read and write a 48-bit value, stored in three elements. It is never negative.
std::int64_t slong_get(ConstShorts shorts, int i);
void slong_set(Shorts shorts, int i, std::int64_t value);

/// Read and write a 64-bit value, stored in four elements.
std::int64_t sint64_get(ConstShorts shorts, int i);
void sint64_set(Shorts shorts, int i, std::int64_t value);

/// Read and write one bit in the `length` elements that start at `i`. Bits are counted from 1.
int sint_bit_get(ConstShorts shorts, int i, int length, int bit);
void sint_bit_set(Shorts shorts, int i, int length, int bit, bool on);

/// Read and write one bit in the `length` bytes that start at `i`. Bits are counted from 0.
int byte_bit_get(ConstBytes bytes, int i, int length, int bit);
void byte_bit_set(Bytes bytes, int i, int length, int bit, bool on);

/// Read and write a number of `count` bytes, at most four. Only a number of four bytes can be
/// negative.
int bdat_get(ConstBytes bytes, int i, int count);
void bdat_set(Bytes bytes, int i, int value, int count);
/// Read and write a number whose two bytes are stored separately.
int bdat_get2(ConstBytes bytes, int low, int high);         ///< not called yet
void bdat_set2(Bytes bytes, int low, int high, int value);  ///< not called yet

}  // namespace seirinki
