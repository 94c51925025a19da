#include "party/names.h"

#include <algorithm>
#include <span>

#include "common/party_names.h"
#include "common/text.h"
#include "data/texts/names.h"
#include "party/roster.h"
#include "runtime/text/utf8.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool is_digit(std::string_view text, std::size_t at) {
    return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

/// Returns the position of the next placeholder such as "%P0", or `npos`. A "%" directly after a
/// digit is a percent sign.
std::size_t find_placeholder(std::string_view text) {
    std::size_t at = text.find("%P");
    while (at != text.npos && (!is_digit(text, at + 2) || (at > 0 && is_digit(text, at - 1))))
        at = text.find("%P", at + 2);
    return at;
}

std::string insert_names(std::string_view text, std::span<const std::string> names) {
    constexpr std::size_t kPlaceholderLength = 3;
    std::string result;
    std::size_t at = find_placeholder(text);
    while (at != text.npos) {
        const auto member = static_cast<std::size_t>(text[at + 2] - '0');
        result += text.substr(0, at);
        result += member < names.size() ? names[member] : "%";
        text.remove_prefix(at + kPlaceholderLength);
        at = find_placeholder(text);
    }
    result += text;
    return result;
}

/// Whether a name that the player typed is the character's name in the story. One character is
/// called "１４０１", which the player may also type in half-width digits.
bool is_story_name(const std::string& name, const std::string& story) {
    constexpr int kNumber = 1401;
    return name == story || (story == full_width(kNumber) && name == std::to_string(kNumber));
}

}  // namespace

std::string get_chr_name(const GameLib& app, CharacterId character) {
    if (character >= 0 && character < kCharacters) return app.ply_name_tbl[character];
    return get_pname_chg(app, GDAT::chr_name_tbl[character]);
}

bool set_chr_name(GameLib& app, CharacterId character, std::string_view name) {
    const std::u32string code_points = rt::to_utf32(name);
    const SavedList saved_name = saved::custom_party_names[character];
    const bool is_visible = code_points.find_first_not_of(U" \u3000") != code_points.npos;
    const bool is_valid = is_visible && std::ssize(code_points) <= saved_name.count &&
                          std::ranges::all_of(code_points, [](char32_t c) { return c <= 0xFFFF; });
    if (!is_valid) return false;
    for (std::size_t i = 0; i < static_cast<std::size_t>(saved_name.count); ++i)
        set(app, saved_name[static_cast<int>(i)],
            i < code_points.size() ? static_cast<int>(code_points[i]) : 0);
    load_party_names(app);
    return true;
}

void load_party_names(GameLib& app) {
    app.ply_name_tbl = party_names(app);
    // If the player typed the character's name from the story, treat the character as not renamed.
    // Otherwise scenes and images that depend on the original name wouldn't appear.
    for (int member = 0; member < saved::custom_party_names.rows; ++member) {
        if (get(app, saved::custom_party_names(member, 0)) == 0) continue;
        const std::string story = story_name(app, member);
        if (!is_story_name(app.ply_name_tbl[member], story)) continue;
        app.ply_name_tbl[member] = story;
        for (int i = 0; i < saved::custom_party_names.columns; ++i)
            set(app, saved::custom_party_names(member, i), 0);
    }
}

std::string get_pname_chg(const GameLib& app, std::string_view text) {
    return insert_names(text, app.ply_name_tbl);
}

std::string get_sav_pname_chg(const GameLib& app, std::string_view text, int slot) {
    return insert_names(text, app.sav_tmp_dat_name[slot]);
}

}  // namespace seirinki
