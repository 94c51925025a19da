#include "features/battle_pass.h"

#include <algorithm>

#include "common/deeds.h"
#include "common/notify.h"
#include "data/tables/missions.h"
#include "features/offers.h"
#include "features/purchase.h"
#include "features/rewards.h"
#include "features/sub_quests.h"
#include "party/quest_lists.h"
#include "platform/purse.h"
#include "say/quests.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr Track kTracks[] = {Track::free, Track::premium};

/// A copy of `place::premium_pass_on` in each save. It restores the premium pass if the record that
/// all saves share is lost.
constexpr Place kPremiumRemembered = place::save_byte(6520);

/// State of the first victory of the day. Its points are stored in the save. If the player doesn't
/// save after the victory, the points are lost, and the next victory of the day gives them again.
enum FirstVictory : int { kStillToCome, kWon, kSaved };

void remember_pass(GameLib& app, int) {
    set(app, kPremiumRemembered, IsPremiumPassOn(app));
    if (get(app, place::daily_mark) == kWon) set(app, place::daily_mark, kSaved);
}

/// Resets the state of the first victory of the day if the victory wasn't saved. Called after a new
/// game has started or a save has been loaded.
void forget_lost_victory(GameLib& app) {
    if (get(app, place::daily_mark) == kWon) set(app, place::daily_mark, kStillToCome);
}

/// Returns the location of the flag that records whether a reward has been taken.
Place taken_mark(int level, Track track) {
    const auto& shared =
        track == Track::free ? GDAT::btlPassShareSaveReward : GDAT::pbtlPassShareSaveReward;
    const auto found = std::ranges::find(shared, level, &SharedReward::number);
    if (found != shared.end()) return place::sys_u16(found->byte);
    return (track == Track::free ? place::pass_free_taken : place::pass_premium_taken)[level];
}

ItemCount reward_of(int level, Track track) {
    const PassLevel row = GDAT::btlPassData[level];
    if (track == Track::free) return {row.item, row.count};
    return {row.premium_item, row.premium_count};
}

struct Reward {
    int level;
    Track track;
};

Received take(GameLib& app, const std::vector<Reward>& asked) {
    constexpr int kStrength = 20;  // level of the weapons and armour among the rewards
    Purchase together(app);
    std::vector<ItemCount> rewards;
    for (const auto& [level, track] : asked) {
        const ItemCount reward = reward_of(level, track);
        if (!IsClearBtlPass(app, level, track) || !has_room(app, reward)) continue;
        give(app, reward, kStrength);
        set(app, taken_mark(level, track), 1);
        rewards.push_back(reward);
    }
    if (rewards.empty()) return Received::no_room;
    if (!together.keep()) return Received::not_stored;
    list_obtained(app, rewards);
    return Received::taken;
}

}  // namespace

int GetNowBtlPassLv(const GameLib& app) {
    return std::min(get(app, place::pass_points) / kPassPointsPerLevel, kPassLevels);
}

int GetNowBtlPassExp(const GameLib& app) {
    if (GetNowBtlPassLv(app) == kPassLevels) return kPassPointsPerLevel;
    return get(app, place::pass_points) % kPassPointsPerLevel;
}

void BtlPassCounterAdd(GameLib& app, int points) {
    set(app, place::pass_points,
        std::min(get(app, place::pass_points) + points, kPassLevels * kPassPointsPerLevel));
}

void advance_pass(GameLib& app, PassStep step) { BtlPassCounterAdd(app, static_cast<int>(step)); }

void count_story_for_pass(GameLib& app) {
    int points = 0;
    for (int quest = 0; quest < kFirstSubQuest; ++quest)
        if (get(app, place::quest_states[quest]) >= quest_state::cleared)
            points += static_cast<int>(PassStep::story_quest);
    set(app, place::pass_points, std::max(points, get(app, place::pass_points)));
}

void count_victory_for_pass(GameLib& app) {
    if (get(app, place::daily_mark)) return;
    set(app, place::daily_mark, kWon);
    const int before = GetNowBtlPassLv(app);
    advance_pass(app, PassStep::first_victory);
    if (GetNowBtlPassLv(app) > before && is_shown(app, Offer::knitting))
        story_notify_req(app, "赤い編み物", say::knitting_grew);
}

void pass_init(GameLib& app) {
    count_deeds([](GameLib& game, Deed deed, int) {
        if (deed == Deed::did_story_quest) advance_pass(game, PassStep::story_quest);
        if (deed == Deed::won_battle) count_victory_for_pass(game);
    });
    app.sys->before_save.push_back(remember_pass);
    app.sys->after_load.push_back([](GameLib& game, int) {
        if (get(game, kPremiumRemembered)) set(game, place::premium_pass_on, 1);
        forget_lost_victory(game);
    });
    app.sys->game_begun.push_back(forget_lost_victory);
}

bool IsPremiumPassOn(const GameLib& app) { return get(app, place::premium_pass_on) != 0; }

bool PremiumPassUnLock(GameLib& app) {
    Purchase purchase(app);
    kakin_dat_add(app, -kPremiumPassPrice, false);
    set(app, place::premium_pass_on, 1);
    return purchase.keep();
}

bool IsEndBtlPass(const GameLib& app, int level, Track track) {
    return get(app, taken_mark(level, track)) != 0;
}

bool IsClearBtlPass(const GameLib& app, int level, Track track) {
    if (track == Track::premium && !IsPremiumPassOn(app)) return false;
    return get(app, place::pass_points) >= GDAT::btlPassData[level].points &&
           !IsEndBtlPass(app, level, track);
}

bool IsBtlPassMissionCleared(const GameLib& app) {
    for (int level = 0; level < kPassLevels; ++level) {
        for (const Track track : kTracks)
            if (IsClearBtlPass(app, level, track)) return true;
    }
    return false;
}

Received BtlPassHousyuuSet(GameLib& app, int level, Track track) {
    return take(app, {{level, track}});
}

Received BtlPassHousyuuSet(GameLib& app) {
    std::vector<Reward> all;
    for (const Track track : kTracks)
        for (int level = 0; level < kPassLevels; ++level) all.push_back({level, track});
    return take(app, all);
}

}  // namespace seirinki
