#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// A list that may be changed while it is iterated: by event handlers that remove themselves, or by observers that die
// with their condition.
//
// Removal only marks an item, which all iterations skip from then on. Memory is freed when the outermost iteration of
// all such lists has ended, so an iteration may even outlive its list. Items added during an iteration lie beyond its
// end.
//
// Values are small and copied out before they are used: the list may grow meanwhile.

// A guard that exists while any such list is iterated.
class SweptListWalk {
public:
    SweptListWalk() { ++depth; }
    ~SweptListWalk()
    {
        if (--depth == 0 && waiting)
            Sweep();
    }
    SweptListWalk(const SweptListWalk&) = delete;
    SweptListWalk& operator=(const SweptListWalk&) = delete;

private:
    template <class T> friend class SweptList;

    struct Swept {
        bool isOrphan = false; // its list is gone
        bool isWaiting = false;
        Swept* nextWaiting = nullptr;
        virtual ~Swept() = default;
        virtual void RemoveDead() = 0;
    };

    // Frees removed items, now or after the outermost iteration.
    static void SweepWhenIdle(Swept* body);
    static void Sweep();

    static inline std::int32_t depth = 0;
    static inline Swept* waiting = nullptr;
};

template <class T> class SweptList {
    struct Item {
        T value;
        bool isAlive;
    };
    struct Body : SweptListWalk::Swept {
        std::vector<Item> items; // oldest first
        std::size_t alive = 0;
        void RemoveDead() override
        {
            std::erase_if(items, [](const Item& item) { return !item.isAlive; });
        }
    };

public:
    // The position of an item. It stays valid until the outermost iteration ends, whatever happens to the item or the
    // list.
    class Place {
    public:
        explicit operator bool() const { return body; }
        T Get() const { return body->items[index].value; }
        Place Older() const
        {
            for (std::size_t i = index; i-- > 0;)
                if (body->items[i].isAlive)
                    return {body, i};
            return {};
        }
        Place() = default;

    private:
        friend class SweptList;
        Place(const Body* body_, std::size_t index_) : body(body_), index(index_) {}
        const Body* body = nullptr;
        std::size_t index = 0;
    };

    SweptList() = default;
    SweptList(SweptList&& other) noexcept : body(other.body) { other.body = nullptr; }
    SweptList& operator=(SweptList&& other) noexcept
    {
        std::swap(body, other.body);
        return *this;
    }
    ~SweptList() { Clear(); }

    bool IsEmpty() const { return !body || body->alive == 0; }
    std::size_t GetCount() const { return body ? body->alive : 0; }

    void Add(const T& value)
    {
        if (!body)
            body = new Body;
        body->items.push_back({value, true});
        ++body->alive;
    }

    Place Newest() const { return IsEmpty() ? Place() : Place(body, body->items.size()).Older(); }

    void Remove(Place place)
    {
        Item& item = body->items[place.index];
        body->alive -= item.isAlive;
        item.isAlive = false;
        SweptListWalk::SweepWhenIdle(body);
    }
    // Removes at most so many matching items, the oldest first, and returns their number.
    template <class Match> std::size_t Remove(Match match, std::size_t most = SIZE_MAX)
    {
        std::size_t removed = 0;
        for (std::size_t i = 0; body && i < body->items.size() && removed < most; ++i)
            if (Item& item = body->items[i]; item.isAlive && match(item.value)) {
                item.isAlive = false;
                ++removed;
            }
        if (removed) {
            body->alive -= removed;
            SweptListWalk::SweepWhenIdle(body);
        }
        return removed;
    }
    void Clear()
    {
        if (!body)
            return;
        for (Item& item : body->items)
            item.isAlive = false;
        body->alive = 0;
        body->isOrphan = true;
        SweptListWalk::SweepWhenIdle(body);
        body = nullptr;
    }

    // Oldest first.
    template <class Call> void ForEach(Call call) const
    {
        if (IsEmpty())
            return;
        const SweptListWalk walk;
        const Body* const walked = body; // `this` may end meanwhile
        for (std::size_t i = 0, end = walked->items.size(); i < end; ++i)
            if (walked->items[i].isAlive)
                call(T(walked->items[i].value));
    }

private:
    Body* body = nullptr; // none before the first item
};
