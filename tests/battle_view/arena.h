#pragma once

#include "runtime/animator.h"
#include "runtime/image.h"
#include "support/screen.h"

/// Six members of the party and three enemies take their places in a game that has begun.
void stand_fighters(seirinki::GameLib& app);
/// Loads the ground that they stand on, digits and icons.
void dress_stage(seirinki::GameLib& app);

/// A battle as it is seen: six members of the party against three enemies.
struct Arena : Screen {
    static constexpr int kFirstEnemy = 6;

    Arena();

    /// The picture after so many frames of the battle.
    rt::Image play(int frames = 1);

    /// The motion that a battler is in.
    std::string motion(int battler) const;
};
