#pragma once
#include "core/async/task.h"
#include "features/tour_setup/presentation/wizard_page.h"

class TextField;
struct Artist;
template<class T> class CustomDropdown;

class StepNameAndArtist : public WizardPage {
public:
    explicit StepNameAndArtist(const WizardPageSpec &spec);
    bool validate() override;

private:
    void addTeam(); // who works for the artist
    void showArtists();
    void choose(const QString &name);
    void take(const Artist &artist);
    Task<> addArtist();
    bool isArtistBooking() const;

    TextField *const name;
    CustomDropdown<QString> *artist;
};
