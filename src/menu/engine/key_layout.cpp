#include "menu/engine/key_layout.h"

#include "data/tables/key_layouts.h"
#include "input/keys.h"
#include "input/masks.h"
#include "platform/sound.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kNoButton = -1, kLink = 200, kAcrossOnly = 3000;

struct KeyCell {
    int column, row;
    friend bool operator==(KeyCell, KeyCell) = default;
};

int code_at(const GameLib& app, KeyCell at) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    return at.column < rows[at.row].size() ? rows[at.row][at.column] : kNoButton;
}

/// Some cells of a layout contain a link to another cell instead of a button. Returns the cell that
/// a link leads to, or the cell itself if it isn't a link.
KeyCell linked(const GameLib& app, KeyCell at) {
    for (int code = code_at(app, at); code >= kLink; code = code_at(app, at)) {
        at = {code % kLink, (code - (code >= kAcrossOnly ? kAcrossOnly : kLink)) / kLink};
    }
    return at;
}

void stand_on(GameLib& app, KeyCell at) {
    app.hard_key_x = static_cast<std::int8_t>(at.column);
    app.hard_key_y = static_cast<std::int8_t>(at.row);
    app.hard_key_now = static_cast<std::int16_t>(code_at(app, at));
}

/// Returns the next button in a direction, or `from` if there is none.
KeyCell next_button(const GameLib& app, KeyCell from, int across, int down) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    const bool held = only_held(app);
    for (KeyCell at = from;;) {
        const KeyCell before = at;
        at.column = next_place(at.column, across, rows[at.row].size(), held);
        at.row = next_place(at.row, down, rows.size(), held);
        if (at == from || at == before) return from;
        const int code = code_at(app, at);
        if (code == kNoButton || (down && code >= kAcrossOnly)) continue;
        const KeyCell there = linked(app, at);
        if (code_at(app, there) != code_at(app, from)) return there;
    }
}

}  // namespace

void hard_key_init(GameLib& app, int layout, int column, int row) {
    app.hard_key_idx = static_cast<std::int8_t>(layout);
    stand_on(app, linked(app, {column, row}));
}

bool hard_key_ctrl(GameLib& app) {
    const int across = app.joyCnt & kLeft ? -1 : app.joyCnt & kRight ? 1 : 0;
    const int down = app.joyCnt & kUp ? -1 : app.joyCnt & kDown ? 1 : 0;
    if (across == 0 && down == 0) return false;
    const KeyCell from{app.hard_key_x, app.hard_key_y};
    const KeyCell to = next_button(app, from, across, across ? 0 : down);
    if (to == from) return false;
    stand_on(app, to);
    snd_req_sub(app, sound::cursor, kChannelEffect);
    return true;
}

void hard_key_move(GameLib& app, int button) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    for (int row = 0; row < rows.size(); ++row) {
        for (int column = 0; column < rows[row].size(); ++column)
            if (rows[row][column] == button) return stand_on(app, {column, row});
    }
}

}  // namespace seirinki
