#pragma once

#include "platform/Precompiled.h"

#include "platform/display/Container.h"
#include "platform/display/Tween.h"
