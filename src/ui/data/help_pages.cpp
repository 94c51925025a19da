#include "ui/data/help_pages.h"

#include <charconv>

#include "data/tables/menus.h"
#include "data/texts/help.h"
#include "party/names.h"
#include "ui/framework/pattern.h"

namespace seirinki::XdGUI::Info::Help {
namespace {

/// Returns the file of a topic's first (0) or second (1) image, or an empty string if there is
/// none.
std::string image_sheet(int topic, int image_index) {
    constexpr HelpImages kDefaultImages{.first = 42, .second = -1};
    const auto& topic_images = GDAT::help_img_tbl;
    const HelpImages images = topic < topic_images.size() ? topic_images[topic] : kDefaultImages;
    const int image_id = image_index == 0 ? images.first : images.second;
    return image_id < 0 ? "" : "set_0" + std::to_string(image_id);
}

int parse_number(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

/// Returns the strip of an image that a line shows. `code` is the number in the line's text: the
/// strips of the first image have the codes from 0, those of the second image the codes from 100.
SpritePtr image_strip(GameLib& app, int topic, int code) {
    constexpr int kCodesPerImage = 100;
    const int image_index = code / kCodesPerImage, strip = code % kCodesPerImage;
    const std::string sheet = image_sheet(topic, image_index);
    if (sheet.empty()) return nullptr;
    UiPattern::LoadTexture(app, sheet, "help_ptn");
    return UiPattern::GetSprite(app, sheet, strip);
}

}  // namespace

int HelpMax() { return MSTR::help_head.size(); }
std::string_view HelpName(int topic) { return MSTR::help_head[topic]; }
int GetHelpLines(int topic) { return MSTR::help[topic].size(); }

Line GetHelpTextData(GameLib& app, int topic, int line) {
    // A line can start with these codes: `#nnn` for an image, `$n$` for the text's offset, `@n` for
    // its colour, and `*` for centred text.
    constexpr std::size_t kImageCodeLength = 4, kColourCodeLength = 2;
    constexpr int kTextOrigin = 551;  // added to the offset in the code
    Line result;
    std::string_view remaining_text = MSTR::help[topic][line];
    while (remaining_text.starts_with('#') && remaining_text.size() >= kImageCodeLength) {
        result.image =
            image_strip(app, topic, parse_number(remaining_text.substr(1, kImageCodeLength - 1)));
        remaining_text.remove_prefix(kImageCodeLength);
    }
    if (remaining_text.starts_with('$')) {
        const std::size_t end = std::min(remaining_text.find('$', 1), remaining_text.size() - 1);
        result.offset = parse_number(remaining_text.substr(1, end - 1)) + kTextOrigin;
        remaining_text.remove_prefix(end + 1);
    }
    if (remaining_text.starts_with('@') && remaining_text.size() >= kColourCodeLength) {
        result.colour = GDAT::tut_col_tbl[remaining_text[1] - '0'];
        remaining_text.remove_prefix(kColourCodeLength);
    }
    result.is_centred = remaining_text.starts_with('*');
    if (result.is_centred) remaining_text.remove_prefix(1);
    result.text = get_pname_chg(app, remaining_text);
    return result;
}

void HelpImageRelease(GameLib& app, int topic) {
    for (const int image_index : {0, 1})
        UiPattern::ReleaseTexture(app, image_sheet(topic, image_index));
}

}  // namespace seirinki::XdGUI::Info::Help
