/*
 * Turns a StateUpdate into the bytes of a message and back. The ID, time and section byte come
 * first, then the data of the sections whose bits are set. Nothing in the stream marks where a
 * section begins, so Read has to follow the order of Write, and both sides must use the same form.
 * The bits for CONDITIONS and POWER travel in the section byte, but their data is not handled
 * here.
 */
#include "world/objects/StateUpdate.h"

#include "framework/streams/RKFileStream.h"

#include <cmath>

// An object's speed of 250 is packed as 2.5 and multiplied by 100 again when read.
static float GetSpeedUnit(StateUpdate::Form form) { return form == StateUpdate::Form::SHIP ? 1 : 100; }

static void WritePacked(RKFileStream& stream, PackedDirection direction)
{
    for (const std::int8_t component : {direction.x, direction.y, direction.z})
        stream.WriteChar(component);
}
static void WritePacked(RKFileStream& stream, std::uint16_t code)
{
    // The cast keeps the bits: 40000 travels as -25536, and ReadPackedCode turns it back into
    // 40000.
    stream.WriteShort(static_cast<std::int16_t>(code));
}

static PackedDirection ReadPackedDirection(RKFileStream& stream)
{
    // Braces evaluate their items from left to right, which keeps x, y and z in stream order.
    // Function arguments would not guarantee that.
    return {stream.ReadChar(), stream.ReadChar(), stream.ReadChar()};
}
static std::uint16_t ReadPackedCode(RKFileStream& stream) { return static_cast<std::uint16_t>(stream.ReadShort()); }

void StateUpdate::Write(RKFileStream& stream, Form form) const
{
    stream.WriteID(objectID);
    stream.WriteFloat(time);
    stream.WriteByte(sections);
    if (Has(POSITION)) {
        for (const float coordinate : {position.x, position.y, position.z})
            stream.WriteFloat(coordinate);
        if (form == Form::SHIP)
            stream.WriteBool(checksum.has_value());
        if (checksum)
            WritePacked(stream, *checksum);
    }
    if (Has(DELTA)) {
        WritePacked(stream, deltaDirection);
        WritePacked(stream, deltaLength);
    }
    if (Has(FORWARD))
        WritePacked(stream, forward);
    if (Has(UP))
        WritePacked(stream, up);
    if (Has(SPEED))
        WritePacked(stream, PackShortFloat(speed / GetSpeedUnit(form)));
    if (Has(CLOAK))
        stream.WriteBool(isCloakOn);
}

bool StateUpdate::Read(RKFileStream& stream, Form form)
{
    objectID = stream.ReadID();
    time = stream.ReadFloat();
    sections = stream.ReadByte();
    if (Has(POSITION)) {
        position = {stream.ReadFloat(), stream.ReadFloat(), stream.ReadFloat()};
        if (form == Form::SHIP && stream.ReadBool())
            checksum = ReadPackedCode(stream);
    }
    if (Has(DELTA)) {
        deltaDirection = ReadPackedDirection(stream);
        deltaLength = ReadPackedCode(stream);
    }
    if (Has(FORWARD))
        forward = ReadPackedDirection(stream);
    if (Has(UP))
        up = ReadPackedDirection(stream);
    if (Has(SPEED))
        speed = UnpackShortFloat(ReadPackedCode(stream)) * GetSpeedUnit(form);
    if (Has(CLOAK) && form == Form::SHIP)
        isCloakOn = stream.ReadBool();
    // A position that was not sent is still zero in a fresh update and passes the test.
    return !stream.GetError() && std::isfinite(time) && position.Length() < NetMotion::LONGEST_VECTOR;
}
