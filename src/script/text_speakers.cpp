// Commands that set the speaker and place the portraits.

#include <optional>

#include "script/message.h"
#include "script/portraits.h"
#include "script/text_commands.h"
#include "script/text_pass.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kKeepPortrait = 98, kResetSpeaker = 99;

void open_name_window(GameLib& app, int name) {
    if (name == kNoSpeaker) app.bup_active_pos = -1;  // no portrait is bright any more
    if (name != app.name_win_cod) {
        app.name_kao_set_flg = 1;
        app.name_win_cod = static_cast<std::int16_t>(name);
        app.name_win_idx = static_cast<std::int16_t>(name == kNoSpeaker ? -1 : name);
    } else if (name == kNoSpeaker) {
        app.name_win_idx = -1;
    }
}

/// Shows no frame for at least two passes, so that a change of the speaker isn't visible step by
/// step.
void hide_next_frames(GameLib& app) {
    constexpr int kPasses = 2;
    if (app.not_flip_cnt < kPasses) app.not_flip_cnt += kPasses;
}

/// Shows the portrait of the speaker if the speaker or the expression has changed.
void update_speaker_portrait(TextPass& pass) {
    GameLib& app = pass.app;
    constexpr int kAnyPlace = -1;
    const PortraitVisibility visibility = chk_name_bust_up(app, pass.speaker, kAnyPlace);
    if (visibility == PortraitVisibility::unknown_speaker) bup_set(app, kNoPortrait, kAllPositions);
    if (visibility == PortraitVisibility::hidden) {
        app.name_kao_set_flg = 1;
        app.bup_active_alpha = 0;
    }
    const bool is_new_speaker = app.name_kao_set_flg;
    const std::optional<RequestedExpression> requested = take_requested_expression(app);
    ShownPortrait shown = ShownPortrait::none;
    if (requested || is_new_speaker)
        shown = set_name_bust_up(app, pass.speaker, requested.value_or(RequestedExpression{}));
    pass.has_portrait = shown != ShownPortrait::none;
    if (shown != ShownPortrait::of_speaker && is_new_speaker) hide_next_frames(app);
}

/// Sets the face of the portrait at a place.
void set_face(GameLib& app, int position, Blush blush, int eyes, int mouth) {
    const auto p = static_cast<std::size_t>(position);
    if (p >= app.face_type.size()) return;
    app.tere_type[p] = static_cast<std::int8_t>(blush);
    app.portrait_overlay[p] = 0;
    // With a strong blush, the tens digits select variants, which no portrait has.
    const int face_count = blush == kStrongBlush ? 10 : 100;
    app.face_type[p] = static_cast<std::int8_t>(eyes % face_count);
    app.mouth_type[p] = static_cast<std::int8_t>(mouth % face_count);
}

/// Whether the place already shows this portrait. If so, makes it the active one.
bool try_activate_portrait(GameLib& app, int position, int portrait) {
    const auto p = static_cast<std::size_t>(position);
    if (p >= app.bupOldNum.size() || app.bupOldNum[p] != portrait) return false;
    app.cptDrw |= kDrawPortraits;
    if (portrait >= 1 && portrait < kFirstFullPicture)
        app.bup_active_pos = static_cast<std::int16_t>(position);
    app.sys->m_IsBupKeep = true;
    return true;
}

/// Clears all portraits, but only once per page.
void clear_portraits(GameLib& app) {
    if (app.bup_all_clr_flg) return;
    bup_set(app, kNoPortrait, kAllPositions);
    app.bup_all_clr_flg = 1;
}

/// Clears the portraits if an earlier command has requested this (`next_clear_pos`). The speaker's
/// portrait stays if it is already at the requested place.
void clear_requested_portraits(GameLib& app, int speaker) {
    if (app.next_clear_pos == -1) return;
    const bool is_speaker_there =
        chk_name_bust_up(app, speaker, app.next_clear_pos) == PortraitVisibility::visible;
    bup_set(app, kNoPortrait, kAllPositions, is_speaker_there ? app.next_clear_pos : -1);
    app.next_clear_pos = -1;
}

void reset_speaker(GameLib& app) {
    app.name_win_cod = kNoSpeaker;
    hide_next_frames(app);
    clearUpdateBustupPosition(app);
}

/// Shows the name of the speaker, and the portrait unless a command has placed one on this page.
void show_speaker(TextPass& pass, int name) {
    GameLib& app = pass.app;
    app.name_win_cod_old = kNoSpeaker;
    clear_requested_portraits(app, pass.speaker);
    open_name_window(app, name);
    if (!app.bup_update_flg && app.name_win_idx != -1) update_speaker_portrait(pass);
    app.name_kao_set_flg = 0;
}

}  // namespace

void set_speaker(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    const int name = parameters.digit(0, 3);
    if (app.bup_all_clr_flg) {  // the speaker has a name, but no portrait
        open_name_window(app, name);
        return bup_set(app, kNoPortrait, kAllPositions);
    }
    // The line may already have placed the speaker's portrait with a command of its own.
    const bool has_speaker = pass.speaker != -1;
    const bool is_portrait_placed = has_speaker && pass.speaker & kSetByPortrait;
    if (!is_portrait_placed) {
        if (has_speaker && pass.speaker != name) bup_set(app, kNoPortrait, kAllPositions);
        pass.speaker = name;
    }
    if (!pass.defers_portraits) return show_speaker(pass, name);
    if (name != kNoSpeaker && name != app.name_win_cod) suppress_rendering(app, 3);
}

void change_portrait(TextPass& pass, const CommandParameters& parameters) {
    constexpr bool kIsDeferred = false;
    GameLib& app = pass.app;
    const auto [position, portrait, blush] =
        changeBustupPosition(app, parameters.digits, kIsDeferred);
    if (position == -1 || portrait == -1) return;
    if (position == kAllPositions) {
        if (pass.defers_portraits)
            return req_name_bust_up(app, {.name = pass.speaker, .position = kAllPositions});
        return clear_portraits(app);
    }
    constexpr int kDefaultEyes = 0, kDefaultMouth = 0;
    set_face(app, position, blush, kDefaultEyes, kDefaultMouth);
    if (try_activate_portrait(app, position, portrait)) return;
    app.bup_update_flg = 1;
    bup_set(app, portrait, position);
}

void place_portrait(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    const auto [position, portrait, blush] =
        changeBustupPosition(app, parameters.digits, pass.defers_portraits);
    const int eyes = parameters.digit(3, 2), mouth = parameters.digit(5, 2);
    if (position == -1 || portrait == -1) return;
    if (pass.defers_portraits) {
        return req_name_bust_up(app, {.name = pass.speaker,
                                      .portrait = portrait,
                                      .position = position,
                                      .eyes = eyes,
                                      .mouth = mouth,
                                      .blush = blush});
    }
    if (portrait == kResetSpeaker) {
        reset_speaker(app);
        app.next_clear_pos = position;
        return bup_set(app, kResetSpeaker, position);
    }
    const bool has_new_portrait = portrait != kKeepPortrait;
    if (position == kAllPositions) {
        clear_portraits(app);
        if (!pass.has_portrait) reset_speaker(app);
    } else {
        set_face(app, position, blush, eyes, mouth);
        if (!has_new_portrait || try_activate_portrait(app, position, portrait)) return;
        bup_set(app, portrait, position);
        pass.speaker = portrait | kSetByPortrait;
    }
    if (has_new_portrait) app.bup_update_flg = 1;
}

void defer_portraits(TextPass& pass, const CommandParameters&) { pass.defers_portraits = true; }

}  // namespace seirinki
