#include "common/deeds.h"

#include <algorithm>
#include <vector>

namespace seirinki {
namespace {

using Step = void (*)(GameLib& app, Deed deed, int times);

std::vector<Step>& steps() {
    static std::vector<Step> all;
    return all;
}

}  // namespace

void did(GameLib& app, Deed deed, int times) {
    for (const Step step : steps()) step(app, deed, times);
}

void count_deeds(Step step) {
    if (std::ranges::find(steps(), step) == steps().end()) steps().push_back(step);
}

}  // namespace seirinki
