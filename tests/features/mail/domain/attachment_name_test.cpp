#include "features/mail/domain/attachment_name.h"

#include <gtest/gtest.h>

TEST(AttachmentName, SaysWhatTheFileIsOpenedAs) {
    const struct {
        const char *name, *type, *shown;
    } cases[] = {
        {"Rider 2026.PDF", "application/pdf", "Rider 2026.PDF"},
        {"stage.plot.jpeg", "image/jpg", "stage.plot.jpeg"},
        {"../../.config/autostart/x.desktop", "application/pdf", "x.desktop.pdf"},
        {"C:\\menu\\start.exe", "image/png", "start.exe.png"},
        {" ..bashrc", "image/jpeg", "bashrc.jpg"},
        {"plot.html", "image/unheard-of", "plot.html.png"},
        {"..", "application/pdf", "Attachment.pdf"},
        {"folder/", "image/png", "Attachment.png"},
        {"plot\u202Egpj.exe", "image/png", "plot_gpj.exe.png"},
    };
    for (const auto &[name, type, shown] : cases)
        EXPECT_EQ(attachmentName({.filename = name, .mimeType = type}), shown) << name;
}
