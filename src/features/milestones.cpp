/*
 * Watches for record blows and turns them into offers to share a milestone for star stones.
 * `milestones_init` registers `note_great_blow`, which marks the milestones reached and raises the
 * `milestone_news` flag; the function of the same name lowers the flag and picks the milestone to
 * ask about. The answer goes to `share_milestone`, which pays, or to `decline_milestone`.
 */
#include "features/milestones.h"

#include <array>
#include <cstdint>

#include "common/deeds.h"
#include "features/purchase.h"
#include "platform/device_services.h"
#include "platform/purse.h"
#include "say/pastimes.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

struct Milestone {
    std::int64_t damage;
    const char* text;
    int stones;
};
// The index is also that of the saved states and paid marks, so the order must stay, and there
// must be a row for each saved state.
constexpr std::array<Milestone, 4> kMilestones{{{500'000, "５０００００", 5},
                                                {1'000'000, "１００００００", 10},
                                                {2'000'000, "２００００００", 15},
                                                {3'000'000, "３００００００", 20}}};
const Milestone& row(int milestone) { return kMilestones[milestone]; }

// These numbers are written to the save, so they must keep their meaning.
enum State : int { kNotReached, kReached, kShared };

void note_great_blow(GameLib& app, Deed deed, int) {
    // The damage comes from the save, so the record must be written there before the deed is
    // reported.
    const std::int64_t damage = get(app, place::most_damage_dealt);
    if (deed != Deed::dealt_most) return;
    for (int i = 0; i < place::damage_milestones.count; ++i) {
        // One blow can reach several: 1'200'000 marks the first two.
        if (damage < row(i).damage || get(app, place::milestones_paid[i])) continue;
        set(app, place::damage_milestones[i], kReached);
        set(app, place::milestone_news, 1);
    }
}

}  // namespace

void milestones_init() { count_deeds(note_great_blow); }

std::optional<int> milestone_news(GameLib& app) {
    // The flag is cleared before the option is checked, so a blow made while sharing is off
    // doesn't raise a question later.
    if (!get(app, place::milestone_news)) return std::nullopt;
    set(app, place::milestone_news, 0);
    if (!get(app, place::option_sharing)) return std::nullopt;
    for (int i = 0; i < place::damage_milestones.count; ++i) {
        const bool waits = get(app, place::damage_milestones[i]) == kReached;
        if (waits && !get(app, place::milestones_paid[i])) return i;
    }
    return std::nullopt;
}

std::string milestone_damage(int milestone) { return row(milestone).text; }

int milestone_stones(int milestone) { return row(milestone).stones; }

void share_milestone(GameLib& app, int milestone) {
    Purchase gift(app);
    set(app, place::damage_milestones[milestone], kShared);
    set(app, place::milestones_paid[milestone], 1);
    kakin_dat_add(app, row(milestone).stones, false);
    // Set after `keep` has failed, so that the flag isn't part of the purchase that failed.
    if (!gift.keep()) set(app, place::milestone_news, 1);
    share_text(app, say::shared_damage(milestone_damage(milestone)));
}

// The milestone stays unpaid, so the next record blow marks it again and the player is asked once
// more.
void decline_milestone(GameLib& app, int milestone) {
    set(app, place::damage_milestones[milestone], kNotReached);
}

}  // namespace seirinki
