// Commands that set the speaker and place the portraits.

#include <algorithm>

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

/// Shows the speaker with the expression that a script has requested, if any.
void show_speaker(GameLib& app, TextPass& pass, int name) {
    const int expression = get(app, saved::next_expression);
    ShownPortrait shown = ShownPortrait::none;
    if (expression != -1) {  // `FACE` has stored three numbers in one value
        const int eyes = expression / 100 % 100, mouth = expression % 100,
                  overlay = expression / 10'000;
        shown = set_name_bust_up(app, name, eyes, mouth, overlay);
        set(app, saved::next_expression, -1);
    } else if (app.name_kao_set_flg) {
        shown = set_name_bust_up(app, name);
    }
    pass.has_portrait = shown != ShownPortrait::none;
    if (shown != ShownPortrait::of_speaker && app.name_kao_set_flg) hide_next_frames(app);
}

/// Sets the face of the portrait at a place.
void set_face(GameLib& app, int position, Blush blush, int eyes, int mouth) {
    const auto p = static_cast<std::size_t>(position);
    if (p >= app.face_type.size()) return;
    app.tere_type[p] = static_cast<std::int8_t>(blush);
    // With a strong blush, the tens digit of the eyes and the mouth has no meaning.
    app.face_type[p] = static_cast<std::int8_t>(blush == kStrongBlush ? eyes % 10 : eyes);
    app.mouth_type[p] = static_cast<std::int8_t>(blush == kStrongBlush ? mouth % 10 : mouth);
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

}  // namespace

void set_speaker(TextPass& pass, const CommandParameters& parameters) {
    GameLib& app = pass.app;
    const int name = parameters.digit(0, 3);
    const int previous_speaker = pass.speaker;
    if (app.bup_all_clr_flg) {  // the speaker has a name, but no portrait
        open_name_window(app, name);
        return bup_set(app, kNoPortrait, kAllPositions);
    }
    // The line may already have placed the speaker's portrait with a command of its own.
    const bool is_portrait_placed = previous_speaker != -1 && previous_speaker & kSetByPortrait;
    if (!is_portrait_placed && previous_speaker != -1 && previous_speaker != name)
        bup_set(app, kNoPortrait, kAllPositions);
    pass.speaker = is_portrait_placed ? previous_speaker : name;
    if (pass.defers_portraits) {
        if (name != kNoSpeaker && name != app.name_win_cod) suppress_rendering(app, 3);
        return;
    }

    app.name_win_cod_old = kNoSpeaker;
    clear_requested_portraits(app, pass.speaker);
    open_name_window(app, name);
    if (app.bup_update_flg || app.name_win_idx == -1) {
        app.name_kao_set_flg = 0;
        return;
    }
    constexpr int kAnyPlace = -1;
    const PortraitVisibility visibility = chk_name_bust_up(app, pass.speaker, kAnyPlace);
    if (visibility == PortraitVisibility::unknown_speaker) bup_set(app, kNoPortrait, kAllPositions);
    if (visibility == PortraitVisibility::hidden) {
        app.name_kao_set_flg = 1;
        app.bup_active_alpha = 0;
    }
    show_speaker(app, pass, pass.speaker);
    app.name_kao_set_flg = 0;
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
    if (position == kAllPositions) {
        clear_portraits(app);
        if (!pass.has_portrait) reset_speaker(app);
        if (portrait != kKeepPortrait) app.bup_update_flg = 1;
        return;
    }
    set_face(app, position, blush, eyes, mouth);
    const bool is_already_shown = try_activate_portrait(app, position, portrait);
    if (is_already_shown || portrait == kKeepPortrait) return;
    bup_set(app, portrait, position);
    pass.speaker = portrait | kSetByPortrait;
    app.bup_update_flg = 1;
}

void defer_portraits(TextPass& pass, const CommandParameters&) { pass.defers_portraits = true; }

}  // namespace seirinki
