#include "core/platform/local_boxes.h"

#include "core/platform/folders.h"
#include "core/values/ids.h"

std::shared_ptr<KeyValueStore> LocalBoxes::open(const QString &name) {
    if (!safePathPart(name)) throw std::invalid_argument("no name of a box: " + name.toStdString());
    auto &box = boxes[name];
    if (!box) box = make(name);
    return box;
}

Task<> LocalBoxes::written() {
    QList<Task<>> all;
    for (const auto &box : boxes) all.append(box->written());
    return allOf(all);
}

namespace {

class BoxFiles final : public LocalBoxes {
public:
    explicit BoxFiles(QString folder) : folder(std::move(folder)) {}

private:
    std::shared_ptr<KeyValueStore> make(const QString &name) override {
        return openKeyValueFile(folder + "/" + name + ".json");
    }
    const QString folder;
};

} // namespace

std::shared_ptr<LocalBoxes> systemLocalBoxes(Ref &ref) {
    return std::make_shared<BoxFiles>(ref.scope.read(foldersProvider).applicationData + "/boxes");
}
