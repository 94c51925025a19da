#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Words of messages about who stands on the map, how they look and what carries them:
/// "SetScale" with "4,150,20". The others stand in script/text_keywords.cpp.
void message_word_about_people(GameLib& app, std::string_view word, std::string_view numbers);

}  // namespace seirinki
