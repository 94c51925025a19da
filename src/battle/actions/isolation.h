#pragma once

namespace seirinki {
struct GameLib;

/// Takes a battler out of the fight for some turns; its HP are kept.
void BtlChrKakuriSet(GameLib& app, int idx);
/// At the start of a turn: whether an isolated battler sits it out.
bool BtlChrKakuriChk(GameLib& app, int idx);
/// Once a frame while somebody who has come back is still hard to see.
void BtlChrKakuriEndCtrl(GameLib& app);
/// Nobody stays away when the battle is over.
void bring_back_isolated(GameLib& app);

/// Whether somebody rampages in this turn.
bool IsBtlStatBousouChk(GameLib& app, int idx);

/// Sets bits in the words of a battler, as an effect that has hit.
void BtlChrFlgSet(GameLib& app, int idx, int bits);   ///< nobody calls it yet
void BtlChrFlgSet2(GameLib& app, int idx, int bits);  ///< nobody calls it yet
void BtlChrFlgSet3(GameLib& app, int idx, int bits);  ///< nobody calls it yet
/// Takes away what throws back or blocks attacks. A battler has one such state at a time.
void BtlReflectAndMukouFlgReset(GameLib& app, int idx);

/// Lets the device vibrate for a critical hit, some frames later.
void BtlCritiaclVibrationReq(GameLib& app, int wait);
void BtlCritiaclVibrationCtrl(GameLib& app);

}  // namespace seirinki
