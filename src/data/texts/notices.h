#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// A line of the staff roll after the ending. Its colour is a colour code of the scripts.
struct RollLine {
    int colour;
    FixedText text;
};

namespace GDAT {

// The button that opens the notices below, in Japanese and in English.
extern const List<std::string_view> FontButtonStr;   ///< not used yet
extern const List<std::string_view> eFontButtonStr;  ///< not used yet
/// The licences of the fonts and libraries that the game includes. If you add a library, add its
/// notice here.
extern const List<std::string_view> FontLicensesStr;

// The agreement: its text, its answers, and the button that opens the documents ({0} is their
// version).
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
