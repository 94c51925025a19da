#pragma once

#include "runtime/animator.h"
#include "runtime/image.h"
#include "support/screen.h"

/// Places six party members and three enemies on the battlefield. The game must have begun.
void place_battlers(seirinki::GameLib& app);
/// Loads the images of a battle: the ground, the digits and the icons.
void load_stage_images(seirinki::GameLib& app);

/// The view of a battle: six party members against three enemies.
struct RenderedBattle : RenderedGame {
    static constexpr int kFirstEnemy = 6;

    RenderedBattle();

    /// Runs this many frames of the battle and returns the last one.
    rt::Image run_frames(int frames = 1);

    /// Returns the name of the animation that a battler is playing.
    std::string animation_name(int battler) const;
};
