#pragma once

/// An event, its mines, its shop or a special week has begun or ended. Who shows what can be had now registers for this
/// with the core's `EventAggregator`, and draws it anew.
struct CalendarChanged {};
