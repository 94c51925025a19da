#include "script/portraits.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "common/text.h"
#include "data/engine/scripts.h"
#include "render/images.h"
#include "render/pattern_tables.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "script/covered_people.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "script/story_picture.h"
#include "script/text_arguments.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kPositionCount = 3;
constexpr int kFirstImageSlot = 5;  ///< image slot of place 0; each place has its own slot
constexpr int kChooseSide = 99;
/// The place of a speaker whose next words clear all portraits, like `kAllPositions`.
constexpr int kClearAll = 200;

std::size_t slot(int position) {
    return static_cast<std::size_t>(std::clamp(position, 0, kPositionCount - 1));
}

PortraitData portrait(int num) {
    return SYSDAT::bup_num_tbl[std::min(num, SYSDAT::bup_num_tbl.size()) - 1];
}

std::string pattern_list_name(int num) { return "bup" + ZeroFill(num - 1, 2) + "_ptn"; }

void load_portrait(GameLib& app, int num, int position) {
    image_ptn_set_name_png(app, "set1", kFirstImageSlot + position, pattern_list_name(num),
                           portrait(num).pattern, num - 1);
}

void load_picture(GameLib& app, int num) {
    constexpr int kFirstSheet = 12;
    image_ptn_set_name_png(app, "set1", kFirstImageSlot, "", -1, num + kFirstSheet);
    app.bup_active_alpha = 0;
}

/// Portraits are drawn larger than their images. They are only visible from the waist up, because
/// the message window covers their legs.
constexpr float kPortraitScale = 1.3f;
constexpr int kHeightBehindWindow = 96, kWaistY = 490;

/// Sets the position of a portrait. Full pictures start at the top edge of the screen.
void position_portrait(GameLib& app, int num, int position) {
    const auto p = slot(position);
    if (num >= kFirstFullPicture) {
        app.bupPosX[p] =
            static_cast<std::int16_t>(kCentreX - app.sys->tex_width[kFirstImageSlot] / 2);
        app.bupPosY[p] = 0;
        return;
    }
    const PortraitData data = portrait(num);
    const auto scaled = [](int pixels) {
        return static_cast<int>(kPortraitScale * static_cast<float>(pixels));
    };
    const int x_offset = position == kLeftPlace ? -data.x : data.x;  // mirrored, as the portrait is
    const int middle = SYSDAT::bup_pos_tbl[position] + x_offset;
    const int width = scaled(ptn_getWidthNor(app, data.pattern));
    // Before it is enlarged, the portrait ends below the screen. The waist keeps its height.
    const int unscaled_bottom = kCanvasHeight + kHeightBehindWindow + data.y;
    const int unscaled_top = unscaled_bottom - ptn_getHeightNor(app, data.pattern);
    const int top = kWaistY - scaled(kWaistY - unscaled_top);
    app.bupPosX[p] = static_cast<std::int16_t>(middle - width / 2);
    app.bupPosY[p] = static_cast<std::int16_t>(app.sys->screen_ofy + top);
}

void show_portrait(GameLib& app, int num, int position) {
    const auto p = slot(position);
    if (app.bupImg[p] != num) {
        num >= kFirstFullPicture ? load_picture(app, num) : load_portrait(app, num, position);
        app.bupImg[p] = static_cast<std::int8_t>(num);
    }
    app.bupNum[p] = static_cast<std::int16_t>(portrait(num).pattern);
    app.bupOldNum[p] = static_cast<std::int8_t>(num);
    app.bup_active_pos = static_cast<std::int16_t>(num >= kFirstFullPicture ? -1 : position);
    position_portrait(app, num, position);
    app.cptDrw |= kDrawPortraits;
    app.sys->m_IsBupKeep = true;
}

// The side on which a portrait was shown is remembered until the message ends.

int side_of(const GameLib& app, int num) {
    const auto n = static_cast<std::size_t>(num);
    return n < app.sys->charBusupPosion.size() ? app.sys->charBusupPosion[n] : -1;
}

int setUpdateBustupPosition(GameLib& app, int num, int position) {
    gameSystem& sys = *app.sys;
    const auto n = static_cast<std::size_t>(num);
    if (n < sys.charBusupPosion.size()) sys.charBusupPosion[n] = position;
    if (position >= 1) {
        if (sys.firstBustupPosion == -1) sys.firstBustupPosion = position;
        sys.updateBustupPosion = position;
    }
    return position;
}

/// Returns the side of the screen with fewer people, or the default side if both are equal.
int emptier_side(const GameLib& app) {
    constexpr int kSideWidth = 380;
    const int edge = -app.sys->screen_ofx, screen_width = app.scr_put_dot_size_x;
    const PixelRect side = {edge, -app.sys->screen_ofy, kSideWidth, app.scr_put_dot_size_y};
    const int left = count_covered_people(app, side);
    const int right =
        count_covered_people(app, {edge + screen_width - kSideWidth, side.y, side.w, side.h});
    if (left == right) return app.sys->defBustupPosion;
    return left < right ? kLeftPlace : kRightPlace;
}

/// Chooses the side for a portrait. The second speaker appears opposite the first one.
int getUpdateBustupPosition(GameLib& app, int num) {
    const int first = app.sys->firstBustupPosion;
    int side = side_of(app, num);
    if (side == -1 && first == -1) side = emptier_side(app);
    if (side == -1) side = first == kRightPlace ? kLeftPlace : kRightPlace;
    return setUpdateBustupPosition(app, num, side);
}

int chkBustupChr(const GameLib& app, int num) {
    for (const int position : {kRightPlace, kLeftPlace}) {
        if (app.bupImg[slot(position)] == num) return position;
    }
    return -1;
}

bool isUseCharBustupPosition(const GameLib& app, int num, int position) {
    const auto& sides = app.sys->charBusupPosion;
    return side_of(app, num) != position && std::ranges::find(sides, position) != sides.end();
}

/// If all empty places belong to other speakers, returns the first of them; otherwise -1.
int first_place_if_all_reserved(const GameLib& app, int num) {
    int first_empty = -1;
    for (const int position : {kRightPlace, kLeftPlace}) {
        if (app.bupImg[slot(position)] != 0) continue;
        if (!isUseCharBustupPosition(app, num, position)) return -1;
        if (first_empty == -1) first_empty = position;
    }
    return first_empty;
}

/// Returns the place where a portrait is shown or, if it isn't shown yet, will be shown. Also
/// applies and clears a pending request for a side (`next_portrait_side`).
int getBustupPosition(GameLib& app, int num) {
    constexpr bool kStaysActive = true;
    if (const int requested = std::exchange(app.sys->next_portrait_side, 0)) {
        if (const int current = chkBustupChr(app, num); current != -1 && current != requested)
            bup_clr(app, current, kStaysActive);
        return setUpdateBustupPosition(app, num, requested);
    }
    if (const int position = chkBustupChr(app, num); position != -1)
        return setUpdateBustupPosition(app, num, position);
    if (const int place = first_place_if_all_reserved(app, num); place != -1)
        return setUpdateBustupPosition(app, num, place);
    return getUpdateBustupPosition(app, num);
}

// Speakers, identified by the number of their name. There can be up to 50.

constexpr int kFreeEntry = -1;  ///< in `def_face_name`

int speaker_index(const GameLib& app, int name) {
    const auto& names = app.sys->def_face_name;
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

/// A portrait that is being drawn, with its place and its brightness. `source_rects` is the list of
/// rectangles that belongs to the portrait's image sheet. The engine's pattern numbers can't be
/// used instead, because in some portraits not every face has such a number.
struct PortraitSprite {
    GameLib& app;
    int position, x, y, brightness;
    const PatternLists::Table& source_rects;

    Cut source_rect(int part) const {
        const auto row = source_rects[part];
        return row.size() < 4 ? Cut{0, 0, 0, 0} : Cut{row[0], row[1], row[2], row[3]};
    }
    void draw(const Cut& source, int face_x, int face_y) const {
        SprReqSub(app, app.sys->shared_data.all_img[kFirstImageSlot + position],
                  static_cast<float>(x) + kPortraitScale * static_cast<float>(face_x),
                  static_cast<float>(y) + kPortraitScale * static_cast<float>(face_y), source,
                  {.zoom = Vec2(100 * kPortraitScale), .brightness = brightness});
    }
    void draw_whole() const { draw(source_rect(0), 0, 0); }
    /// Draws part `number` (from 1) of the face.
    void draw_part(int number, int face_x, int face_y) const {
        const Cut part = source_rect(number);
        const bool mirrored = app.sys->shared_data.sprite_hanten_flg;
        draw(part, mirrored ? source_rect(0).w - face_x - part.w : face_x, face_y);
    }
};

/// Number of parts before the mouths and before the blushing eyes in a portrait's image sheet. The
/// sheet begins with the ordinary eyes.
constexpr int kPartsBeforeMouths = 18, kPartsBeforeBlushingEyes = 37;
constexpr int kLastFacePart = 50;

/// Something that a speaker wears (`portrait_overlay`). In the image sheet, these parts come after
/// the faces.
struct Overlay {
    int part, x, y;  ///< position relative to the top left corner of the eyes' image
};
constexpr std::array kOverlays{Overlay{52, -30, -140}, Overlay{53, 85, 62}};  // snow, a plaster
/// エルネ keeps her flower permanently. Its position is relative to the corner of the whole
/// portrait.
constexpr int kErne = 4;
constexpr Overlay kFlower{51, 172, 133};
constexpr SavedValue flower_in_hair = saved::story_flags[100];

/// Draws the portrait at a place, moved by `forward` pixels in the direction in which it looks, and
/// up by `rise` pixels. The portrait on the left is mirrored, so that it looks to the right.
void draw_face(GameLib& app, int position, int forward, int rise, int brightness) {
    const auto p = slot(position);
    const int num = app.bupImg[p];
    int x = app.bupPosX[p];
    if (position == kLeftPlace) x += forward - app.sys->screen_ofx;
    if (position == kRightPlace) x += app.sys->screen_ofx - forward;
    if (position == kMiddlePlace) x -= forward;
    auto& mirrored = app.sys->shared_data.sprite_hanten_flg;
    const auto mirrored_before = std::exchange(mirrored, position == kLeftPlace);
    const PortraitSprite sprite{app,        position,
                                x,          app.bupPosY[p] - rise,
                                brightness, pattern_lists(app).table(pattern_list_name(num))};
    const FacePositions face = SYSDAT::face_pos_tbl[num - 1];
    sprite.draw_whole();
    const bool is_blushing = app.tere_type[p] != kNoBlush;
    const int eyes = app.face_type[p] + (is_blushing ? kPartsBeforeBlushingEyes : 0);
    const int mouth = app.mouth_type[p];
    if (eyes > 0 && eyes <= kLastFacePart) sprite.draw_part(eyes, face.eyes_x, face.eyes_y);
    if (mouth > 0) sprite.draw_part(kPartsBeforeMouths + mouth, face.mouth_x, face.mouth_y);
    if (const int overlay_id = app.portrait_overlay[p]) {
        const Overlay overlay = kOverlays[overlay_id - 1];
        sprite.draw_part(overlay.part, face.eyes_x + overlay.x, face.eyes_y + overlay.y);
    }
    if (num == kErne && get(app, flower_in_hair))
        sprite.draw_part(kFlower.part, kFlower.x, kFlower.y);
    mirrored = mirrored_before;
}

/// Returns how high the portrait of a new speaker hops in this frame, in pixels.
int update_speaker_hop(GameLib& app) {
    constexpr int kFrames = 14, kMaxHop = 12;
    if (app.bup_active_pos != app.hopping_portrait) {
        app.hopping_portrait = app.bup_active_pos;
        app.portrait_hop = kFrames;
    }
    if (app.portrait_hop <= 0) return 0;
    const int remaining_frames = app.portrait_hop;
    const bool is_frame_shown = !app.not_flip_cnt_w;
    if (is_frame_shown) --app.portrait_hop;
    // a parabola that reaches `kMaxHop` after half of the frames
    return 4 * kMaxHop * remaining_frames * (kFrames - remaining_frames) / (kFrames * kFrames);
}

/// The posture of the speaker's portrait, as an offset in pixels. Confident speakers lean forward,
/// overwhelmed speakers draw back, and sad speakers let their shoulders hang.
struct Stance {
    int forward = 0, rise = 0;
};

Stance stance_of(int eyes, int mouth) {
    constexpr int kAngryEyes = 4, kSadEyes = 5, kStartledEyes = 6, kAvertedEyes = 9,
                  kDeterminedEyes = 11, kTearfulEyes = 12, kDelightedEyes = 15, kWorriedEyes = 17;
    constexpr int kLaughingMouth = 4, kShoutingMouth = 7;
    const bool is_confident = mouth == kShoutingMouth || mouth == kLaughingMouth ||
                              eyes == kAngryEyes || eyes == kDeterminedEyes ||
                              eyes == kDelightedEyes;
    const bool is_sad = eyes == kSadEyes || eyes == kTearfulEyes || eyes == kWorriedEyes;
    if (eyes == kStartledEyes) return {.forward = -30, .rise = 14};
    if (is_confident) return {.forward = 32};
    if (is_sad) return {.forward = -12, .rise = -24};
    if (eyes == kAvertedEyes) return {.forward = -24, .rise = -6};
    return {};
}

/// Draws a picture that fills the screen in place of a portrait.
void draw_full_picture(GameLib& app, int position, int fade_in_frames) {
    const auto p = slot(position);
    const int percent = std::min(app.bup_active_alpha * 100 / fade_in_frames, 100);
    IdrawImageNumCut(app, kFirstImageSlot, app.bupPosX[p], app.bupPosY[p], kWholePicture,
                     {.alpha = static_cast<float>(percent) / 100});
}

/// The character in a command that places a portrait and lets it blush.
struct PlaceCode {
    char code;
    int position;
    Blush blush = kNoBlush;
};
constexpr int kRemoveFromItsPlace = -1;
constexpr PlaceCode kPlaceCodes[] = {
    {'0', kMiddlePlace},
    {'1', kLeftPlace},
    {'2', kRightPlace},
    {'3', kAllPositions},
    {'4', kMiddlePlace, kLightBlush},
    {'5', kLeftPlace, kLightBlush},
    {'6', kRightPlace, kLightBlush},
    {'7', kMiddlePlace, kStrongBlush},
    {'8', kLeftPlace, kStrongBlush},
    {'9', kRightPlace, kStrongBlush},
    {'w', kRemoveFromItsPlace},
    {'x', kAutomaticPlace},
    {'y', kAutomaticPlace},
    {'z', kAutomaticPlace, kStrongBlush},
};

/// Forgets the place of a portrait. Returns the values with which the caller clears that place.
PlacedPortrait forget_portrait(GameLib& app, int num, bool is_deferred) {
    if (const auto n = static_cast<std::size_t>(num); n < app.sys->charBusupPosion.size())
        app.sys->charBusupPosion[n] = -1;
    if (is_deferred) return {kClearAll, num};
    const int position = chkBustupChr(app, num);
    const bool is_shown = position != -1;
    return is_shown ? PlacedPortrait{position, kNoPortrait} : PlacedPortrait{};
}

/// Shows a portrait when the player stops skipping text.
void postpone_portrait(GameLib& app, int num, int position) {
    app.sys->bustup_skip = 1;
    app.sys->skil_butup_num = num;
    app.sys->skil_butup_pos = position;
}

}  // namespace

void bup_set(GameLib& app, int num, int pos, int no_clr_pos) {
    if (num == kChooseSide) {
        app.sys->defBustupPosion = pos;
        return;
    }
    if (get(app, saved::is_skipping_text) && num != kNoPortrait)
        return postpone_portrait(app, num, pos);
    if (num > 0) return show_portrait(app, num, pos);
    for (int i = 0; i < kPositionCount; ++i) {
        if ((pos == kAllPositions || pos == i) && i != no_clr_pos) bup_clr(app, i);
    }
}

void bup_clr(GameLib& app, int pos, bool stays_active) {
    const auto p = slot(pos);
    if (app.bupNum[p]) image_delete(app, kFirstImageSlot + pos);
    app.bupNum[p] = 0;
    app.bupOldNum[p] = app.bupImg[p] = 0;
    if (!stays_active && pos == app.bup_active_pos) app.bup_active_pos = -1;
    if (std::ranges::all_of(app.bupNum, [](int num) { return num == 0; }))
        app.cptDrw &= ~kDrawPortraits;
}

void bup_init(GameLib& app) {
    for (int position = 0; position < kPositionCount; ++position) bup_clr(app, position);
    app.face_type.fill(0);
    app.mouth_type.fill(0);
    app.tere_type.fill(kNoBlush);
    app.portrait_overlay.fill(0);
    app.bup_active_pos = -1;
    app.sys->bustup_skip = 0;
}

void Bup_skip_reset(GameLib& app) {
    if (get(app, saved::is_skipping_text) || !app.sys->bustup_skip) return;
    app.sys->bustup_skip = 0;
    bup_set(app, app.sys->skil_butup_num, app.sys->skil_butup_pos);
}

bool bup_disp_chk(GameLib& app) {
    if (!is_scene_running(app)) return false;
    return std::ranges::any_of(app.bupNum, [](int num) { return num != 0; });
}

void draw_portraits(GameLib& app) {
    constexpr int kFullBrightness = 100, kDimmedBrightness = 50, kFadeInFrames = 20;
    const int hop = update_speaker_hop(app);
    if (is_story_picture_fullscreen(app)) return;
    for (const int position : {kRightPlace, kLeftPlace, kMiddlePlace}) {
        const auto p = slot(position);
        if (!app.bupNum[p]) continue;
        if (app.bupImg[p] >= kFirstFullPicture) {
            draw_full_picture(app, position, kFadeInFrames);
        } else if (position == app.bup_active_pos) {
            const Stance stance = stance_of(app.face_type[p], app.mouth_type[p]);
            draw_face(app, position, stance.forward, hop + stance.rise, kFullBrightness);
        } else {
            draw_face(app, position, 0, 0, kDimmedBrightness);
        }
    }
    if (!app.not_flip_cnt_w)
        app.bup_active_alpha = std::min(app.bup_active_alpha + 1, kFadeInFrames);
}

// Both functions know the digits of `next_expression`: the overlay, then two digits each for the
// eyes and the mouth.
void request_expression(GameLib& app, const RequestedExpression& expression) {
    set(app, saved::next_expression,
        10'000 * expression.overlay + 100 * expression.eyes + expression.mouth);
}
std::optional<RequestedExpression> take_requested_expression(GameLib& app) {
    constexpr int kNone = -1;
    const int digits = get(app, saved::next_expression);
    if (digits == kNone) return {};
    set(app, saved::next_expression, kNone);
    return RequestedExpression{
        .eyes = digits / 100 % 100, .mouth = digits % 100, .overlay = digits / 10'000};
}

void init_name_bust_up(GameLib& app) { app.sys->def_face_name.fill(kFreeEntry); }

void req_name_bust_up(GameLib& app, const Speaker& speaker) {
    gameSystem& sys = *app.sys;
    if (speaker.name == -1) return;
    int entry = speaker_index(app, speaker.name);
    if (entry == -1) entry = speaker_index(app, kFreeEntry);
    if (entry == -1) return;
    sys.def_face_name[entry] = speaker.name;
    sys.def_face_chr[entry] = speaker.portrait;
    sys.def_face_posi[entry] = std::max(speaker.position, 0);
    sys.def_face_type[entry] = std::max(speaker.eyes, 0);
    sys.def_face_mouth[entry] = std::max(speaker.mouth, 0);
    sys.def_face_tere[entry] = std::max(speaker.blush, 0);
    sys.def_face_overlay[entry] = 0;
}

ShownPortrait set_name_bust_up(GameLib& app, int name, const RequestedExpression& expression) {
    gameSystem& sys = *app.sys;
    if (name == -1 || name & kSetByPortrait) return ShownPortrait::none;
    const int entry = speaker_index(app, name);
    if (entry == -1) return ShownPortrait::none;
    const int num = sys.def_face_chr[entry];
    int position = sys.def_face_posi[entry];
    if (position == kAllPositions || position == kClearAll) {
        bup_set(app, kNoPortrait, kAllPositions);
        clearUpdateBustupPosition(app);
        return ShownPortrait::all_cleared;
    }
    if (position == kAutomaticPlace) position = getBustupPosition(app, num);
    if (expression.eyes != -1) sys.def_face_type[entry] = expression.eyes;
    if (expression.mouth != -1) sys.def_face_mouth[entry] = expression.mouth;
    if (expression.overlay > 0)
        sys.def_face_overlay[entry] = std::min<int>(expression.overlay, kOverlays.size());
    const auto p = slot(position);
    app.face_type[p] = static_cast<std::int8_t>(sys.def_face_type[entry]);
    app.mouth_type[p] = static_cast<std::int8_t>(sys.def_face_mouth[entry]);
    app.tere_type[p] = static_cast<std::int8_t>(sys.def_face_tere[entry]);
    app.portrait_overlay[p] = static_cast<std::int8_t>(sys.def_face_overlay[entry]);
    bup_set(app, num, static_cast<int>(p));
    return ShownPortrait::of_speaker;
}

PortraitVisibility chk_name_bust_up(const GameLib& app, int name, int position) {
    if (name & kSetByPortrait) return PortraitVisibility::set_by_portrait;
    const int entry = speaker_index(app, name);
    if (entry == -1) return PortraitVisibility::unknown_speaker;
    const int num = app.sys->def_face_chr[entry];
    const bool is_visible =
        position == -1 ? chkBustupChr(app, num) != -1 : app.bupImg[slot(position)] == num;
    return is_visible ? PortraitVisibility::visible : PortraitVisibility::hidden;
}

PlacedPortrait changeBustupPosition(GameLib& app, std::string_view text, bool is_deferred) {
    if (text.size() < 3) return {};
    const auto* place = std::ranges::find(kPlaceCodes, text[0], &PlaceCode::code);
    if (place == std::end(kPlaceCodes)) return {};
    constexpr int kNotGiven = -1;
    const int num = Argument{text.substr(1, 2)}.number(kNotGiven);
    if (place->position == kRemoveFromItsPlace) return forget_portrait(app, num, is_deferred);
    if (is_deferred) return {place->position, num, place->blush};
    const bool clears_all = place->position == kAllPositions && num == kNoPortrait;
    if (clears_all && app.sys->updateBustupPosion != -1) clearUpdateBustupPosition(app);
    const bool is_automatic = place->position == kAutomaticPlace;
    return {is_automatic ? getBustupPosition(app, num) : place->position, num, place->blush};
}

void clearUpdateBustupPosition(GameLib& app) {
    app.sys->charBusupPosion.fill(-1);
    app.sys->firstBustupPosion = app.sys->updateBustupPosion = -1;
}

void initBustupPosition(GameLib& app, bool from_the_right) {
    if (from_the_right) app.sys->defBustupPosion = kRightPlace;
    clearUpdateBustupPosition(app);
}

void HoseiBupNameEnN(GameLib& app) {
    const bool transition = std::ranges::any_of(
        app.page_commands, [](const std::string& line) { return line.find("%E(") != line.npos; });
    if (app.sys->m_IsBupKeep && !transition)
        app.bup_not_clr = true;
    else
        app.name_win_cod = kHideWindowDuringMoves;
}

}  // namespace seirinki
