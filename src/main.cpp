#include "workshop/program.h"

int main(int argc, char** argv) { return seirinki::run_program(argc, argv, SEIRINKI_ASSETS); }
