#pragma once

namespace LongTask {

// For work that outlasts a frame: keeps the loading movie, streamed sound and the network going. Cheap to call often.
void Service();

} // namespace LongTask
