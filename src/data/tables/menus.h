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
/// By menu item. Nobody asks for it yet.
extern const List<MenuButton> menu_item_tbl;

extern const List<HelpPictures> help_img_tbl;  ///< by help page
extern const List<int> tut_col_tbl;            ///< 0xRRGGBB by colour code of help lines

extern const List<PlayRecord> jyouhouHensuuTbl;
extern const List<StoryCheck> storyHensuChkTbl;

extern const List<int> msgDrw;  ///< draw flags by kind of message window
extern const List<Place2> titlePosData;

// Nobody asks for these yet; each says what it is for.
extern const List<int> rainbow_col_tbl;  ///< colours that run through a line of text
extern const List<int> hex_ptn_col_tbl;  ///< colours of a pattern of six corners
/// By entry of the menu: what opens it; nothing is locked.
extern const List<int> menu_lock_chk_tbl;
extern const List<int> softButtonPosTbl;   ///< where buttons stand at the edge of a narrow screen
extern const List<int> bup10PosData;       ///< where a portrait of the whole figure stands
extern const List<int> draw_data_tbl;      ///< steps of drawing that may be left out
extern const List<int> logo_cnt_tim;       ///< frames of the logo
extern const Table<int> help_ptn_tbl;      ///< by strip of a help picture: its pattern
extern const Table<int> get_res_mode_tbl;  ///< steps of loading all pictures anew
extern const List<int> logo_pha_chg;       ///< phases after the logo
/// Place of the title's logo on narrow screens, and on others.
extern const List<Place2> titleLogoPosData;

}  // namespace GDAT
}  // namespace seirinki
