#include "activities/battle_pass.h"

#include <algorithm>

#include "activities/feature_unlocks.h"
#include "activities/purchase.h"
#include "activities/rewards.h"
#include "activities/sub_quests.h"
#include "common/counted_actions.h"
#include "common/notify.h"
#include "data/tables/missions.h"
#include "messages/quests.h"
#include "party/quest_lists.h"
#include "platform/purse.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr PassTier kPassTiers[] = {PassTier::free, PassTier::premium};

/// A copy of `saved::has_premium_pass` in each save. It restores the premium pass if the record
/// that all saves share is lost.
constexpr SavedValue kPremiumPassBackup = saved::save_byte(6520);

/// State of the first victory of the day. Its points are stored in the save. If the player doesn't
/// save after the victory, the points are lost, and the next victory of the day gives them again.
enum FirstVictory : int { kNotWon, kWon, kSaved };

void save_pass_state(GameLib& app, int) {
    set(app, kPremiumPassBackup, IsPremiumPassOn(app));
    if (get(app, saved::first_victory_state) == kWon) set(app, saved::first_victory_state, kSaved);
}

/// Forgets the first victory of the day if it wasn't saved. Called after a new game has started or a
/// save has been loaded.
void forget_unsaved_victory(GameLib& app) {
    if (get(app, saved::first_victory_state) == kWon) set(app, saved::first_victory_state, kNotWon);
}

/// Returns the location of the flag that records whether a reward has been taken.
SavedValue reward_taken_flag(int level, PassTier tier) {
    const auto& shared =
        tier == PassTier::free ? GDAT::btlPassShareSaveReward : GDAT::pbtlPassShareSaveReward;
    const auto found = std::ranges::find(shared, level, &SharedReward::id);
    if (found != shared.end()) return saved::sys_u16(found->byte);
    return (tier == PassTier::free ? saved::free_pass_rewards_taken
                                   : saved::premium_pass_rewards_taken)[level];
}

ItemCount pass_reward(int level, PassTier tier) {
    const PassLevel row = GDAT::btlPassData[level];
    if (tier == PassTier::free) return {row.item, row.count};
    return {row.premium_item, row.premium_count};
}

struct PassRewardId {
    int level;
    PassTier tier;
};

RewardResult take_pass_rewards(GameLib& app, const std::vector<PassRewardId>& requested_rewards) {
    constexpr int kRewardGearLevel = 20;  // level of the weapons and armour among the rewards
    Transaction transaction(app);
    std::vector<ItemCount> rewards;
    for (const auto& [level, tier] : requested_rewards) {
        const ItemCount reward = pass_reward(level, tier);
        if (!IsClearBtlPass(app, level, tier) || !has_room_for(app, reward)) continue;
        give_reward(app, reward, kRewardGearLevel);
        set(app, reward_taken_flag(level, tier), 1);
        rewards.push_back(reward);
    }
    if (rewards.empty()) return RewardResult::no_room;
    if (!transaction.commit()) return RewardResult::not_stored;
    set_obtained_items(app, rewards);
    return RewardResult::received;
}

}  // namespace

int GetNowBtlPassLv(const GameLib& app) {
    return std::min(get(app, saved::battle_pass_points) / kPassPointsPerLevel, kPassLevels);
}

int GetNowBtlPassExp(const GameLib& app) {
    if (GetNowBtlPassLv(app) == kPassLevels) return kPassPointsPerLevel;
    return get(app, saved::battle_pass_points) % kPassPointsPerLevel;
}

void BtlPassCounterAdd(GameLib& app, int points) {
    set(app, saved::battle_pass_points,
        std::min(get(app, saved::battle_pass_points) + points, kPassLevels * kPassPointsPerLevel));
}

void update_story_pass_points(GameLib& app) {
    int points = 0;
    for (int quest = 0; quest < kFirstSubQuest; ++quest)
        if (get(app, saved::quest_states[quest]) >= quest_state::cleared)
            points += pass_points::story_quest;
    set(app, saved::battle_pass_points, std::max(points, get(app, saved::battle_pass_points)));
}

/// Adds points for the first victory of the day. If the pass reaches a new level, tells the player
/// that the red knitting has grown, which is what the game calls the pass.
void add_daily_victory_points(GameLib& app) {
    if (get(app, saved::first_victory_state) != kNotWon) return;
    set(app, saved::first_victory_state, kWon);
    const int previous_level = GetNowBtlPassLv(app);
    BtlPassCounterAdd(app, pass_points::first_victory);
    if (GetNowBtlPassLv(app) > previous_level && is_feature_unlocked(app, MenuFeature::battle_pass))
        story_notify_req(app, "赤い編み物", message::knitting_grew);
}

void battle_pass_init(GameLib& app) {
    on_counted_action([](GameLib& game, CountedAction action, int) {
        if (action == CountedAction::completed_story_quest)
            BtlPassCounterAdd(game, pass_points::story_quest);
        if (action == CountedAction::won_battle) add_daily_victory_points(game);
    });
    app.sys->before_save.push_back(save_pass_state);
    app.sys->after_load.push_back([](GameLib& game, int) {
        if (get(game, kPremiumPassBackup)) set(game, saved::has_premium_pass, 1);
        forget_unsaved_victory(game);
    });
    app.sys->after_new_game.push_back(forget_unsaved_victory);
}

bool IsPremiumPassOn(const GameLib& app) { return get(app, saved::has_premium_pass) != 0; }

bool PremiumPassUnLock(GameLib& app) {
    Transaction transaction(app);
    kakin_dat_add(app, -kPremiumPassPrice, kStoreLater);
    set(app, saved::has_premium_pass, 1);
    return transaction.commit();
}

bool IsEndBtlPass(const GameLib& app, int level, PassTier tier) {
    return get(app, reward_taken_flag(level, tier)) != 0;
}

bool IsClearBtlPass(const GameLib& app, int level, PassTier tier) {
    if (tier == PassTier::premium && !IsPremiumPassOn(app)) return false;
    return get(app, saved::battle_pass_points) >= GDAT::btlPassData[level].points &&
           !IsEndBtlPass(app, level, tier);
}

bool IsBtlPassMissionCleared(const GameLib& app) {
    for (int level = 0; level < kPassLevels; ++level) {
        for (const PassTier tier : kPassTiers)
            if (IsClearBtlPass(app, level, tier)) return true;
    }
    return false;
}

RewardResult BtlPassHousyuuSet(GameLib& app, int level, PassTier tier) {
    return take_pass_rewards(app, {{level, tier}});
}

RewardResult BtlPassHousyuuSet(GameLib& app) {
    std::vector<PassRewardId> all;
    for (const PassTier tier : kPassTiers)
        for (int level = 0; level < kPassLevels; ++level) all.push_back({level, tier});
    return take_pass_rewards(app, all);
}

}  // namespace seirinki
