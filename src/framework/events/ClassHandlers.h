#pragma once

#include <cstdint>
#include <vector>

class RKEvent;
class RKObject;

// An event handler in C++. It is called with the object that the event reached, which may be null, and the event.
using HandlerFunction = void (*)(RKObject* receiver, RKEvent* event);

// A class lists its event handlers once, in a static function `Handlers`: event type, method, and the name under which
// scripts and saved games know it. Registering the names and filling the class's handler table both follow from that
// list.
//
//   ClassHandlers Game::Handlers()
//   {
//       return {
//           On<&Game::HandleSetPlayer>(ET_SET_PLAYER, "Game::HandleSetPlayer"),
//           OnScript(ET_KEYBOARD, "BridgeHandlers.HandleKeyboard"),
//           Unbound<&Game::DestroyedPlayer>("Game::DestroyedPlayer"),
//       };
//   }
//
// `On` and `OnScript` bind a handler for all objects of the class, which needs `OwnHandlers` in its RK_CLASS line.
// `Unbound` only names one, for use as an instance or broadcast handler:
//
//   g_kEventManager.AddBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, HandlerName<&Game::DestroyedPlayer>());
//
// HandlerRegistry.h has these functions.
struct HandlerEntry {
    static constexpr std::int32_t UNBOUND = 0;

    std::int32_t eventType;
    HandlerFunction function; // null for a script function
    const char* name;
};
using ClassHandlers = std::vector<HandlerEntry>;
