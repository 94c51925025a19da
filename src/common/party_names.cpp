#include "common/party_names.h"

#include "common/text.h"
#include "data/texts/names.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Whether a character is the girl from the laboratory before the story gives her a name. Until
/// then she is called by her number.
bool has_no_name_yet(const SavedGame& game, int character) {
    constexpr int kErne = 3, kFirstQuest = 1, kNamingQuest = 29, kUnderWay = 1, kCleared = 2;
    return character == kErne && get(game, saved::quest_states[kFirstQuest]) >= kUnderWay &&
           get(game, saved::quest_states[kNamingQuest]) < kCleared;
}

}  // namespace

std::string story_name(const SavedGame& game, int character) {
    if (has_no_name_yet(game, character)) return "１４０１";
    return std::string(GDAT::chr_name_tbl[character]);
}

Array<std::string, 8> party_names(const SavedGame& game) {
    constexpr int kNamedCharacters = 7;
    Array<std::string, 8> names;
    for (int character = 0; character < kNamedCharacters; ++character) {
        std::string& name = names[character];
        for (int i = 0; i < saved::custom_party_names.columns; ++i) {
            // The characters are stored as signed numbers.
            const int code_point = get(game, saved::custom_party_names(character, i)) & 0xFFFF;
            if (code_point == 0) break;
            append(name, static_cast<char32_t>(code_point));
        }
        if (name.empty()) name = story_name(game, character);
    }
    return names;
}

}  // namespace seirinki
