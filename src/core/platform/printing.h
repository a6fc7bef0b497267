#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QByteArray>

class Printing {
public:
    virtual ~Printing() = default;
    // Asks for the printer and its options, then prints the document as it is. False when the user cancels; fails with
    // PlatformError, also where there is no printer.
    virtual Task<bool> print(QString jobName, QByteArray pdf) = 0;
};

Task<bool> printThroughDialog(QString jobName, QByteArray pdf); // on a computer that has a printer

std::shared_ptr<Printing> systemPrinting(Ref &ref);
inline constexpr Service<Printing> printingProvider{&systemPrinting};
