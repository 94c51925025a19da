#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "runtime/math.h"

namespace rt {

/// The words of a line, split at spaces.
using Words = std::span<const std::string>;

/// Reads a text file line by line and calls `read` for each line that contains words. A `#` at the
/// start of a word begins a comment. If `read` throws, the file name and line number are added in
/// front of the error message.
void for_each_line(std::string_view text, std::string_view file,
                   const std::function<void(Words words, int line)>& read);

/// Throws std::runtime_error if the word is not a number.
float parse_number(const std::string& word);
/// Return word `index` as a number or as text. Both throw std::runtime_error if the word is
/// missing; `number_at` also throws if it is not a number.
float number_at(Words words, std::size_t index);
const std::string& word_at(Words words, std::size_t index);
/// Returns word `index` as a number, or `fallback` if the line has fewer words.
float number_or(Words words, std::size_t index, float fallback);
/// Returns word `index` as a colour in the format rrggbb or rrggbbaa.
Colour colour_at(Words words, std::size_t index);

}  // namespace rt
