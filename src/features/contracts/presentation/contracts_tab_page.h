#pragma once
// The Contracts tab of a tour: its contracts, the templates that they are made from, and the e-mail that takes them to
// their clients.
#include "features/papers/widgets/papers_page.h"

class ContractsTabPage : public PapersPage {
public:
    ContractsTabPage(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};
