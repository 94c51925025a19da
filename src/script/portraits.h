#pragma once

#include <optional>
#include <string_view>

namespace seirinki {
struct GameLib;

// During a conversation, the portraits of the speakers are shown behind the message, in three
// places: 0 = middle, 1 = left, 2 = right. The current speaker's portrait is bright, the others are
// dimmed. Portraits are numbered from 1. Speakers are identified by the number of their name.

inline constexpr int kMiddlePlace = 0, kLeftPlace = 1, kRightPlace = 2, kAllPositions = 3;
/// The place is chosen when the speaker speaks.
inline constexpr int kAutomaticPlace = 100;
/// Portraits from this number on are full pictures.
inline constexpr int kFirstFullPicture = 16;
/// This bit of a speaker's number means that the speaker was given together with a portrait.
inline constexpr int kSetByPortrait = 0x8000;

inline constexpr int kNoPortrait = 0;
/// Shows portrait `num` at place `pos`. `kNoPortrait` clears the place or, if `pos` is
/// `kAllPositions`, all places except `no_clr_pos`. 99 shows nothing, but makes `pos` the side for
/// the first speaker if both sides of the screen have equally many people.
void bup_set(GameLib& app, int num, int pos, int no_clr_pos = -1);
/// Clears a place. Unless `stays_active` is set, it is no longer the place of the current speaker.
void bup_clr(GameLib& app, int pos, bool stays_active = false);
void bup_init(GameLib& app);
/// Shows the portrait that was postponed while the player skipped text.
void Bup_skip_reset(GameLib& app);
bool bup_disp_chk(GameLib& app);  ///< whether any portrait is shown
void draw_portraits(GameLib& app);

/// An expression that a script has requested for a speaker. `overlay` is drawn over the portrait
/// until the scene ends (see `portrait_overlay`).
struct RequestedExpression {
    int eyes = -1, mouth = -1;  ///< -1 = unchanged
    int overlay = 0;            ///< 0 = unchanged
};
/// Stores an expression for the next speaker.
void request_expression(GameLib& app, const RequestedExpression& expression);
/// Returns the stored expression, if any, and clears it.
std::optional<RequestedExpression> take_requested_expression(GameLib& app);

/// The look and the place of a speaker's portrait. -1 = default.
struct Speaker {
    int name = -1, portrait = 0, position = 0;
    int eyes = 0, mouth = 0, blush = 0;
};
void init_name_bust_up(GameLib& app);
void req_name_bust_up(GameLib& app, const Speaker& speaker);
/// What `set_name_bust_up` has done.
enum class ShownPortrait { none, of_speaker, all_cleared };
/// Shows the portrait of a speaker, if there is one.
ShownPortrait set_name_bust_up(GameLib& app, int name, const RequestedExpression& expression);
/// Whether a speaker's portrait is shown at a place, or at any place if `position` is -1.
enum class PortraitVisibility { visible, hidden, unknown_speaker, set_by_portrait };
PortraitVisibility chk_name_bust_up(const GameLib& app, int name, int position);

/// Strength of a blush on a portrait.
enum Blush { kNoBlush, kLightBlush, kStrongBlush };
/// The place and the portrait given in a command. -1 = not given.
struct PlacedPortrait {
    int position = -1, portrait = -1;
    Blush blush = kNoBlush;
};
/// Reads the place and the portrait of a command: a letter or digit for the place and the blush,
/// then two digits for the portrait. Also updates the record of which portrait belongs where.
PlacedPortrait changeBustupPosition(GameLib& app, std::string_view text, bool is_deferred);
void clearUpdateBustupPosition(GameLib& app);
void initBustupPosition(GameLib& app, bool from_the_right);
/// Prepares the end of a page after which characters still move. The portraits of the page stay
/// visible meanwhile. If it has none or starts a transition, the message window is hidden.
void HoseiBupNameEnN(GameLib& app);

}  // namespace seirinki
