#pragma once
// What tests build on, compiled once.
#include "cmake/engine_tests.h"
#include "cmake/screens.h"
