/*
 * Splits a line into words once, in the constructor, and then hands them out from front to back
 * through one cursor, `next_`. The functions that read a value move the cursor before they check
 * the word, while `accept` leaves a word that doesn't match for the next attempt. Input that
 * doesn't fit ends in a LineError. Separately, `similar_names` ranks known names by edit distance
 * to build a hint.
 */
#include "bake/map_line.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numeric>
#include <sstream>

namespace bake {
namespace {

// The word must not be empty, which holds for all words that `>>` extracts. Only the start counts:
// "-x" passes here, and `read_number` rejects it later.
bool starts_number(const std::string& word) {
    return (word[0] >= '0' && word[0] <= '9') || (word.size() > 1 && word[0] == '-');
}

/// Returns the edit distance of two words.
std::size_t edit_distance(std::string_view a, std::string_view b) {
    // After i characters of `a`, row[j] is their distance from the first j characters of `b`.
    // `diagonal` saves the previous row's value before it is overwritten. For "ab" and "b", the
    // row goes from 0 1 to 1 1 and then 2 1, so the distance is 1.
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 0; i < a.size(); ++i) {
        std::size_t diagonal = row[0];
        ++row[0];
        for (std::size_t j = 0; j < b.size(); ++j) {
            const std::size_t replaced = diagonal + (a[i] != b[j]);
            diagonal = row[j + 1];
            row[j + 1] = std::min({replaced, row[j] + 1, diagonal + 1});
        }
    }
    return row.back();
}

}  // namespace

Line::Line(const std::string& text, int number) : number_(number) {
    std::istringstream in(text.substr(0, text.find("  # ")));
    for (std::string word; in >> word;) {
        const bool has_comma = word.size() > 1 && word.back() == ',' && starts_number(word);
        if (has_comma) word.pop_back();
        words_.push_back(word);
        if (has_comma) words_.emplace_back(",");
    }
}

bool Line::accept(std::string_view word) {
    if (at_end() || words_[next_] != word) return false;
    ++next_;
    return true;
}

bool Line::is_number_next() const { return !at_end() && starts_number(words_[next_]); }

std::string Line::read_word(std::string_view expected) {
    if (at_end()) throw LineError("this line ends too early; expected " + std::string(expected));
    return words_[next_++];
}

char Line::read_letter() {
    const std::string text = read_word("a letter");
    if (text.size() != 1) throw LineError("expected a single letter, not " + text);
    return text[0];
}

double Line::read_number(std::string_view expected) {
    constexpr double kMaxNumber = 10'000;
    const std::string text = read_word(expected);
    const char* const text_end = text.data() + text.size();
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text_end, number);
    // `from_chars` stops at the first character that doesn't fit, so "12x" is caught only by
    // checking `end`. The limit keeps the callers' casts to int in range, even after doubling.
    if (error != std::errc{} || end != text_end || std::abs(number) > kMaxNumber)
        throw LineError("expected " + std::string(expected) + ", not " + text);
    return number;
}

int Line::read_integer(std::string_view expected) {
    const double number = read_number(expected);
    if (number != std::floor(number))
        throw LineError(std::string(expected) + " must be a whole number");
    return static_cast<int>(number);
}

int Line::read_half_cells(std::string_view expected) {
    const double half_cells = 2 * read_number(expected);
    // "2.5" gives 5, but "2.25" gives 4.5 and is rejected.
    if (half_cells != std::floor(half_cells))
        throw LineError(words_[next_ - 1] + " must be a whole number or end in .5");
    return static_cast<int>(half_cells);
}

int Line::read_direction() {
    static constexpr std::array<std::string_view, 4> kDirections{"right", "up", "left", "down"};
    const std::string text = read_word("right, up, left or down");
    const auto direction = std::ranges::find(kDirections, text);
    if (direction == kDirections.end())
        throw LineError("expected right, up, left or down, not " + text);
    // The result is the index in the array, from 0 for right to 3 for down, so the order of the
    // names matters.
    return static_cast<int>(direction - kDirections.begin());
}

void Line::expect(std::string_view word) {
    if (accept(word)) return;
    const std::string found = at_end() ? "the end of the line" : words_[next_];
    throw LineError("expected \"" + std::string(word) + "\", not " + found);
}

void Line::expect_end() const {
    if (!at_end()) throw LineError("unexpected " + words_[next_]);
}

std::string similar_names(std::string_view name, const std::vector<std::string_view>& names) {
    std::vector<std::pair<std::size_t, std::string_view>> matches;
    for (const std::string_view candidate : names) {
        const bool is_part = name.size() > 2 && candidate.find(name) != candidate.npos;
        const std::size_t difference = is_part ? 1 : edit_distance(name, candidate);
        // Longer names may differ more: three letters allow 2 changes, six allow 3.
        if (difference <= 1 + name.size() / 3) matches.emplace_back(difference, candidate);
    }
    std::ranges::sort(matches);
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(matches.size(), 4); ++i) {
        text += (i ? ", " : "; did you mean ") + std::string(matches[i].second);
    }
    return text.empty() ? text : text + '?';
}

}  // namespace bake
