#include "party/names.h"

#include <algorithm>
#include <span>

#include "common/party_names.h"
#include "common/text.h"
#include "data/texts/names.h"
#include "party/roster.h"
#include "runtime/text/utf8.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

bool is_digit(std::string_view text, std::size_t at) {
    return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

std::string with_names(std::string_view text, std::span<const std::string> names) {
    std::string result;
    while (!text.empty()) {
        const std::size_t at = text.find("%P");
        const bool is_percent = at != 0 && is_digit(text, at - 1);
        if (at == text.npos || is_percent || !is_digit(text, at + 2)) {
            const std::size_t plain = at == text.npos ? text.size() : at + 2;
            result += text.substr(0, plain);
            text.remove_prefix(plain);
            continue;
        }
        const auto member = static_cast<std::size_t>(text[at + 2] - '0');
        result += text.substr(0, at);
        result += member < names.size() ? names[member] : "%";
        text.remove_prefix(at + 3);
    }
    return result;
}

/// Whether a name that the player typed is the character's name in the story. One character is
/// called "１４０１", which the player may also type in half-width digits.
bool is_from_story(const std::string& name, const std::string& story) {
    constexpr int kNumber = 1401;
    return name == story || (story == full_width(kNumber) && name == std::to_string(kNumber));
}

}  // namespace

std::string get_chr_name(const GameLib& app, CharacterNo character) {
    if (character >= 0 && character < kCharacters) return app.ply_name_tbl[character];
    return get_pname_chg(app, GDAT::chr_name_tbl[character]);
}

bool set_chr_name(GameLib& app, CharacterNo character, std::string_view name) {
    const std::u32string letters = rt::characters_of(name);
    const PlaceList kept = place::given_names[character];
    const bool seen = letters.find_first_not_of(U" \u3000") != letters.npos;
    const bool fits = seen && std::ssize(letters) <= kept.count &&
                      std::ranges::all_of(letters, [](char32_t c) { return c <= 0xFFFF; });
    if (!fits) return false;
    for (std::size_t i = 0; i < static_cast<std::size_t>(kept.count); ++i)
        set(app, kept[static_cast<int>(i)], i < letters.size() ? static_cast<int>(letters[i]) : 0);
    read_names(app);
    return true;
}

void read_names(GameLib& app) {
    app.ply_name_tbl = names_in(app);
    // If the player typed the character's name from the story, treat the character as not renamed.
    // Otherwise scenes and images that depend on the original name wouldn't appear.
    for (int member = 0; member < place::given_names.rows; ++member) {
        if (get(app, place::given_names(member, 0)) == 0) continue;
        const std::string story = name_in_story(app, member);
        if (!is_from_story(app.ply_name_tbl[member], story)) continue;
        app.ply_name_tbl[member] = story;
        for (int i = 0; i < place::given_names.columns; ++i)
            set(app, place::given_names(member, i), 0);
    }
}

std::string get_pname_chg(const GameLib& app, std::string_view text) {
    return with_names(text, app.ply_name_tbl);
}

std::string get_sav_pname_chg(const GameLib& app, std::string_view text, int slot) {
    return with_names(text, app.sav_tmp_dat_name[slot]);
}

}  // namespace seirinki
