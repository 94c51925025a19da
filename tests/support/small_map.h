#pragma once

#include <string_view>
#include <vector>

#include "support/test_game.h"

/// A map drawn in text, with the party on it: `SmallMap map({"#####", "#@..#", "#####"});` `@` the
/// party, `#` wall, `.` ground, `%` a hole, `=` stairs, `^` `_` `<` `>` a hedge along the top,
/// bottom, left or right of the cell, `o` a person, `B` a block that can be pushed. Digits are
/// ground of that level; everything else has level 1.
class SmallMap {
  public:
    explicit SmallMap(const std::vector<std::string_view>& rows, int members = 1);

    /// Runs one frame of the field with these keys held.
    void run_frame(std::int64_t keys = 0);
    void run_frames(int count, std::int64_t keys = 0);
    /// Runs one frame in which a finger touches the map at this position, in pixels.
    void tap(int x, int y);

    /// Adds a door in one cell that leads to another cell.
    void add_warp(int mx, int my, int to_x, int to_y);

    /// Gives every character on the map an event of this kind, such as one that starts when the
    /// party talks to them.
    void give_everybody_event(int event_kind);

    int x() const { return app.gchr_x[0]; }
    int y() const { return app.gchr_y[0]; }

    TestGame game;
    seirinki::GameLib& app = game.app;

  private:
    void define_terrain();
    void fill_cell(int mx, int my, char symbol);
};
