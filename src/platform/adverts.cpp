/*
 * Counts game events of several kinds and shows an advertisement when one kind reaches its number.
 * A request only marks an advertisement as due; the per-frame update clears the mark and calls the
 * device, so several requests within a frame lead to a single advertisement.
 */
#include "platform/adverts.h"

#include <array>
#include <utility>

#include "platform/device_state.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

void CreateGameAds(GameLib& app) {
    DeviceState* state = app.sys->device.get();
    if (state) state->has_adverts = state->device->has_adverts();
}

bool RequestShowGameAds(GameLib& app, TypeGameAds type) {
    DeviceState* state = app.sys->device.get();
    if (!state || !state->has_adverts) return false;
    constexpr std::array kEventsPerAdvert{1, 4, 8, 1};  // number of events per advertisement
    const auto kind = static_cast<int>(type);
    const int count = get(app, saved::advert_counts[kind]) + 1;
    // For battles, a stored 3 becomes 4 here, which is due, and 0 is saved; a stored 2 is saved as
    // 3.
    const bool due = count >= kEventsPerAdvert[static_cast<std::size_t>(kind)];
    // An event that isn't due must not cancel an advertisement that is still waiting.
    state->is_advert_due = state->is_advert_due || due;
    set(app, saved::advert_counts[kind], due ? 0 : count);
    store_system_record(app);
    return true;
}

void UpdateGameAds(GameLib& app, bool is_back_pressed) {
    DeviceState* state = app.sys->device.get();
    if (!state || !state->has_adverts) return;
    const bool is_due = std::exchange(state->is_advert_due, false);
    if (is_due) state->device->show_advert();
    if (is_back_pressed && IsShowingGameAds(app)) state->device->close_advert();
}

bool IsShowingGameAds(const GameLib& app) {
    const DeviceState* state = app.sys->device.get();
    return state && state->has_adverts && state->device->is_advert_visible();
}

}  // namespace seirinki
