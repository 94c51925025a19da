/*
 * Shows an item found in a treasure box, and the words of the event around it. `Initialize`
 * unpacks the item from the screen's phase, sets its icon, prepares the two answers and, for gear
 * that went into the bag, writes its stats. `Run` then derives the lines, the visible letters, the
 * prompt and the highlighted answer from the event's counters in the game state. The controller
 * keeps no copy of the text, so what the event changes appears at the next `Run`.
 */
#include "ui/screens/records/treasure_window.h"

#include <algorithm>
#include <string>

#include "activities/synthesis.h"
#include "common/text.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "runtime/text/utf8.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/icons.h"
#include "ui/screens/parts/item_list_screen.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// `message_lines` returns exactly this many lines, so `lines[0]` to `lines[2]` can be read without
// a check.
constexpr std::size_t kLines = 3;

// Cuts after whole characters instead of bytes, because a cut inside a UTF-8 sequence would leave
// invalid text. A count beyond the end returns the whole text. Zero or less must be caught first,
// because a negative count would turn into a huge `size_t`.
std::string text_prefix(const std::string& text, int count) {
    if (count <= 0) return "";
    return rt::to_utf8(rt::to_utf32(text).substr(0, static_cast<std::size_t>(count)));
}

/// Removes the colour codes, such as "%C2", that names of weapons and armour contain.
std::string without_colour_codes(std::string text) {
    constexpr std::string_view kCodeStart = "%C";
    constexpr std::size_t kCodeLength = 3;
    std::size_t position = text.find(kCodeStart);
    // Each pass removes one code, so "%C2剣%C0" becomes "剣%C0" and then "剣".
    while (position != std::string::npos) {
        text.erase(position, kCodeLength);
        position = text.find(kCodeStart);
    }
    return text;
}

/// Returns the lines of the current message page or, while the player is choosing an answer, of the
/// question.
std::vector<std::string> message_lines(const GameLib& app) {
    std::vector<std::string> lines;
    for (const std::string& line : answer_count(app) ? app.sys->sel_a_msg : app.a_msg)
        if (!line.empty()) lines.push_back(without_colour_codes(line));
    // Done after blank lines were skipped, so that a blank line in the event's text doesn't use up
    // one of the three places.
    lines.resize(kLines);
    return lines;
}

}  // namespace

void Game02_tbox00_Controller::Initialize() {
    // The phase holds the item's number combined with the flag `kNoRoomForItem`. The flag has to
    // be masked out before the number is used to look up the icon or the kind of item.
    const int packed_item = Bridge::GetPhase(app, Layer), item = packed_item & ~kNoRoomForItem;
    const bool had_room = !(packed_item & kNoRoomForItem);
    screen().get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(item));
    constexpr const char* kButtonNames[] = {"SelectYesButton", "SelectNoButton"};
    // The order of the names matters: the index is handed to the button, and `Run` compares the
    // button's `Id` with `app.sel_idx`.
    for (int i = 0; i < 2; ++i) {
        auto& answer = answers_[i];
        answer = std::make_unique<UiButton>(app, *screen().object(kButtonNames[i]), i);
        answer->SetOnClickListener([this](int row) { choose_answer(app, row); });
    }
    // Hidden by default; `show_gear_stats` shows it again once it has found the piece in the bag.
    screen().object("takarabako_weapon")->set_active(false);
    if (had_room && (IsWeapon(item) || IsArmor(item))) show_gear_stats(item);
    Run();  // writes the text before the window appears
}

void Game02_tbox00_Controller::show_gear_stats(int item) {
    constexpr int kMaxLevel = 99;
    const GearKind gear = gear_kind(item);
    // The position of the piece in the bag plus one, or 0 if there is none.
    const int stored_position = gear == GearKind::weapon ? app.tbox_wep_idx : app.tbox_amr_idx;
    if (stored_position < 1) return;
    const int position = stored_position - 1;
    screen().object("takarabako_weapon")->set_active(true);
    const auto write = [&](std::string_view path, std::string text) {
        screen().get<rt::ui::Text>("takarabako_weapon/" + std::string(path))->text =
            std::move(text);
    };
    const int level = gear_level(app, gear, position);
    write("name", gear_name(app, gear, position, NameMarkup::plain));
    // A level above 99 raises the limit shown with it: 45 gives "LV 45 / 99", but 120 gives "LV
    // 120 / 120".
    write("level",
          "LV " + std::to_string(level) + " / " + std::to_string(std::max(level, kMaxLevel)));
    write("next", "NEXT " + progress_text(expected_growth(app, {.gear = gear, .base = position})));
    write("who", allowed_wearers_text(app, item));
    write("value", (gear == GearKind::weapon ? "ATK " : "DEF ") +
                       std::to_string(gear_value_at(app, gear, position)));
}

void Game02_tbox00_Controller::Run() {
    constexpr int kTimePerCharacter = 20, kAllCharacters = 999;
    constexpr float kPromptY = -42;
    const bool is_question_open = answer_count(app) > 0;
    const std::vector<std::string> lines = message_lines(app);
    // Must come before `show_lines`: it puts the whole first line into TEXT1 to measure it, and
    // `show_lines` then replaces that with the visible part.
    centre_first_line(lines[0]);
    // A question appears at once. A message gains one letter per 20 counts, so a counter of 130
    // shows 6 letters.
    show_lines(lines, is_question_open ? kAllCharacters : app.scr_msg_put_cnt / kTimePerCharacter);

    screen().object("dialogYN")->set_active(is_question_open);
    rt::Object& prompt = *screen().object("Textpush");
    prompt.set_active(!is_question_open && app.scr_msg_put_cnt >= app.scr_msg_cnt_max);
    rt::ui::box_of(prompt).position.y = kPromptY - static_cast<float>(app.curMov);
    for (const auto& answer : answers_) {
        answer->SetSelected(is_question_open && app.sel_idx == answer->Id);
        answer->Run();
    }
}

/// Centres the first line together with the item's icon. Uses the full width of the text, so that
/// the line doesn't move while its letters appear.
void Game02_tbox00_Controller::centre_first_line(const std::string& text) {
    constexpr float kGap = 10;
    rt::ui::Text& label = *screen().get<rt::ui::Text>("TEXT1");
    const rt::ui::Box& line = rt::ui::box_of(*screen().object("line"));
    rt::ui::Box& icon = rt::ui::box_of(*screen().object("item_icon"));
    label.text = text;
    const float width = label.text_size().x;
    // With a text 200 wide, an icon 40 wide and a line of 600, the icon goes to -105 and the label
    // to 300 - 100 + 25 = 225. Measured from the middle, the icon then covers -125 to -85 and the
    // text -75 to 125.
    icon.position.x = -(width + kGap) / 2;
    rt::ui::box_of(label.object()).position.x =
        line.size().x / 2 - width / 2 + (icon.size().x + kGap) / 2;
}

/// Shows the first characters of the text, in vertically centred lines.
void Game02_tbox00_Controller::show_lines(const std::vector<std::string>& lines,
                                          int visible_characters) {
    constexpr float kLineHeight = 34;
    constexpr const char* kTextNames[kLines] = {"TEXT1", "TEXT2", "TEXT3"};
    const auto line_count = std::ranges::count_if(lines, [](auto& text) { return !text.empty(); });
    // Three lines start at 34 and continue at 0 and -34; a single line is at 0. Without the
    // minimum of 1, an empty message would start at -17.
    float y = kLineHeight / 2 * static_cast<float>(std::max<std::ptrdiff_t>(line_count, 1) - 1);
    rt::ui::box_of(*screen().object("line")).position.y = y;
    for (std::size_t i = 0; i < kLines; ++i, y -= kLineHeight) {
        rt::ui::Text& text = *screen().get<rt::ui::Text>(kTextNames[i]);
        text.text = text_prefix(lines[i], visible_characters);
        // What is left of the count goes to the next line. With 12 visible letters and lines of 10
        // and 8, the second line shows 2, and the third gets -6, which `text_prefix` turns into an
        // empty text.
        visible_characters -= text_length(lines[i]);
        const bool is_first_line = i == 0;  // already moved, together with the item's icon
        if (!is_first_line) rt::ui::box_of(text.object()).position.y = y;
    }
}

namespace {

const Screen<Game02_tbox00_Controller> kGame02tbox00{"Game02_tbox00"};

}  // namespace

}  // namespace seirinki::XdGUI
