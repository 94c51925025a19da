#pragma once

#include <algorithm>
#include <string_view>

namespace seirinki {

/// All words that the message command "%c(WORD=1,2)%" accepts; `bake` rejects all others. The code
/// that runs the words has its own tables, which `are_message_keywords` checks against this one.
inline constexpr std::string_view kMessageKeywords[] = {
    // Words that affect the message itself, the party, shops and saves. They are run by
    // script/text_keywords.cpp.
    "FOG_ON", "FOG_OFF", "WFOG_ON", "WFOG_OFF", "FadeEffect", "TWIRL", "VORTEX", "VIGNETTE", "HEAT",
    "SEPIA", "INVERT", "HALF", "PICTURE", "SIDE", "FACE", "MWIN", "MSG_UP", "WIN_PUT", "SH_MSG",
    "ARENA_MSG", "SEL_MSG", "YDPLT", "ENPLT", "VLOCK", "YAD", "HEAL", "GROW", "PASSAGES", "COF",
    "CON", "CLRSAV", "TKSAV", "PSAV", "STUP", "SKLSET", "EQU_SET", "JIN_SET", "JIN_GET", "JIN_INI",
    "MET", "NAMES", "KP_ADD", "FRND", "HRND", "NEXT", "HURRY", "BRIGHT", "SHOP", "BOARD", "MARK",
    "UNMARK", "MARK_OF", "MBIT", "MBITCLR", "ENC_RESET", "ENC_LOK", "TRE_LOK", "ESCNUM", "SAVPOS",
    "TRAIL",
    // Only used by older scripts; they no longer do anything.
    "BLOOM", "WEP_RESET", "DQ_RESET",
    // Words that affect characters and things on the map. They are run by
    // field/actors/character_commands.cpp.
    "SetScale", "SetScaleW", "SetScaleH", "SetScaleWH", "SetColor", "ICH", "PTRST", "FUKI", "MCKL",
    "MYCS", "MYCC", "VCHAR", "PARTICLE", "M_PARTICLE", "EFFECT", "KOUSA", "MAPOBJCLR", "SPOT_USE",
    "B_OFF", "CSET", "LSET", "PRSET"};

template <class Table>
consteval bool are_message_keywords(const Table& table) {
    return std::ranges::all_of(table, [](const auto& row) {
        return std::ranges::find(kMessageKeywords, row.word) != std::end(kMessageKeywords);
    });
}

}  // namespace seirinki
