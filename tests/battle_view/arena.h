#pragma once

#include "runtime/animator.h"
#include "runtime/image.h"
#include "support/screen.h"

/// A battle as it is seen: six members of the party against three enemies.
struct Arena : Screen {
    static constexpr int kFirstEnemy = 6;

    explicit Arena(int background = 1);

    /// The picture after so many frames of the battle.
    rt::Image play(int frames = 1);

    /// The motion that a battler is in.
    std::string motion(int battler) const;
};
