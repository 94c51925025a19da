#pragma once

#include "data/texts/lines.h"

namespace seirinki::XdGUI {

/// A page of a help chart: a picture, "set1_" and its number, and what is said below it.
struct ChartPage {
    int image;
    Lines<3> str;
};

extern const Table<ChartPage> chart_pages;  ///< by chart

}  // namespace seirinki::XdGUI
