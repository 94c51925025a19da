/*
 * Packs values of 1 to 64 bits into spans of 16-bit or 8-bit elements and unpacks them again. The
 * public functions work out positions, widths and signs; each access ends in `read` or `write`,
 * which check the index. `read` hands out bits without a sign so that parts can be joined with OR,
 * and signed getters regain the sign with a cast. Nothing is kept between calls.
 */
#include "state/packed.h"

#include <string>

#include "runtime/log.h"

namespace seirinki {
namespace {

template <class T>
std::uint64_t read(std::span<const T> elements, int i) {
    if (i < 0 || i >= static_cast<int>(elements.size())) return 0;
    // The unsigned type keeps the sign from spilling into the upper bits: a byte of −1 gives 255.
    return static_cast<std::make_unsigned_t<T>>(elements[i]);
}

template <class T>
void write(std::span<T> elements, int i, std::int64_t value) {
    if (i < 0 || i >= static_cast<int>(elements.size())) {
        rt::log_once("a value was written outside its array, to element " + std::to_string(i));
        return;
    }
    // Keeps only the low bits, so callers needn't mask: 0x12345 becomes 0x2345 in a 16-bit
    // element.
    elements[i] = static_cast<T>(value);
}

/// Returns `count` consecutive elements as one number.
template <class T>
std::uint64_t read_all(std::span<const T> elements, int i, int count) {
    std::uint64_t value = 0;
    // Starts with the highest element, because each pass moves the earlier ones up: the bytes
    // 0x34, 0x12 give 0x12, then 0x1234.
    for (int k = count - 1; k >= 0; --k) value = value << 8 * sizeof(T) | read(elements, i + k);
    return value;
}

template <class T>
void write_all(std::span<T> elements, int i, int count, std::int64_t value) {
    for (int k = 0; k < count; ++k, value >>= 8 * sizeof(T)) write(elements, i + k, value);
}

template <class T>
void write_bit(std::span<T> elements, int i, int bit, bool on) {
    // The element's other bits are written back unchanged. Outside the array, this reads 0 and the
    // write below is logged and dropped.
    const auto old = static_cast<std::int64_t>(read(std::span<const T>(elements), i));
    const std::int64_t mask = std::int64_t{1} << bit;
    write(elements, i, on ? old | mask : old & ~mask);
}

}  // namespace

int short_get(ConstShorts shorts, int i) { return static_cast<std::int16_t>(read(shorts, i)); }
void short_set(Shorts shorts, int i, int value) { write(shorts, i, value); }

int sint_get(ConstShorts shorts, int i) { return sint_get2(shorts, i, i + 1); }
void sint_set(Shorts shorts, int i, int value) { sint_set2(shorts, i, i + 1, value); }

int sint_get2(ConstShorts shorts, int low, int high) {
    // The cast restores the sign: −2 is stored as 0xFFFE and 0xFFFF, which join to 0xFFFFFFFE.
    return static_cast<int>(read(shorts, low) | read(shorts, high) << 16);
}
void sint_set2(Shorts shorts, int low, int high, int value) {
    write(shorts, low, value);
    write(shorts, high, value >> 16);
}

std::int64_t slong_get(ConstShorts shorts, int i) {
    return static_cast<std::int64_t>(read_all(shorts, i, 3));
}
void slong_set(Shorts shorts, int i, std::int64_t value) { write_all(shorts, i, 3, value); }

std::int64_t sint64_get(ConstShorts shorts, int i) {
    return static_cast<std::int64_t>(read_all(shorts, i, 4));
}
void sint64_set(Shorts shorts, int i, std::int64_t value) { write_all(shorts, i, 4, value); }

// These two functions number the bits from 1, `byte_bit_get` and `byte_bit_set` from 0.
int sint_bit_get(ConstShorts shorts, int i, int length, int bit) {
    // Without this check, a bad bit number would reach a neighbouring value.
    if (bit < 1 || bit > 16 * length) return 0;
    return read(shorts, i + (bit - 1) / 16) >> (bit - 1) % 16 & 1;
}
void sint_bit_set(Shorts shorts, int i, int length, int bit, bool on) {
    if (bit < 1 || bit > 16 * length) return;
    // Bit 16 is the top bit of element `i`, bit 17 the lowest of element `i + 1`.
    write_bit(shorts, i + (bit - 1) / 16, (bit - 1) % 16, on);
}

int byte_bit_get(ConstBytes bytes, int i, int length, int bit) {
    if (bit < 0 || bit >= 8 * length) return 0;
    return read(bytes, i + bit / 8) >> bit % 8 & 1;
}
void byte_bit_set(Bytes bytes, int i, int length, int bit, bool on) {
    if (bit < 0 || bit >= 8 * length) return;
    write_bit(bytes, i + bit / 8, bit % 8, on);
}

int bdat_get(ConstBytes bytes, int i, int count) {
    // Two bytes of 0xFF give 65,535, so callers that want −1 must cast.
    return static_cast<int>(read_all(bytes, i, count));
}
void bdat_set(Bytes bytes, int i, int value, int count) { write_all(bytes, i, count, value); }

int bdat_get2(ConstBytes bytes, int low, int high) {
    return static_cast<int>(read(bytes, low) | read(bytes, high) << 8);
}
void bdat_set2(Bytes bytes, int low, int high, int value) {
    write(bytes, low, value);
    write(bytes, high, value >> 8);
}

}  // namespace seirinki
