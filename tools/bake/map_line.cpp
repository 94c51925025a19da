#include "bake/map_line.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numeric>
#include <sstream>

namespace bake {
namespace {

bool starts_number(const std::string& word) {
    return (word[0] >= '0' && word[0] <= '9') || (word.size() > 1 && word[0] == '-');
}

/// Returns the edit distance of two words.
std::size_t distance(std::string_view a, std::string_view b) {
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 0; i < a.size(); ++i) {
        std::size_t before = row[0]++;
        for (std::size_t j = 0; j < b.size(); ++j) {
            const std::size_t changed = before + (a[i] != b[j]);
            before = row[j + 1];
            row[j + 1] = std::min({changed, row[j] + 1, before + 1});
        }
    }
    return row.back();
}

}  // namespace

Line::Line(const std::string& text, int number) : number_(number) {
    std::istringstream in(text.substr(0, text.find("  # ")));
    for (std::string word; in >> word;) {
        const bool comma = word.size() > 1 && word.back() == ',' && starts_number(word);
        if (comma) word.pop_back();
        words_.push_back(word);
        if (comma) words_.emplace_back(",");
    }
}

bool Line::take(std::string_view word) {
    if (done() || words_[at_] != word) return false;
    ++at_;
    return true;
}

bool Line::number_ahead() const { return !done() && starts_number(words_[at_]); }

std::string Line::word(std::string_view wanted) {
    if (done()) throw LineError("this line ends too early; expected " + std::string(wanted));
    return words_[at_++];
}

char Line::letter() {
    const std::string text = word("a letter");
    if (text.size() != 1) throw LineError("expected a single letter, not " + text);
    return text[0];
}

int Line::whole(std::string_view wanted) {
    const int value = halves(wanted);
    if (value % 2) throw LineError(std::string(wanted) + " must be a whole number");
    return value / 2;
}

int Line::halves(std::string_view wanted) {
    const std::string text = word(wanted);
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size() || std::abs(value) > 10000)
        throw LineError("expected " + std::string(wanted) + ", not " + text);
    if (value * 2 != std::floor(value * 2))
        throw LineError(text + " must be a whole number or end in .5");
    return static_cast<int>(value * 2);
}

int Line::direction() {
    static constexpr std::array<std::string_view, 4> kWays{"right", "up", "left", "down"};
    const std::string text = word("right, up, left or down");
    const auto way = std::ranges::find(kWays, text);
    if (way == kWays.end()) throw LineError("expected right, up, left or down, not " + text);
    return static_cast<int>(way - kWays.begin());
}

void Line::expect(std::string_view word) {
    if (take(word)) return;
    const std::string found = done() ? "the end of the line" : words_[at_];
    throw LineError("expected \"" + std::string(word) + "\", not " + found);
}

void Line::expect_end() const {
    if (!done()) throw LineError("unexpected " + words_[at_]);
}

std::string nearest_names(std::string_view name, const std::vector<std::string_view>& names) {
    std::vector<std::pair<std::size_t, std::string_view>> near;
    for (const std::string_view other : names) {
        const bool inside = name.size() > 2 && other.find(name) != other.npos;
        const std::size_t far = inside ? 1 : distance(name, other);
        if (far <= 1 + name.size() / 3) near.emplace_back(far, other);
    }
    std::ranges::sort(near);
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(near.size(), 4); ++i) {
        text += (i ? ", " : "; did you mean ") + std::string(near[i].second);
    }
    return text.empty() ? text : text + '?';
}

}  // namespace bake
