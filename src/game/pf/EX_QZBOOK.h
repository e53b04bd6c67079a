#pragma once

#include "game/pf/EX_QZ88.h"

// The channel of the book readers; it pays on the same web page.
class EX_QZBOOK final : public EX_QZ88 {
public:
    EX_QZBOOK();
};
