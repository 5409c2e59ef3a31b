#pragma once
#include "client/AbstractGameObject.h"
#include <map>
#include <typeindex>
#include <vector>

/// Carries messages between parts of the newer screens that don't know each other. A message is a plain struct:
///
///     struct TowerFloorClickedEvent { int LocationId; };
///     aggregator->Register<TowerFloorClickedEvent>(bind(this, &TowerScreen::floorClicked));
///     aggregator->Trigger(TowerFloorClickedEvent{12});
///
/// The newest listener hears first. One that ends while a message is on its way is not called any more.
class EventAggregator : public AbstractGameObject {
public:
    static constexpr int FIRST = 0, USUAL = 1; // listeners of the first kind hear before all others

    template<class E>
    void Register(const Callback<const E&>& handler, int priority = USUAL, bool registerOnce = false) {
        add(typeid(E), handler, priority, registerOnce);
    }
    template<class E> void RegisterOnce(const Callback<const E&>& handler, int priority = USUAL) {
        Register<E>(handler, priority, true);
    }
    template<class E> void Unregister(const Callback<const E&>& handler) { remove(typeid(E), handler); }
    template<class E> void Trigger(const E& event) {
        for (const Handler& handler : listeners(typeid(E))) {
            if (!has(typeid(E), handler.number)) continue;
            if (handler.once) forget(typeid(E), handler.number);
            handler.callback.template callAs<const E&>(event);
        }
    }

protected:
    void dispose_protected() override;

private:
    struct Handler {
        CallbackBase callback;
        int number = 0, priority = USUAL;
        bool once = false;
    };
    void add(std::type_index type, const CallbackBase& handler, int priority, bool once);
    void remove(std::type_index type, const CallbackBase& handler);
    std::vector<Handler> listeners(std::type_index type) const; // in the order of hearing
    bool has(std::type_index type, int number) const;
    void forget(std::type_index type, int number);
    std::map<std::type_index, std::vector<Handler>> _handlers;
    int _last = 0;
};
