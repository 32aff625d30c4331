/*
 * Writes a query's text into network messages and reads it back, after the fields of the base
 * class.
 */
#include "network/listing/RKGameSpyEvent.h"

#include "framework/objects/Record.h"

void RKGameSpyEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    record.OnlyCopied(query);
    record.OnlyCopied(sender);
    if (!record.IsMessage())
        return;
    // A query that is not set travels as empty text, so the receiver cannot tell the two apart.
    if (record.IsSaving())
        record.GetStream().WriteCString(query ? query->c_str() : "");
    if (record.IsLoading()) {
        char text[1024];
        record.GetStream().ReadCString(text, sizeof text);
        query = text;
    }
}
