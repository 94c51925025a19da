#pragma once

#include <array>

#include "common/numbers.h"
#include "party/stats.h"

// Elements and who may use them. They are numbered 0 fire, 1 water, 2 earth, 3 wind, 4 light, 5
// dark; sets of them have one bit each. Skill ids run fire, water, wind, earth, light, dark: go
// through the tables, never through sums.

namespace seirinki {
struct GameLib;

inline constexpr int kElements = 6;

/// A short list of things, one for each element at most.
template <class T>
struct PerElement {
    std::array<T, kElements> items{};
    int count = 0;

    void push_back(const T& item) { items[count++] = item; }
    auto begin() const { return items.begin(); }
    auto end() const { return items.begin() + count; }
};

/// An element that a character can use, up to a rank.
struct ElementUse {
    int element;
    int limit;
};
PerElement<ElementUse> usable_elements(const GameLib& app, CharacterNo character);
/// Stores them for everybody in `chrUseZokuTbl` and its companions.
void SetChrUseZokuTbl(GameLib& app);

/// Whether the element is the character's by nature, or else comes from the ring in the first slot.
bool IsChrUseZokusei(const GameLib& app, CharacterNo character, int element);
bool IsChrUseZokuseiSub(const GameLib& app, CharacterNo character, int element);
/// Up to which rank: 99 by nature, else what the rings allow.
int GetChrUseZokuseiLimit(const GameLib& app, CharacterNo character, int element);
int GetChrRingLimit(const GameLib& app, CharacterNo character, int element);

/// Rank in an element, from 0 to 98.
int GetCharaSkillLv(const GameLib& app, CharacterNo character, int element);
void SetCharaSkillLv(GameLib& app, CharacterNo character, int element, int rank);

/// What the best passive skill of an element does. Those in percent count with the worn gear.
struct PassiveBonus {
    Stat stat;
    int amount;
    bool percent;
};
PerElement<PassiveBonus> passive_bonuses(const GameLib& app, CharacterNo character);
/// Stores the bonuses that aren't in percent, for `all_stat_add`.
void AceEquSkillPassiveSet(GameLib& app, CharacterNo character);

/// The lowest element of a set, -1 for an empty one; and the bit of an element counted from 1.
int GetZokuIdx(int elements);
constexpr int GetZokuBit(int number) { return 1 << (number - 1); }  ///< nobody calls it yet

}  // namespace seirinki
