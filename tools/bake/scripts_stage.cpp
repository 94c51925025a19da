// "@" words about the stage: light, view, sound, and how people move.

#include "bake/scripts.h"

namespace bake {
namespace {

/// "@patrol 兵士 R6,W30 L6,W30": somebody goes on walking while one plays.
void patrol(MessageWriter& page, Words& words) {
    const std::string who = std::to_string(page.local().character(words));
    std::string way;
    while (!words.done()) way += (way.empty() ? "(" : "+(") + words.next("a step") + ")";
    page.go_on("%m" + who + way + "+L00+A00%");
}

constexpr PageWord kWords[] = {
    {"music", "%M0{music}%"},
    {"sound", "%M1{sound}%"},
    {"shake", "%V{two-digits}%"},
    {"tint", "%c(HALF={tint})%"},
    {"fade-out", "%E(14,{frames},0,0,0)%", PageWord::waits},
    {"fade-in", "%E(13,{frames},0,0,0)%", PageWord::waits},
    {"white-out", "%E(16,{frames},0,0,0)%", PageWord::waits},
    {"white-in", "%E(15,{frames},0,0,0)%", PageWord::waits},
    {"move", "%m{who}({rest})%", PageWord::waits},
    {"patrol", "", PageWord::together, patrol},
    {"walk", "%m{who}(X{cell},Y{cell})%", PageWord::waits},
    {"wait", "%m(w{number})%", PageWord::waits},
    {"caption", "%T(568,{number},0,0,1,0,{number},28)%{rest}", PageWord::waits},
};

}  // namespace

std::span<const PageWord> stage_words() { return kWords; }

}  // namespace bake
