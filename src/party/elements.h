#pragma once

#include <array>

#include "common/number_types.h"
#include "party/stats.h"

// Elements, and which characters can use them. Elements are numbered 0 fire, 1 water, 2 earth, 3
// wind, 4 light, 5 dark; a set of elements has one bit for each. The ids of skills have another
// order (fire, water, wind, earth, light, dark), so look up skill ids in the tables instead of
// computing them from element numbers.

namespace seirinki {
struct GameLib;

inline constexpr int kElements = 6;

/// A short list with at most one entry for each element.
template <class T>
struct PerElement {
    std::array<T, kElements> items{};
    int count = 0;

    void push_back(const T& item) { items[count++] = item; }
    auto begin() const { return items.begin(); }
    auto end() const { return items.begin() + count; }
};

/// An element that a character can use, and the highest rank of its skills that the character can
/// use.
struct UsableElement {
    int element;
    int max_rank;
};
PerElement<UsableElement> usable_elements(const GameLib& app, CharacterId character);
/// Stores the usable elements of all characters in `GameLib::chrUseZokuTbl`, their rank limits in
/// `chrUseZokuLimitTbl` and their number in `chrUseZokuNum`.
void SetChrUseZokuTbl(GameLib& app);

/// Whether a character has an element by nature.
bool IsChrUseZokusei(const GameLib& app, CharacterId character, int element);
/// Whether a character has an element only through the ring in the first slot, not by nature.
bool IsChrUseZokuseiSub(const GameLib& app, CharacterId character, int element);
/// Returns the highest rank at which a character can use an element: 99 for an element that the
/// character has by nature, otherwise the limit of the character's rings.
int GetChrUseZokuseiLimit(const GameLib& app, CharacterId character, int element);
/// Returns the highest rank at which a character's rings allow an element, or 0 if no ring does.
int GetChrRingLimit(const GameLib& app, CharacterId character, int element);

/// A character's rank in an element, from 0 to 98.
int GetCharaSkillLv(const GameLib& app, CharacterId character, int element);
void SetCharaSkillLv(GameLib& app, CharacterId character, int element, int rank);

/// The stat bonus of the best passive skill of an element. `all_stat_add` adds percentage bonuses
/// to those of worn gear.
struct PassiveBonus {
    Stat stat;
    int amount;
    bool is_percentage;
};
PerElement<PassiveBonus> passive_bonuses(const GameLib& app, CharacterId character);
/// Stores the character's passive bonuses that are in points, not in percent. `all_stat_add` reads
/// them.
void AceEquSkillPassiveSet(GameLib& app, CharacterId character);

/// Returns the lowest element number in a set, or -1 if the set is empty.
int GetZokuIdx(int elements);
/// Returns the bit of an element. Here elements are numbered from 1.
constexpr int GetZokuBit(int number) { return 1 << (number - 1); }

}  // namespace seirinki
