#pragma once

class Dynamic;

/// The popup that sells packs, as the popup manager sees it: an offer that is open already doesn't open twice, and one
/// that is being paid for isn't closed for another.
struct IPackPopup {
    virtual bool hasSamePacks(const Dynamic& packDefs) const = 0;
    virtual bool isPaymentInProgress() const = 0;

protected:
    ~IPackPopup() = default;
};
