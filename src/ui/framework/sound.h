#pragma once

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Sounds of the interface.
namespace seirinki::XdGUI::Bridge::Sound {

void PlaySe(GameLib& app, ESound sound);
void PlaySe(GameLib& app, int seNo);  ///< by its number in the sound table

/// The next sound is swallowed: the focus comes back, or is set for the first time.
void SetSeSkip(GameLib& app);
void ClearSeSkip(GameLib& app);
/// Whether sounds are on at all.
bool ChkPlaySe(GameLib& app);
void SysSeSet(GameLib& app, bool on);
void SysSeStop(GameLib& app);

void PlayBgm(GameLib& app, int bgmNum);
void StopBgm(GameLib& app);

}  // namespace seirinki::XdGUI::Bridge::Sound
