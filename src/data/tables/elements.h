#pragma once

#include "data/table.h"

namespace seirinki {

/// The element of a battler.
namespace element {
enum : int { none, fire, water, earth, wind, light, dark };
}
/// The elements of a skill, as bits, because it can have several.
namespace elements {
enum : int { fire = 1, water = 2, earth = 4, wind = 8, light = 0x10, dark = 0x20 };
}

/// Icon of a compound skill with exactly these elements.
struct ElementSetIcon {
    int elements;
    int icon;
};

/// The elements (as bits) that do more damage to a battler, and those that do less.
struct ElementRelation {
    int weak_to;
    int resists;
};

namespace GDAT {

extern const List<int> zokuIconTbl;  ///< icons of elements, indexed by element - 1
extern const List<ElementSetIcon> compMagicZokuIconTbl;
extern const Table<int> skillZokuIconTbl;  ///< icons of break skills, indexed by character
extern const List<int> emyZokuIconTbl;     ///< icons of enemies' elements, indexed by element
extern const List<ElementRelation> zokuJakutenTbl;  ///< weaknesses, indexed by element - 1

}  // namespace GDAT
}  // namespace seirinki
