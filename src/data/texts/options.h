#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

struct OptionText {
    FixedText name;
    Cells<FixedText> values;
    Lines<3> setumei;
};

/// A question with the buttons that answer it, from left to right.
struct DialogText {
    Lines<2> question;
    Lines<3> answers;
};

namespace MSTR {

/// All options, indexed by option 0-38. Options without a name are never listed.
extern const List<OptionText> opt_tbl;
inline constexpr Names opt_idx_str{opt_tbl};
inline constexpr Column opt_dat_str{opt_tbl, &OptionText::values};
inline constexpr Column opt_setumei_tbl{opt_tbl, &OptionText::setumei};
extern const List<std::string_view> opt_group_str;

/// Indexed by dialog. Empty dialogs are never shown.
extern const List<DialogText> menu_sel_tbl;

}  // namespace MSTR
}  // namespace seirinki
