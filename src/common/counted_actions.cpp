/*
 * Keeps one list of callbacks for the whole program and passes each reported action to them in the
 * order of registration.
 */
#include "common/counted_actions.h"

#include <algorithm>
#include <vector>

namespace seirinki {
namespace {

using ActionCallback = void (*)(GameLib& app, CountedAction action, int times);

std::vector<ActionCallback>& callbacks() {
    static std::vector<ActionCallback> all;
    return all;
}

}  // namespace

void count_action(GameLib& app, CountedAction action, int times) {
    // A callback must not register another one, because growing the vector would invalidate this
    // loop.
    for (const ActionCallback callback : callbacks()) callback(app, action, times);
}

void on_counted_action(ActionCallback callback) {
    if (std::ranges::find(callbacks(), callback) == callbacks().end())
        callbacks().push_back(callback);
}

}  // namespace seirinki
