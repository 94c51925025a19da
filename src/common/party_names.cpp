#include "common/party_names.h"

#include "common/text.h"
#include "data/texts/names.h"
#include "state/save_map.h"

namespace seirinki {

Array<std::string, 8> names_in(const SavedGame& game) {
    constexpr int kPhantom = 6;
    Array<std::string, 8> names;
    for (int character = 0; character <= kPhantom; ++character) {
        std::string& name = names[character];
        for (int i = 0; i < place::given_names.columns; ++i) {
            const int letter = get(game, place::given_names(character, i)) & 0xFFFF;
            if (letter == 0) break;
            append(name, static_cast<char32_t>(letter));
        }
        if (name.empty()) name = GDAT::chr_name_tbl[character];
    }
    return names;
}

}  // namespace seirinki
