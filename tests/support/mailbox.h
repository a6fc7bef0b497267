#pragma once
// The user's Gmail mailbox at the local service:
//     signInToMailbox(*machine.secrets);                    // he has done so before
//     EXPECT_EQ(visit(machine.opener->links.last()), 200);  // or he agrees now, in the browser
#include "support/fake_platform.h"

void signInToMailbox(FakeSecretStore &secrets);

int visit(const QUrl &page); // follows redirects; the status of the page at their end, 0 when there is none
