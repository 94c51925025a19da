#pragma once

namespace seirinki {
struct GameLib;

/// Removes a battler from the fight for a few turns. Its HP are kept.
void BtlChrKakuriSet(GameLib& app, int idx);
/// Returns true if the battler is isolated and skips this turn. Call at the start of a battler's
/// turn.
bool BtlChrKakuriChk(GameLib& app, int idx);
/// Counts down the fade-in of a battler that has returned from isolation. Call once per frame.
void BtlChrKakuriEndCtrl(GameLib& app);
/// Brings back all isolated party members after the battle.
void bring_back_isolated_members(GameLib& app);

/// Whether a battler rampages this turn. Always true for a severe rampage; a normal one has a
/// chance of 50 %.
bool IsBtlStatBousouChk(GameLib& app, int idx);

/// Sets bits in the battler's `btl_chr_flg`, `btl_chr_flg2` or `btl_chr_flg3`, and sets
/// `attack_hit_flg` to report a hit.
void BtlChrFlgSet(GameLib& app, int idx, int bits);   ///< not called yet
void BtlChrFlgSet2(GameLib& app, int idx, int bits);  ///< not called yet
void BtlChrFlgSet3(GameLib& app, int idx, int bits);  ///< not called yet
/// Removes all states that reflect or block attacks. Call before giving a battler such a state,
/// because it can only have one at a time.
void BtlReflectAndMukouFlgReset(GameLib& app, int idx);

/// `BtlCritiaclVibrationReq` makes the device vibrate for a critical hit after `wait` frames.
/// `BtlCritiaclVibrationCtrl` counts down these frames; call it once per frame.
void BtlCritiaclVibrationReq(GameLib& app, int wait);
void BtlCritiaclVibrationCtrl(GameLib& app);

}  // namespace seirinki
