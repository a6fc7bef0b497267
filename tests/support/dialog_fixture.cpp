#include "support/dialog_fixture.h"

#include "support/local_installation.h"

DialogFixture::DialogFixture() {
    scope.provide(installationProvider, localInstallation(service.address()));
    runPending(); // the window of the test before is still leaving
    window.resize(dialogSizes.first());
    showActive(window);
}

Button *DialogFixture::button(const QString &name) const { return findShown<Button>(window, name); }

QWidget *DialogFixture::field(const QString &name) const {
    return findShown<QWidget>(window, [&](const QWidget &each) {
        return each.testAttribute(Qt::WA_InputMethodEnabled) && each.accessibleName() == name;
    });
}

bool DialogFixture::says(const QString &text) const {
    return findShown<QLabel>(window, [&](const QLabel &each) { return each.text().contains(text); });
}

void DialogFixture::press(const QString &name) {
    Button *wanted = button(name);
    ASSERT_TRUE(wanted) << "there is no button " << name.toStdString();
    QTest::mouseClick(wanted, Qt::LeftButton);
    runPending();
}

void DialogFixture::pressTwice(const QString &name) {
    Button *wanted = button(name);
    ASSERT_TRUE(wanted) << "there is no button " << name.toStdString();
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, wanted->mapTo(&window, wanted->rect().center()));
    runPending();
}

void DialogFixture::type(const QString &name, const QString &text) {
    QWidget *wanted = field(name);
    ASSERT_TRUE(wanted) << "there is no field " << name.toStdString();
    wanted->setFocus();
    QTest::keyClick(wanted, Qt::Key_A, Qt::ControlModifier);
    QTest::keyClick(wanted, Qt::Key_Delete);
    QTest::keyClicks(wanted, text);
}
