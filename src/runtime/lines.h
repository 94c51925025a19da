#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "runtime/math.h"

namespace rt {

/// The words of a line, split at spaces.
using Words = std::span<const std::string>;

/// Reads a text file of plain lines: calls `read` for each line that has words. `#` before a word
/// starts a remark. What `read` throws gets the file's name and the line's number put before it.
void each_line(std::string_view text, std::string_view file,
               const std::function<void(Words words, int line)>& read);

/// Word `index` as a number or as text. Throws std::runtime_error when the word is missing or is no
/// number.
float number_at(Words words, std::size_t index);
const std::string& word_at(Words words, std::size_t index);
/// Word `index` as a number, or `otherwise` when the line has fewer words.
float number_or(Words words, std::size_t index, float otherwise);
/// Word `index` as a colour: rrggbb or rrggbbaa.
Colour colour_at(Words words, std::size_t index);

}  // namespace rt
