#pragma once
// What the rules of the game build on, compiled once.
#include "cmake/common.h"
#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/core/reactive.h"
#include "engine/core/task.h"
#include "engine/core/wait.h"
#include "engine/data/assets.h"
#include "engine/data/fields.h"
#include "engine/scene/templates.h"
