/*
 * Splits a command's list into views of the caller's text and converts an argument only when its
 * value is asked for. Nothing is copied, so the text must outlive the arguments.
 */
#include "script/text_arguments.h"

#include <algorithm>
#include <charconv>

#include "state/cell_size.h"

namespace seirinki {
namespace {

std::string_view trimmed(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    // For blank text, `npos + 1` wraps to 0, so the result is empty.
    return text.substr(0, text.find_last_not_of(' ') + 1);
}

}  // namespace

int Argument::number(int fallback) const {
    std::string_view digits = trimmed(text);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    int base = 10;
    for (const std::string_view mark : {"'", "0x"}) {
        if (!digits.starts_with(mark)) continue;
        digits.remove_prefix(mark.size());
        base = 16;
    }
    int value = fallback;
    // `from_chars` leaves the fallback in `value` if it finds no digits or the number doesn't fit;
    // 3.5 gives 3.
    std::from_chars(digits.data(), digits.data() + digits.size(), value, base);
    return value;
}

int Argument::pixels() const {
    const std::size_t point = text.find('.');
    const int whole = number() * kCellSize;
    if (point == text.npos) return whole;
    constexpr std::size_t kMaxDecimals = 4;
    int fraction = 0, unit = 1;
    for (const char digit : text.substr(point + 1, kMaxDecimals)) {
        if (digit < '0' || digit > '9') break;
        fraction = fraction * 10 + (digit - '0');
        unit *= 10;
    }
    // Multiplying before dividing keeps the fraction: 3.25 gives 180 + 25 * 60 / 100 = 195.
    return whole + fraction * kCellSize / unit;
}

std::pair<std::string_view, Argument> Argument::key_value() const {
    const std::size_t equals = text.find('=');
    if (equals == text.npos) return {trimmed(text), {}};
    return {trimmed(text.substr(0, equals)), {text.substr(equals + 1)}};
}

Arguments::Arguments(std::string_view list, std::string_view separators) {
    while (!list.empty() && size_ < static_cast<int>(all_.size())) {
        const std::size_t end = std::min(list.find_first_of(separators), list.size());
        // `end` is 0 at a gap or an opening parenthesis, so no empty argument is stored.
        if (end > 0) all_[size_++] = {list.substr(0, end)};
        list.remove_prefix(std::min(end + 1, list.size()));
    }
}

}  // namespace seirinki
