#pragma once
#include "base/Callback.h"

/// What every kind of signal stands on. Listeners are called in the order of their adding. From inside a listener all
/// is legal: adding, removing, clearing, dispatching again, disposing the owner. An empty list is a null pointer.
class ListenerList {
public:
    ListenerList() = default;
    ListenerList(const ListenerList&) = delete;
    ListenerList& operator=(const ListenerList&) = delete;
    ~ListenerList();

    bool has(const CallbackBase& callback) const;
    bool hasListeners() const { return getListenerCount() > 0; }
    int getListenerCount() const;
    void removeAll();

protected:
    enum class Once { no, removedBeforeCall, removedAfterCall };
    enum class Removal { atOnce, afterDispatch }; // whether a running dispatch still calls the one removed

    uint32_t append(const CallbackBase& callback, Once once = Once::no); // gives a number to remove it by
    void remove(const CallbackBase& callback, Removal removal = Removal::atOnce);
    void remove(uint32_t number);
    void removeAll(Removal removal);

private:
    struct Entry {
        CallbackBase callback;
        uint32_t number = 0; // 0: removed
        Once once = Once::no;
        uint32_t leftDuring = 0; // dispatches up to this one still call it
    };
    struct Data {
        std::vector<Entry> entries;
        uint32_t lastNumber = 0, lastWalk = 0;
        int walks = 0;
        bool dirty = false, orphaned = false;
    };
    void take(Entry& entry, Removal removal);
    static void clean(Data& data);
    Data* _data = nullptr;

protected:
    /// One dispatch: gives those that were listeners at its start and still are.
    class Walk {
    public:
        explicit Walk(const ListenerList& list);
        ~Walk();
        Walk(const Walk&) = delete;
        /// The next one to call, or null at the end. Good until the call begins.
        const CallbackBase* next();
        uint32_t getNumber() const { return _number; } // of that one

    private:
        void finishLast();
        Data* _data;
        size_t _index = 0, _end = 0;
        uint32_t _id = 0, _number = 0, _afterCall = 0;
    };

    template<class... Args> void dispatchTo(Args... args) const {
        if (!_data) return;
        Walk walk(*this);
        while (const CallbackBase* callback = walk.next()) callback->callAs<Args...>(args...);
    }
};
