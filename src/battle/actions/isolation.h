#pragma once

namespace seirinki {
struct GameLib;

/// Takes a battler out of the fight for some turns; its HP are kept.
void BtlChrKakuriSet(GameLib& app, int idx);
/// Called when a battler's turn starts. Returns true if it is isolated and stays out of the fight
/// in this turn.
bool BtlChrKakuriChk(GameLib& app, int idx);
/// Called once per frame while a battler that has come back from isolation fades in.
void BtlChrKakuriEndCtrl(GameLib& app);
/// Brings all isolated party members back when the battle is over.
void bring_back_isolated(GameLib& app);

/// Whether a battler rampages in this turn. A severe rampage always does; for a plain one it is
/// drawn.
bool IsBtlStatBousouChk(GameLib& app, int idx);

/// Sets bits in the battler's `btl_chr_flg`, `btl_chr_flg2` or `btl_chr_flg3`, as an effect that
/// has hit (`attack_hit_flg`).
void BtlChrFlgSet(GameLib& app, int idx, int bits);   ///< nobody calls it yet
void BtlChrFlgSet2(GameLib& app, int idx, int bits);  ///< nobody calls it yet
void BtlChrFlgSet3(GameLib& app, int idx, int bits);  ///< nobody calls it yet
/// Removes all states that throw attacks back or block them. It is called before a new one is
/// given, because a battler has only one at a time.
void BtlReflectAndMukouFlgReset(GameLib& app, int idx);

/// Makes the device vibrate for a critical hit after `wait` frames. The second function counts
/// these frames.
void BtlCritiaclVibrationReq(GameLib& app, int wait);
void BtlCritiaclVibrationCtrl(GameLib& app);

}  // namespace seirinki
