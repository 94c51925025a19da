// "@" words about the stage: light, view, sound and the movement of people.

#include <algorithm>
#include <string>

#include "bake/scripts.h"

namespace bake {
namespace {

constexpr int kAtOnce = 2;  ///< length of a zoom in frames that looks immediate

std::string text(int number) { return std::to_string(number); }

/// Reads a path back and forth: "兵士 R6,W30 L6,W30".
std::string rounds(MessageWriter& page, Words& words) {
    const std::string who = text(page.local().character(words));
    std::string way;
    while (!words.done()) way += (way.empty() ? "(" : "+(") + words.next("a step") + ")";
    return "%m" + who + way;
}
/// Makes a person keep walking after the scene, while the player controls the party.
void patrol(MessageWriter& page, Words& words) { page.go_on(rounds(page, words) + "+L00+A00%"); }
/// Makes a person walk back and forth. The scene continues when the party has caught them.
void chase(MessageWriter& page, Words& words) { page.alone(rounds(page, words) + "+L01+A00%"); }

/// Reads "@while 女の子 jumps 3": the next command doesn't wait until these actions are finished.
void meanwhile(MessageWriter& page, Words& words) { page.go_on(read_deeds(page, words, "+M00")); }

/// Reads "@look タミー ラウル at フォルク" or "@look タミー left".
void look(MessageWriter& page, Words& words) {
    std::string who;
    while (!words.done() && !page.local().characters(words.peek()).empty())
        who += (who.empty() ? "" : "・") + words.next("the name of a person");
    const ScriptLine line{words.line().number, 0, who + " looks " + words.rest()};
    Words deeds(line);
    page.alone(read_deeds(page, deeds));
}

/// Reads the speed of the view, in pixels per frame.
int speed(Words& words, int usual = 8) {
    constexpr int kSlow = 2, kFast = 20;
    return words.take("slowly") ? kSlow : words.take("fast") ? kFast : usual;
}

/// Reads the new centre of the view: "on NAME" or "to X Y".
std::string aim(MessageWriter& page, Words& words) {
    if (words.take("on")) return "MC=" + text(page.local().character(words));
    if (!words.take("to")) words.wrong("expected \"on NAME\" or \"to X Y\"");
    const std::string x = words.cell();
    return "X" + x + ",Y" + words.cell();
}

/// Reads "view on タミー", "view to 30 14", "view up 9 slowly" or "view back". These movements
/// start and end smoothly.
std::string view_move(MessageWriter& page, Words& words) {
    const std::string gently = written(seirinki::place::eased_view_moves, 1);
    constexpr std::pair<std::string_view, char> kWays[] = {
        {"right", 'R'}, {"up", 'U'}, {"left", 'L'}, {"down", 'D'}};
    for (const auto& [way, letter] : kWays) {
        if (!words.take(way)) continue;
        const std::string cells = words.cell();
        return gently + "%m230(" + letter + cells + ",S" + text(speed(words)) + ")";
    }
    const std::string to = words.take("back") ? "MC=0" : aim(page, words);
    return gently + "%m231(" + to + ",S" + text(speed(words)) + ")";
}
/// Reads "@view". "beside フォルク" splits the view between the party and another character until
/// "view whole".
void view(MessageWriter& page, Words& words) {
    if (words.take("beside"))
        return page.alone("%X0(0," + text(page.local().character(words)) + ")%");
    if (words.take("whole")) return page.alone("%X1(0)%");
    const bool aside = words.take("meanwhile");
    const std::string code = view_move(page, words);
    aside ? page.go_on(code + "+M00%") : page.alone(code + "%");
}

/// Reads "@cut on タミー" or "@cut to 30 14": moves the view immediately.
void cut(MessageWriter& page, Words& words) { page.at_once("%m231(" + aim(page, words) + ",J)%"); }

std::string zoom_to(int percent, int frames) {
    return "%E(21," + text(std::max(1, frames / 2)) + "," + text(percent) + ",0,0)%";
}
/// Reads "@zoom 140 in 60" or "@zoom back".
void zoom(MessageWriter& page, Words& words) {
    const int percent = words.take("back") ? 100 : words.number("a percentage");
    const int frames = words.take("in") ? words.number("a number of frames") : 60;
    const std::string code = zoom_to(percent, frames);
    frames <= kAtOnce ? page.at_once(code) : page.alone(code);
}

/// Reads "@near 4 68 230": shows a cell in the middle of the screen, at this zoom in percent, until
/// the scene ends or reaches "@far". The view may then reach beyond the edges of the room.
void near(MessageWriter& page, Words& words) {
    const std::string x = words.cell(), y = words.cell();
    page.at_once(written(seirinki::place::free_scroll, 1) + "%m231(X" + x + ",Y" + y + ",J)%" +
                 zoom_to(words.number("a percentage"), kAtOnce));
}
void far(MessageWriter& page, Words&) { page.at_once(written(seirinki::place::free_scroll, 0)); }

/// Reads "@tint night", which changes the light immediately, or "@tint night in 60", which changes
/// it gradually over 60 frames.
void tint(MessageWriter& page, Words& words) {
    const std::string name(words.peek());
    std::string code = words.meaning(page.names(), Named::tint);
    if (words.take("in")) {
        const std::string frames = text(std::max(1, words.number("a number of frames")));
        const std::size_t colour = code.find(','), percent = code.find(',', colour + 1);
        if (code.starts_with("0,30,")) {
            code.replace(2, 2, frames);
        } else if (code.starts_with("1,") && percent != code.npos) {
            code = code.substr(0, percent) + ",-1" + code.substr(percent) + "," + frames;
        } else {
            words.wrong("the tint " + name + " can't appear gradually; remove \"in\"");
        }
    }
    page.now("%c(HALF=" + code + ")%");
}

/// Reads "@twirl 180 in 60" (degrees), "@vignette 40 in 30", "@heat 50" and "@trail 80" (percent).
/// 0 ends the effect.
template <const char* Word>
void distort(MessageWriter& page, Words& words) {
    const int target = words.number(),
              frames = words.take("in") ? words.number("a number of frames") : 60;
    page.now(std::string("%c(") + Word + "=1," + text(target) + "," + text(frames) + ")%");
}
constexpr char kTwirl[] = "TWIRL", kVortex[] = "VORTEX", kVignette[] = "VIGNETTE", kHeat[] = "HEAT",
               kTrail[] = "TRAIL";

/// Fills the screen with a colour. Texts stay in front of it.
template <int Kind>
void fill(MessageWriter& page, Words&) {
    page.alone(written(seirinki::place::screen_fill, Kind));
}

constexpr PageWord kWords[] = {
    {"music", "%M0{music}%"},
    {"sound", "%M{sound}%"},
    {"shake", "%V10%%E(7,{pairs},0,0,0)%", PageWord::waits},
    {"tint", "", PageWord::together, tint},
    {"twirl", "", PageWord::together, distort<kTwirl>},
    {"vortex", "", PageWord::together, distort<kVortex>},
    {"vignette", "", PageWord::together, distort<kVignette>},
    {"heat", "", PageWord::together, distort<kHeat>},
    {"trail", "", PageWord::together, distort<kTrail>},
    {"invert", "%c(INVERT={number})%"},
    {"black", "", PageWord::waits, fill<1>},
    {"white", "", PageWord::waits, fill<3>},
    {"fade-out", "%E(14,{pairs},0,0,0)%", PageWord::waits},
    {"fade-in", "%E(13,{pairs},0,0,0)%", PageWord::waits},
    {"white-out", "%E(16,{pairs},0,0,0)%", PageWord::waits},
    {"white-in", "%E(15,{pairs},0,0,0)%", PageWord::waits},
    {"picture", "%c(PICTURE={picture},{frames})%"},
    {"view", "", PageWord::together, view},
    {"cut", "", PageWord::together, cut},
    {"zoom", "", PageWord::together, zoom},
    {"near", "", PageWord::together, near},
    {"far", "", PageWord::together, far},
    {"look", "", PageWord::together, look},
    {"while", "", PageWord::together, meanwhile},
    {"move", "%m{who}({rest})%", PageWord::waits},
    {"patrol", "", PageWord::together, patrol},
    {"chase", "", PageWord::together, chase},
    {"halt", "%c(MCKL={who})%"},
    {"walk", "%m{who}(X{cell},Y{cell})%", PageWord::waits},
    {"pause", "%m0(W{number})%", PageWord::waits},
    {"wait", "%m0(W{number})%", PageWord::waits},  // the same as "pause"
    {"caption", "%T(568,{number},0,0,1,0,{number},28)%{rest}", PageWord::waits},
    // Without a text, the caption is the name that the map shows on arrival.
    {"place-name", "%T(0,0,0,0,0,0,1,28)%{rest}", PageWord::waits},
};

}  // namespace

std::span<const PageWord> stage_words() { return kWords; }

}  // namespace bake
