/*
 * Splits a text at semicolons and turns each pair of tokens into a chain with a group mask.
 */
#include "ships/weapons/FiringChain.h"

#include "framework/objects/Record.h"

// Removes the first token from the text. It is empty only at the end.
static std::string_view TakeToken(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(';'), text.size()));
    const std::string_view token = text.substr(0, text.find(';'));
    // The semicolon stays in the text, and the next call skips it.
    text.remove_prefix(token.size());
    return token;
}

std::vector<FiringChain> FiringChain::Parse(std::string_view text)
{
    std::vector<FiringChain> chains;
    while (true) {
        const std::string_view digits = TakeToken(text);
        const std::string_view name = TakeToken(text);
        if (name.empty())
            return chains;
        FiringChain& chain = chains.emplace_back();
        chain.name.emplace(name);
        // Digit n sets bit n - 1, so "12" gives the mask 3, and a repeated digit changes nothing.
        for (const char digit : digits)
            if (digit >= '1' && digit <= '9')
                chain.groups |= 1 << (digit - '1');
    }
}

void FiringChain::Fields(Record& record)
{
    record.Values(groups);
    record.TextOrNull(name);
}
