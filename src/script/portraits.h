#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// While people talk, their portraits stand behind the message in three places: 0 in the middle, 1
// on the left, 2 on the right. Who speaks is bright, the others are dim. Portraits are numbered
// from 1; speakers are known by a name number.

inline constexpr int kAllPlaces = 3;

/// Shows portrait `num` (from 16 on a whole picture), or with 0 clears a place or all but
/// `no_clr_pos`. 99 only chooses the place for the next new speaker.
void bup_set(GameLib& app, int num, int pos, int no_clr_pos = -1);
void bup_clr(GameLib& app, int pos, int mode);
void bup_init(GameLib& app);
/// Shows what was put off while the player skipped text.
void Bup_skip_reset(GameLib& app);
bool bup_disp_chk(GameLib& app);  ///< whether somebody's portrait is shown
void draw_portraits(GameLib& app);

/// How a speaker looks and where; -1 for the usual.
struct Speaker {
    int name = -1, portrait = 0, place = 0;
    int eyes = 0, mouth = 0, blush = 0;
};
void init_name_bust_up(GameLib& app);
void req_name_bust_up(GameLib& app, const Speaker& speaker);
/// Shows a speaker. 1 shown, 2 all portraits cleared, 0 nobody knows the name, -1 no name. `worn`
/// lies over their portrait until the scene ends: 1 snow on the hair, 2 a plaster.
int set_name_bust_up(GameLib& app, int name, int eyes = -1, int mouth = -1, int worn = 0);
/// Whether a speaker is seen at a place, or with -1 anywhere: 1 yes, 0 no, below 0 unknown.
int chk_name_bust_up(const GameLib& app, int name, int place);

/// What a command says about a portrait: a letter or digit for the place, then two digits.
struct PortraitPlace {
    int place = -1, portrait = -1;
};
PortraitPlace changeBustupPosition(GameLib& app, std::string_view text, bool for_later);
void clearUpdateBustupPosition(GameLib& app);
void initBustupPosition(GameLib& app, bool from_the_right);
/// Holds the portraits of this page over its end.
void HoseiBupNameEnN(GameLib& app);

}  // namespace seirinki
