#pragma once

#include "platform/Precompiled.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
