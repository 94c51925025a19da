/*
 * Passes the command line and `SEIRINKI_ASSETS` to `run_program` and returns its result.
 */
#include "devtools/command_line.h"

int main(int argc, char** argv) { return seirinki::run_program(argc, argv, SEIRINKI_ASSETS); }
