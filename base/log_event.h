#pragma once
#include "base/event.h"

// Every log line of the main thread, in the order written. A handler may log itself.
extern Event<const LogLine&> onLogLine;
