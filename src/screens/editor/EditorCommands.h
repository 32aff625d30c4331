#pragma once

#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"

#include <algorithm>
#include <span>

// The commands of one editor class. Its menu, its keys and its event handler all read this one table: a button or a key
// posts an RKIntEvent with the command's value, and the handler runs the command.
template <class EditorClass> struct EditorCommands {
    static constexpr float FULL = 1, HALF = 0.5f; // of the menu's width

    struct Command {
        const char* text; // null: it has no button in the menu
        std::int32_t value;
        float width;
        char key; // 0: none
        void (*run)(EditorClass& editor);
    };

    void AddButtons(EditorClass& editor) const
    {
        for (const Command& command : commands)
            if (command.text)
                editor.AddMenuButton(command.text, eventType, command.value, command.width);
    }

    void PostForKey(EditorClass& editor, RKKeyboardEvent& key) const
    {
        const auto found = std::ranges::find(commands, key.GetUnicode(), &Command::key);
        if (found == commands.end() || found->key == 0 || key.EventHandled())
            return;
        g_kEventManager.AddEvent(NewEvent<RKIntEvent>(eventType, nullptr, &editor, found->value));
        key.SetHandled();
    }

    void Run(EditorClass& editor, RKEvent* event) const
    {
        if (const auto* request = Cast<RKIntEvent>(event))
            if (const auto found = std::ranges::find(commands, request->GetValue(), &Command::value);
                found != commands.end())
                found->run(editor);
    }

    std::int32_t eventType;
    std::span<const Command> commands;
};
