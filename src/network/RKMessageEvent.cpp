/*
 * Gives the base's fields to the record first, then the message.
 */
#include "network/RKMessageEvent.h"

#include "framework/objects/Record.h"

void RKMessageEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    record.OnlyCopied(carried);
}
