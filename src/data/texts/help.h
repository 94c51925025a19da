#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// A page of a help chart: a picture with the name "set1_" and this number, and the text below it.
struct ChartPage {
    int image;
    Lines<3> str;
};

namespace MSTR {

extern const List<std::string_view> help_head;  ///< headings of the chapters

/// By chapter, line by line. A line can start with marks, in this order:
///   #nnn  a strip of the chapter's first picture, from 100 on of its second one
///   $n$   starts the text n + 551 pixels further to the right
///   @n    colour n of `tut_col_tbl`
///   *     centred
/// The lines are laid out for letters 26 pixels wide in a column of 1060 pixels.
extern const Table<std::string_view> help;

/// Two lines above each page; not used yet.
extern const List<std::string_view> help_head_setumei;

extern const Table<ChartPage> chart_pages;  ///< indexed by chart (`ui/data/help_charts.h`)

}  // namespace MSTR
}  // namespace seirinki
