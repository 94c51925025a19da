// Commands that set the speaker and place the portraits.

#include <algorithm>

#include "script/message.h"
#include "script/portraits.h"
#include "script/text_commands.h"
#include "script/text_walk.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kByPortrait = 0x8000;  ///< this line's speaker was given together with a portrait
constexpr int kKeep = 98, kForget = 99;

void open_name_window(GameLib& app, int name) {
    if (name == kNobodySpeaks) app.bup_active_pos = -1;  // no portrait is bright any more
    if (name != app.name_win_cod) {
        app.name_kao_set_flg = 1;
        app.name_win_cod = static_cast<std::int16_t>(name);
        app.name_win_idx = static_cast<std::int16_t>(name == kNobodySpeaks ? -1 : name);
    } else if (name == kNobodySpeaks) {
        app.name_win_idx = -1;
    }
}

/// Shows the speaker with the expression that a script has requested, if any.
void show_speaker(GameLib& app, TextWalk& walk, int name) {
    const int expression = get(app, place::next_expression);
    int shown = 0;
    if (expression != -1) {
        shown = set_name_bust_up(app, name, expression / 100 % 100, expression % 100,
                                 expression / 10'000);
        set(app, place::next_expression, -1);
    } else if (app.name_kao_set_flg) {
        shown = set_name_bust_up(app, name);
    }
    walk.portrait_given = shown > 0;
    if (shown != 1 && app.name_kao_set_flg && app.not_flip_cnt < 2) app.not_flip_cnt += 2;
}

/// Sets the face of the portrait at a place. `blush` is 1 for a light and 2 for a strong blush.
/// Commands request it by adding 4 or 7 to the number of the place.
void set_face(GameLib& app, int place, int blush, int eyes, int mouth) {
    const auto p = static_cast<std::size_t>(place);
    if (p >= app.face_type.size()) return;
    app.tere_type[p] = static_cast<std::int8_t>(blush);
    app.face_type[p] = static_cast<std::int8_t>(blush == 2 ? eyes % 10 : eyes);
    app.mouth_type[p] = static_cast<std::int8_t>(blush == 2 ? mouth % 10 : mouth);
}

/// Whether the place already shows this portrait. If so, makes it the active one.
bool is_shown(GameLib& app, int place, int portrait) {
    const auto p = static_cast<std::size_t>(place);
    if (p >= app.bupOldNum.size() || app.bupOldNum[p] != portrait) return false;
    app.cptDrw |= kDrawPortraits;
    if (portrait >= 1 && portrait <= 15) app.bup_active_pos = static_cast<std::int16_t>(place);
    app.sys->m_IsBupKeep = true;
    return true;
}

/// Clears all portraits, but only once per page.
void clear_all(GameLib& app) {
    if (app.bup_all_clr_flg) return;
    bup_set(app, 0, kAllPlaces);
    app.bup_all_clr_flg = 1;
}

void forget_speaker(GameLib& app) {
    app.name_win_cod = kNobodySpeaks;
    if (app.not_flip_cnt < 2) app.not_flip_cnt += 2;
    clearUpdateBustupPosition(app);
}

}  // namespace

void name_speaker(TextWalk& walk, const Written& written) {
    GameLib& app = walk.app;
    const int name = written.digit(0, 3);
    const int before = walk.speaker;
    if (app.bup_all_clr_flg) {  // the speaker has a name, but no portrait
        open_name_window(app, name);
        return bup_set(app, 0, kAllPlaces);
    }
    const bool has_portrait = before != -1 && before & kByPortrait;
    if (!has_portrait && before != -1 && before != name) bup_set(app, 0, kAllPlaces);
    walk.speaker = has_portrait ? before : name;
    if (walk.for_later) {
        if (name != kNobodySpeaks && name != app.name_win_cod) hide_passes(app, 3);
        return;
    }

    app.name_win_cod_old = kNobodySpeaks;
    if (app.next_clear_pos != -1) {
        const bool keep = chk_name_bust_up(app, walk.speaker, app.next_clear_pos) == 1;
        bup_set(app, 0, kAllPlaces, keep ? app.next_clear_pos : -1);
        app.next_clear_pos = -1;
    }
    open_name_window(app, name);
    if (app.bup_update_flg || app.name_win_idx == -1) {
        app.name_kao_set_flg = 0;
        return;
    }
    const int seen = chk_name_bust_up(app, walk.speaker, -1);
    if (seen == -1) bup_set(app, 0, kAllPlaces);
    if (seen == 0) {
        app.name_kao_set_flg = 1;
        app.bup_active_alpha = 0;
    }
    show_speaker(app, walk, walk.speaker);
    app.name_kao_set_flg = 0;
}

void change_portrait(TextWalk& walk, const Written& written) {
    GameLib& app = walk.app;
    const auto [place, portrait] = changeBustupPosition(app, written.digits, false);
    if (place == -1 || portrait == -1) return;
    if (place == kAllPlaces) {
        if (walk.for_later)
            return req_name_bust_up(app, {.name = walk.speaker, .place = kAllPlaces});
        return clear_all(app);
    }
    const int where = place < kAllPlaces ? place : place - 4;
    set_face(app, where, place >= 4, 0, 0);
    if (is_shown(app, where, portrait)) return;
    app.bup_update_flg = 1;
    bup_set(app, portrait, where);
}

void place_portrait(TextWalk& walk, const Written& written) {
    GameLib& app = walk.app;
    const auto [place, portrait] = changeBustupPosition(app, written.digits, walk.for_later);
    const int eyes = written.digit(3, 2), mouth = written.digit(5, 2);
    if (place == -1 || portrait == -1) return;
    if (walk.for_later) {
        const bool blushes = place >= 4 && place < 7;
        return req_name_bust_up(app, {.name = walk.speaker,
                                      .portrait = portrait,
                                      .place = blushes ? place - 4 : place,
                                      .eyes = eyes,
                                      .mouth = mouth,
                                      .blush = blushes});
    }
    if (portrait == kForget) {
        forget_speaker(app);
        app.next_clear_pos = place;
        return bup_set(app, kForget, place);
    }
    if (place == kAllPlaces) {
        clear_all(app);
        if (!walk.portrait_given) forget_speaker(app);
        if (portrait != kKeep) app.bup_update_flg = 1;
        return;
    }
    const int blush = place >= 7 ? 2 : place >= 4 ? 1 : 0;
    const int where = place >= 7 ? place - 7 : place >= 4 ? place - 4 : place;
    set_face(app, where, blush, eyes, mouth);
    if (is_shown(app, where, portrait) || portrait == kKeep) return;
    bup_set(app, portrait, where);
    walk.speaker = portrait | kByPortrait;
    app.bup_update_flg = 1;
}

void portraits_later(TextWalk& walk, const Written&) { walk.for_later = true; }

}  // namespace seirinki
