#include "script/history.h"

#include <algorithm>

#include "input/buttons.h"
#include "input/keys.h"
#include "input/masks.h"
#include "party/names.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/field_lock.h"
#include "script/message.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNobody = 999, kDecided = 27;

bool is_blank(std::string_view text) { return text.empty() || text == " " || text == "　"; }

void add_line(GameLib& app, std::string text, int kind) {
    auto& lines = app.scr_keep_msg;
    auto& kinds = app.scr_keep_name_idx;
    if (app.scr_keep_msg_idx >= static_cast<int>(lines.size())) {
        std::rotate(lines.begin(), lines.begin() + 1, lines.end());
        std::rotate(kinds.begin(), kinds.begin() + 1, kinds.end());
        --app.scr_keep_msg_idx;
    }
    const auto at = static_cast<std::size_t>(app.scr_keep_msg_idx++);
    lines[at] = std::move(text);
    kinds[at] = static_cast<std::int16_t>(kind);
}

constexpr int kRows = 14;

void close_history(GameLib& app) {
    snd_req_sub(app, kDecided, kChannelEffect);
    app.rireki_disp_flg = 0;
    app.sys->shared_data.sys_window_flg &= ~0x20;
    if (app.itemIdxKeepFlag && !app.menu_memo_jump) app.genFlg = app.genFlgKeep;
    app.itemIdxKeepFlag = false;
    clearKeyData(app);
}

void draw_lines(GameLib& app) {
    constexpr int kPitch = 36, kTop = 78, kFont = 22;
    constexpr std::uint32_t kVeil = 0xd0080c24;
    fillRectRGB(app, 0, 0, 1136, 640, kVeil);
    window_draw(app, 60, 40, 1016, 560, kWindowPanel);
    setFont(app, kFont);
    const int last = std::min(app.itemIdxSta + kRows, static_cast<int>(app.scr_keep_msg_idx));
    for (int i = app.itemIdxSta; i < last; ++i) {
        const auto line = static_cast<std::size_t>(i);
        const bool name = app.scr_keep_name_idx[line] == kLogName;
        setColor(app, name ? 0xffd27a : 0xffffff);
        drawString_sub(app, app.scr_keep_msg[line], name ? 110 : 140,
                       static_cast<float>(kTop + kPitch * (i - app.itemIdxSta)), kShadowed);
    }
    setFont(app, 18);
}

}  // namespace

void msg_rireki_init(GameLib& app) {
    app.scr_keep_msg.fill({});
    app.scr_keep_name_idx.fill(kLogText);
    app.scr_keep_msg_idx = 0;
    app.name_win_idx = -1;
    app.keep_scr_name.clear();
    app.keep_scr_name_idx = -1;
}

void log_page(GameLib& app) {
    const bool spoken = app.name_win_idx != -1 && app.name_win_cod != kNobody;
    const auto first = std::ranges::find_if_not(app.a_msg, is_blank);
    if (first == app.a_msg.end()) return;
    if (!spoken)
        add_line(app, {}, kLogGap);
    else if (app.name_win_idx != app.keep_scr_name_idx)
        add_line(app, get_chr_name(app, app.name_win_idx), kLogName);
    app.keep_scr_name_idx = spoken ? app.name_win_idx : -1;
    for (const std::string& line : app.a_msg) {
        if (!is_blank(line)) add_line(app, get_pname_chg(app, line), kLogText);
    }
}

void log_line(GameLib& app, std::string text) {
    add_line(app, {}, kLogGap);
    add_line(app, std::move(text), kLogText);
    app.keep_scr_name.clear();
    app.keep_scr_name_idx = -1;
}

void rireki_init(GameLib& app) {
    app.itemIdxSta = std::max(app.scr_keep_msg_idx - kRows, 0);
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.scr_msg_skip_disp_flg = 0;
    app.rireki_disp_flg = 1;
    app.rireki_key_wait = 2;
}

void rireki_draw(GameLib& app) {
    app.key_zero_cnt_time = 0;
    app.not_key_zero_cnt_time = 3;
    app.scr_msg_draw_cnt = app.scr_msg_draw_cnt_old = 0;
    auto& window = app.sys->shared_data.sys_window_flg;
    window = (window & ~1) | 0x20;
    draw_lines(app);
    if (app.rireki_key_wait) {
        --app.rireki_key_wait;
        return;
    }
    const int most = std::max(app.scr_keep_msg_idx - kRows, 0);
    if (app.joyCnt & kDirections)
        app.itemIdxSta = GetScrollListKeyMove(app, app.itemIdxSta, 0, most, kRows);
    if ((app.joyOldOffTrg | app.joyTrg) & (kSoft1 | kSoft2)) close_history(app);
}

bool history_allowed(GameLib& app) {
    const int kind = get(app, place::feature_kind);
    constexpr auto any_of = [](int value, std::initializer_list<int> list) {
        return std::ranges::find(list, value) != list.end();
    };
    if (get(app, place::log_blocked) || get(app, place::scene_haste) == 2) return false;
    if (get(app, place::skip_text) || app.rireki_disp_flg || get(app, place::shop_request))
        return false;
    if (any_of(kind, {4, 5, 8, 9, 10, 11, 12, 13})) return false;
    if (app.scr_msg_shop_msg_flg || app.scr_msg_arena_msg_flg || app.mes_quest_data_draw)
        return false;
    return !get(app, place::feature_state) || !any_of(kind, {0, 1, 2, 18, 19});
}

int GetScrollListKeyMove(const GameLib& app, int idx, int min, int max, int skip) {
    if (max <= 0) return idx;
    if (app.joyCnt & kUp || IsButtonDownSoftKey(app, 106)) return idx - 1 < min ? max : idx - 1;
    if (app.joyCnt & kDown || IsButtonDownSoftKey(app, 107)) return idx + 1 > max ? min : idx + 1;
    if (app.joyCnt & kLeft) return idx == min ? max : std::max(idx - skip, 0);
    if (app.joyCnt & kRight) return idx == max ? min : std::min(idx + skip, max);
    return idx;
}

}  // namespace seirinki
