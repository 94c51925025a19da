#pragma once

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Sounds of the interface.
namespace seirinki::XdGUI::Bridge::Sound {

void PlaySe(GameLib& app, ESound sound);
void PlaySe(GameLib& app, int seNo);  ///< plays a sound of the sound table

/// Suppresses the next sound. Used when the focus returns or is set for the first time.
void SetSeSkip(GameLib& app);
void ClearSeSkip(GameLib& app);
/// Whether sounds are switched on.
bool ChkPlaySe(GameLib& app);          ///< not called yet
void SysSeSet(GameLib& app, bool on);  ///< not called yet
void SysSeStop(GameLib& app);          ///< not called yet

void PlayBgm(GameLib& app, int bgmNum);  ///< not called yet
void StopBgm(GameLib& app);              ///< not called yet

}  // namespace seirinki::XdGUI::Bridge::Sound
