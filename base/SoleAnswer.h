#pragma once

/// Base of a question that one feature answers, as long as it lives; without it there is nobody to ask.
///
///     class DailyReminder : public SoleAnswer<DailyReminder> {
///     public:
///         virtual Next getNextReminder() const = 0;
///         static Next ask() { return answerer() ? answerer()->getNextReminder() : Next(); }
///     };
template<class Question> class SoleAnswer {
public:
    SoleAnswer(const SoleAnswer&) = delete;
    SoleAnswer& operator=(const SoleAnswer&) = delete;

protected:
    SoleAnswer() { _latest = this; }
    virtual ~SoleAnswer() {
        if (_latest == this) _latest = nullptr;
    }
    static Question* answerer() { return static_cast<Question*>(_latest); } // who joined last; null: nobody

private:
    static inline SoleAnswer* _latest = nullptr;
};
