#include "party/names.h"

#include "data/texts/names.h"
#include "party/roster.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_digit(std::string_view text, std::size_t at) {
    return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

}  // namespace

std::string get_chr_name(const GameLib& app, int character) {
    if (character >= 0 && character < kCharacters)
        return app.ply_name_tbl[static_cast<std::size_t>(character)];
    return get_pname_chg(app, GDAT::chr_name_tbl[character]);
}

std::string get_pname_chg(const GameLib& app, std::string_view text) {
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
        result += member < app.ply_name_tbl.size() ? app.ply_name_tbl[member] : "%";
        text.remove_prefix(at + 3);
    }
    return result;
}

}  // namespace seirinki
