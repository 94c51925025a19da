#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

/// The buttons of a choice window, on a screen that is 1136 pixels wide.
struct ChoiceButtons {
    int x;
    int width;
    int step;
};

struct MenuButton {
    int pattern;
    int selected_pattern;
    int label;  ///< soft key label, -1 = none
};

/// The two images of a help chapter, by the number at the end of their names ("set_0…"); -1 = none.
struct HelpImages {
    int first;
    int second;
};

/// A number of the play record. `width` is its storage format: 0 = one short, 1 = two shorts, 2 =
/// one short that contains the number - 1, 3 = three shorts.
struct PlayRecord {
    int variable;
    int width;
    int spare;
};

/// A point of the story. The party has passed it once the saved value has reached `threshold`.
struct StoryCheck {
    int kind;      ///< 0 = saved short, otherwise saved byte
    int variable;  ///< index of the saved value, -1 = always passed
    int threshold;
};

namespace GDAT {

/// Indexed by the number of buttons - 1.
extern const List<ChoiceButtons> sel_btn_pos_tbl;
/// By menu item. Not used yet.
extern const List<MenuButton> menu_item_tbl;

extern const List<HelpImages> help_img_tbl;  ///< indexed by chapter
extern const List<int> tut_col_tbl;          ///< 0xRRGGBB by colour code of help lines

extern const List<PlayRecord> jyouhouHensuuTbl;
extern const List<StoryCheck> storyHensuChkTbl;

extern const List<int> msgDrw;  ///< draw flags by kind of message window
extern const List<Point2> titlePosData;

// Not used yet: everything below.
extern const List<int> rainbow_col_tbl;  ///< colours for a line of text in rainbow colours
extern const List<int> hex_ptn_col_tbl;  ///< colours of a hexagon pattern
/// By menu entry: what unlocks it. Unused, because no entry is locked.
extern const List<int> menu_lock_chk_tbl;
extern const List<int> softButtonPosTbl;  ///< positions of buttons at the edge of a narrow screen
extern const List<int> bup10PosData;      ///< position of a full-length portrait
extern const List<int> draw_data_tbl;
extern const List<int> logo_cnt_tim;       ///< frames of the logo
extern const Table<int> help_ptn_tbl;      ///< by part of a help picture: its pattern
extern const Table<int> get_res_mode_tbl;  ///< steps of loading all pictures again
extern const List<int> logo_pha_chg;       ///< phases after the logo
/// Position of the title's logo: on narrow screens, then on others.
extern const List<Point2> titleLogoPosData;

}  // namespace GDAT
}  // namespace seirinki
