/*
 * Joins the state structs of the included headers into one object by inheritance, so that code
 * reaches a field of any base directly: `app.scr_x` is the one in `MapLayers`. Name lookup
 * searches all the bases together, so a name declared in two of them is ambiguous when used
 * through `GameLib`; a new field needs a name that no other base has. The bases are constructed in
 * the order of the list, before `sys` is set. State that the engine keeps outside this object is
 * reached through `sys`, as in `app.sys->menus`.
 */
#pragma once

#include "state/battle.h"
#include "state/battle_lifetimes.h"
#include "state/battle_rewards.h"
#include "state/battle_rules.h"
#include "state/battlers.h"
#include "state/dialog.h"
#include "state/input.h"
#include "state/map.h"
#include "state/map_characters.h"
#include "state/map_movement.h"
#include "state/map_visit.h"
#include "state/menus.h"
#include "state/messages.h"
#include "state/party.h"
#include "state/phase.h"
#include "state/saves.h"
#include "state/screen.h"
#include "state/scripts.h"
#include "state/shops.h"

namespace seirinki {

struct gameSystem;

/// The complete state of the game. Every function that works on it takes it as the first argument,
/// `app`. It is large, so it is part of the engine object and is never copied.
struct GameLib : KeyCounters,
                 KeyMasks,
                 KeyTriggers,
                 Selection,
                 ScreenMetrics,
                 PatternTables,
                 ScreenTransition,
                 DialogLines,
                 QuitDialog,
                 SystemDialog,
                 MessageLog,
                 Portraits,
                 SystemRecord,
                 SaveWork,
                 SavedGame,
                 SaveAreas,
                 PhaseCounters,
                 PhaseState,
                 PlayClock,
                 WorkBuffer,
                 Logo,
                 Holdings,
                 MenuCursors,
                 ItemCursors,
                 MenuLists,
                 ScriptMoves,
                 ScriptInterpreter,
                 Crafting,
                 Timeline,
                 BattlerPositions,
                 BattlerStats,
                 BattlerAppearance,
                 BattleTargets,
                 Followers,
                 BattleSetUp,
                 BattleEffects,
                 BattlePhase,
                 BattleCounters,
                 BattleRounds,
                 BattleEvents,
                 CommandChoice,
                 SkillRules,
                 OneAction,
                 OneTurn,
                 OneBattle,
                 BattleChain,
                 FoundItems,
                 Rewards,
                 BattleResults,
                 MapLayers,
                 WarpPoints,
                 MapView,
                 MapObjects,
                 MapCells,
                 FieldCharacters,
                 FieldBodies,
                 FieldProps,
                 MovementScripts,
                 TapRoute,
                 FieldControl,
                 FieldState,
                 MapVisit {
    explicit GameLib(gameSystem& engine);
    ~GameLib();
    GameLib(const GameLib&) = delete;
    GameLib& operator=(const GameLib&) = delete;

    gameSystem* const sys;  ///< the engine object that contains this object
};

}  // namespace seirinki
