#pragma once

#include "data/table.h"

namespace seirinki {

struct PanelMission {
    int goal;
    int limit;  ///< how often it can be cleared, 10000 = unlimited
    int item;
    int count;
};

struct PassLevel {
    int points;
    int item;
    int count;
    int premium_item;
    int premium_count;
};

/// A reward that all save slots share, and its byte in the system record.
struct SharedReward {
    int id;
    int byte;
};

namespace GDAT {

extern const List<PanelMission> panelMissionData;
extern const List<SharedReward> missionShareSaveReward;
extern const List<PassLevel> btlPassData;
extern const List<SharedReward> btlPassShareSaveReward;
extern const List<SharedReward> pbtlPassShareSaveReward;

}  // namespace GDAT
}  // namespace seirinki
