#include "platform/adverts.h"

#include <array>
#include <utility>

#include "platform/device_work.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {

void CreateGameAds(GameLib& app) {
    DeviceWork* work = app.sys->device.get();
    if (work) work->adverts = work->device->has_adverts();
}

bool RequestShowGameAds(GameLib& app, TypeGameAds type) {
    DeviceWork* work = app.sys->device.get();
    if (!work || !work->adverts) return false;
    constexpr std::array kMoments{1, 4, 8, 1};  // number of events per advertisement
    const auto kind = static_cast<int>(type);
    const int count = get(app, place::advert_counts[kind]) + 1;
    const bool due = count >= kMoments[static_cast<std::size_t>(kind)];
    work->advert_due = work->advert_due || due;
    set(app, place::advert_counts[kind], due ? 0 : count);
    store_system_record(app);
    return true;
}

void UpdateGameAds(GameLib& app, bool back) {
    DeviceWork* work = app.sys->device.get();
    if (!work || !work->adverts) return;
    if (std::exchange(work->advert_due, false)) work->device->show_advert();
    if (back && IsShowingGameAds(app)) work->device->close_advert();
}

bool IsShowingGameAds(const GameLib& app) {
    const DeviceWork* work = app.sys->device.get();
    return work && work->adverts && work->device->advert_on_screen();
}

}  // namespace seirinki
