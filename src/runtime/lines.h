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

/// Word `index` as a number or as text; throws std::runtime_error when it is missing or is none.
float number_at(Words words, std::size_t index);
const std::string& word_at(Words words, std::size_t index);
/// The same as a number, when there is one.
float number_or(Words words, std::size_t index, float otherwise);
/// The same as a colour: rrggbb or rrggbbaa.
Colour colour_at(Words words, std::size_t index);

}  // namespace rt
