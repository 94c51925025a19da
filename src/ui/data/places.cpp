/*
 * Decides from the saved place and the progress of the story whether the party can warp, and picks
 * the text that tells the player why not.
 */
#include "ui/data/places.h"

#include "party/story.h"
#include "state/save_map.h"

namespace seirinki {

namespace XdGUI::Bridge::Menu {
namespace {

constexpr int kCastleTown = 10, kWestLaboratory = 12;  // destinations
constexpr int kTownGate = 29, kLaboratoryGate = 28;    // of the story

}  // namespace

Warp WarpUseLevel(const GameLib& app) {
    constexpr int kAirship = 43;
    // The lock is tested first, so it also wins aboard the airship.
    if (get(app, place::warp_locked)) return Warp::suspended;
    return get(app, place::place_name) == kAirship ? Warp::aboard_airship : Warp::allowed;
}

std::string_view GetMapWorpErrMsg(const GameLib& app) {
    switch (WarpUseLevel(app)) {
        case Warp::suspended:
            return "現在一時的に転移が出来ない状態です。";
        case Warp::aboard_airship:
            return "飛行艇内では転移ができません。";
        case Warp::allowed:
            break;
    }
    return "";
}

bool IsTeniLockMap(const GameLib& app, int mapID) {
    // Only these two destinations depend on the story; other numbers are never locked here.
    if (mapID == kCastleTown) return !StoryHensuChk(app, kTownGate);
    return mapID == kWestLaboratory && !StoryHensuChk(app, kLaboratoryGate);
}

std::string_view GetTeniLockMapMsg(const GameLib& app, int mapID) {
    // A destination that isn't locked gets a general refusal, not an empty text.
    if (!IsTeniLockMap(app, mapID)) return "現在は転移できません。";
    return mapID == kCastleTown ? "今はクロムの城下町に転移できません。"
                                : "今は西方研究所に転移できません。";
}

}  // namespace XdGUI::Bridge::Menu
}  // namespace seirinki
