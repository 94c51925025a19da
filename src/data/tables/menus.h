#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki {

/// Buttons of a choice window on the 1136 wide screen.
struct ChoiceButtons {
    int x;
    int width;
    int step;
};

struct MenuButton {
    int pattern;
    int selected_pattern;
    int label;  ///< soft key text, -1 none
};

/// The two "set" pictures of a help page, -1 none.
struct HelpPictures {
    int first;
    int second;
};

/// A figure of the play record: `width` 0 one short, 1 two, 2 one + 1, 3 three.
struct PlayRecord {
    int element;
    int width;
    int spare;
};

/// A point of the story, passed when the saved value reaches `threshold`.
struct StoryCheck {
    int area;     ///< 0 saved shorts, else saved bytes
    int element;  ///< -1 always passed
    int threshold;
};

namespace GDAT {

/// By number of buttons - 1.
extern const List<ChoiceButtons> sel_btn_pos_tbl;
/// By menu item.
extern const List<MenuButton> menu_item_tbl;

extern const List<HelpPictures> help_img_tbl;  ///< by help page
extern const List<int> tut_col_tbl;            ///< 0xRRGGBB by colour code of help lines

extern const List<PlayRecord> jyouhouHensuuTbl;
extern const List<StoryCheck> storyHensuChkTbl;

extern const List<int> msgDrw;  ///< draw flags by kind of message window
extern const List<Place2> titlePosData;

}  // namespace GDAT
}  // namespace seirinki
