#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "data/engine/scripts.h"
#include "field/actors/bodies.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/move_slots.h"
#include "field/actors/script_links.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "script/text_commands.h"
#include "script/text_walk.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLikeEventPerson = 3, kOwnFacings = 0, kTheWayItGoes = 1;
constexpr int kFixedFacing = 0x10, kTurnForwards = 0x40000, kTurnBackwards = 0x80000;
constexpr int kUnit = 4096, kMostSteps = 25;
constexpr std::size_t kNoStep = kMostSteps + 1;

/// The codes of one step: "X10,Y4,W30".
class Codes {
  public:
    explicit Codes(std::string_view text) : text_(text) {}

    bool empty() const { return text_.empty(); }
    char peek() const { return text_.empty() ? '\0' : text_.front(); }
    char next() {
        const char letter = peek();
        if (!text_.empty()) text_.remove_prefix(1);
        return letter;
    }
    bool take(std::string_view word) {
        if (!text_.starts_with(word)) return false;
        text_.remove_prefix(word.size());
        return true;
    }
    /// Returns the text up to the next comma, and skips both.
    Argument value() {
        const std::size_t end = std::min(text_.find_first_of(",)"), text_.size());
        const Argument argument{text_.substr(0, end)};
        text_.remove_prefix(std::min(end + 1, text_.size()));
        return argument;
    }
    int number(int otherwise = 0) { return value().number(otherwise); }
    bool more() const { return !text_.empty() && text_.front() != ','; }
    /// Removes a list such as "(1,2,3)" from the text and returns it.
    Arguments list() {
        const std::size_t end = std::min(text_.find(')'), text_.size());
        const Arguments arguments(text_.substr(0, end));
        text_.remove_prefix(std::min(end + 1, text_.size()));
        take(",");
        return arguments;
    }

  private:
    std::string_view text_;
};

/// The path along which a command will move a character or the view. It is put together while the
/// command is parsed; the movement starts afterwards.
struct CommandWay {
    GameLib& app;
    int num;           ///< field character, or a view
    int story_number;  ///< the character's number in the script
    MoveStep start{};
    std::vector<MoveStep> steps{};
    int facings = kOwnFacings;
    bool shifts_others = false;  ///< the command only sets an offset for later commands
    bool jump_follows = false;
    int loops = 0;  ///< a `Loop`: whether the path repeats, and until when
    bool act = false, then_event = false, meanwhile = false;

    /// From these steps on, x and y are positions on the map. In earlier steps they are only
    /// distances.
    std::size_t first_placed_x = kNoStep, first_placed_y = kNoStep;

    bool is_view() const { return num >= kFirstView; }
    MoveStep& step() { return steps.back(); }
    void is_placed(bool across) {
        std::size_t& first = across ? first_placed_x : first_placed_y;
        first = std::min(first, steps.size() - 1);
    }
    void is_placed() {
        is_placed(true);
        is_placed(false);
    }
    void stand_at(Dot at) {
        is_placed();
        step().pos_x = at.x - app.wk_scr_ofs_x;
        step().pos_y = at.y - app.wk_scr_ofs_y;
    }
};

Dot place_of(const GameLib& app, int num) { return {app.gchr_x[num], app.gchr_y[num]}; }

/// Returns a value from the record of a party member: column 0 = character, 1 = x, 2 = y, 3 =
/// facing.
int recorded(const GameLib& app, int slot, int column) {
    const int row = slot < SYSDAT::HenChrIdxChgTbl.size() ? slot : 0;
    return get(app, place::save16(SYSDAT::HenChrIdxChgTbl[row][column]));
}
/// Returns the record of a character's position, or -1 if there is none.
int chk_record_chridx(const GameLib& app, int num) {
    for (int row = 0; row < SYSDAT::HenChrIdxChgTbl.size(); ++row) {
        if (recorded(app, row, 0) == num && (recorded(app, row, 1) || recorded(app, row, 2)))
            return row;
    }
    return -1;
}
void put_view_back(GameLib& app) {
    app.view_x = app.view_object_x = get(app, place::recorded_view_x);
    app.view_y = app.view_object_y = get(app, place::recorded_view_y);
}
int companion(const GameLib& app) {
    const int slot = get(app, place::party_work_order[0]);
    return std::clamp(recorded(app, slot == 99 ? 0 : slot, 0), 0, kFieldCharacters - 1);
}

void set_bits(int& set, int& clear, std::uint32_t bit, bool on) {
    (on ? set : clear) |= static_cast<int>(bit);
}
void set_step_flag(MoveStep& step, std::uint32_t bit, bool on) {
    set_bits(step.flg_set, step.flg_clr, bit, on);
}
void set_flag2(MoveStep& step, std::uint32_t bit, bool on) {
    set_bits(step.flg2_set, step.flg2_clr, bit, on);
}

// Codes for places.

/// Reads the X or Y of a step. The numbers 255 to 259 aren't cells, but refer to a character's
/// position.
void coordinate(CommandWay& way, Codes& codes, bool across) {
    enum { player = 255, companion_there, before_person, recorded_there, person_there };
    GameLib& app = way.app;
    const Argument written = codes.value();
    const int own = written.number();
    const auto part = [&](Dot at) { return across ? at.x : at.y; };
    int& to = across ? way.step().pos_x : way.step().pos_y;
    const int offset = across ? app.wk_scr_ofs_x : app.wk_scr_ofs_y;
    const int person = std::max<int>(0, app.eve_chr_num);
    way.is_placed(across);
    switch (own) {
        case player:
            to = part(place_of(app, app.plyIdx)) - offset;
            if (way.num == 0) to = on_grid(to, kCell);
            return;
        case companion_there:
            to = part(place_of(app, companion(app))) - offset;
            way.step().muki = app.gchr_muki[companion(app)];
            return;
        case before_person: {
            const int size = across ? app.gchr_atr_size_x[person] : app.gchr_atr_size_y[person];
            to = on_grid(part(place_of(app, person)), kCell) + size / 120 * kCell;
            const bool same = to == part(place_of(app, app.plyIdx));
            if (same)
                way.facings = way.facings == kOwnFacings ? 2 : way.facings + 1;
            else if (way.facings == kOwnFacings)
                way.facings = kTheWayItGoes;
            return;
        }
        case recorded_there: {
            const int row = chk_record_chridx(app, way.num);
            if (row < 0) return;  // no record: the character stays
            to = recorded(app, row, across ? 1 : 2);
            way.step().muki = recorded(app, row, 3);
            if (way.num == 0) put_view_back(way.app);
            return;
        }
        case person_there: {
            const int size = across ? app.gchr_atr_size_x[person] : app.gchr_atr_size_y[person];
            to = on_grid(part(place_of(app, person)) + size / 2, kCell);
            way.facings = kLikeEventPerson;
            return;
        }
        default:
            to = written.dots() + (own ? across ? app.map_move_ofs_x : app.map_move_ofs_y : 0);
    }
}

/// Goes a number of cells beyond an edge of the screen.
void beyond_edge(CommandWay& way, Codes& codes) {
    const GameLib& app = way.app;
    const char edge = codes.next();
    const int away = codes.value().dots();
    way.is_placed(edge == 'R' || edge == 'L');
    const int right = std::min(app.scr_x + app.scr_put_dot_size_x, app.scr_max_x);
    const int bottom = std::min(app.scr_y + app.scr_put_dot_size_y, app.scr_max_y);
    if (edge == 'R') way.step().pos_x = right + away;
    if (edge == 'L') way.step().pos_x = std::max(app.scr_x, app.scr_min_x) - away - kCell;
    if (edge == 'D') way.step().pos_y = bottom + away;
    if (edge == 'U') way.step().pos_y = std::max(app.scr_y, app.scr_min_y) - away - kCell;
}

/// Goes to the player or a companion, turns to that character and disappears.
void join(CommandWay& way, Codes& codes, int other) {
    way.jump_follows = true;
    if (codes.take("N")) return;
    const GameLib& app = way.app;
    const Dot to = place_of(app, other);
    way.stand_at(to);
    if (!way.is_view()) {
        const Dot from = place_of(app, way.num);
        way.step().muki = GetMoveMuki(app, way.num, from.x, from.y, to.x, to.y, -1);
    }
}

/// Returns the direction given by a letter ("R") or a pair of letters ("UR"), or -1 if there is
/// none.
int GetMukiChar2Vec(Codes& codes, char first) {
    struct Pair {
        char letters[3];
        int facing;
    };
    constexpr Pair pairs[] = {{"UR", 4}, {"RU", 4}, {"UL", 5}, {"LU", 5},
                              {"DL", 6}, {"LD", 6}, {"DR", 7}, {"RD", 7}};
    for (const auto& [letters, facing] : pairs) {
        if (letters[0] != first || letters[1] != codes.peek()) continue;
        codes.next();
        return facing;
    }
    const std::size_t straight = std::string_view("RULD").find(first);
    return straight == std::string_view::npos ? -1 : static_cast<int>(straight);
}

/// Walks in a direction if a distance follows; otherwise only turns in that direction.
void SetCommandMoveMuki(CommandWay& way, Codes& codes, char first) {
    int facing = GetMukiChar2Vec(codes, first);
    if (!way.is_view() && !IsChrVec8(way.app.gchr_image_num[way.num])) facing &= 3;
    const Step towards = step_towards(facing);
    MoveStep& step = way.step();
    if (codes.peek() == '+' || codes.peek() == '-') {
        step.flg2_clr |= codes.next() == '+' ? kTurnForwards : kTurnBackwards;
        facing += kFixedFacing;
    }
    if (codes.more()) {
        const int distance = codes.value().dots();
        step.pos_x += towards.x * distance;
        step.pos_y += towards.y * distance;
    } else {
        step.muki = facing;
        codes.take(",");
    }
}

/// Turns to another character.
void look_to(CommandWay& way, Codes& codes) {
    MoveStep& step = way.step();
    if (codes.take("+")) step.flg2_clr |= kTurnForwards;
    if (codes.take("-")) step.flg2_clr |= kTurnBackwards;
    if (codes.peek() >= '0' && codes.peek() <= '9') step.muki_wait = codes.next() - '0';
    codes.take("=");
    const int other = gchr_idx_chg(way.app, codes.number());
    if (way.is_view() || other < 0 || other >= kFieldCharacters) return;
    step.muki = kFixedFacing;
    step.looked_at = other;
}

/// Goes to the position of another character. If `behind` is set, stops one cell before that
/// position, measured in the direction that the player faces.
void go_to(CommandWay& way, Codes& codes, bool behind) {
    const GameLib& app = way.app;
    const int other = std::clamp(gchr_idx_chg(app, codes.number()), 0, kFieldCharacters - 1);
    way.is_placed();
    way.step().pos_x = app.gchr_x[other] + app.gchr_ofs_x[other];
    way.step().pos_y = app.gchr_y[other] + app.gchr_ofs_y[other];
    if (!behind) return;
    const Step ahead = step_towards(app.gchr_muki[app.plyIdx] & 3);
    way.step().pos_x -= ahead.x * kCell;
    way.step().pos_y -= ahead.y * kCell;
}

/// Walks a number of cells in the direction that the character faces.
void go_ahead(CommandWay& way, Codes& codes) {
    if (way.is_view()) return;
    const Step ahead = step_towards(way.app.gchr_muki[way.num] & 3);
    const int distance = codes.value().dots();
    way.step().pos_x += ahead.x * distance;
    way.step().pos_y += ahead.y * distance;
}

// Codes for looks and motions.

void picture_turn(MoveStep& step, Codes& codes) {
    const int mirrored = codes.take("M") ? 4 : 0;
    const std::size_t side = std::string_view("URDL").find(codes.next());
    if (side != std::string_view::npos) step.ang = mirrored + static_cast<int>(side);
    step.ang_cnt = codes.number();
}

void spin(MoveStep& step, int written) {
    if (written >= 10 && written < 30) {
        step.pyon_rot = written / 10;
        step.pyon_rot_cnt = std::max(0, written % 10 - 1);
    } else {
        step.pyon_rot = written >= 30 ? 1 + written % 2 : written;
    }
}

void shake_head(MoveStep& step, int times) {
    constexpr int kFrames = 7;  // duration of each look to the left or right
    step.furu_dat = 100 * std::max(times, 1) + kFrames;
}

void turn_endlessly(MoveStep& step, int written) {
    step.muki_cnt = written / 10;
    set_step_flag(step, flag::turns_backwards, written % 10 == 1);
    set_step_flag(step, flag::turns_forwards, written % 10 == 2);
}

void tint_step(MoveStep& step, Codes& codes) {
    const auto part = [&] { return static_cast<float>(codes.number()) / 255; };
    const float red = part(), green = part(), blue = part();
    step.color = {red, green, blue, 1};
    step.color_time = std::max(1, codes.number());
}

void resize(MoveStep& step, Codes& codes) {
    step.scaleW = static_cast<float>(codes.number(100)) / 100;
    step.scaleH = static_cast<float>(codes.number(100)) / 100;
    step.scale_time = std::max(1, codes.number());
}

/// Shows a balloon over the character's head. Parameters: the kind of balloon and its duration.
void balloon(MoveStep& step, Codes& codes) {
    constexpr int kUsual = 12;
    if (!codes.more()) return;
    step.alpha = codes.number();
    step.alpha_time = codes.more() ? codes.number() : kUsual;
    step.wait = -1;
}

// Codes that begin with a star.

void transition(MoveStep& step, const Arguments& a) {
    for (int i = 0; i < 5; ++i) step.efe_para[i] = a[i].number();
    const int speed = a[2].number(), colour = a[3].number(), kind = a[0].number();
    if (kind == 11 || kind == 12) {
        step.efe_para[5] = speed >> 8;
        step.efe_para[6] = colour >> 8;
    } else if (kind == 17) {
        step.efe_para[5] = colour >> 8;
        step.efe_para[6] = colour >> 16;
    }
}

void effect(CommandWay& way, const Arguments& a) {
    MoveStep& step = way.step();
    const bool beside = a[4].given();
    const auto at = [&](int i, Place stored) {
        if (a[i].number() == -1) return get(way.app, stored);
        return beside ? a[i].number() : a[i].dots();
    };
    step.pefe_req = a[0].number(-1);
    step.pefe_x = at(1, place::stored_x);
    step.pefe_y = at(2, place::stored_y);
    step.pefe_id = a[3].number();
    if (beside) step.pefe_chr = gchr_idx_chg(way.app, a[4].number());
}

void starred(CommandWay& way, Codes& codes) {
    MoveStep& step = way.step();
    const char letter = codes.next();
    if (letter == 'M') {
        const int written = codes.number();
        step.snd_para = {written / 100, written % 100};
        return;
    }
    const Arguments a = codes.list();
    if (letter == 'D') step.fset_para = {a[0].number(), 0};
    if (letter == 'U') step.fset_para = {a[0].number(), 1};
    if (letter == 'F') step.fset_para = {a[0].number(), a[1].number()};
    if (letter == 'H') step.hset_para = {a[0].number(), a[1].number()};
    if (letter == 'E') transition(step, a);
    if (letter == 'e') effect(way, a);
    if (letter == 'V') step.vibration = a[0].number();
}

/// Throws a picture: "(picture,NUMBER)" at a character, "(picture,X,Y)" to a cell, "(picture)" far
/// away.
void throws(CommandWay& way, Codes& codes) {
    const Arguments a = codes.list();
    way.step().thrown = a[0].number();
    if (a[2].given()) {
        way.step().thrown_x = a[1].dots();
        way.step().thrown_y = a[2].dots();
    } else if (a[1].given()) {
        way.step().thrown_at = gchr_idx_chg(way.app, a[1].number());
    }
}

/// The first match is used, so a code has to come before all shorter codes that it begins with.
struct MoveCode {
    std::string_view word;
    void (*run)(CommandWay& way, Codes& codes);
};
constexpr MoveCode kMoveCodes[] = {
    {"MCX=", [](CommandWay& w,
                Codes& c) { w.step().pos_x = place_of(w.app, gchr_idx_chg(w.app, c.number())).x; }},
    {"MCY=", [](CommandWay& w,
                Codes& c) { w.step().pos_y = place_of(w.app, gchr_idx_chg(w.app, c.number())).y; }},
    {"MCS=", [](CommandWay& w, Codes& c) { go_to(w, c, true); }},
    {"MC=", [](CommandWay& w, Codes& c) { go_to(w, c, false); }},
    {"MCM", look_to},
    {"MR", [](CommandWay& w, Codes& c) { set_flag2(w.step(), flag2::mirrored, c.number() == 1); }},
    {"X", [](CommandWay& w, Codes& c) { coordinate(w, c, true); }},
    {"Y", [](CommandWay& w, Codes& c) { coordinate(w, c, false); }},
    {"V", beyond_edge},
    {"PO",
     [](CommandWay& w, Codes&) {
         w.stand_at(place_of(w.app, w.app.plyIdx));
         w.step().muki = w.app.gchr_muki[w.app.plyIdx];
         w.step().jmp = 1;
     }},
    {"PC", [](CommandWay& w, Codes& c) { join(w, c, w.app.plyIdx); }},
    {"PD", [](CommandWay& w, Codes& c) { join(w, c, companion(w.app)); }},
    {"PR", [](CommandWay& w, Codes& c) { w.step().pru_cnt = c.number(); }},
    {"PTS", [](CommandWay& w, Codes& c) { w.step().ptn_spd = c.number(); }},
    {"PT", [](CommandWay& w, Codes& c) { w.step().ptn_num = c.number(); }},
    {"P",
     [](CommandWay& w, Codes& c) {
         const int hops = c.number();
         w.step().pyon_cnt = hops % 100;
         w.step().pyon_wait = hops / 100;
     }},
    {"pr",
     [](CommandWay& w, Codes& c) {
         const bool on = c.number() == 1;
         set_step_flag(w.step(), flag::shivers, on);
         if (on) w.step().pru_cnt = 1;
     }},
    {"p",
     [](CommandWay& w, Codes& c) {
         const int hops = c.number();
         set_step_flag(w.step(), flag::jumps, hops != 0);
         w.step().pyon_cnt = hops % 100;
         w.step().pyon_wait = hops / 100;
     }},
    {"F",
     [](CommandWay& w, Codes&) {
         w.stand_at({get(w.app, place::arrival_x), get(w.app, place::arrival_y)});
         w.step().muki = static_cast<std::int8_t>(get(w.app, place::arrival_facing));
         w.step().jmp = 1;
     }},
    {"J", [](CommandWay& w, Codes&) { w.step().jmp = 1; }},
    {"S",
     [](CommandWay& w, Codes& c) {
         const int speed = c.number();
         if (speed == 99 || speed == 999)
             w.step().jmp = 2;
         else
             w.step().spd = speed;
     }},
    {"W", [](CommandWay& w, Codes& c) { w.step().wait = c.number(); }},
    {"G", [](CommandWay& w, Codes& c) { picture_turn(w.step(), c); }},
    {"KO", [](CommandWay& w, Codes& c) { shake_head(w.step(), c.number()); }},
    {"K", [](CommandWay& w, Codes& c) { spin(w.step(), c.number()); }},
    {"k", [](CommandWay& w, Codes& c) { w.step().pyon_rot_frame = c.number(); }},
    {"BU", [](CommandWay& w, Codes& c) { w.step().kubifuri_cnt = std::max(c.number(), 1); }},
    {"B",
     [](CommandWay& w, Codes& c) {
         w.app.wk_scr_ofs_x = c.number() * kCell;
         w.shifts_others = true;
     }},
    {"b",
     [](CommandWay& w, Codes& c) {
         w.app.wk_scr_ofs_y = c.number() * kCell;
         w.shifts_others = true;
     }},
    {"c",
     [](CommandWay& w, Codes& c) {
         w.app.wk_scr_ofs_chr = c.number();
         w.shifts_others = true;
     }},
    {"O", [](CommandWay& w, Codes& c) { w.step().draw_ofx = c.number(); }},
    {"o", [](CommandWay& w, Codes& c) { w.step().draw_ofy = c.number(); }},
    {"r", [](CommandWay& w, Codes& c) { turn_endlessly(w.step(), c.number()); }},
    {"zs", [](CommandWay& w, Codes& c) { w.step().zspd = c.value().dots() * kUnit / kCell; }},
    {"za", [](CommandWay& w, Codes& c) { w.step().pos_z = c.value().dots() * kUnit / kCell; }},
    {"HIG", [](CommandWay& w, Codes& c) { w.step().height = c.number(); }},
    {"H",
     [](CommandWay& w, Codes& c) { set_step_flag(w.step(), flag::no_shadow, c.number() == 1); }},
    {"C", [](CommandWay& w, Codes& c) { set_step_flag(w.step(), flag::hidden, c.number() == 1); }},
    {"Q", [](CommandWay& w, Codes& c) { set_step_flag(w.step(), flag::frozen, c.number() == 1); }},
    {"TOP",
     [](CommandWay& w, Codes& c) { set_flag2(w.step(), flag2::upper_pass, c.number() == 1); }},
    {"T",
     [](CommandWay& w, Codes& c) { set_step_flag(w.step(), flag::blinking, c.number() == 1); }},
    {"fl", [](CommandWay& w, Codes& c) { set_flag2(w.step(), flag2::floats, c.number() != 0); }},
    {"fr",
     [](CommandWay& w, Codes& c) {
         const int looks = c.number();
         w.step().furu_dat = looks < 1 ? 11 : looks;
     }},
    {"f", [](CommandWay& w, Codes& c) { balloon(w.step(), c); }},
    {"AH", go_ahead},
    {"AL", [](CommandWay& w, Codes& c) { w.step().alpha = std::clamp(c.number(), 0, 100); }},
    {"AS", [](CommandWay& w, Codes& c) { w.step().alpha_time = std::max(0, c.number()); }},
    {"AAC", [](CommandWay& w, Codes& c) { w.step().blend_add_cnt = std::max(0, c.number()); }},
    {"AAS", [](CommandWay& w, Codes& c) { w.step().blend_add_time = std::max(0, c.number()); }},
    {"AAN", [](CommandWay& w, Codes& c) { w.step().blend_add = std::clamp(c.number(), 0, 100); }},
    {"E", [](CommandWay& w, Codes& c) { tint_step(w.step(), c); }},
    {"Z", [](CommandWay& w, Codes& c) { resize(w.step(), c); }},
    {"IW", [](CommandWay& w, Codes& c) { w.step().worn = c.number(); }},
    {"IS", [](CommandWay& w, Codes& c) { w.step().worn = 1000 + c.number(); }},
    {"IC", [](CommandWay& w, Codes& c) { w.step().carried = c.number(); }},
    {"IP", [](CommandWay& w, Codes& c) { w.step().pose = c.number(); }},
    {"IR", [](CommandWay& w,
              Codes& c) { w.step().thread = c.more() ? gchr_idx_chg(w.app, c.number()) + 1 : 0; }},
    {"IT(", throws},
    {"*", starred},
    {"D", [](CommandWay& w, Codes& c) { SetCommandMoveMuki(w, c, 'D'); }},
    {"L", [](CommandWay& w, Codes& c) { SetCommandMoveMuki(w, c, 'L'); }},
    {"R", [](CommandWay& w, Codes& c) { SetCommandMoveMuki(w, c, 'R'); }},
    {"U", [](CommandWay& w, Codes& c) { SetCommandMoveMuki(w, c, 'U'); }},
};

void read_step(CommandWay& way, std::string_view text) {
    Codes codes(text);
    while (!codes.empty()) {
        const auto* code = std::ranges::find_if(
            kMoveCodes, [&](const MoveCode& known) { return codes.take(known.word); });
        if (code == std::end(kMoveCodes))
            codes.next();
        else
            code->run(way, codes);
    }
    if (!way.is_view() && way.step().spd == 0) way.step().spd = kWalkSpeed;
}

/// Returns the start of the path: the position of the view or of the character.
MoveStep start_of(CommandWay& way) {
    GameLib& app = way.app;
    MoveStep start;
    if (way.is_view()) {
        const bool free = app.sys->scrViewX != 9999;
        Dot at = {app.scr_now_x, app.scr_now_y};
        if (way.num == kEventView)
            ClearViewMove(app);
        else if (free)
            at = {app.sys->scrViewX, app.sys->scrViewY};
        else
            at = {app.v2_scr_x[0], app.v2_scr_y[0]};
        app.view_x = app.view_object_x = start.pos_x = at.x;
        app.view_y = app.view_object_y = start.pos_y = at.y;
        if (app.next_sroll_init < 0) {  // a view that is still moving starts from its target
            start.pos_x = app.scr_now_x;
            start.pos_y = app.scr_now_y;
        }
        return start;
    }
    start.pos_x = app.gchr_x[way.num];
    start.pos_y = app.gchr_y[way.num];
    start.height = app.gchr_height[way.num][0];
    return start;
}

/// Returns a new step that begins where the last one ends.
MoveStep next_of(const MoveStep& before) {
    MoveStep step;
    step.pos_x = before.pos_x;
    step.pos_y = before.pos_y;
    step.spd = before.spd;
    step.height = before.height;
    return step;
}

/// Removes the text from "(" to the matching ")", and returns the text between them.
std::string_view take_parentheses(std::string_view& rest) {
    int depth = 0;
    for (std::size_t i = 0; i < rest.size(); ++i) {
        depth += rest[i] == '(' ? 1 : rest[i] == ')' ? -1 : 0;
        if (depth > 0) continue;
        const std::string_view inside = rest.substr(1, i - 1);
        rest.remove_prefix(i + 1);
        return inside;
    }
    return std::exchange(rest, {}).substr(1);
}

/// Reads a path such as "(…)+(…)+L00". The letters after the steps mean: A = everybody on the map
/// can move meanwhile; E = like A, and an event starts afterwards; L = the path repeats forever, or
/// with 01 until the party has caught the character; M = the scene continues meanwhile.
void read_way(CommandWay& way, std::string_view& rest) {
    way.start = start_of(way);
    way.steps.push_back(way.start);
    read_step(way, take_parentheses(rest));
    while (rest.size() > 1 && rest[0] == '+') {
        const char what = rest[1];
        if (std::string_view("AELM").find(what) != std::string_view::npos) {
            way.act |= what == 'A' || what == 'E';
            way.then_event |= what == 'E';
            if (what == 'L') way.loops = rest.substr(2, 2) == "01" ? kUntilCaught : kForEver;
            way.meanwhile |= what == 'M';
            rest.remove_prefix(std::min<std::size_t>(4, rest.size()));
        } else if (what == '(') {
            rest.remove_prefix(1);
            const std::string_view codes = take_parentheses(rest);
            if (std::ssize(way.steps) >= kMostSteps) continue;
            way.steps.push_back(next_of(way.step()));
            read_step(way, codes);
        } else {
            return;
        }
    }
    if (!way.jump_follows) return;
    way.steps.push_back(next_of(way.step()));
    way.step().pos_x = way.step().pos_y = 0;
    way.step().jmp = 1;
}

int facing_of(const CommandWay& way, const MoveStep& step) {
    constexpr int kAsItGoes = 127;
    if (way.facings == kOwnFacings) return step.muki;
    return way.facings == kLikeEventPerson ? way.app.gchr_muki[way.app.eve_chr_num] : kAsItGoes;
}

/// Moves a character by the difference between the current offset and the offset that applied when
/// the character was created. Scripts use such offsets for parts of a map that they describe as if
/// they were at another place (see script/triggers.h).
void rebase(GameLib& app, int num) {
    const int dx = app.map_move_ofs_x - app.gchr_make_base_x[num];
    const int dy = app.map_move_ofs_y - app.gchr_make_base_y[num];
    move_character(app, num, app.gchr_x[num] + dx, app.gchr_y[num] + dy);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
}

void send(const CommandWay& way, int num, int last) {
    GameLib& app = way.app;
    MoveSlot* slot = move_chr_make_idx_get(app, num + app.wk_scr_ofs_chr, last);
    if (!slot) return;
    if (way.then_event) app.move_aft_eve = num;
    app.move_act_flg |= way.act;
    slot->lop_flg = way.loops;
    slot->meanwhile = way.meanwhile;
    Dot shift{};
    if (!slot->steps.empty()) {  // continues at the end of the existing path
        shift.x = slot->steps.back().pos_x - way.start.pos_x;
        shift.y = slot->steps.back().pos_y - way.start.pos_y;
    } else {
        slot->wait_time = slot->pos_idx = 0;
    }
    if (way.is_view())
        set(app, place::view_held, 1);
    else
        slot->chr_spd_mem = app.gchr_spd[num];
    if (!way.is_view() && num != app.plyIdx) rebase(app, num);
    for (std::size_t i = 0; i < way.steps.size(); ++i) {
        if (std::ssize(slot->steps) >= kMostSteps) return;
        MoveStep step = way.steps[i];
        step.muki = facing_of(way, step);
        step.pos_x += app.wk_scr_ofs_x + (i < way.first_placed_x ? shift.x : 0);
        step.pos_y += app.wk_scr_ofs_y + (i < way.first_placed_y ? shift.y : 0);
        slot->steps.push_back(step);
    }
}

}  // namespace

void move_characters(TextWalk& walk) {
    GameLib& app = walk.app;
    std::string_view& rest = walk.rest;
    const std::size_t open = std::min(rest.find('('), rest.size());
    const Arguments who(rest.substr(0, open), ":");
    rest.remove_prefix(open);
    if (rest.empty()) return;
    if (rest.starts_with("(w")) {
        const Argument frames{take_parentheses(rest).substr(1)};
        if (!walk.draws()) app.scr_msg_wait_time = get(app, place::skip_text) ? 0 : frames.number();
        return;
    }
    constexpr int kLeadersToo = 256;
    const int number = who[0].number();
    CommandWay way{app, gchr_idx_chg(app, number), number};
    const bool known = way.num >= 0 && way.num <= kEventView && way.num != kFieldCharacters;
    if (!known || walk.draws()) {
        // Skip the command, because this pass only draws the text or because there is no such
        // character.
        take_parentheses(rest);
        while (rest.starts_with("+(")) rest.remove_prefix(1), take_parentheses(rest);
        while (rest.starts_with('+')) rest.remove_prefix(std::min<std::size_t>(4, rest.size()));
        return;
    }
    read_way(way, rest);
    if (way.shifts_others) return;
    send(way, way.num, who[1].number(-1));
    if (number == kLeadersToo) send(way, 0, -1);
}

}  // namespace seirinki
