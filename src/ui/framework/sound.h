#pragma once

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Sounds of the interface.
namespace seirinki::XdGUI::Bridge::Sound {

void PlaySe(GameLib& app, ESound sound);
void PlaySe(GameLib& app, int seNo);  ///< by its number in the sound table

/// Suppresses the next sound. For when the focus returns or is set for the first time.
void SetSeSkip(GameLib& app);
void ClearSeSkip(GameLib& app);
/// Whether sounds are on at all.
bool ChkPlaySe(GameLib& app);          ///< nobody calls it yet
void SysSeSet(GameLib& app, bool on);  ///< nobody calls it yet
void SysSeStop(GameLib& app);          ///< nobody calls it yet

void PlayBgm(GameLib& app, int bgmNum);  ///< nobody calls it yet
void StopBgm(GameLib& app);              ///< nobody calls it yet

}  // namespace seirinki::XdGUI::Bridge::Sound
