#pragma once
#include "features/tours/domain/email_thread.h"

// What a PDF or a picture from an e-mail is called and saved as. Its own name comes from a stranger: no folder of it is
// followed, no dot hides the file, and it ends like what it is opened as here.
QString attachmentName(const MailAttachment &file);
