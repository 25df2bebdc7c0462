// The precompiled header of the client, the server and the tests: headers that nearly every file needs and that seldom
// change. It halves the build time. Changing one of these headers rebuilds everything.
#pragma once

#include "engine/Common.h"
#include "engine/device/Log.h"
#include "engine/object/Object.h"
#include "engine/observe/Observable.h"
#include "engine/reflect/Json.h"
#include "game/records/UserInfoClient.h"
#include "game/util/UserStatType.h"
