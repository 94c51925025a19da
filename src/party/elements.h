#pragma once

#include <array>

#include "common/numbers.h"
#include "party/stats.h"

// Elements, and which characters can use them. Elements are numbered 0 fire, 1 water, 2 earth, 3
// wind, 4 light, 5 dark; a set of elements has one bit for each. The ids of skills have another
// order (fire, water, wind, earth, light, dark), so look skills up in the tables instead of
// computing their ids.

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

/// An element that a character can use, up to a rank.
struct ElementUse {
    int element;
    int limit;
};
PerElement<ElementUse> usable_elements(const GameLib& app, CharacterNo character);
/// Stores the usable elements of all characters in `chrUseZokuTbl`, their limits and their number
/// in the tables beside it.
void SetChrUseZokuTbl(GameLib& app);

/// Whether a character has an element by nature.
bool IsChrUseZokusei(const GameLib& app, CharacterNo character, int element);
/// Whether a character has an element only through the ring in the first slot, not by nature.
bool IsChrUseZokuseiSub(const GameLib& app, CharacterNo character, int element);
/// The rank up to which a character can use an element: 99 by nature, otherwise what the rings
/// allow.
int GetChrUseZokuseiLimit(const GameLib& app, CharacterNo character, int element);
/// The rank up to which a character's rings allow an element, 0 if none does.
int GetChrRingLimit(const GameLib& app, CharacterNo character, int element);

/// Rank in an element, from 0 to 98.
int GetCharaSkillLv(const GameLib& app, CharacterNo character, int element);
void SetCharaSkillLv(GameLib& app, CharacterNo character, int element, int rank);

/// What the best passive skill of an element adds to a stat. Bonuses in percent are added together
/// with those of worn gear.
struct PassiveBonus {
    Stat stat;
    int amount;
    bool percent;
};
PerElement<PassiveBonus> passive_bonuses(const GameLib& app, CharacterNo character);
/// Stores the character's bonuses that aren't in percent, for `all_stat_add`.
void AceEquSkillPassiveSet(GameLib& app, CharacterNo character);

/// The lowest element of a set, -1 for an empty one.
int GetZokuIdx(int elements);
/// The bit of an element whose number counts from 1.
constexpr int GetZokuBit(int number) { return 1 << (number - 1); }  ///< nobody calls it yet

}  // namespace seirinki
