#include "ui/framework/sound.h"

#include <iterator>
#include <utility>

#include "platform/sound.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI::Bridge::Sound {

void PlaySe(GameLib& app, ESound sound) {
    constexpr int kNumbers[] = {27, 27, 26, 35, 15};  // by ESound
    const auto place = static_cast<std::size_t>(sound);
    PlaySe(app, place < std::size(kNumbers) ? kNumbers[place] : kNumbers[0]);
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
