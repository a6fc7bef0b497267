#pragma once
// What the user has written into forms and not saved. It waits on this computer, for him alone, until its form is opened
// again. The application tells of it before he leaves.
//
//     auto &unsaved = scope.notifier(unsavedWorkProvider);
//     unsaved.keep("contract/" + tourId, draft.toMap()); // null: it is saved, or given up
//     const std::optional<ContractDraft> draft = unsaved.find<ContractDraft>("contract/" + tourId);
#include "core/state/scope.h"
#include "core/values/json.h"

#include <QSet>

class KeyValueStore;

class UnsavedWork : public Notifier<QSet<QString>> { // the forms that were written in since the start
public:
    explicit UnsavedWork(Ref &ref);
    void keep(const QString &form, const Json &content);
    Json contentOf(const QString &form) const; // null when there is none

    template<class Content> std::optional<Content> find(const QString &form) const {
        const Json content = contentOf(form);
        if (content.isNull()) return {};
        try {
            return Content::fromMap(content);
        } catch (const ReadError &) { // of another version
            return {};
        }
    }

private:
    const std::shared_ptr<KeyValueStore> store;
    const QString userId;
};

inline constexpr NotifierProvider<UnsavedWork> unsavedWorkProvider;
