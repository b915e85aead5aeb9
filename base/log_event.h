#pragma once
#include "base/event.h"

// Every log line, in the order written. A handler may log itself.
extern Event<const LogLine&> onLogLine;
