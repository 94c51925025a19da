#include "common/counted_actions.h"

#include <algorithm>
#include <vector>

namespace seirinki {
namespace {

using ActionCallback = void (*)(GameLib& app, CountedAction deed, int times);

std::vector<ActionCallback>& callbacks() {
    static std::vector<ActionCallback> all;
    return all;
}

}  // namespace

void count_action(GameLib& app, CountedAction deed, int times) {
    for (const ActionCallback step : callbacks()) step(app, deed, times);
}

void on_counted_action(ActionCallback step) {
    if (std::ranges::find(callbacks(), step) == callbacks().end()) callbacks().push_back(step);
}

}  // namespace seirinki
