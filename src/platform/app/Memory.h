#pragma once

// Call it first of all in a program's main(). The heap then lies on large pages and is kept: fresh memory,
// which tables and pictures need in quantity while the game starts, costs a tenth.
void prepareMemory();

// Hands the gaps of the heap back to the system. That ends the large pages, which would fill them again.
void returnFreeMemory();
