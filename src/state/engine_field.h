#pragma once

// State of the map that is stored in the engine object, outside `GameLib`.

#include <array>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// Characters waiting to be drawn on the layers of the map.
struct Sprites {
    Array<ChrSpr, 200> memChrSpr{};
    int ChrSprCnt = 0;
};

/// The parts of the map where one path crosses above another, and the rails.
struct Crossings {
    bool m_IsMultiLevelCrossing = false, m_IsLockNuruMoveCheck = false, m_IsDrawMapMLC = false;
    bool m_IsOnStairs = false;
    Array<int16_t, 300, 300> map_data_MLC1{}, map_data_MLC2{};
    std::vector<MLCData> MLCDataTbl;
    /// The cell (x, y) of each treasure box on the map.
    std::vector<std::array<int, 2>> box_cells;
    std::vector<RailMoveData> RailMoveDataTbl;
    int m_HeiMultiLevelCrossing = 1;
};

/// Floating characters, queued moves of the player, and areas of the screen where taps are ignored.
struct FieldWork {
    int move_chr_chk_wait = 0, m_ViewIdx = 0, m_ViewMoveX = 0;
    int m_ViewMoveY = 0, m_ViewMoveCnt = 0;
    float m_ViewSpeed = 0;
    bool hitAirShipWorp2Char = false;
    bool statAirShipWorp2Char = false, nowTapMoveCancelArea = false;
    Array<int64_t, 8, 6> spc_key_buff{};
    Array<int, 5> tapCancelAreaX{}, tapCancelAreaY{}, tapCancelAreaW{}, tapCancelAreaH{};
    Array<PhaseGchrFloating, 229> m_PhaseGchrFloating{};
    Array<float, 229> m_TimeGchrFloating{};
    Array<int, 229> m_HeightGchrFloating{};
    Array<int, 64> itemNumTbxTbl{};
    /// Position of the record that created each character in the scripts of the map (`scr_data`).
    Array<int, 229> script_entry_offset{};
    static constexpr float AmpTimeGchrFloating = 1, AmpMaxHighGchrFloating = 20;
    static constexpr float AmpMinHighGchrFloating = 15;
    int m_FuruWaitCnt = 1;
    int cel_move_cnt = 0, fairy_move_ofs = 0;
    EMapInEveTyp m_MapInEveTyp{};
};

/// The grid on which the route to a tapped position is searched.
struct TouchRoute {
    int route_key_wait = 0;
    Array<int16_t, 602, 602> root_map{};
    /// The map and the vehicle for which the grid was made.
    int route_map_num = -1, map_ride_mode_old = -1;
};

}  // namespace seirinki
