/*
 * Puts a camera's state through a record in one fixed order, so the same calls write the members
 * when saving and fill them when loading. Paths, modes and the view frustum go through local
 * copies or reordered lists that are put back afterwards. A record may also be neither saving nor
 * loading, which is why stream access is guarded separately. The order of the calls is the format:
 * moving one makes existing records unreadable.
 */
#include "world/cameras/CameraObjectClass.h"
#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/Record.h"

#include <algorithm>

// A camera in a saved game.

// A table whose entries follow a true each, and a false the last one.
template <class T, class Item> static void NamedEntries(Record& record, HashMap<std::string, T>& table, Item item)
{
    if (!record.IsLoading()) {
        for (auto& [name, value] : table) {
            record.Flag(true);
            if (record.IsSaving())
                record.GetStream().WriteSizedString(name);
            item(value);
        }
        record.Flag(false);
        return;
    }
    table.Clear();
    // A stream that fails ends the loop too, so bad data cannot keep adding entries.
    while (record.Flag(false) && record.IsOk()) {
        const std::string name = record.GetStream().ReadSizedString().value_or("");
        item(table[name]);
    }
}

void CameraObjectClass::Fields(Record& record)
{
    BaseObjectClass::Fields(record);

    // Without a path, default values are still recorded, because the flag that tells whether there
    // is one comes after them.
    Path stored = path.value_or(Path());
    record.Values(stored.elapsed, stored.duration, stored.loops);
    const bool hasPath = record.Flag(path.has_value());
    if (hasPath && record.IsSaving())
        stored.curve.SaveToStream(record.GetStream());
    else if (hasPath && record.IsLoading())
        stored.curve.LoadFromStream(record.GetStream());

    record.Values(sweep.from.forward, sweep.from.up, sweep.to.forward, sweep.to.up, sweep.axis, sweep.startRotation);
    record.Ref(stored.source);
    // `stored` is a copy, so it goes back only once its curve and source have been read.
    path = hasPath ? std::optional(stored) : std::nullopt;
    record.Values(sweep.angle, sweep.roll, sweep.elapsed, sweep.duration, sweep.count, sweep.active);

    // Only holds a place in the record: 5 is written, and whatever is loaded is dropped.
    std::int32_t spare = 5;
    record.Values(lookAt.point, lookAt.up, lookAt.active, active, spare);
    if (record.IsSaving() || record.IsLoading())
        CameraFields(record);

    std::reverse(modeStack.begin(), modeStack.end()); // the top one first
    record.List(modeStack, [&record](CameraModeRef& mode) { mode.Fields(record); }, 4);
    // A stack A, B, C with C on top is recorded as C, B, A; turning it again restores the order in
    // memory after every kind of pass.
    std::reverse(modeStack.begin(), modeStack.end());
    record.Ref(previousMode);
    NamedEntries(record, namedModes, [&record](CameraModeRef& mode) { mode.Fields(record); });
    NamedEntries(record, modeHierarchy, [&record](std::string& fallback) {
        OptionalText text = fallback.c_str();
        record.TextOrNull(text);
        fallback = text.value_or("");
    });

    // Heights are stored as on a square screen, since the game may be loaded on one of another shape.
    NiFrustum frustum = GetNiFrustum();
    // With a shape of 1.6, a top of 0.8 is stored as 0.5; a screen of shape 2 loads it as 1.0.
    const float shape = GetScreenShape();
    frustum.m_fTop /= shape, frustum.m_fBottom /= shape;
    record.Values(frustum.m_fLeft, frustum.m_fRight, frustum.m_fTop, frustum.m_fBottom, frustum.m_fNear,
                  frustum.m_fFar);
    frustum.m_fTop *= shape, frustum.m_fBottom *= shape;
    if (record.IsLoading())
        SetNiFrustum(frustum);
    record.Ref(currentMode); // it is not activated again, so it goes on where it was
}

// A number of 0 stands for no camera and ends this part of the record.
void CameraObjectClass::CameraFields(Record& record)
{
    std::int32_t number = record.IsSaving() ? LoadPointerMap::NumberOf(niCamera) : 0;
    std::int32_t animatedNumber = record.IsSaving() ? LoadPointerMap::NumberOf(GetNiObject()) : 0;
    record.Values(number);
    if (number == 0)
        return;
    RKPoint3 place = GetTranslate();
    RKMatrix3 rotation = GetRotation();
    record.Values(place, rotation, animatedNumber);
    if (record.IsSaving())
        return;
    const NiPointer<NiCamera> loaded = new NiCamera;
    loaded->SetTranslation(place);
    loaded->SetRotation(rotation);
    // This comes before the two calls below, which tie the saved numbers to whatever `niCamera`
    // and `GetNiObject()` are by then.
    TakeCamera(loaded, GetName());
    LoadPointerMap::Set(number, niCamera);
    LoadPointerMap::Set(animatedNumber, GetNiObject());
}
