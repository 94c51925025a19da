/*
 * Passes each reported deed to every registered function, in the order in which they were added.
 */
#include "common/deeds.h"

#include <algorithm>
#include <vector>

namespace seirinki {
namespace {

using DeedStep = void (*)(GameLib& app, Deed deed, int times);

std::vector<DeedStep>& steps() {
    // Created on first use, so functions can register during static initialization.
    static std::vector<DeedStep> all;
    return all;
}

}  // namespace

void did(GameLib& app, Deed deed, int times) {
    for (const DeedStep step : steps()) step(app, deed, times);
}

void count_deeds(DeedStep step) {
    if (std::ranges::find(steps(), step) == steps().end()) steps().push_back(step);
}

}  // namespace seirinki
