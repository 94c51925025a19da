#include "platform/adverts.h"

#include <array>
#include <utility>

#include "platform/device_state.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

void CreateGameAds(GameLib& app) {
    DeviceState* work = app.sys->device.get();
    if (work) work->has_adverts = work->device->has_adverts();
}

bool RequestShowGameAds(GameLib& app, TypeGameAds type) {
    DeviceState* work = app.sys->device.get();
    if (!work || !work->has_adverts) return false;
    constexpr std::array kEventsPerAdvert{1, 4, 8, 1};  // number of events per advertisement
    const auto kind = static_cast<int>(type);
    const int count = get(app, saved::advert_counts[kind]) + 1;
    const bool due = count >= kEventsPerAdvert[static_cast<std::size_t>(kind)];
    work->is_advert_due = work->is_advert_due || due;
    set(app, saved::advert_counts[kind], due ? 0 : count);
    store_system_record(app);
    return true;
}

void UpdateGameAds(GameLib& app, bool back) {
    DeviceState* work = app.sys->device.get();
    if (!work || !work->has_adverts) return;
    if (std::exchange(work->is_advert_due, false)) work->device->show_advert();
    if (back && IsShowingGameAds(app)) work->device->close_advert();
}

bool IsShowingGameAds(const GameLib& app) {
    const DeviceState* work = app.sys->device.get();
    return work && work->has_adverts && work->device->is_advert_visible();
}

}  // namespace seirinki
