#pragma once
// What the engine's tests build on, compiled once.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cmake/common.h"
