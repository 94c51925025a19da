#include "menu/engine/key_layout.h"

#include "data/tables/key_layouts.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kNoButton = -1, kFirstLink = 200, kFirstHorizontalLink = 3000;

struct KeyCell {
    int column, row;
    friend bool operator==(KeyCell, KeyCell) = default;
};

int code_at(const GameLib& app, KeyCell cell) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    return cell.column < rows[cell.row].size() ? rows[cell.row][cell.column] : kNoButton;
}

/// Some cells of a layout contain a link to another cell instead of a button. A link is the number
/// `kFirstLink` + row x 200 + column. Links that only work for horizontal steps start at
/// `kFirstHorizontalLink` instead.
KeyCell link_target(int link) {
    constexpr int kCodesPerRow = 200;
    const int cell = link - (link >= kFirstHorizontalLink ? kFirstHorizontalLink : kFirstLink);
    return {cell % kCodesPerRow, cell / kCodesPerRow};
}

/// Returns the cell that a link leads to, or the cell itself if it isn't a link.
KeyCell follow_links(const GameLib& app, KeyCell cell) {
    while (code_at(app, cell) >= kFirstLink) cell = link_target(code_at(app, cell));
    return cell;
}

void set_cursor(GameLib& app, KeyCell cell) {
    app.hard_key_x = static_cast<std::int8_t>(cell.column);
    app.hard_key_y = static_cast<std::int8_t>(cell.row);
    app.hard_key_now = static_cast<std::int16_t>(code_at(app, cell));
}

/// Returns the neighbour of a cell in a direction. At the end of the layout, a new press wraps
/// around, while a held key stays.
KeyCell next_cell(const GameLib& app, KeyCell cell, int column_step, int row_step) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    const bool is_repeating = is_only_repeat(app);
    return {next_index(cell.column, column_step, rows[cell.row].size(), is_repeating),
            next_index(cell.row, row_step, rows.size(), is_repeating)};
}

/// Returns the next button in a direction, or `from` if there is none.
KeyCell next_button(const GameLib& app, KeyCell from, int column_step, int row_step) {
    const auto is_selectable = [&](KeyCell cell) {
        const int code = code_at(app, cell);
        const bool is_passed_over = row_step != 0 && code >= kFirstHorizontalLink;
        if (code == kNoButton || is_passed_over) return false;
        // A button can fill several cells.
        const bool is_same_button = code_at(app, follow_links(app, cell)) == code_at(app, from);
        return !is_same_button;
    };
    for (KeyCell cell = from;;) {
        const KeyCell next = next_cell(app, cell, column_step, row_step);
        const bool is_at_end = next == cell, has_gone_round = next == from;
        if (is_at_end || has_gone_round) return from;
        if (is_selectable(next)) return follow_links(app, next);
        cell = next;
    }
}

}  // namespace

void hard_key_init(GameLib& app, int layout, int column, int row) {
    app.hard_key_idx = static_cast<std::int8_t>(layout);
    set_cursor(app, follow_links(app, {column, row}));
}

bool hard_key_ctrl(GameLib& app) {
    const int column_step = pressed_step(app, kLeft, kRight);
    const int row_step = pressed_step(app, kUp, kDown);
    if (column_step == 0 && row_step == 0) return false;
    const KeyCell from{app.hard_key_x, app.hard_key_y};
    // If the player presses two directions at once, only the horizontal one counts.
    const KeyCell to = column_step != 0 ? next_button(app, from, column_step, 0)
                                        : next_button(app, from, 0, row_step);
    if (to == from) return false;
    set_cursor(app, to);
    snd_req_sub(app, sound::cursor, kChannelEffect);
    return true;
}

int pressed_step(const GameLib& app, int previous, int next) {
    if (app.joyCnt & previous) return -1;
    return app.joyCnt & next ? 1 : 0;
}

void hard_key_move(GameLib& app, int button) {
    const auto rows = GDAT::hard_key_tbl[app.hard_key_idx];
    for (int row = 0; row < rows.size(); ++row) {
        for (int column = 0; column < rows[row].size(); ++column)
            if (rows[row][column] == button) return set_cursor(app, {column, row});
    }
}

}  // namespace seirinki
