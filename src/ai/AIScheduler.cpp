#include "ai/AIScheduler.h"

AIScheduler AIScheduler::none;
AIScheduler* AIScheduler::current = &AIScheduler::none;
