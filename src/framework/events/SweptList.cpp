/*
 * Queues each list body at most once and, when no iteration is running, deletes orphaned bodies
 * and erases dead items from the others.
 */
#include "framework/events/SweptList.h"

#include <utility>

void SweptListWalk::SweepWhenIdle(Swept* body)
{
    if (!std::exchange(body->isWaiting, true))
        body->nextWaiting = std::exchange(waiting, body);
    if (depth == 0)
        Sweep();
}

void SweptListWalk::Sweep()
{
    while (Swept* body = waiting) {
        waiting = body->nextWaiting;
        body->isWaiting = false;
        if (body->isOrphan)
            delete body;
        else
            body->RemoveDead();
    }
}
