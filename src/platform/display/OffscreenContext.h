#pragma once

// Makes an OpenGL ES 3 context without a window and makes it current on this thread, for the rest of the
// process. False when the machine offers none.
bool makeOffscreenContext();
