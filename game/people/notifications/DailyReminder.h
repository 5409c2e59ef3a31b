#pragma once

/// Whoever has something new for the player each day joins with its life: he is reminded of it when he is away.
class DailyReminder {
public:
    struct Next {
        double time = 0;                                   // by the server's clock; 0: there is none
        bool isBeginner = false;
    };
    virtual Next getNextReminder() const = 0;
    static Next ask() { return _source ? _source->getNextReminder() : Next(); }

    DailyReminder(const DailyReminder&) = delete;
    DailyReminder& operator=(const DailyReminder&) = delete;

protected:
    DailyReminder() { _source = this; }
    virtual ~DailyReminder() {
        if (_source == this) _source = nullptr;
    }

private:
    static inline DailyReminder* _source = nullptr;
};
