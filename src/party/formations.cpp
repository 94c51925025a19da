/*
 * Stores a grid cell for each character in each battle formation and keeps the party's own
 * positions in step with the active formation. The cells are part of the save data, while the
 * formation number of a running battle is held in `GameLib`. Edits go through `SetJinkeiChrPos`
 * and reach the party when `SetJinkeiBtlPos` copies the cells of the active formation to it. Saved
 * flags and fixed tables decide which formations are known and which hint is shown for the others.
 * The effect checks at the end depend on the same active formation.
 */
#include "party/formations.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "common/text.h"
#include "data/tables/formations.h"
#include "data/tables/menus.h"
#include "data/texts/battle.h"
#include "data/texts/skills.h"
#include "party/grid_move.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Formations 0 to 3 are known from the start, so `IsJinkeiMaster` doesn't look at their saved
// flags.
constexpr int kFormationCount = 21, kInitialFormations = 4, kColumns = kGridColumns;
constexpr int kStandardFormation = static_cast<int>(Formation::standard);
constexpr int kCellCount = kGridColumns * kGridRows;

/// The character who learns a formation by winning battles, and the number of battles that hints
/// give for it. `character` is -1 if the formation isn't learned that way.
struct LearningRule {
    int character = -1, battles = 0;
};
// Searches the goals character by character and returns the first match. If two characters had a
// goal for the same formation, the one with the lower id would count.
LearningRule learning_rule(int formation) {
    for (int character = 0; character < GDAT::jinkei_exp_tbl.size(); ++character)
        for (const FormationGoal& goal : GDAT::jinkei_exp_tbl[character])
            if (goal.formation == formation) return {character, goal.battles_shown};
    return {};
}

/// Whether the story has progressed far enough to show the second hint on how to learn a formation.
bool uses_later_hint(const GameLib& app, int formation) {
    const auto row = GDAT::jinkei_learning_str_index_chg_tbl[formation];
    if (row.size() != 3) return false;  // there is no second hint
    return has_passed(app, {.kind = row[0], .variable = row[1], .threshold = row[2]});
}

// The lambda captures this function's parameters by reference, so it can be called only until the
// function returns. It lets the move look up who stands in a cell of this formation.
GridMove formation_move(const GameLib& app, int formation, int to, int from) {
    return {to, from, [&](int cell) { return GetJinkeiPosChr(app, formation, cell); }};
}

}  // namespace

void JinkeiDataInit(GameLib& app) {
    // The standard formation arranges the current party, the others always all six characters.
    for (int slot = 0; slot < kColumns; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character < 0) continue;
        set(app, saved::battle_row[character], GDAT::jinkei_narabi_tbl[kStandardFormation][slot]);
        SetJinkeiChrPos(app, kStandardFormation, character, grid_cell(app, character));
    }
    // Here the table is indexed by character instead of party slot, and character c takes column
    // c. In row 2, character 4 gets cell 2 * 6 + 4 = 16.
    for (int formation = 1; formation < kFormationCount; ++formation)
        for (int c = 0; c < kCharacters; ++c)
            SetJinkeiChrPos(app, formation, c,
                            GDAT::jinkei_narabi_tbl[formation][c] * kColumns + c);
}

void init_standard_formation(GameLib& app) {
    if (player_num_get(app) < kCharacters) return;
    // If a character isn't in the front row, the player has arranged the formation.
    for (int c = 0; c < kCharacters; ++c)
        if (!is_front_row(GetJinkeiChrPos(app, kStandardFormation, c))) return;
    // The party is full at this point, so the slots cover all six characters, and each gets a cell
    // in the column of their slot.
    for (int slot = 0; slot < kColumns; ++slot)
        SetJinkeiChrPos(app, kStandardFormation, GetCharaID(app, slot),
                        GDAT::jinkei_narabi_tbl[kStandardFormation][slot] * kColumns + slot);
    SetJinkeiBtlPos(app, kStandardFormation);
}

bool IsJinkeiMaster(const GameLib& app, int formation) {
    return formation < kInitialFormations || get(app, saved::learned_formations[formation]) != 0;
}
void SetJinkeiMaster(GameLib& app, int formation) {
    set(app, saved::learned_formations[formation], 1);
}

int GetJinkeiState(const GameLib& app) {
    return app.battle_flg ? app.btl_jinkei_type : get(app, saved::formation);
}
// Stores only the number. To move the party as well, call `SetJinkeiBtlPos` afterwards; before
// this call it would ignore the formation as inactive.
void SetJinkeiState(GameLib& app, int formation, bool in_battle) {
    if (in_battle)
        app.btl_jinkei_type = static_cast<std::int16_t>(formation);
    else
        set(app, saved::formation, formation);
}

std::vector<int> GetHaveJinkeiList(const GameLib& app, bool all) {
    std::vector<int> list;
    for (const int formation : GDAT::jinkei_menu_narabi_tbl)
        if (all || IsJinkeiMaster(app, formation)) list.push_back(formation);
    return list;
}

std::string_view GetJinkeiName(int formation) { return ISTR::jinkei_name_tbl[formation]; }

std::vector<std::string> GetJinkeiDesc(const GameLib& app, int formation) {
    std::vector<std::string> lines;
    if (IsJinkeiMaster(app, formation)) {
        for (const std::string_view line : ISTR::jinkei_setumei_tbl[formation])
            if (!line.empty()) lines.push_back(get_pname_chg(app, line));
        return lines;
    }
    const std::string missing = std::to_string(GetJinkeiLearningBtlNum(app, formation));
    const FormationHint hint = GDAT::jinkei_learning_str_tbl[formation];
    for (const std::string_view line : uses_later_hint(app, formation) ? hint.later : hint.initial)
        if (!line.empty()) lines.push_back(get_pname_chg(app, Format(line, {missing})));
    return lines;
}

CharacterId GetJinkeiLearningChara(int formation) { return learning_rule(formation).character; }

int GetJinkeiLearningBtlNum(const GameLib& app, int formation) {
    const auto [character, battles] = learning_rule(formation);
    // A goal of 50 battles with 30 already counted gives 20.
    return character < 0 ? 0 : battles - get(app, saved::formation_battles[character]);
}

// Returns the first match, so two characters must never share a cell of a formation: the one with
// the higher id would not be found.
CharacterId GetJinkeiPosChr(const GameLib& app, int formation, FormationCell cell) {
    for (int c = 0; c < kCharacters; ++c)
        if (GetJinkeiChrPos(app, formation, c) == cell) return c;
    return -1;
}
FormationCell GetJinkeiChrPos(const GameLib& app, int formation, CharacterId character) {
    return get(app, saved::formation_cells(formation, character));
}
void SetJinkeiChrPos(GameLib& app, int formation, CharacterId character, FormationCell cell) {
    // Callers rely on a negative character being ignored, for example when a move displaces
    // nobody.
    if (character >= 0) set(app, saved::formation_cells(formation, character), cell);
}

std::array<int, 18> GetJinkeiAreaIconTbl(const GameLib& app, int formation) {
    constexpr int kOccupiedIcon = 229, kFreeIcon = 234;
    // The declared return type has 18 elements, so the function stops compiling if the grid size
    // changes without it.
    std::array<int, kCellCount> icons{};
    for (int cell = 0; cell < kCellCount; ++cell)
        icons[cell] = GetJinkeiPosChr(app, formation, cell) < 0 ? kFreeIcon : kOccupiedIcon;
    return icons;
}

void ChangeJinkeiNarabiPos(GameLib& app, int formation, int to, int from) {
    const GridMove move = formation_move(app, formation, to, from);
    // There is nobody in cell `from`, so there is nothing to move.
    if (move.mover < 0) return;
    SetJinkeiChrPos(app, formation, move.displaced_character, from);
    // The mover is written last, so they end up in cell `to` even if both fields of the move name
    // the same character.
    SetJinkeiChrPos(app, formation, move.mover, to);
    SetJinkeiBtlPos(app, formation);
}

bool IsJinkeiFowardChrNone(const GameLib& app, int formation, int from, int to) {
    // The parameters of this function are in the order `from`, `to`, but `formation_move` expects
    // `to` first.
    const GridMove move = formation_move(app, formation, to, from);
    // Tests the cells as they would be after the move, without saving anything.
    for (int c = 0; c < kCharacters; ++c)
        if (is_front_row(move.cell_after(c, GetJinkeiChrPos(app, formation, c)))) return false;
    return true;
}

void SetJinkeiBtlPos(GameLib& app, int formation) {
    if (formation != GetJinkeiState(app)) return;
    // Party membership is read from the party slots, so save it before clearing them.
    std::array<bool, kCharacters> in_party{};
    for (int c = 0; c < kCharacters; ++c) in_party[c] = IsChrInParty(app, c);
    for (int column = 0; column < kColumns; ++column) SetCharaID(app, column, -1);
    // The slots are empty now, so a character whom this loop doesn't find drops out of the party.
    // That is why each character needs a cell of their own.
    for (int cell = 0; cell < kCellCount; ++cell) {
        const int character = GetJinkeiPosChr(app, formation, cell);
        // A formation also has cells for characters who are absent at the moment; they must not
        // join the party here.
        if (character >= 0 && in_party[character]) SetNarabiPos(app, character, cell);
    }
}

bool JinkeiKoukaChk(const GameLib& app, BattlerIndex battler, Formation formation) {
    const int party_size = app.battle_flg ? app.player_max : tairetu_num_get(app);
    // In battle, indexes from `btl_ply_max` up are enemies. Outside battles the index doesn't
    // matter, and -1 never counts as an enemy.
    const bool is_enemy = app.battle_flg && battler >= app.btl_ply_max;
    return party_size >= kCharacters && !is_enemy && Formation{GetJinkeiState(app)} == formation;
}

int jinkei_kouka_up_chk(const GameLib& app, BattlerIndex battler, int rate) {
    // Outside battles, ignore the battlers' flags: they are left over from the last battle.
    const bool in_battle = app.battle_flg || app.battle_end_flg;
    const auto has_boost = [&](int i) {
        return in_battle && app.btl_chr_flg3[i] & battler_flag3::formation_bonus_up;
    };
    const bool checks_whole_party = battler < 0;
    const bool is_boosted = checks_whole_party
                                ? std::ranges::any_of(std::views::iota(0, kCharacters), has_boost)
                                : has_boost(battler);
    constexpr int kBoostPercent = 33;
    // The division rounds down: a rate of 50 becomes 50 + 16 = 66, and a rate of 3 stays 3.
    return is_boosted ? rate + rate * kBoostPercent / 100 : rate;
}

}  // namespace seirinki
