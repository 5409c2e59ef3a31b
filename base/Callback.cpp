/*
 * Copies, releases and compares callbacks, whose lambdas are shared through a plain reference
 * count in `Function`. Each callback that points to a function accounts for one reference, and
 * whoever lowers the count to zero deletes it.
 */
#include "base/Callback.h"

CallbackBase::CallbackBase(const CallbackBase& other)
    : _owner(other._owner), _method(other._method), _call(other._call), _inner(other._inner),
      _function(other._function), _ownerless(other._ownerless) {
    if (_function) ++_function->refs;
}

CallbackBase& CallbackBase::operator=(const CallbackBase& other) {
    if (this == &other) return *this;
    // Keeps the old function until the return: `other` may live inside its captures, and deleting
    // it early would destroy what is still being copied.
    Hold old(_function);
    if (_function) --_function->refs;
    _owner = other._owner;
    _method = other._method;
    _call = other._call;
    _inner = other._inner;
    _function = other._function;
    _ownerless = other._ownerless;
    if (_function) ++_function->refs;
    return *this;
}

CallbackBase::~CallbackBase() {
    if (_function && --_function->refs == 0) delete _function;
}

bool CallbackBase::operator==(const CallbackBase& other) const {
    if (!_call || !other._call) return !_call && !other._call;
    if (_ownerless != other._ownerless || !_owner.isSame(other._owner)) return false;
    if (_method || other._method) return _method == other._method;
    // Separately bound free functions have different `Function` objects, so their identity
    // decides.
    return _function == other._function ||
           (_function && other._function && _function->identity && _function->identity == other._function->identity);
}
