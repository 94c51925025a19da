#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// While people talk, their portraits stand behind the message in three places: 0 in the middle, 1
// on the left, 2 on the right. The speaker's is bright, the others are dim. Portraits are numbered
// from 1; speakers are known by a name number.

inline constexpr int kAllPlaces = 3;

/// Shows portrait `num` at a place; from 16 on it is a whole picture. 0 clears the place, or with
/// `kAllPlaces` all but `no_clr_pos`. 99 only makes `pos` the side for the next new speaker.
void bup_set(GameLib& app, int num, int pos, int no_clr_pos = -1);
void bup_clr(GameLib& app, int pos, int mode);
void bup_init(GameLib& app);
/// Shows the portrait that was put off while the player skipped text.
void Bup_skip_reset(GameLib& app);
bool bup_disp_chk(GameLib& app);  ///< whether somebody's portrait is shown
void draw_portraits(GameLib& app);

/// How the portrait of a speaker looks, and at which place it stands. -1 means the usual.
struct Speaker {
    int name = -1, portrait = 0, place = 0;
    int eyes = 0, mouth = 0, blush = 0;
};
void init_name_bust_up(GameLib& app);
void req_name_bust_up(GameLib& app, const Speaker& speaker);
/// Shows a speaker's portrait. Returns 1 if it is shown, 2 if all portraits were cleared instead, 0
/// if the name has no portrait, and -1 if it isn't a name's number. `worn` is drawn over the
/// portrait until the scene ends: 1 snow on the hair, 2 a plaster.
int set_name_bust_up(GameLib& app, int name, int eyes = -1, int mouth = -1, int worn = 0);
/// Whether a speaker's portrait is shown at a place, or with -1 at any: 1 yes, 0 no, below 0 if the
/// speaker is unknown.
int chk_name_bust_up(const GameLib& app, int name, int place);

/// The place and the portrait that a command names: a letter or digit for the place, then two
/// digits for the portrait. -1 for none.
struct PortraitPlace {
    int place = -1, portrait = -1;
};
PortraitPlace changeBustupPosition(GameLib& app, std::string_view text, bool for_later);
void clearUpdateBustupPosition(GameLib& app);
void initBustupPosition(GameLib& app, bool from_the_right);
/// Keeps the portraits of this page on the screen when it ends, unless it starts a transition.
void HoseiBupNameEnN(GameLib& app);

}  // namespace seirinki
