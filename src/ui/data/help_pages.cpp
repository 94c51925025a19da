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
std::string picture_sheet(int topic, int picture_index) {
    constexpr HelpPictures kDefaultPictures{42, -1};
    const auto& topic_pictures = GDAT::help_img_tbl;
    const HelpPictures pictures =
        topic < topic_pictures.size() ? topic_pictures[topic] : kDefaultPictures;
    const int number = picture_index == 0 ? pictures.first : pictures.second;
    return number < 0 ? "" : "set_0" + std::to_string(number);
}

int parse_number(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

SpritePtr picture_strip(GameLib& app, int topic, int code) {
    constexpr int kSecondPictureCode = 100;
    const std::string sheet = picture_sheet(topic, code / kSecondPictureCode);
    if (sheet.empty()) return nullptr;
    UiPattern::LoadTexture(app, sheet, "help_ptn");
    return UiPattern::GetSprite(app, sheet, code % kSecondPictureCode);
}

}  // namespace

int HelpMax() { return MSTR::help_head.size(); }
std::string_view HelpName(int topic) { return MSTR::help_head[topic]; }
int GetHelpLines(int topic) { return MSTR::help[topic].size(); }

Line GetHelpTextData(GameLib& app, int topic, int line) {
    constexpr std::size_t kPictureCode = 4, kColourCode = 2;
    constexpr int kTextOrigin = 551;
    Line result;
    std::string_view remaining_text = MSTR::help[topic][line];
    while (remaining_text.starts_with('#') && remaining_text.size() >= kPictureCode) {
        result.picture = picture_strip(app, topic, parse_number(remaining_text.substr(1, 3)));
        remaining_text.remove_prefix(kPictureCode);
    }
    if (remaining_text.starts_with('$')) {
        const std::size_t end = std::min(remaining_text.find('$', 1), remaining_text.size() - 1);
        result.offset = parse_number(remaining_text.substr(1, end - 1)) + kTextOrigin;
        remaining_text.remove_prefix(end + 1);
    }
    if (remaining_text.starts_with('@') && remaining_text.size() >= kColourCode) {
        result.colour = GDAT::tut_col_tbl[remaining_text[1] - '0'];
        remaining_text.remove_prefix(kColourCode);
    }
    result.centred = remaining_text.starts_with('*');
    if (result.centred) remaining_text.remove_prefix(1);
    result.text = get_pname_chg(app, remaining_text);
    return result;
}

void HelpImageRelease(GameLib& app, int topic) {
    for (const int picture_index : {0, 1})
        UiPattern::ReleaseTexture(app, picture_sheet(topic, picture_index));
}

}  // namespace seirinki::XdGUI::Info::Help
