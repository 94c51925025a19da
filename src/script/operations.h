#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

/// Whether the script continues in this frame after an operation, or pauses until the next frame.
enum class Flow { proceed, pause };

/// Reads the operands that follow an operation's code. Each call moves the program counter past one
/// operand.
struct Operands {
    GameLib& app;

    int next_value();      ///< a number, or the variable at a label
    int next_address();    ///< the position of a label, or -1
    int next_raw_value();  ///< a plain number, even if it looks like a label

    /// A variable of the script that the operation reads or writes.
    struct Variable {
        GameLib& app;
        int at;
        int value;
        void store(int number) const;
    };
    Variable next_variable();
};

struct Operation {
    std::uint8_t code;
    Flow (*run)(GameLib& app, Operands in);
};
/// Returns the operation with this code. Unknown codes get one that does nothing.
const Operation& find_operation(int code);

// Operations that affect the game outside the script (field_operations.cpp).
Flow write_flag(GameLib& app, Operands in);
Flow write_variable(GameLib& app, Operands in);
Flow leave_map(GameLib& app, Operands in);
Flow check_item(GameLib& app, Operands in);
Flow compute_event_number(GameLib& app, Operands in);
Flow open_box(GameLib& app, Operands in);
Flow run_transition(GameLib& app, Operands in);
Flow play_music(GameLib& app, Operands in);
Flow play_sound(GameLib& app, Operands in);
Flow build_table(GameLib& app, Operands in);

}  // namespace seirinki
