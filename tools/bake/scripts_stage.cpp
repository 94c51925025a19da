// "@" words about the stage: light, view, sound and the movement of people.

#include <algorithm>
#include <optional>
#include <string>

#include "bake/message_commands.h"
#include "bake/scripts.h"
#include "script/transitions.h"

namespace bake {
namespace {

constexpr int kParty = 0;   ///< number of the party in commands
constexpr int kAtOnce = 2;  ///< length of a zoom in frames that looks immediate

// `move_command` moves the view instead of a character if it gets one of these numbers.
constexpr int kViewByCells = 230, kViewToPosition = 231;
// Options behind the steps of a path. The first two let others move meanwhile.
constexpr const char *kRepeatForever = "+L00+A00", *kRepeatUntilCaught = "+L01+A00";
constexpr const char* kSceneContinues = "+M00";

/// Reads a path back and forth: "兵士 R6,W30 L6,W30".
std::string read_patrol(MessageWriter& page, WordReader& words, const char* option) {
    const int character = page.local_names().read_character(words);
    std::string path;
    while (!words.at_end()) path += (path.empty() ? "(" : "+(") + words.read_word("a step") + ")";
    return move_command(character, path + option);
}
/// Makes a person keep walking after the scene, while the player controls the party.
void start_patrol(MessageWriter& page, WordReader& words) {
    page.run_in_background(read_patrol(page, words, kRepeatForever));
}
/// Makes a person walk back and forth. The scene continues when the party has caught them.
void start_chase(MessageWriter& page, WordReader& words) {
    page.run_and_wait(read_patrol(page, words, kRepeatUntilCaught));
}

/// Reads "@while 女の子 jumps 3": the next command doesn't wait until these actions are finished.
void run_meanwhile(MessageWriter& page, WordReader& words) {
    page.run_in_background(read_actions(page, words, kSceneContinues));
}

/// Reads "@look タミー ラウル at フォルク" or "@look タミー left".
void turn_characters(MessageWriter& page, WordReader& words) {
    std::string names;
    while (!words.at_end() && !page.local_names().find_characters(words.peek()).empty())
        names += (names.empty() ? "" : "・") + words.read_word("the name of a person");
    const ScriptLine line{words.line().number, 0, names + " looks " + words.read_remaining_words()};
    WordReader action_words(line);
    page.run_and_wait(read_actions(page, action_words));
}

// Codes for the path of the view.
std::string character_code(int character) { return "MC=" + std::to_string(character); }
std::string read_position_code(WordReader& words) {
    const std::string x = words.read_coordinate();
    return "X" + x + ",Y" + words.read_coordinate();
}
/// Reads the speed of the view. The code contains it in pixels per frame.
std::string read_speed_code(WordReader& words) {
    if (words.accept("slowly")) return "S2";
    return words.accept("fast") ? "S20" : "S8";
}

/// Reads the new centre of the view: "on NAME" or "to X Y".
std::string read_view_target(MessageWriter& page, WordReader& words) {
    if (words.accept("on")) return character_code(page.local_names().read_character(words));
    if (!words.accept("to")) words.fail("expected \"on NAME\" or \"to X Y\"");
    return read_position_code(words);
}

/// Returns the command that moves the view immediately.
std::string cut_command(const std::string& target) {
    return move_command(kViewToPosition, "(" + target + ",J)");
}

/// Reads "on タミー", "to 30 14", "up 9 slowly" or "back". These movements start and end smoothly.
std::string read_view_move(MessageWriter& page, WordReader& words, const std::string& option) {
    int view = kViewToPosition;
    std::string target = facing_letter(words.peek());
    if (!target.empty()) {
        words.read_word("a direction");
        view = kViewByCells;
        target += words.read_coordinate();
    } else {
        target = words.accept("back") ? character_code(kParty) : read_view_target(page, words);
    }
    const std::string path = "(" + target + "," + read_speed_code(words) + ")" + option;
    return set_command(seirinki::saved::eased_view_moves, 1) + move_command(view, path);
}
/// Reads "@view". "beside フォルク" splits the view between the party and another character until
/// "view whole". With "meanwhile", the scene continues while the view moves.
void move_view(MessageWriter& page, WordReader& words) {
    if (words.accept("beside"))
        page.run_and_wait(command::split_view(kParty, page.local_names().read_character(words)));
    else if (words.accept("whole"))
        page.run_and_wait(command::end_split_view(kParty));
    else if (words.accept("meanwhile"))
        page.run_in_background(read_view_move(page, words, kSceneContinues));
    else
        page.run_and_wait(read_view_move(page, words, ""));
}

/// Reads "@cut on タミー" or "@cut to 30 14": moves the view immediately.
void cut_view(MessageWriter& page, WordReader& words) {
    page.run_in_same_frame(cut_command(read_view_target(page, words)));
}

std::string zoom_command(int percent, int frames) {
    const int frame_pairs = std::max(1, frames / 2);  // transitions are measured in these
    return command::start_transition(seirinki::kZoom, frame_pairs, percent, 0, 0);
}
/// Reads "@zoom 140 in 60" or "@zoom back".
void zoom_view(MessageWriter& page, WordReader& words) {
    const int percent = words.accept("back") ? 100 : words.read_number("a percentage");
    const int frames = words.accept("in") ? words.read_number("a number of frames") : 60;
    const std::string zoom = zoom_command(percent, frames);
    if (frames <= kAtOnce)
        page.run_in_same_frame(zoom);
    else
        page.run_and_wait(zoom);
}

/// Reads "@near 4 68 230": shows a cell in the middle of the screen, at this zoom in percent, until
/// the scene ends or reaches "@far". The view may then reach beyond the edges of the room.
void zoom_to_cell(MessageWriter& page, WordReader& words) {
    const std::string cut = cut_command(read_position_code(words));
    const std::string zoom = zoom_command(words.read_number("a percentage"), kAtOnce);
    page.run_in_same_frame(set_command(seirinki::saved::free_scroll, 1) + cut + zoom);
}
void reset_free_scroll(MessageWriter& page, WordReader&) {
    page.run_in_same_frame(set_command(seirinki::saved::free_scroll, 0));
}

/// Returns the parameters for a tint that appears gradually, or nothing if this tint can't.
/// `set_scene_tint` in script/scene_tint.h describes the parameters.
std::optional<std::string> gradual_tint(const std::string& tint, int frames) {
    constexpr std::string_view kRemoveTint = "0,30,";  // within 30 frames
    if (tint.starts_with(kRemoveTint))
        return "0," + std::to_string(frames) + "," + tint.substr(kRemoveTint.size());
    if (!tint.starts_with("1,")) return std::nullopt;
    // "1,COLOUR,PERCENT" becomes "1,COLOUR,-1,PERCENT,FRAMES". -1 is the current tint.
    const std::size_t percent = tint.rfind(',') + 1;
    return tint.substr(0, percent) + "-1," + tint.substr(percent) + "," + std::to_string(frames);
}

/// Reads "@tint night", which changes the light immediately, or "@tint night in 60", which changes
/// it gradually over 60 frames.
void change_tint(MessageWriter& page, WordReader& words) {
    const std::string name(words.peek());
    std::string tint = words.read_meaning(page.names(), NameKind::tint);
    if (words.accept("in")) {
        const int frames = std::max(1, words.read_number("a number of frames"));
        const std::optional<std::string> gradual = gradual_tint(tint, frames);
        if (!gradual) words.fail("the tint " + name + " can't appear gradually; remove \"in\"");
        tint = *gradual;
    }
    page.run_with_text(command::change_tint(tint));
}

/// Fills the screen with a colour of `seirinki::fill`. Texts stay in front of it.
template <int Colour>
void fill_screen(MessageWriter& page, WordReader&) {
    page.run_and_wait(set_command(seirinki::saved::screen_fill, Colour));
}

constexpr PageCommand kWords[] = {
    {"music", "%M0{music}%"},
    {"sound", "%M{sound}%"},
    {"shake", "%V10%%E(7,{pairs},0,0,0)%", PageCommand::and_wait},
    {"tint", "", PageCommand::with_text, change_tint},
    // Such as "@twirl 180 in 60". The 1 starts the effect; it ends at the strength 0.
    {"twirl", "%c(TWIRL=1,{number},{in-frames})%"},
    {"vortex", "%c(VORTEX=1,{number},{in-frames})%"},
    {"vignette", "%c(VIGNETTE=1,{number},{in-frames})%"},
    {"heat", "%c(HEAT=1,{number},{in-frames})%"},
    {"trail", "%c(TRAIL=1,{number},{in-frames})%"},
    {"invert", "%c(INVERT={number})%"},
    {"black", "", PageCommand::and_wait, fill_screen<seirinki::fill::black>},
    {"white", "", PageCommand::and_wait, fill_screen<seirinki::fill::white>},
    {"fade-out", "%E(14,{pairs},0,0,0)%", PageCommand::and_wait},
    {"fade-in", "%E(13,{pairs},0,0,0)%", PageCommand::and_wait},
    {"white-out", "%E(16,{pairs},0,0,0)%", PageCommand::and_wait},
    {"white-in", "%E(15,{pairs},0,0,0)%", PageCommand::and_wait},
    {"picture", "%c(PICTURE={picture},{frames})%"},
    {"view", "", PageCommand::with_text, move_view},
    {"cut", "", PageCommand::with_text, cut_view},
    {"zoom", "", PageCommand::with_text, zoom_view},
    {"near", "", PageCommand::with_text, zoom_to_cell},
    {"far", "", PageCommand::with_text, reset_free_scroll},
    {"look", "", PageCommand::with_text, turn_characters},
    {"while", "", PageCommand::with_text, run_meanwhile},
    {"move", "%m{who}({rest})%", PageCommand::and_wait},
    {"patrol", "", PageCommand::with_text, start_patrol},
    {"chase", "", PageCommand::with_text, start_chase},
    {"halt", "%c(MCKL={who})%"},
    {"walk", "%m{who}(X{cell},Y{cell})%", PageCommand::and_wait},
    {"pause", "%m0(W{number})%", PageCommand::and_wait},
    {"wait", "%m0(W{number})%", PageCommand::and_wait},  // the same as "pause"
    {"caption", "%T(568,{number},0,0,1,0,{number},28)%{rest}", PageCommand::and_wait},
    // Without a text, the caption is the name that the map shows on arrival.
    {"place-name", "%T(0,0,0,0,0,0,1,28)%{rest}", PageCommand::and_wait},
};

}  // namespace

std::span<const PageCommand> stage_commands() { return kWords; }

}  // namespace bake
