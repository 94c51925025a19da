/*
 * Works out which elements characters can use, up to which rank, and which bonuses their passive
 * skills give. A character's own elements have no rank limit; accessories add others with a limit.
 * `usable_elements` joins both into one list, from which the lookup tables in `app` and the
 * passive bonuses are made. After a change of accessories, ranks or learned skills,
 * `AceEquSkillPassiveSet` has to run to bring the saved bonuses and the tables up to date.
 */
#include "party/elements.h"

#include <algorithm>
#include <bit>

#include "data/tables/items.h"
#include "party/equipped_gear.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// 99 never restricts anything: stored ranks end at 98, which is 99 when counted from 1.
constexpr int kMaxElementRank = 98, kNoRankLimit = 99;
constexpr int kAnyElement = 9;

/// Returns the highest rank at which an accessory lets its wearer use an element, or 0 if it
/// doesn't.
int ring_limit(int item, int element) {
    // Accessories have consecutive ids, so the difference is the table row. Other items fall
    // outside the table and give 0.
    const int ring = item - kFirstAccessory;
    if (ring < 0 || ring >= GDAT::ring_zoku_tbl.size()) return 0;
    const auto elements = GDAT::ring_zoku_tbl[ring];
    // The first matching entry decides, whether it names the element or stands for any element.
    // Its position also selects the limit.
    for (int i = 0; i < elements.size(); ++i)
        if (elements[i] == element || elements[i] == kAnyElement)
            return GDAT::ring_limit_tbl[ring][i];
    return 0;
}

/// Returns where the bonus from passive skills to a stat is stored. Returns an empty list for max
/// HP and max EP, because their bonuses are percentages.
SavedList passive_bonus_list(Stat stat) {
    switch (stat) {
        case Stat::strength:
            return saved::passive_strength;
        case Stat::vitality:
            return saved::passive_vitality;
        case Stat::mind:
            return saved::passive_mind;
        case Stat::magic_defence:
            return saved::passive_magic_defence;
        case Stat::agility:
            return saved::passive_agility;
        default:
            // An empty list has a count of 0, by which the functions below recognise percentage
            // bonuses.
            return {};
    }
}

}  // namespace

bool IsChrUseZokusei(const GameLib& app, CharacterId character, int element) {
    for (int i = 0; i < saved::own_elements.columns; ++i)
        if (get(app, saved::own_elements(character, i)) == element) return true;
    return false;
}

// Own elements are excluded, so an element never counts as both own and lent by an accessory.
bool IsChrUseZokuseiSub(const GameLib& app, CharacterId character, int element) {
    return !IsChrUseZokusei(app, character, element) &&
           ring_limit(GetCharaAce(app, character), element) > 0;
}

int GetChrRingLimit(const GameLib& app, CharacterId character, int element) {
    const int first = ring_limit(GetCharaAce(app, character), element);
    // The second accessory is only asked if the first gives nothing: limits of 20 and 50 result in
    // 20.
    return first > 0 ? first : ring_limit(GetCharaAce2(app, character), element);
}

int GetChrUseZokuseiLimit(const GameLib& app, CharacterId character, int element) {
    return IsChrUseZokusei(app, character, element) ? kNoRankLimit
                                                    : GetChrRingLimit(app, character, element);
}

PerElement<UsableElement> usable_elements(const GameLib& app, CharacterId character) {
    PerElement<UsableElement> uses;
    for (int i = 0; i < saved::own_elements.columns; ++i) {
        const int element = get(app, saved::own_elements(character, i));
        // A negative entry is an unused slot.
        if (element >= 0) uses.push_back({element, kNoRankLimit});
    }
    // Accessory elements follow the own ones in ascending order. The test of `uses.count` keeps
    // the list from growing beyond `kElements` entries.
    for (int element = 0; element < kElements && uses.count < kElements; ++element) {
        if (IsChrUseZokuseiSub(app, character, element))
            uses.push_back({element, GetChrRingLimit(app, character, element)});
    }
    return uses;
}

void SetChrUseZokuTbl(GameLib& app) {
    for (std::size_t c = 0; c < kCharacters; ++c) {
        const auto uses = usable_elements(app, static_cast<int>(c));
        // The new list may be shorter than the last one, so old entries are cleared first. Unused
        // places hold element -1 and limit 0.
        app.chrUseZokuTbl[c].fill(-1);
        app.chrUseZokuLimitTbl[c].fill(0);
        app.chrUseZokuNum[c] = uses.count;
        std::ranges::transform(uses, app.chrUseZokuTbl[c].begin(), &UsableElement::element);
        std::ranges::transform(uses, app.chrUseZokuLimitTbl[c].begin(), &UsableElement::max_rank);
    }
}

int GetCharaSkillLv(const GameLib& app, CharacterId character, int element) {
    // The limit also applies when reading, so a higher value in the save still counts as 98.
    return std::min(kMaxElementRank, get(app, saved::element_rank(element, character)));
}

void SetCharaSkillLv(GameLib& app, CharacterId character, int element, int rank) {
    set(app, saved::element_rank(element, character), std::min(kMaxElementRank, rank));
}

namespace {

/// Returns the best passive skill of an element that raises a stat and that the character can use,
/// or -1 if there is none.
int best_passive_skill(const GameLib& app, CharacterId character, const UsableElement& usable) {
    const int element = usable.element;
    // Characters' ranks count from 0, `learn_rank` counts from 1.
    const int rank = std::min(usable.max_rank, GetCharaSkillLv(app, character, element) + 1);
    // The skills of an element form one run of ids, and `end` is the id after the last. With a
    // stored rank of 29 and an accessory limit of 20, the rank to compare is min(20, 30) = 20.
    const int first = GetCharaSkillListStart(character, element);
    const int end = first + GetCharaSkillListLength(character, element);
    // Searching backwards makes the first usable skill the best one, so the loop can stop there.
    for (int skill = end - 1; skill >= first; --skill)  // the best skills are at the end
        if (IsPassiveStatusSkill(skill) && IsSkillMaster(app, character, skill) &&
            GDAT::skill_data_tbl[skill].learn_rank <= rank)
            return skill;
    return -1;
}

}  // namespace

PerElement<PassiveBonus> passive_bonuses(const GameLib& app, CharacterId character) {
    PerElement<PassiveBonus> bonuses;
    for (const UsableElement& usable : usable_elements(app, character)) {
        const int skill = best_passive_skill(app, character, usable);
        // An element without a usable passive skill adds no entry, so the list can be shorter than
        // that of the elements.
        if (skill < 0) continue;
        const SkillRow& row = GDAT::skill_data_tbl[skill];
        const int amount = row.param1, stat_number = row.param3;  // stats are numbered from 1
        // The table's stat 1 is the first value of `Stat`, which is 0.
        const Stat stat = static_cast<Stat>(stat_number - 1);
        // Bonuses in points are stored in the save. For the other stats, the bonus is a percentage.
        const bool is_percentage = passive_bonus_list(stat).count == 0;
        bonuses.push_back({stat, amount, is_percentage});
    }
    return bonuses;
}

void AceEquSkillPassiveSet(GameLib& app, CharacterId character) {
    // Clears every stored bonus first. Otherwise a bonus would remain after its element or skill
    // is no longer usable.
    for (int i = 0; i < kStats; ++i) {
        const SavedList saved_bonus = passive_bonus_list(static_cast<Stat>(i));
        if (saved_bonus.count > 0) set(app, saved_bonus[character], 0);
    }
    // Refreshes the tables of all characters, not just this one. The bonuses below don't read them
    // but are worked out from the save again.
    SetChrUseZokuTbl(app);
    for (const PassiveBonus& bonus : passive_bonuses(app, character))
        if (!bonus.is_percentage) set(app, passive_bonus_list(bonus.stat)[character], bonus.amount);
}

int GetZokuIdx(int elements) {
    // Drops bits that don't belong to an element. Of the rest, the lowest set bit decides: 12 has
    // bits 2 and 3 set and gives 2. The test for 0 is needed because `countr_zero` would return
    // the width of the type, which is no element.
    elements &= (1 << kElements) - 1;
    return elements == 0 ? -1 : std::countr_zero(static_cast<unsigned>(elements));
}

}  // namespace seirinki
