#pragma once

#include <string>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI {

/// More of a party have small panels.
inline constexpr int kLargePanels = 4;

/// What the panels of a character show.
struct CharInfo {
    int ChrNo = 0;
    int Element = 0;  ///< the first of its own
    std::string Name;
    int Level = 1, NextExp = 0;  ///< `NextExp` is what the next level still needs
    int HP = 0, MaxHP = 0, MP = 0, MaxMP = 0, SP = 0, MaxSP = 0;
    int Atk = 0, Def = 0, Str = 0, Vit = 0, Int = 0, MVit = 0, Spd = 0;
};

/// As somebody stands now; in a battle with the points that its screens show.
CharInfo GetCharInfo(const GameLib& app, int aChrNo);

/// Whoever stands in a place of the party.
CharInfo GetPartyMemberInfo(const GameLib& app, int index);

/// The element of a character's own; the first when there are more.
int GetCharaTopZokuIdx(const GameLib& app, CharacterNo character);

/// The party's name of a character; others are "名称未設定_" and the number.
std::string GetCharName(const GameLib& app, int charaID);

/// Fills the cockpit of a character, a `UiCockpit`.
template <class Cockpit>
void SetParam(Cockpit& uiCockpit, const CharInfo& charInfo) {
    uiCockpit.SetPointHP(charInfo.HP, charInfo.MaxHP, false);
    uiCockpit.SetPointMP(charInfo.MP, charInfo.MaxMP, false);
    uiCockpit.SetPointSP(charInfo.SP, charInfo.MaxSP, false);
    uiCockpit.CockAtkSet(charInfo.Atk);
    uiCockpit.CockDefSet(charInfo.Def);
    uiCockpit.CockStrSet(charInfo.Str);
    uiCockpit.CockVitSet(charInfo.Vit);
    uiCockpit.CockIntSet(charInfo.Int);
    uiCockpit.CockMVitSet(charInfo.MVit);
    uiCockpit.CockSpdSet(charInfo.Spd);
}

}  // namespace seirinki::XdGUI
