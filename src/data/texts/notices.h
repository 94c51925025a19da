#pragma once

#include "data/texts/lines.h"

namespace seirinki {

/// A line of the ending's staff roll with its colour, a number of the scripts' text colours.
struct RollLine {
    int colour;
    FixedText text;
};

namespace GDAT {

// The button to the notices below, in Japanese and in English.
extern const List<std::string_view> FontButtonStr;   ///< nobody asks for it yet
extern const List<std::string_view> eFontButtonStr;  ///< nobody asks for it yet
/// The licences of the fonts and libraries that the game comes with. Whoever adds a library adds
/// its notice here.
extern const List<std::string_view> FontLicensesStr;

// The agreement: what it says, its answers, and the button to the documents ({0} is their version).
extern const List<std::string_view> eula_qes_msg_str;
extern const List<std::string_view> eula_qes_str;
extern const List<std::string_view> eula_pp_str;
extern const Table<std::string_view> terms_pages;  ///< the documents

extern const List<RollLine> prologue2_str;

// Two pages that follow the ending, line by line.
extern const List<std::string_view> clear_save_str;
extern const List<std::string_view> clear_news_str;

}  // namespace GDAT
}  // namespace seirinki
