/*
 * Splits text into lines of words and passes them to a callback, which picks out text, numbers and
 * colours by index. These helpers throw errors without a position, and the line loop adds file and
 * line number. The words last only for the callback, so no reference or span to them may be kept.
 */
#include "runtime/line_reader.h"

#include <charconv>
#include <cmath>
#include <sstream>
#include <stdexcept>
#include <vector>

namespace rt {

void for_each_line(std::string_view text, std::string_view file,
                   const std::function<void(Words, int)>& read) {
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream in(line);
        std::vector<std::string> words;
        // Only a `#` that starts a word ends the line: `a#b #c d` gives just `a#b`.
        for (std::string word; in >> word && word[0] != '#';) words.push_back(word);
        if (words.empty()) continue;
        try {
            read(words, number);
        } catch (const std::exception& error) {
            throw std::runtime_error(std::string(file) + ":" + std::to_string(number) + ": " +
                                     error.what());
        }
    }
}

const std::string& word_at(Words words, std::size_t index) {
    if (index < words.size()) return words[index];
    // `back()` needs at least one word, which holds for lines from `for_each_line`.
    throw std::runtime_error("a word or number is missing after \"" + words.back() + "\"");
}

float parse_number(const std::string& word) {
    float value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    // The end check rejects `12px`; `from_chars` accepts `inf` and `nan`, so they are excluded
    // here.
    if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value)) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return value;
}

float number_at(Words words, std::size_t index) { return parse_number(word_at(words, index)); }

float number_or(Words words, std::size_t index, float fallback) {
    // A word that is present but malformed still throws.
    return index < words.size() ? number_at(words, index) : fallback;
}

Colour colour_at(Words words, std::size_t index) {
    const std::string& word = word_at(words, index);
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value, 16);
    if (error != std::errc() || end != word.data() + word.size() ||
        (word.size() != 6 && word.size() != 8)) {
        throw std::runtime_error("\"" + word +
                                 "\" is no colour; expected a value like ffcc80 or ffcc8080");
    }
    if (word.size() == 6) value = value << 8 | 0xff;  // opaque
    // Rotates the opacity to the top: ffcc8040 becomes 40ffcc80.
    const std::uint32_t argb = value >> 8 | value << 24;
    return colour_of_argb(argb);
}

}  // namespace rt
