// What the start of the application is measured against: the least that Qt can do.
#include <QApplication>
#include <QLabel>

int main(int argc, char **argv) {
    QApplication application(argc, argv);
    QLabel window("Velquarin");
    window.show();
    return QApplication::exec();
}
