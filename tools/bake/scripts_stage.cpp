// "@" words about the stage: light, view, sound and the movement of people.

#include <algorithm>
#include <string>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kAtOnce = 2;  ///< length of a zoom in frames that looks immediate

// In commands such as "%m230(R9)%", these numbers move the view instead of a character: by a number
// of cells, or to a position.
constexpr std::string_view kMoveViewBy = "%m230(", kMoveViewTo = "%m231(";
// Codes behind the steps of a path. Others can move meanwhile.
constexpr std::string_view kRepeatForever = "+L00+A00%", kRepeatUntilCaught = "+L01+A00%";
/// The scene continues during the path.
constexpr std::string_view kMeanwhile = "+M00";

std::string to_text(int number) { return std::to_string(number); }

/// Reads a path back and forth: "兵士 R6,W30 L6,W30".
std::string read_patrol_route(MessageWriter& page, WordReader& words) {
    const std::string character = to_text(page.local().read_character(words));
    std::string route;
    while (!words.at_end()) route += (route.empty() ? "(" : "+(") + words.read_word("a step") + ")";
    return "%m" + character + route;
}
/// Makes a person keep walking after the scene, while the player controls the party.
void start_patrol(MessageWriter& page, WordReader& words) {
    page.run_in_background(read_patrol_route(page, words).append(kRepeatForever));
}
/// Makes a person walk back and forth. The scene continues when the party has caught them.
void start_chase(MessageWriter& page, WordReader& words) {
    page.run_alone(read_patrol_route(page, words).append(kRepeatUntilCaught));
}

/// Reads "@while 女の子 jumps 3": the next command doesn't wait until these actions are finished.
void run_meanwhile(MessageWriter& page, WordReader& words) {
    page.run_in_background(read_actions(page, words, kMeanwhile));
}

/// Reads "@look タミー ラウル at フォルク" or "@look タミー left".
void turn_characters(MessageWriter& page, WordReader& words) {
    std::string names;
    while (!words.at_end() && !page.local().find_characters(words.peek()).empty())
        names += (names.empty() ? "" : "・") + words.read_word("the name of a person");
    const ScriptLine line{words.line().number, 0, names + " looks " + words.read_remaining_words()};
    WordReader action_words(line);
    page.run_alone(read_actions(page, action_words));
}

/// Reads the speed of the view, in pixels per frame.
int read_speed(WordReader& words, int default_speed = 8) {
    constexpr int kSlow = 2, kFast = 20;
    if (words.accept("slowly")) return kSlow;
    if (words.accept("fast")) return kFast;
    return default_speed;
}

/// Reads the new centre of the view: "on NAME" or "to X Y".
std::string read_view_target(MessageWriter& page, WordReader& words) {
    if (words.accept("on")) return "MC=" + to_text(page.local().read_character(words));
    if (!words.accept("to")) words.fail("expected \"on NAME\" or \"to X Y\"");
    const std::string x = words.read_cell();
    return "X" + x + ",Y" + words.read_cell();
}

/// Reads "view on タミー", "view to 30 14", "view up 9 slowly" or "view back". These movements
/// start and end smoothly.
std::string read_view_move(MessageWriter& page, WordReader& words) {
    const std::string ease_code = set_command(seirinki::saved::eased_view_moves, 1);
    constexpr std::pair<std::string_view, char> kDirections[] = {
        {"right", 'R'}, {"up", 'U'}, {"left", 'L'}, {"down", 'D'}};
    for (const auto& [direction, letter] : kDirections) {
        if (!words.accept(direction)) continue;
        const std::string cells = words.read_cell();
        return ease_code + std::string(kMoveViewBy) + letter + cells + ",S" +
               to_text(read_speed(words)) + ")";
    }
    const std::string to = words.accept("back") ? "MC=0" : read_view_target(page, words);
    return ease_code + std::string(kMoveViewTo) + to + ",S" + to_text(read_speed(words)) + ")";
}
/// Reads "@view". "beside フォルク" splits the view between the party and another character until
/// "view whole".
void move_view(MessageWriter& page, WordReader& words) {
    if (words.accept("beside"))
        return page.run_alone("%X0(0," + to_text(page.local().read_character(words)) + ")%");
    if (words.accept("whole")) return page.run_alone("%X1(0)%");
    const bool is_background = words.accept("meanwhile");
    const std::string code = read_view_move(page, words);
    if (is_background)
        page.run_in_background(code + std::string(kMeanwhile) + "%");
    else
        page.run_alone(code + "%");
}

/// Reads "@cut on タミー" or "@cut to 30 14": moves the view immediately.
void cut_view(MessageWriter& page, WordReader& words) {
    page.run_in_same_frame(std::string(kMoveViewTo) + read_view_target(page, words) + ",J)%");
}

std::string zoom_code(int percent, int frames) {
    const int frame_pairs = std::max(1, frames / 2);  // transitions are measured in these
    return "%E(21," + to_text(frame_pairs) + "," + to_text(percent) + ",0,0)%";
}
/// Reads "@zoom 140 in 60" or "@zoom back".
void zoom_view(MessageWriter& page, WordReader& words) {
    const int percent = words.accept("back") ? 100 : words.read_number("a percentage");
    const int frames = words.accept("in") ? words.read_number("a number of frames") : 60;
    const std::string code = zoom_code(percent, frames);
    if (frames <= kAtOnce)
        page.run_in_same_frame(code);
    else
        page.run_alone(code);
}

/// Reads "@near 4 68 230": shows a cell in the middle of the screen, at this zoom in percent, until
/// the scene ends or reaches "@far". The view may then reach beyond the edges of the room.
void zoom_to_cell(MessageWriter& page, WordReader& words) {
    const std::string x = words.read_cell(), y = words.read_cell();
    page.run_in_same_frame(set_command(seirinki::saved::free_scroll, 1) + std::string(kMoveViewTo) +
                           "X" + x + ",Y" + y + ",J)%" +
                           zoom_code(words.read_number("a percentage"), kAtOnce));
}
void reset_free_scroll(MessageWriter& page, WordReader&) {
    page.run_in_same_frame(set_command(seirinki::saved::free_scroll, 0));
}

/// Reads "@tint night", which changes the light immediately, or "@tint night in 60", which changes
/// it gradually over 60 frames.
void change_tint(MessageWriter& page, WordReader& words) {
    const std::string name(words.peek());
    std::string code = words.read_meaning(page.names(), NameKind::tint);
    if (words.accept("in")) {
        // "0,FRAMES,…" ends the tint. "1,COLOUR,PERCENT" sets one, "1,COLOUR,-1,PERCENT,FRAMES"
        // gradually (see script/scene_tint.h).
        const std::string frames = to_text(std::max(1, words.read_number("a number of frames")));
        const std::size_t colour = code.find(','), percent = code.find(',', colour + 1);
        if (code.starts_with("0,30,")) {
            code.replace(2, 2, frames);
        } else if (code.starts_with("1,") && percent != code.npos) {
            code = code.substr(0, percent) + ",-1" + code.substr(percent) + "," + frames;
        } else {
            words.fail("the tint " + name + " can't appear gradually; remove \"in\"");
        }
    }
    page.run_with_text("%c(HALF=" + code + ")%");
}

/// Reads "@twirl 180 in 60" (degrees), "@vignette 40 in 30", "@heat 50" and "@trail 80" (percent).
/// 0 ends the effect.
template <const char* Word>
void start_distortion(MessageWriter& page, WordReader& words) {
    const int target = words.read_number(),
              frames = words.accept("in") ? words.read_number("a number of frames") : 60;
    page.run_with_text(std::string("%c(") + Word + "=1," + to_text(target) + "," + to_text(frames) +
                       ")%");
}
constexpr char kTwirl[] = "TWIRL", kVortex[] = "VORTEX", kVignette[] = "VIGNETTE", kHeat[] = "HEAT",
               kTrail[] = "TRAIL";

/// Fills the screen with a colour. Texts stay in front of it.
enum ScreenFill { kBlack = 1, kWhite = 3 };  // values of `saved::screen_fill`
template <ScreenFill Colour>
void fill_screen(MessageWriter& page, WordReader&) {
    page.run_alone(set_command(seirinki::saved::screen_fill, Colour));
}

constexpr PageCommand kWords[] = {
    {"music", "%M0{music}%"},
    {"sound", "%M{sound}%"},
    {"shake", "%V10%%E(7,{pairs},0,0,0)%", PageCommand::run_alone},
    {"tint", "", PageCommand::with_text, change_tint},
    {"twirl", "", PageCommand::with_text, start_distortion<kTwirl>},
    {"vortex", "", PageCommand::with_text, start_distortion<kVortex>},
    {"vignette", "", PageCommand::with_text, start_distortion<kVignette>},
    {"heat", "", PageCommand::with_text, start_distortion<kHeat>},
    {"trail", "", PageCommand::with_text, start_distortion<kTrail>},
    {"invert", "%c(INVERT={number})%"},
    {"black", "", PageCommand::run_alone, fill_screen<kBlack>},
    {"white", "", PageCommand::run_alone, fill_screen<kWhite>},
    {"fade-out", "%E(14,{pairs},0,0,0)%", PageCommand::run_alone},
    {"fade-in", "%E(13,{pairs},0,0,0)%", PageCommand::run_alone},
    {"white-out", "%E(16,{pairs},0,0,0)%", PageCommand::run_alone},
    {"white-in", "%E(15,{pairs},0,0,0)%", PageCommand::run_alone},
    {"picture", "%c(PICTURE={picture},{frames})%"},
    {"view", "", PageCommand::with_text, move_view},
    {"cut", "", PageCommand::with_text, cut_view},
    {"zoom", "", PageCommand::with_text, zoom_view},
    {"near", "", PageCommand::with_text, zoom_to_cell},
    {"far", "", PageCommand::with_text, reset_free_scroll},
    {"look", "", PageCommand::with_text, turn_characters},
    {"while", "", PageCommand::with_text, run_meanwhile},
    {"move", "%m{who}({rest})%", PageCommand::run_alone},
    {"patrol", "", PageCommand::with_text, start_patrol},
    {"chase", "", PageCommand::with_text, start_chase},
    {"halt", "%c(MCKL={who})%"},
    {"walk", "%m{who}(X{cell},Y{cell})%", PageCommand::run_alone},
    {"pause", "%m0(W{number})%", PageCommand::run_alone},
    {"wait", "%m0(W{number})%", PageCommand::run_alone},  // the same as "pause"
    {"caption", "%T(568,{number},0,0,1,0,{number},28)%{rest}", PageCommand::run_alone},
    // Without a text, the caption is the name that the map shows on arrival.
    {"place-name", "%T(0,0,0,0,0,0,1,28)%{rest}", PageCommand::run_alone},
};

}  // namespace

std::span<const PageCommand> stage_commands() { return kWords; }

}  // namespace bake
