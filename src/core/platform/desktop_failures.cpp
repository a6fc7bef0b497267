#include "core/platform/desktop_failures.h"

std::shared_ptr<DesktopFailures> makeDesktopFailures(Ref &) { return std::make_shared<DesktopFailures>(); }

#include "moc_desktop_failures.cpp"
