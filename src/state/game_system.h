#pragma once

#include <memory>

#include "state/engine_actors.h"
#include "state/engine_battle.h"
#include "state/engine_canvas.h"
#include "state/engine_clock.h"
#include "state/engine_drawing.h"
#include "state/engine_event_patterns.h"
#include "state/engine_events.h"
#include "state/engine_field.h"
#include "state/engine_host.h"
#include "state/engine_input.h"
#include "state/engine_map_view.h"
#include "state/engine_notices.h"
#include "state/engine_scripts.h"
#include "state/game_lib.h"
#include "state/shared_data.h"

namespace seirinki {

// Private state of individual parts of the code. Each part defines its own struct and creates it at
// start-up.
struct DrawWork;
struct RecordWork;
struct InputWork;
struct SoundWork;
struct DeviceWork;
struct DownloadWork;
struct EffectWork;
struct MenuWork;
struct ScreenWork;
struct HostWork;

/// The engine object, which owns the complete state of a running game. Several engine objects can
/// exist at the same time. Each is large, so allocate it on the heap.
struct gameSystem : EngineInput,
                    VirtualScreen,
                    Canvas,
                    EventPatterns,
                    Textures,
                    Layers,
                    Effects,
                    Notices,
                    Downloads,
                    HostFlags,
                    TextWork,
                    Sprites,
                    Crossings,
                    FieldWork,
                    MapShow,
                    ActorWork,
                    TouchRoute,
                    ScriptWork,
                    BattleWork,
                    EngineClock,
                    GameEvents {
    gameSystem();
    ~gameSystem();
    gameSystem(const gameSystem&) = delete;
    gameSystem& operator=(const gameSystem&) = delete;

    GameLib gameLibWork;
    SHARED_DATA shared_data;
    GameWork gameWork;
    Wk wk;
    GSYS gsys;
    NoticeBoard notices;

    std::shared_ptr<DrawWork> draw;
    std::shared_ptr<RecordWork> records;
    std::shared_ptr<InputWork> input;
    std::shared_ptr<SoundWork> sound;
    std::shared_ptr<DeviceWork> device;
    std::shared_ptr<DownloadWork> download;
    std::shared_ptr<EffectWork> effects;
    std::shared_ptr<MenuWork> menus;  ///< null if no menu is open

    std::shared_ptr<ScreenWork> screens;
    std::shared_ptr<HostWork> host;
};

}  // namespace seirinki
