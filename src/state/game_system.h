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
struct RenderState;
struct RecordStore;
struct SoundState;
struct DeviceState;
struct DownloadState;
struct EffectSystem;
struct MenuStack;
struct ScreenState;
struct HostState;

/// The engine object, which owns the complete state of a running game. Several engine objects can
/// exist at the same time. Each is large, so allocate it on the heap.
struct gameSystem : EngineInput,
                    VirtualScreen,
                    Canvas,
                    EventAnimations,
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
                    MapDisplay,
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
    NoticeQueue notices;

    std::shared_ptr<RenderState> draw;
    std::shared_ptr<RecordStore> records;
    std::shared_ptr<SoundState> sound;
    std::shared_ptr<DeviceState> device;
    std::shared_ptr<DownloadState> download;
    std::shared_ptr<EffectSystem> effects;
    std::shared_ptr<MenuStack> menus;  ///< null if no menu is open

    std::shared_ptr<ScreenState> screens;
    std::shared_ptr<HostState> host;
};

}  // namespace seirinki
