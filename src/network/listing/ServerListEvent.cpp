/*
 * Lists the event's fields: the base class's first, then the server.
 */
#include "network/listing/ServerListEvent.h"

#include "framework/objects/Record.h"

void ServerListEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    record.OnlyCopied(server);
}
