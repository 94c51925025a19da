#include "field/actors/followers.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "data/engine/actors.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/floors.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/making.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/rides.h"
#include "field/actors/steps.h"
#include "field/actors/warps.h"
#include "input/buttons.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "script/field_lock.h"
#include "script/marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kHop = 5, kHangs = 4, kHangsUntil = 10, kSwap = 12, kLastTurn = 19, kCooldown = 3;
constexpr int kTouchReach = 30;  // pixels
constexpr int kRefusedSound = 25;

/// Whether party members are also standing somewhere on this map, waiting or helping. If one of
/// them led the party, that member would be visible twice.
bool friends_stand_about(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const int record = app.sys->made_from[num];
        if (app.gchr_char_type[num] == kind::box) continue;  // boxes are created from another table
        const bool seen = record != 0 && gchr_chk_life(app, num) && !has(app, num, flag::hidden);
        if (seen && read_character(app, record).stands_apart) return true;
    }
    return false;
}

int next_place(const GameLib& app, int place) { return (place + 1) % player_num_get(app); }

int leader_place(const GameLib& app) {
    return std::max(0, hen_narabi_idx_get(app, get(app, place::leader), 0));
}

void next_leader(GameLib& app) {
    lead_with(app, get(app, place::line_up[next_place(app, leader_place(app))]));
}

void age_trail(GameLib& app) {
    const auto age = [](auto& log) { std::copy_backward(log.begin(), log.end() - 1, log.end()); };
    age(app.fairy_log_x);
    age(app.fairy_log_y);
    age(app.fairy_log_h);
    age(app.fairy_vec_muki);
}

/// Whether the party is next to the parked airship. In that case, the confirm button boards the
/// airship.
bool IsAirShipRinsetu(const GameLib& app) {
    return on_world_map(app) && get(app, place::airship_parked) &&
           std::abs(get(app, place::airship_x) - app.gchr_x[app.plyIdx]) <= kCell &&
           std::abs(get(app, place::airship_y) - app.gchr_y[app.plyIdx]) <= kCell;
}

/// Starts the change to another leader. Returns false if there is no member to change to. Where
/// only the hero may lead, the character just hops.
bool hop_together(GameLib& app) {
    if (part_or_change(app)) return true;
    if (player_num_get(app) < 2 || !on_foot(app) || IsAirShipRinsetu(app)) return false;
    if (app.top_chg_wait == 0 && app.read_rest == 0 && app.top_chg_flg == 0) {
        if (only_hero_leads(app)) snd_req_sub(app, kRefusedSound, kChannelEffect);
        app.top_chg_flg = 1;
        app.gchr_object_z[app.plyIdx] = SYSDAT::pyon_spd_tbl[kHop].speed;
    }
    return true;
}

}  // namespace

bool only_hero_leads(const GameLib& app) {
    constexpr int kHero = 0;
    return hen_narabi_idx_get(app, kHero, -1) >= 0 && !parted(app) &&
           (get(app, scene_people) || friends_stand_about(app));
}

void look_like_member(GameLib& app, int member) {
    app.image_ptn[1] = static_cast<std::int16_t>(kFirstMemberPicture + member);
}

void look_like_hero_in_scenes(GameLib& app) {
    constexpr int kHero = 0;
    look_like_member(app, only_hero_leads(app) ? kHero : get(app, place::leader));
}

void lead_with(GameLib& app, int member) {
    set(app, place::leader, member);
    fairy_narabi_reset(app);
    look_like_member(app, member);
}

bool TopChrChgCtrl(GameLib& app) {
    if (app.top_chg_flg == 0) {
        if (app.top_chg_wait > 0) --app.top_chg_wait;
        return false;
    }
    const int leader = app.plyIdx, frame = app.top_chg_flg++;
    int &height = app.gchr_z[leader], &speed = app.gchr_object_z[leader];
    if (frame < kHangs || frame > kHangsUntil) {
        speed -= SYSDAT::pyon_spd_tbl[kHop].gravity;
        height = std::max(0, height + speed);
    }
    if (frame % 2 == 1 && frame >= 5 && frame <= kLastTurn) {
        app.gchr_muki[leader] = static_cast<std::int8_t>((app.gchr_muki[leader] + 1) & 3);
    }
    if (app.top_chg_flg == kSwap && !only_hero_leads(app)) next_leader(app);
    if (height == 0) {
        app.top_chg_flg = 0;
        speed = 0;
        app.top_chg_wait = kCooldown;
    }
    return true;
}

bool isEnableChangeFrontCharacter(const GameLib& app) {
    return app.top_chg_flg == 0 && app.top_chg_x == -1 && app.top_chg_y == -1 && app.joy == 0 &&
           player_num_get(app) > 1;
}

bool ask_for_change(GameLib& app, bool walks, int tapped_x, int tapped_y) {
    constexpr int kSecondTap = 30, kOnceMore = 24;  // frames
    int& first_tap = app.leader_tapped_at;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const auto off = [](int touch, int at) { return static_cast<float>(touch - at - kCell / 2); };
    const bool on_leader =
        tapped_x != -1 && std::hypot(off(tapped_x, x), off(tapped_y, y)) < kTouchReach;
    if (walks || (tapped_x != -1 && !on_leader)) {
        app.top_chg_x = app.top_chg_y = -1;
    } else if (on_leader && player_num_get(app) > 1) {
        const bool second =
            app.top_chg_x == x && app.top_chg_y == y && app.sysTim - first_tap <= kSecondTap;
        first_tap = app.sysTim;
        app.top_chg_x = second ? -1 : x;
        app.top_chg_y = second ? -1 : y;
        if (second) hop_together(app);
        return true;
    }
    if (app.sysTim - first_tap > kSecondTap) app.top_chg_x = app.top_chg_y = -1;
    const bool asks =
        !walks && !app.menu_open_anime &&
        IsButtonDownSoftKey(app, soft_key::change_leader, isEnableChangeFrontCharacter(app));
    // After closing the menu, the player may press the same key once too often, or several times.
    // Ignore these presses.
    const bool in_haste = app.sysTim - app.left_menu_at < kOnceMore || app.read_rest > 0;
    if (asks && in_haste)
        app.left_menu_at = app.sysTim;
    else if (asks)
        hop_together(app);
    return false;
}

void fairy_narabi_reset(GameLib& app) {
    app.fairy_narabi.fill(-1);
    const int followers = std::min<int>(player_num_get(app) - 1, app.fairy_narabi.size());
    int place = leader_place(app);
    for (int i = 0; i < followers; ++i) {
        place = next_place(app, place);
        app.fairy_narabi[i] = static_cast<std::int16_t>(get(app, place::line_up[place]));
    }
}

void fairy_init(GameLib& app) {
    const int leader = app.plyIdx;
    const auto level = static_cast<std::int16_t>(GetGchrHeightLow(app, leader));
    app.fairy_x.fill(app.gchr_x[leader]);
    app.fairy_y.fill(app.gchr_y[leader]);
    app.fairy_h.fill(level);
    app.fairy_log_x.fill(app.gchr_x[leader]);
    app.fairy_log_y.fill(app.gchr_y[leader]);
    app.fairy_log_h.fill(level);
    app.fairy_vec_muki.fill(app.gchr_muki[leader]);
    fairy_narabi_reset(app);
}

namespace {

int distance_to(const GameLib& app, int num, int x, int y) {
    return std::abs(app.gchr_x[num] - x) + std::abs(app.gchr_y[num] - y);
}

/// Adds the party's position to its trail in each frame in which it walks. If stairs or a scene
/// have moved the party, a new trail begins. Returns false if the party isn't walking.
bool lengthen_trail(GameLib& app) {
    const auto x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const int step = distance_to(app, app.plyIdx, app.fairy_log_x[0], app.fairy_log_y[0]);
    if (step == 0) return false;
    if (step > kCell) {
        app.fairy_log_x.fill(x);
        app.fairy_log_y.fill(y);
    }
    age_trail(app);
    app.fairy_log_x[0] = x;
    app.fairy_log_y[0] = y;
    return step <= kCell;
}

void walk_to(GameLib& app, int num, int x, int y, int speed) {
    app.gchr_object_x[num] = static_cast<std::int16_t>(x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(y);
    app.gchr_spd[num] = static_cast<std::int16_t>(speed);
    app.gchr_flg2[num] |= flag2::no_collision;
    if (arrived(app, num)) return;
    face(app, num, GetMoveMuki(app, num, app.gchr_x[num], app.gchr_y[num], x, y, -1));
}

bool follows(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && app.gchr_move_type[num] == movement::follows;
}

/// Whether another character stands at a position, or another follower is on its way there.
/// Doorways count as taken, so that they stay free.
bool taken(const GameLib& app, int num, Dot at) {
    if (map_worp_chk(app, at.x, at.y) >= 0) return true;
    for (int other = 1; other < app.eveChrCnt; ++other) {
        const Dot goal = {app.gchr_object_x[other], app.gchr_object_y[other]};
        if (other != num && goal == at && follows(app, other)) return true;
    }
    const Dot middle = {at.x + kCell / 2, at.y + kCell / 2};
    return chr_hit_chk_sub(app, app.plyIdx, middle, {.ignored = num}) >= 0;
}

/// Whether a position is directly above or below the party, where one character would cover the
/// other's face.
bool in_its_column(const GameLib& app, Dot at) { return at.x == app.gchr_x[app.plyIdx]; }

/// Returns the nearest free cell for a companion of a party that stands still: beside the party,
/// else behind it or at its corners, but never a hole. The cell in front of the party is the last
/// choice, because a player who presses the key again after a scene would speak to the companion
/// there. If no cell is free, returns the party's own cell.
Dot beside_party(GameLib& app, int num) {
    const int party = app.plyIdx;
    const Dot here = {app.gchr_x[party], app.gchr_y[party]};
    Dot found = here;
    int nearest = std::numeric_limits<int>::max();
    const auto open = [&](Dot at, int facing) {
        const int land = map_hit_get(app, party, (at.x + kCell / 2) / kCell,
                                     (at.y + kCell / 2) / kCell, false, -1);
        return !is_hole(app, land) &&
               !blocked(app, mov_hit_chk(app, party, at.x, at.y, facing, Test::question));
    };
    constexpr int kLastChoice = 4 * kCell;  // longer than any path around the party
    const auto take = [&](Dot at, int facing) {
        const int off =
            distance_to(app, num, at.x, at.y) + (in_its_column(app, at) ? kLastChoice : 0);
        if (off >= nearest || taken(app, num, at) || !open(at, facing)) return;
        nearest = off;
        found = at;
    };
    const auto next = [&](int turn) {
        const Step way = step_towards((app.gchr_muki[party] + turn) & 3);
        return Dot{here.x + kCell * way.x, here.y + kCell * way.y};
    };
    for (const int turn : {2, 1, 3}) take(next(turn), (app.gchr_muki[party] + turn) & 3);
    if (found != here) return found;
    for (const int turn : {2, 1, 3, 0}) {
        const int facing = (app.gchr_muki[party] + turn) & 3;
        const Dot aside = next(turn), ahead = next(turn + 1);
        if (open(aside, facing))
            take({aside.x + ahead.x - here.x, aside.y + ahead.y - here.y}, facing);
    }
    if (found == here) take(next(0), app.gchr_muki[party] & 3);
    return found;
}

/// Whether a companion is so close that the party only has to turn in order to speak to it.
bool stands_beside(const GameLib& app, int num) {
    constexpr int kFar = 3 * kCell / 2, kNear = 2 * kCell / 3;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const int off = distance_to(app, num, x, y);
    return (x == app.gchr_x[num] || y == app.gchr_y[num]) && off >= kNear && off <= kFar;
}

/// Moves a companion along the party's trail, `behind` places behind the party. If the party stands
/// still and that place is too close to it, the companion goes to a free cell beside the party
/// instead. A companion that was left far behind, for example by stairs, appears there at once.
void walk_behind(GameLib& app, int num, std::size_t behind, bool stands) {
    constexpr int kLost = 4 * kCell, kClose = 3 * kCell / 2;
    Dot to = {app.fairy_log_x[behind], app.fairy_log_y[behind]};
    if (stands && distance_to(app, app.plyIdx, to.x, to.y) <= kClose) {
        const Dot at = {app.gchr_x[num], app.gchr_y[num]};
        const bool beside = stands_beside(app, num);
        if (beside && !in_its_column(app, at) && !taken(app, num, at)) return;
        // Update the party's height level now. A scene may have changed it, and the party would
        // only detect this at its next step.
        if (!scene_runs(app)) chr_height_set(app, app.plyIdx);
        to = beside_party(app, num);
        // Two companions that share a cell beside the party stay there if no other cell is free.
        if (beside && distance_to(app, app.plyIdx, to.x, to.y) == 0) return;
    }
    if (distance_to(app, num, to.x, to.y) > kLost) move_character(app, num, to.x, to.y);
    walk_to(app, num, to.x, to.y, 2 * step_length(app));
}

/// Moves a companion on a travelling floor, which is only one cell large, to the side that the
/// party leaves free.
void share_floor(GameLib& app, int num, int floor) {
    constexpr int kAside = kCell / 3;
    const int aside = app.gchr_x[app.plyIdx] < app.gchr_x[floor] ? kAside : -kAside;
    walk_to(app, num, app.gchr_x[floor] + aside, app.gchr_y[floor], 2 * step_length(app));
}

/// Moves a character slowly towards the party: it catches up with a party that waits, and falls
/// behind a party that hurries.
void drift(GameLib& app, int num) {
    constexpr int kNear = 45, kSpeed = 2;
    const int dx = app.gchr_x[app.plyIdx] - app.gchr_x[num];
    const int dy = app.gchr_y[app.plyIdx] - app.gchr_y[num];
    const bool near = std::abs(dx) + std::abs(dy) < kNear;
    walk_to(app, num, app.gchr_x[num] + (near ? 0 : dx), app.gchr_y[num] + (near ? 0 : dy), kSpeed);
}

}  // namespace

void run_companions(GameLib& app) {
    const bool stands = !lengthen_trail(app);
    const int ferry = ferry_under(app, app.plyIdx);
    std::size_t behind = 0;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || move_chr_chk(app, num)) continue;
        if (app.gchr_move_type[num] == movement::drifts) drift(app, num);
        if (!follows(app, num)) continue;
        behind = std::min(behind + app.sys->fairy_move_ofs, app.fairy_log_x.size() - 1);
        if (ferry >= 0)
            share_floor(app, num, ferry);
        else
            walk_behind(app, num, behind, stands);
    }
}

void fairy_end_ctrl(GameLib& app) {
    if (!get(app, place::followers_shown) && !app.fairy_end_flg) return;
    age_trail(app);
    bool gathered = true;
    for (std::size_t i = 0; i < app.fairy_narabi.size(); ++i) {
        const std::size_t at = (i + 1) * app.sys->fairy_move_ofs;
        if (app.fairy_narabi[i] < 0 || at >= app.fairy_log_x.size()) continue;
        app.fairy_x[i] = app.fairy_log_x[at];
        app.fairy_y[i] = app.fairy_log_y[at];
        app.fairy_h[i] = app.fairy_log_h[at];
        gathered = gathered && app.fairy_x[i] == app.fairy_log_x[0] &&
                   app.fairy_y[i] == app.fairy_log_y[0];
    }
    if (!gathered || !app.fairy_end_flg) return;
    app.fairy_end_flg = 0;
    set(app, place::followers_shown, 0);
}

}  // namespace seirinki
