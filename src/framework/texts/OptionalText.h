#pragma once

#include <optional>
#include <string>
#include <string_view>

// A text that scripts may also set to None: null and the empty text are not the same.
class OptionalText : public std::optional<std::string> {
public:
    OptionalText() = default;
    OptionalText(const char* text)
    {
        if (text)
            emplace(text);
    }
    explicit OptionalText(std::string_view text) { emplace(text); }

    const char* Get() const { return has_value() ? value().c_str() : nullptr; }
};
