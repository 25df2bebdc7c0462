// What nearly every file of the client, the server and the tests needs and what seldom changes, compiled once for each of
// them: this halves the time of a build. A change to one of these headers builds everything again.
#pragma once

#include "engine/Common.h"
#include "engine/device/Log.h"
#include "engine/object/Object.h"
#include "engine/observe/Observable.h"
#include "engine/reflect/Json.h"
#include "game/core/util/UserStatType.h"
#include "game/userdata/client/UserInfoClient.h"
