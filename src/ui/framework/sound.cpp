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
    auto& sound = screen_work(app).sound;
    if (std::exchange(sound.skip, false) || !sound.on) return;
    snd_req_sub(app, seNo, kChannelEffect);
}

void SetSeSkip(GameLib& app) { screen_work(app).sound.skip = true; }
void ClearSeSkip(GameLib& app) { screen_work(app).sound.skip = false; }
bool ChkPlaySe(GameLib& app) { return screen_work(app).sound.on; }
void SysSeSet(GameLib& app, bool on) { screen_work(app).sound.on = on; }
void SysSeStop(GameLib& app) { snd_stop(app, kChannelEffect); }

void PlayBgm(GameLib& app, int bgmNum) { bgm_req(app, bgmNum); }
void StopBgm(GameLib& app) { bgm_stop(app); }

}  // namespace seirinki::XdGUI::Bridge::Sound
