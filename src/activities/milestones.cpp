/*
 * Turns damage records into offers to share, which pay star stones. The callback for counted
 * actions marks each milestone that the record has passed and raises one pending flag.
 * `take_new_milestone` uses up that flag and picks a milestone, which the caller then passes to
 * `share_milestone` or `decline_milestone`. Milestones marked as paid are neither marked as
 * reached nor offered again.
 */
#include "activities/milestones.h"

#include <array>
#include <cstdint>

#include "activities/purchase.h"
#include "common/counted_actions.h"
#include "messages/activities.h"
#include "platform/device_services.h"
#include "platform/purse.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

struct Milestone {
    std::int64_t damage;
    const char* text;
    int stones;
};
// The row number is also the index into `saved::damage_milestones` and `saved::milestones_paid`,
// so reordering rows would change the meaning of existing saves.
constexpr std::array<Milestone, 4> kMilestones{{{500'000, "５０００００", 5},
                                                {1'000'000, "１００００００", 10},
                                                {2'000'000, "２００００００", 15},
                                                {3'000'000, "３００００００", 20}}};
const Milestone& milestone_data(int milestone) { return kMilestones[milestone]; }

enum State : int { kNotReached, kReached, kShared };

void update_milestones(GameLib& app, CountedAction action, int) {
    if (action != CountedAction::dealt_record_damage) return;
    const std::int64_t damage = get(app, saved::max_damage_dealt);
    for (int i = 0; i < saved::damage_milestones.count; ++i) {
        // One hit can pass several rows: a record of 1'200'000 marks milestones 0 and 1. A
        // declined milestone isn't paid, so the next record marks it again.
        if (damage < milestone_data(i).damage || get(app, saved::milestones_paid[i])) continue;
        set(app, saved::damage_milestones[i], kReached);
        set(app, saved::milestone_share_pending, 1);
    }
}

}  // namespace

void milestones_init() { on_counted_action(update_milestones); }

std::optional<int> take_new_milestone(GameLib& app) {
    if (!get(app, saved::milestone_share_pending)) return std::nullopt;
    set(app, saved::milestone_share_pending, 0);
    // The flag is already cleared here, so with sharing switched off the offer lapses until
    // another record raises the flag.
    if (!get(app, saved::option_sharing)) return std::nullopt;
    for (int i = 0; i < saved::damage_milestones.count; ++i) {
        const bool is_unshared = get(app, saved::damage_milestones[i]) == kReached;
        // The lowest unpaid milestone comes first. Others keep their state `kReached`.
        if (is_unshared && !get(app, saved::milestones_paid[i])) return i;
    }
    return std::nullopt;
}

std::string milestone_damage(int milestone) { return milestone_data(milestone).text; }

int milestone_reward(int milestone) { return milestone_data(milestone).stones; }

void share_milestone(GameLib& app, int milestone) {
    // Opened before the state, the paid mark and the star stones change, so that one commit covers
    // all three.
    Transaction transaction(app);
    set(app, saved::damage_milestones[milestone], kShared);
    set(app, saved::milestones_paid[milestone], 1);
    kakin_dat_add(app, milestone_data(milestone).stones, kStoreLater);
    if (!transaction.commit()) set(app, saved::milestone_share_pending, 1);  // offer it again
    share_text(app, message::shared_damage(milestone_damage(milestone)));
}

void decline_milestone(GameLib& app, int milestone) {
    set(app, saved::damage_milestones[milestone], kNotReached);
}

}  // namespace seirinki
