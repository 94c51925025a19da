#pragma once

#include <string>

#include "common/number_types.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// The largest party size with large panels. Larger parties get small panels.
inline constexpr int kMaxLargePanels = 4;

/// The values on a character's panel.
struct CharInfo {
    int ChrNo = 0;
    int Element = 0;  ///< the character's first own element
    std::string Name;
    int Level = 1, NextExp = 0;  ///< `NextExp`: experience still needed for the next level
    int HP = 0, MaxHP = 0, MP = 0, MaxMP = 0, SP = 0, MaxSP = 0;
    int Atk = 0, Def = 0, Str = 0, Vit = 0, Int = 0, MVit = 0, Spd = 0;
};

/// Returns a character's current values. During a battle, HP, EP and SP are the values shown on the
/// battle screens.
CharInfo GetCharInfo(const GameLib& app, int aChrNo);

/// Returns the values of the party member at a position in the party.
CharInfo GetPartyMemberInfo(const GameLib& app, int index);

/// Returns a character's own element, or the first one if there are several.
int GetCharaTopZokuIdx(const GameLib& app, CharacterId character);

/// Returns a character's name, or "名称未設定_" and the number if there is no such character.
std::string GetCharName(const GameLib& app, int charaID);

/// Fills the panel of a character, a `UiCockpit`, with these values.
template <class Cockpit>
void SetParam(Cockpit& uiCockpit, const CharInfo& charInfo) {
    constexpr bool kHasChangeEffect = false;
    uiCockpit.SetPointHP(charInfo.HP, charInfo.MaxHP, kHasChangeEffect);
    uiCockpit.SetPointMP(charInfo.MP, charInfo.MaxMP, kHasChangeEffect);
    uiCockpit.SetPointSP(charInfo.SP, charInfo.MaxSP, kHasChangeEffect);
    uiCockpit.CockAtkSet(charInfo.Atk);
    uiCockpit.CockDefSet(charInfo.Def);
    uiCockpit.CockStrSet(charInfo.Str);
    uiCockpit.CockVitSet(charInfo.Vit);
    uiCockpit.CockIntSet(charInfo.Int);
    uiCockpit.CockMVitSet(charInfo.MVit);
    uiCockpit.CockSpdSet(charInfo.Spd);
}

}  // namespace seirinki::XdGUI
