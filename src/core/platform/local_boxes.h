#pragma once
// Small stores of this installation, each with its own name and file: what has to be known before the first window, and
// caches. scope.read(localBoxesProvider)->open("settings")->value("theme_mode")
#include "core/platform/key_value_store.h"
#include "core/state/scope.h"

#include <QHash>

class LocalBoxes {
public:
    virtual ~LocalBoxes() = default;
    std::shared_ptr<KeyValueStore> open(const QString &name); // the same box for the same name
    Task<> written();

protected:
    virtual std::shared_ptr<KeyValueStore> make(const QString &name) = 0;

private:
    QHash<QString, std::shared_ptr<KeyValueStore>> boxes;
};

std::shared_ptr<LocalBoxes> systemLocalBoxes(Ref &ref);
inline constexpr Service<LocalBoxes> localBoxesProvider{&systemLocalBoxes};
