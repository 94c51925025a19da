#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Runs a command word in a message that affects the characters on the map, their appearance or
/// their vehicles, such as "SetScale" with the numbers "4,150,20". The other command words are in
/// script/text_keywords.cpp.
void run_character_command(GameLib& app, std::string_view word, std::string_view numbers);

}  // namespace seirinki
