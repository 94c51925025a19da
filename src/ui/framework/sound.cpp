/*
 * Plays the interface's sounds and music. Both forms of `PlaySe` end in one place, where two flags
 * in the screen state decide whether the sound number reaches the effect channel.
 */
#include "ui/framework/sound.h"

#include <utility>

#include "data/engine/menus.h"
#include "platform/sound.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Bridge::Sound {

void PlaySe(GameLib& app, ESound sound) {
    PlaySe(app, SYSDAT::SoundConvertTable[static_cast<int>(sound)]);
}

void PlaySe(GameLib& app, int seNo) {
    auto& sound = screen_state(app).sound;
    // The flag is used up even while sounds are switched off. After one `SetSeSkip`, the first
    // request is silent and the second can play.
    const bool is_skipped = std::exchange(sound.skips_next, false);
    if (is_skipped || !sound.is_enabled) return;
    snd_req_sub(app, seNo, kChannelEffect);
}

void SetSeSkip(GameLib& app) { screen_state(app).sound.skips_next = true; }
void ClearSeSkip(GameLib& app) { screen_state(app).sound.skips_next = false; }
bool ChkPlaySe(GameLib& app) { return screen_state(app).sound.is_enabled; }
void SysSeSet(GameLib& app, bool on) { screen_state(app).sound.is_enabled = on; }
void SysSeStop(GameLib& app) { snd_stop(app, kChannelEffect); }

void PlayBgm(GameLib& app, int bgmNum) { bgm_req(app, bgmNum); }
void StopBgm(GameLib& app) { bgm_stop(app); }

}  // namespace seirinki::XdGUI::Bridge::Sound
