#include "ui/data/help_pages.h"

#include <charconv>

#include "data/tables/menus.h"
#include "data/texts/help.h"
#include "party/names.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI::Info::Help {
namespace {

/// Returns the file of a topic's first (0) or second (1) picture, or an empty string if there is
/// none.
std::string sheet_of(int topic, int which) {
    constexpr HelpPictures kOfNewOnes{42, -1};
    const auto& known = GDAT::help_img_tbl;
    const HelpPictures pictures = topic < known.size() ? known[topic] : kOfNewOnes;
    const int number = which == 0 ? pictures.first : pictures.second;
    return number < 0 ? "" : "set_0" + std::to_string(number);
}

int number_at(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

SpritePtr strip(GameLib& app, int topic, int code) {
    constexpr int kSecond = 100;
    const std::string sheet = sheet_of(topic, code / kSecond);
    if (sheet.empty()) return nullptr;
    UiPattern::LoadTexture(app, sheet, "help_ptn");
    return UiPattern::GetSprite(app, sheet, code % kSecond);
}

}  // namespace

int HelpMax() { return MSTR::help_head.size(); }
std::string_view HelpName(int topic) { return MSTR::help_head[topic]; }
int GetHelpLines(int topic) { return MSTR::help[topic].size(); }

Line GetHelpTextData(GameLib& app, int topic, int line) {
    constexpr std::size_t kPictureCode = 4, kColourCode = 2;
    constexpr int kMiddle = 551;
    Line shown;
    std::string_view rest = MSTR::help[topic][line];
    while (rest.starts_with('#') && rest.size() >= kPictureCode) {
        shown.picture = strip(app, topic, number_at(rest.substr(1, 3)));
        rest.remove_prefix(kPictureCode);
    }
    if (rest.starts_with('$')) {
        const std::size_t end = std::min(rest.find('$', 1), rest.size() - 1);
        shown.offset = number_at(rest.substr(1, end - 1)) + kMiddle;
        rest.remove_prefix(end + 1);
    }
    if (rest.starts_with('@') && rest.size() >= kColourCode) {
        shown.colour = GDAT::tut_col_tbl[rest[1] - '0'];
        rest.remove_prefix(kColourCode);
    }
    shown.centred = rest.starts_with('*');
    if (shown.centred) rest.remove_prefix(1);
    shown.text = get_pname_chg(app, rest);
    return shown;
}

void HelpImageRelease(GameLib& app, int topic) {
    for (const int which : {0, 1}) UiPattern::ReleaseTexture(app, sheet_of(topic, which));
}

}  // namespace seirinki::XdGUI::Info::Help
