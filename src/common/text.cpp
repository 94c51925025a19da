#include "common/text.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <cstdlib>

#include "runtime/text/utf8.h"

namespace seirinki {

void append(std::string& text, std::string_view more) { text += more; }

void append(std::string& text, char32_t character) { rt::append_character(text, character); }

void append(std::string& text, int number) {
    char digits[12];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

void replace(std::string& text, std::string_view old, std::string_view replacement) {
    if (old.empty()) return;
    for (std::size_t at = 0; (at = text.find(old, at)) != std::string::npos;
         at += replacement.size())
        text.replace(at, old.size(), replacement);
}

namespace {

/// Adds spaces until a text has the given width: before the text, or after it if `width` is
/// negative.
std::string pad_to_width(std::string_view text, int width) {
    const int missing = std::abs(width) - text_length(text);
    const std::string spaces(static_cast<std::size_t>(std::max(0, missing)), ' ');
    return width > 0 ? spaces + std::string(text) : std::string(text) + spaces;
}

}  // namespace

std::string Format(std::string_view format, std::initializer_list<std::string_view> values) {
    std::string text;
    while (!format.empty()) {
        const char c = format.front();
        // Two equal braces stand for a single one and don't begin a placeholder.
        const bool is_double_brace = (c == '{' || c == '}') && format.size() > 1 && format[1] == c;
        if (c != '{' || is_double_brace) {
            text += c;
            format.remove_prefix(is_double_brace ? 2 : 1);
            continue;
        }
        // A placeholder has the index of a value and sometimes a width, such as {0} or {0,5}.
        const std::size_t end = std::min(format.find('}'), format.size());
        const std::string inside(format.substr(1, end - 1));
        format.remove_prefix(std::min(end + 1, format.size()));

        char* rest = nullptr;
        const unsigned long number = std::strtoul(inside.c_str(), &rest, 10);
        const int width = *rest == ',' ? std::atoi(rest + 1) : 0;
        const std::string_view value = number < values.size() ? values.begin()[number] : "";
        text += pad_to_width(value, width);
    }
    return text;
}

std::string ZeroFill(int value, int digits) {
    const std::string text = std::to_string(value);
    const int missing = digits - static_cast<int>(text.size());
    return std::string(static_cast<std::size_t>(std::max(0, missing)), '0') + text;
}

std::string full_width(int value) {
    std::string text;
    for (const char c : std::to_string(value))
        append(text, c == '-' ? U'-' : static_cast<char32_t>(U'０' + (c - '0')));
    return text;
}

namespace {

/// Returns the last `count` digits of a number, with leading zeros if it is shorter.
std::string last_digits(std::int64_t number, std::size_t count) {
    const std::string digits = std::string(count, '0') + std::to_string(number);
    return digits.substr(digits.size() - count);
}

/// Returns a number with exactly `width` characters, including the minus sign.
std::string fixed_width_number(int number, std::size_t width) {
    return number < 0 ? "-" + last_digits(-std::int64_t{number}, width - 1)
                      : last_digits(number, width);
}

/// Returns `spaces` + 1 spaces and a number, or only `spaces` spaces if the number is negative.
std::string number_after_spaces(int number, std::size_t spaces) {
    if (number < 0) return std::string(spaces, ' ');
    return std::string(spaces + 1, ' ') + std::to_string(number);
}

/// From this width on, `NumKeta` and `StrKeta` use a second format, and only the last digit counts.
constexpr int kSecondFormat = 10;

}  // namespace

std::string NumKeta(int number, int width) {
    if (width == 0) return std::to_string(number);
    const auto last_digit = static_cast<std::size_t>(width % kSecondFormat);
    return width < kSecondFormat ? fixed_width_number(number, last_digit)
                                 : number_after_spaces(number, last_digit);
}

std::string StrKeta(std::string_view text, int width) {
    if (width >= kSecondFormat) return pad_to_width(text, -(width % kSecondFormat));
    return pad_to_width(text, std::max(0, width));
}

std::string PeriodDelete(std::string_view text) {
    std::string result(text);
    std::erase(result, '.');
    return result;
}

std::vector<std::string> split_lines(std::string_view text) {
    std::vector<std::string> lines;
    while (true) {
        const std::size_t end = text.find('\n');
        lines.emplace_back(text.substr(0, end));
        if (end == text.npos) return lines;
        text.remove_prefix(end + 1);
    }
}

int text_length(std::string_view text) {
    const auto is_first_byte = [](char c) { return (c & 0xC0) != 0x80; };  // of a UTF-8 character
    return static_cast<int>(std::count_if(text.begin(), text.end(), is_first_byte));
}

}  // namespace seirinki
