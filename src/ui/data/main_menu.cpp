/*
 * Supplies the menu screens with party, mission, quest and item data, and starts the fade that
 * closes a menu. The queries take the game state as const and derive their answers from the save
 * and the tables on each call. The closing functions work through shared fields: a nonzero
 * `mnuFlg` means an open menu, a nonzero `back_fade_flg` a background behind it, and a fade-out
 * begins when a counter is set to `kFadeOutStart`.
 */
#include "ui/data/main_menu.h"

#include "activities/feature_unlocks.h"
#include "activities/mission_rewards.h"
#include "activities/missions.h"
#include "activities/quest_book.h"
#include "activities/sub_quests.h"
#include "data/tables/battle_items.h"
#include "data/texts/quests.h"
#include "party/names.h"
#include "party/roster.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::Bridge::Menu {
namespace {

/// Start value of the counters that fade a menu's background out (menu/menu_background.h).
constexpr int kFadeOutStart = -8;

}  // namespace

std::vector<int> GetListPartyMember(const GameLib& app, bool isBtl) {
    std::vector<int> members;
    for (int i = 0; i < player_num_get(app); ++i) {
        // A negative number marks a slot without a character. Such slots are skipped, so the list
        // can be shorter than `player_num_get` and its positions needn't match the slots.
        const int character = isBtl ? app.btl_chr_tairetu[i] : int{GetCharaID(app, i)};
        if (character >= 0) members.push_back(character);
    }
    return members;
}

std::vector<int> GetListPartyZoku(const GameLib& app) {
    std::vector<int> elements;
    for (const int character : GetListPartyMember(app)) {
        elements.push_back(get(app, saved::own_elements(character, 0)));
    }
    return elements;
}

bool IsNewNotice(const GameLib& app, Entry entry) {
    switch (entry) {
        case Entry::missions:
            return has_available_rewards(app);
        case Entry::roulette:
            return has_free_shop_offer(app);
        case Entry::quests:
            return SubQuestClearCheck(app);
    }
    return false;
}

int MissionNoneEndTab(const GameLib& app) {
    const int tabs = GetMissionTabMax(app);
    for (int mission = 0; mission < tabs * kMissionsPerTab; ++mission) {
        // The division turns the mission number back into its tab: with 10 missions per tab,
        // mission 23 would be on tab 2.
        if (!IsEndMission(app, mission)) return mission / kMissionsPerTab;
    }
    return tabs - 1;
}

std::array<std::string, 2> GetNowQuestText(const GameLib& app) {
    // The row for the time after the end of the story. It follows the rows of the 68 quests.
    constexpr int kAfterStoryRow = 68;
    int newest_quest = 0;
    // The loop doesn't stop at the first match, because the last begun row in the order of
    // `quest_narabi_tbl` counts, not the highest quest number. If no quest has begun, quest 0
    // remains.
    for (int row = 0; row <= kAfterStoryRow; ++row) {
        const int quest = QDAT::quest_narabi_tbl[row];
        const bool has_begun = get(app, saved::quest_states[quest]) != 0;
        if (has_begun) newest_quest = quest;
    }
    return {Quest::destination_text(app, newest_quest), Quest::goal_text(app, newest_quest)};
}

std::string GetCharWordText(const GameLib& app) {
    return get_pname_chg(app, QDAT::siorData[get(app, saved::guide_step)].line);
}

int GetItemUseType(int item) {
    const int effects = GDAT::btlItemDataTbl[item].effects;
    for (int tab = 0; tab < GDAT::btl_tab_item_type.size(); ++tab) {
        const bool included = effects & GDAT::btl_tab_item_type[tab];
        // The first tab that shares an effect bit with the item wins, unless the item also has a
        // bit that this tab excludes. For example, effects 0b101 match a tab with type 0b001, but
        // not if its remove type is 0b100. Items that match nowhere get tab 0.
        if (included && !(effects & GDAT::btl_tab_item_remove_type[tab])) return tab;
    }
    return 0;
}

void ClearFlg(GameLib& app) {
    if (app.back_fade_flg) {
        SetBackFadeOut(app);
    } else {
        app.mnuFlg = 0;
    }
    app.sys->shared_data.key_spr_not_draw = 0;
}

void SetBackFadeOut(GameLib& app) {
    constexpr int kFadingOut = -1;
    // `kFadingOut` is nonzero too, so a second call during the fade passes this test and restarts
    // the counter.
    if (!app.back_fade_flg) return;
    app.back_fade_flg = kFadingOut;
    app.menuFadeTime2 = kFadeOutStart;
}

bool is_menu_fading_in(const GameLib& app) {
    const bool over_title = app.title_jump || app.gamPha == kPhaseNewGame;
    // The sign of the counter gives the direction: it is positive during the fade-in, while the
    // fade-out starts at -8 and therefore doesn't count here.
    return (app.mnuFlg != 0 || over_title) && app.menuBackFadeTime > 0;
}

void close_menu_screens(GameLib& app) {
    const bool in_menu = app.mnuFlg != 0 || app.title_jump;
    // An event waits until the screen that it has opened is closed.
    const bool in_event = app.gamPha == kPhaseField &&
                          get(app, saved::feature_request_state) == feature_state::running;
    if (!in_menu && !in_event) return;
    // This case is tested before `in_menu` because it fades through another counter,
    // `menuFadeTime2`.
    if (app.mnuFlg == kScreenOverField) {
        SetBackFadeOut(app);
        app.sftKeyChg = 0;
    } else if (in_menu) {
        app.menuBackFadeTime = kFadeOutStart;
    }
    Sound::PlaySe(app, ESound::Cancel);
    SetFadeSpeed(app, Driver::FadeSpdEnd);
    XdGUIEnd(app, ETransition::FadeLayer);
}

}  // namespace seirinki::XdGUI::Bridge::Menu
