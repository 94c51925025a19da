/*
 * Manages a fixed set of name slots in `gameSystem`, with a counter for the next free one and a
 * flag that postpones resetting that counter.
 */
#include "common/name_slots.h"

#include "state/game_system.h"

namespace seirinki {

void SMINC_SetName(GameLib& app, std::string_view name, int idx) {
    gameSystem& sys = *app.sys;
    constexpr int kNextFreeSlot = -1;
    const int slots = static_cast<int>(sys.m_SMINC_Name.size());
    // If all slots are taken, `idx` stays -1 and the name is dropped below.
    if (idx == kNextFreeSlot && sys.m_SMINC_Count < slots) {
        idx = sys.m_SMINC_Count;
        ++sys.m_SMINC_Count;
    }
    if (idx >= 0 && idx < slots) sys.m_SMINC_Name[idx] = name;
}

std::string_view SMINC_GetName(const GameLib& app, int idx) {
    const auto& names = app.sys->m_SMINC_Name;
    // A negative index becomes a huge unsigned number, so one comparison covers both ends.
    const auto slot = static_cast<std::size_t>(idx);
    return slot < names.size() ? std::string_view(names[slot]) : "";
}

void SMINC_Clear(GameLib& app) {
    for (std::string& name : app.sys->m_SMINC_Name) name.clear();
    SMINC_Reset(app);
}

void SMINC_Reset(GameLib& app) {
    app.sys->m_SMINC_Count = 0;
    app.sys->m_SMINC_IsReset = false;
}

void SMINC_CheckReset(GameLib& app) {
    if (app.sys->m_SMINC_IsReset) SMINC_Reset(app);
}

void SMINC_ActiveReset(GameLib& app) { app.sys->m_SMINC_IsReset = true; }

}  // namespace seirinki
