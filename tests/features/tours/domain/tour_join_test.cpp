#include "features/tours/domain/tour_join.h"

#include <gtest/gtest.h>

namespace {

JsonObject tour(const char *json) {
    const auto parsed = Json::parse(json);
    EXPECT_TRUE(parsed) << json;
    return parsed.value_or(Json()).map();
}

struct Case {
    const char *what, *kept, *mine, *theirs, *joined;
};

const Case cases[] = {
    {"the example of tour_join.h",
     R"({"name":"North","startCity":"Rome","reminders":[{"id":"a","text":"Van"},{"id":"b","text":"Visa"}]})",
     R"({"name":"South","startCity":"Rome","reminders":[{"id":"c","text":"Bus"}]})",
     R"({"name":"North","startCity":"Oslo","reminders":[{"id":"a","text":"Van"},{"id":"b","text":"Visas"}]})",
     R"({"name":"South","startCity":"Oslo","reminders":[{"id":"c","text":"Bus"},{"id":"b","text":"Visas"}]})"},
    {"each side changed another field", R"({"name":"A","startCity":"Rome","endCity":"Oslo"})",
     R"({"name":"B","startCity":"Rome","endCity":"Oslo"})", R"({"name":"A","startCity":"Rome","endCity":"Kiel"})",
     R"({"name":"B","startCity":"Rome","endCity":"Kiel"})"},
    {"both changed one field: this machine's goes up", R"({"name":"A"})", R"({"name":"B"})", R"({"name":"C"})",
     R"({"name":"B"})"},
    {"no value and an empty text are one", R"({"bookingAgent":""})", R"({"bookingAgent":null})",
     R"({"bookingAgent":"Ann"})", R"({"bookingAgent":"Ann"})"},
    {"what this version doesn't know is joined like the rest",
     R"({"savedVenues":[{"venueId":"1","about":"","parking":"none"}]})",
     R"({"savedVenues":[{"venueId":"1","about":"Cosy","parking":"none"}]})",
     R"({"savedVenues":[{"venueId":"1","about":"","parking":"yard","stairs":3}],"mascot":"owl"})",
     R"({"savedVenues":[{"venueId":"1","about":"Cosy","parking":"yard","stairs":3}],"mascot":"owl"})"},
    {"one declined a date, the other looked the dates up",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1"]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1"],"declinedDates":["2"]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1","2","3"]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1","3"],"declinedDates":["2"]}]})"},
    {"one offers a declined date again, the other declined another one",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1"],"declinedDates":["2"]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":["1","2"],"declinedDates":[]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":[],"declinedDates":["1","2"]}]})",
     R"({"savedVenues":[{"venueId":"1","availableDates":["2"],"declinedDates":["1"]}]})"},
    {"a capacity and a place were typed there while a lookup here found none", R"({"savedVenues":[{"venueId":"1"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"N/A","latitude":"N/A","longitude":"N/A"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"250","latitude":"1","longitude":"2"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"250","latitude":"1","longitude":"2"}]})"},
    {"or guessed one", R"({"savedVenues":[{"venueId":"1","isCapacityConfident":true}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"600","isCapacityConfident":false}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"250","isCapacityConfident":true}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"250","isCapacityConfident":true}]})"},
    {"both saved venues, and only one side knows their capacity", R"({"savedVenues":[]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"600","isCapacityConfident":false},
                        {"venueId":"2","capacity":null,"isCapacityConfident":true}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":null,"isCapacityConfident":true},
                        {"venueId":"2","capacity":"250","isCapacityConfident":true}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"600","isCapacityConfident":false},
                        {"venueId":"2","capacity":"250","isCapacityConfident":true}]})"},
    {"one that was taken away here alone stays away", R"({"savedVenues":[{"venueId":"1","capacity":"250"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"Not provided"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"250","about":"Cosy"}]})",
     R"({"savedVenues":[{"venueId":"1","capacity":"Not provided","about":"Cosy"}]})"},
    {"a show was given up on a date that had once been declined",
     R"({"savedVenues":[{"venueId":"1","about":"","availableDates":[],"declinedDates":["2"]}]})",
     R"({"savedVenues":[{"venueId":"1","about":"","availableDates":["2"],"declinedDates":["2"]}]})",
     R"({"savedVenues":[{"venueId":"1","about":"Cosy","availableDates":[],"declinedDates":["2"]}]})",
     R"({"savedVenues":[{"venueId":"1","about":"Cosy","availableDates":["2"],"declinedDates":["2"]}]})"},
    {"dates belong together", R"({"startDate":"1","endDate":"5","ruleDays":[]})",
     R"({"startDate":"2","endDate":"5","ruleDays":[]})", R"({"startDate":"1","endDate":"9","ruleDays":[]})",
     R"({"startDate":"2","endDate":"5","ruleDays":[]})"},
    {"the web service decides who owns the tour", R"({"ownerId":"1"})", R"({"ownerId":"1"})", R"({"ownerId":"2"})",
     R"({"ownerId":"2"})"},

    {"a reminder removed here, untouched there, is gone; one changed there stays",
     R"({"reminders":[{"id":"a","text":"1"},{"id":"b","text":"2"}]})", R"({"reminders":[]})",
     R"({"reminders":[{"id":"a","text":"1"},{"id":"b","text":"3"}]})", R"({"reminders":[{"id":"b","text":"3"}]})"},
    {"new ones of both sides, each beside its neighbour", R"({"savedPressReleases":[{"id":5}]})",
     R"({"savedPressReleases":[{"id":7},{"id":5}]})", R"({"savedPressReleases":[{"id":6},{"id":5}]})",
     R"({"savedPressReleases":[{"id":7},{"id":6},{"id":5}]})"},
    {"records without an identity are told apart by their content", R"({"savedPressReleases":[{"id":0,"title":"x"}]})",
     R"({"savedPressReleases":[{"id":0,"title":"y"}]})", R"({"savedPressReleases":[{"id":0,"title":"x"},{"id":4}]})",
     R"({"savedPressReleases":[{"id":0,"title":"y"},{"id":4}]})"},
    {"settings are found by title, whatever their id", R"({"notes":[]})",
     R"({"notes":[{"id":"1","title":"Wizard Countries","content":"Italy"}]})",
     R"({"notes":[{"id":"2","title":"Wizard Countries","content":"Spain"}]})",
     R"({"notes":[{"id":"1","title":"Wizard Countries","content":"Italy"}]})"},
    {"two new invoices under one number are both kept", R"({"invoices":[]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Bob"}]})", R"({"invoices":[{"invoiceNumber":"7","toName":"Ann"}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Bob"},{"invoiceNumber":"7","toName":"Ann"}]})"},
    {"each typed into one note, and another note is a page of the web",
     R"({"notes":[{"id":"1","title":"Van","content":"Keys"},{"id":"2","content":"<p>a</p>"}]})",
     R"({"notes":[{"id":"1","title":"Van","content":"Keys\nRome"},{"id":"2","content":"<p>b</p>"}]})",
     R"({"notes":[{"id":"1","title":"Bus","content":"Keys\nOslo"},{"id":"2","content":"<p>c</p>"}]})",
     R"({"notes":[{"id":"1","title":"Bus","content":"Keys\nOslo\nRome"},{"id":"2","content":"<p>b</p>"}]})"},
    {"one found an outlet's address, the other whom to greet",
     R"({"savedMedia":[{"name":"Courier","contactFirstName":"","email":""}]})",
     R"({"savedMedia":[{"name":"Courier","contactFirstName":"","email":"x"}]})",
     R"({"savedMedia":[{"name":"Courier","contactFirstName":"Jo","email":""}]})",
     R"({"savedMedia":[{"name":"Courier","contactFirstName":"Jo","email":"x"}]})"},
    {"one mended the client's address on an invoice, the other the email",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","toAddress":"Rome","toEmail":""}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","toAddress":"Oslo","toEmail":""}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","toAddress":"Rome","toEmail":"ann@hall.example"}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","toAddress":"Oslo","toEmail":"ann@hall.example"}]})"},
    {"one typed a show's fee, the other its tax",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","agreedPrice":null,"taxes":null,"isTaxInclusive":false},{"date":"2","agreedPrice":500.0,"taxes":7.0,"isTaxInclusive":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","agreedPrice":null,"taxes":19.0,"isTaxInclusive":true},{"date":"2","agreedPrice":500.0,"taxes":19.0,"isTaxInclusive":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","agreedPrice":700.0,"taxes":null,"isTaxInclusive":false},{"date":"2","agreedPrice":595.0,"taxes":7.0,"isTaxInclusive":true}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","agreedPrice":700.0,"taxes":19.0,"isTaxInclusive":true},{"date":"2","agreedPrice":595.0,"taxes":19.0,"isTaxInclusive":true}]}]})"},
    {"a template is one text", R"({"notes":[{"id":"1","title":"Venue Email Template","content":"Hi"}]})",
     R"({"notes":[{"id":"1","title":"Venue Email Template","content":"Hi\nAnn"}]})",
     R"({"notes":[{"id":"1","title":"Venue Email Template","content":"Hi\nBob"}]})",
     R"({"notes":[{"id":"1","title":"Venue Email Template","content":"Hi\nAnn"}]})"},
    {"each added a line to an invoice",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee","quantity":1,"unitPrice":100.0}],"taxRate":10.0,"totalAmount":110.0}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee","quantity":1,"unitPrice":100.0},{"description":"Van","quantity":2,"unitPrice":30.0}],"taxRate":10.0,"totalAmount":176.0}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee","quantity":1,"unitPrice":200.0},{"description":"Hotel","quantity":1,"unitPrice":40.0}],"taxRate":10.0,"totalAmount":264.0}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee","quantity":1,"unitPrice":200.0},{"description":"Hotel","quantity":1,"unitPrice":40.0},{"description":"Van","quantity":2,"unitPrice":30.0}],"taxRate":10.0,"totalAmount":330.0}]})"},
    {"an invoice issued there stays as it went out",
     R"({"invoices":[{"invoiceNumber":"7","items":[],"issuedStatus":"not_issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Van"}],"issuedStatus":"not_issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee"}],"issuedStatus":"issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","items":[{"description":"Fee"}],"issuedStatus":"issued"}]})"},
    {"of two invoices with one number for one client the right one is paid",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","timestamp":"1"},{"invoiceNumber":"7","toName":"Ann","timestamp":"2"}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","timestamp":"1","notes":"x"},{"invoiceNumber":"7","toName":"Ann","timestamp":"2"}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","timestamp":"1"},{"invoiceNumber":"7","toName":"Ann","timestamp":"2","paid":true}]})",
     R"({"invoices":[{"invoiceNumber":"7","toName":"Ann","timestamp":"1","notes":"x"},{"invoiceNumber":"7","toName":"Ann","timestamp":"2","paid":true}]})"},
    {"a press release issued there, changed here",
     R"({"savedPressReleases":[{"id":1,"content":"a","issuedStatus":"not_issued"}]})",
     R"({"savedPressReleases":[{"id":1,"content":"b","issuedStatus":"not_issued"}]})",
     R"({"savedPressReleases":[{"id":1,"content":"a","issuedStatus":"issued"}]})",
     R"({"savedPressReleases":[{"id":1,"content":"b","issuedStatus":"issued"}]})"},
    {"a contract signed there, renamed here",
     R"({"documents":[{"id":1,"content":"a","documentName":"x","isSigned":false}]})",
     R"({"documents":[{"id":1,"content":"a","documentName":"y","isSigned":false}]})",
     R"({"documents":[{"id":1,"content":"a","documentName":"x","isSigned":true}]})",
     R"({"documents":[{"id":1,"content":"a","documentName":"x","isSigned":true,"uploadedFilePath":null}]})"},
    {"a contract whose signature was taken off there, renamed here",
     R"({"documents":[{"id":1,"content":"a","documentName":"x","isSigned":true}]})",
     R"({"documents":[{"id":1,"content":"a","documentName":"y","isSigned":true}]})",
     R"({"documents":[{"id":1,"content":"b","documentName":"x","isSigned":false}]})",
     R"({"documents":[{"id":1,"content":"b","documentName":"x","isSigned":false,"uploadedFilePath":null}]})"},
    {"a contract that both work on",
     R"({"documents":[{"id":1,"content":"Fee\nDate","formData":{"fee":"1","date":"1"}}]})",
     R"({"documents":[{"id":1,"content":"Fee: 2\nDate","formData":{"fee":"2","date":"1"}}]})",
     R"({"documents":[{"id":1,"content":"Fee\nDate: 3","formData":{"fee":"1","date":"3"}}]})",
     R"({"documents":[{"id":1,"content":"Fee: 2\nDate: 3","formData":{"fee":"2","date":"3"},"uploadedFilePath":null}]})"},
    {"a contract that both work on in the editor", R"({"documents":[{"id":1,"content":"Fee\n\n- Van\n- Hotel"}]})",
     R"({"documents":[{"id":1,"content":"<p>Fee: 2</p><ul><li>Van</li><li>Hotel</li></ul>"}]})",
     R"({"documents":[{"id":1,"content":"<p>Fee</p><ul><li>Van</li><li>Hotel</li><li>Food</li></ul>"}]})",
     R"({"documents":[{"id":1,"content":"<p>Fee: 2</p><ul><li>Van</li><li>Hotel</li><li>Food</li></ul>","uploadedFilePath":null}]})"},
    {"paid there, a note added here",
     R"({"invoices":[{"invoiceNumber":"7","notes":"","paid":false,"issuedStatus":"issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"Thanks","paid":false,"issuedStatus":"issued"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"","paid":true,"issuedStatus":"paid"}]})",
     R"({"invoices":[{"invoiceNumber":"7","notes":"Thanks","paid":true,"issuedStatus":"paid"}]})"},
    {"an outlet written to there, whose address was corrected here",
     R"({"savedMedia":[{"name":"Courier","type":"Newspaper","contactFirstName":"Jo","email":"x","contactStatus":""}]})",
     R"({"savedMedia":[{"name":"Courier","type":"Newspaper","contactFirstName":"Al","email":"y","contactStatus":""}]})",
     R"({"savedMedia":[{"name":"Courier","type":"Newspaper","contactFirstName":"Jo","email":"x","contactStatus":"contacted"}]})",
     R"({"savedMedia":[{"name":"Courier","type":"Newspaper","contactFirstName":"Al","email":"y","contactStatus":"contacted"}]})"},
    {"a document signed there keeps this machine's file",
     R"({"documents":[{"id":1,"isSigned":false,"uploadedFilePath":"/there/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":false,"uploadedFilePath":"/here/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":true,"uploadedFilePath":"/there/a.pdf"}]})",
     R"({"documents":[{"id":1,"isSigned":true,"uploadedFilePath":"/here/a.pdf"}]})"},
    {"a document removed there is gone, also where its file was attached",
     R"({"documents":[{"id":1,"uploadedFilePath":null}]})",
     R"({"documents":[{"id":1,"uploadedFilePath":"/here/a.pdf"}]})", R"({"documents":[]})", R"({"documents":[]})"},

    {"days that agree in date, venue and place are joined singly",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"","confirmed":false},{"date":"2","notes":"","confirmed":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early","confirmed":false},{"date":"2","notes":"","confirmed":false}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"","confirmed":false},{"date":"2","notes":"","confirmed":true}]}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01","itinerary":[{"date":"1","notes":"early","confirmed":false},{"date":"2","notes":"","confirmed":true}]}]})"},
    {"an older plan added there does not displace the one in use here", R"({"tourPlan":[{"createdAt":"2026-01-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-03-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"},{"createdAt":"2026-03-01"}]})"},
    {"an archived plan taken up again there is in use here",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-01-01"},{"createdAt":"2026-02-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-02-01"},{"createdAt":"2026-01-01"}]})",
     R"({"tourPlan":[{"createdAt":"2026-02-01"},{"createdAt":"2026-01-01"}]})"},

    {"guests and addresses of both, one guest changed by each",
     R"({"savedVenues":[{"venueId":"1","alternativeEmails":["a"],"confirmedSchedule":{"guestList":[{"id":"g","name":"Jo","plusOnes":0}]}}]})",
     R"({"savedVenues":[{"venueId":"1","alternativeEmails":["a","b"],"confirmedSchedule":{"guestList":[{"id":"g","name":"Jo","plusOnes":2},{"id":"h","name":"Al","plusOnes":0}]}}]})",
     R"({"savedVenues":[{"venueId":"1","alternativeEmails":["c"],"confirmedSchedule":{"guestList":[{"id":"g","name":"Joe","plusOnes":0}]}}]})",
     R"({"savedVenues":[{"venueId":"1","alternativeEmails":["c","b"],"confirmedSchedule":{"guestList":[{"id":"g","name":"Joe","plusOnes":2},{"id":"h","name":"Al","plusOnes":0}]}}]})"},
    {"answers to one form",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"activeAdvanceTemplate":{"id":"f"},"advanceData":{"x":"1","y":"1"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"activeAdvanceTemplate":{"id":"f"},"advanceData":{"x":"2","y":"1"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"activeAdvanceTemplate":{"id":"f"},"advanceData":{"x":"1","y":"3"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"activeAdvanceTemplate":{"id":"f"},"advanceData":{"x":"2","y":"3"}}}]})"},
    {"the venue's answers win over a change here",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"pending_venue","notes":"","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"draft","notes":"Ask Jo","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","notes":"","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","notes":"Ask Jo","venueSubmission":{"doorsTime":"19:00"}}}]})"},
    {"answers accepted here stay accepted",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"confirmed","venueSubmission":null}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"doorsTime":"19:00"}}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"confirmed","venueSubmission":null}}]})"},
    {"a venue that got an id here is the same one",
     R"({"savedVenues":[{"venueId":"","venueName":"Blue Room","location":"Leeds","about":""}]})",
     R"({"savedVenues":[{"venueId":"12","venueName":"Blue Room","location":"Leeds","about":""}]})",
     R"({"savedVenues":[{"venueId":"","venueName":"blue room ","location":"Leeds","about":"Cosy"}]})",
     R"({"savedVenues":[{"venueId":"12","venueName":"blue room ","location":"Leeds","about":"Cosy"}]})"},
    {"details that one wrote while the other locked them are open again",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"19:00","status":"draft"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"19:00","status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","status":"draft"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","status":"draft","isReopened":true}}]})"},
    {"so are those that both locked in different words",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"19:00","status":"draft"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"21:00","status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","status":"draft","isReopened":true}}]})"},
    {"details that were unlocked there, changed and locked anew are agreed",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"19:00","guestList":[],"status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"19:00","guestList":[{"id":"g"}],"status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","guestList":[],"status":"confirmed"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"doorsTime":"20:00","guestList":[{"id":"g"}],"status":"confirmed"}}]})"},
    {"a show taken back here, changed there, stays",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":""}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":null}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":"Stairs"}}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"notes":"Stairs"}}]})"},
    {"answers also arrive among venues that share a key",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"pending_venue"}},{"venueId":"1"}]})",
     R"({"savedVenues":[{"venueId":"1","about":"x","confirmedSchedule":{"status":"pending_venue"}},{"venueId":"1"}]})",
     R"({"savedVenues":[{"venueId":"1","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"a":"b"}}}]})",
     R"({"savedVenues":[{"venueId":"1","about":"x","confirmedSchedule":{"status":"venue_submitted","venueSubmission":{"a":"b"}}}]})"},
    {"candidates that were removed, and found again, on either side", R"({"removedCandidates":["A-","B-","C-"]})",
     R"({"removedCandidates":["B-","C-","D-"]})", R"({"removedCandidates":["A-","B-","E-"]})",
     R"({"removedCandidates":["B-","D-","E-"]})"},
    {"candidates of both sides but those saved since",
     R"({"savedVenues":[],"discoveredVenues":[{"venueName":"A"},{"venueName":"B"}]})",
     R"({"savedVenues":[{"venueName":"A"}],"discoveredVenues":[{"venueName":"B"}]})",
     R"({"savedVenues":[],"discoveredVenues":[{"venueName":"A"},{"venueName":"B","about":"x"},{"venueName":"C"}]})",
     R"({"savedVenues":[{"venueName":"A"}],"discoveredVenues":[{"venueName":"B","about":"x"},{"venueName":"C"}]})"},
};

} // namespace

TEST(TourJoin, JoinsWhatTwoSidesChanged) {
    for (const auto &c : cases) {
        const JsonObject joined = joinTours({KnownTour{tour(c.kept)}}, tour(c.mine), tour(c.theirs));
        const JsonObject expected = tour(c.joined);
        for (const auto &member : expected)
            EXPECT_EQ(joined[member.key].toUtf8().toStdString(), member.value.toUtf8().toStdString()) << c.what;
    }
}

namespace {

// Of the days of a plan, as in "1 Hall!, 2 -, 3 Club (Keys at the bar)": confirmed at the Hall, then off.
JsonObject planned(const QString &days) {
    Json::List itinerary;
    for (const QString &day : days.split(", ")) {
        const QString note = day.section('(', 1).chopped(day.contains('(') ? 1 : 0);
        QString venue = day.section(' ', 1, 1);
        const bool isConfirmed = venue.endsWith('!'), isShow = venue != "-";
        itinerary << JsonObject{{"day", day.section(' ', 0, 0).toInt()},
                                {"date", "2026-03-0" + day.section(' ', 0, 0)},
                                {"activity", isShow ? "Show Day" : "Day Off"},
                                {"venueName", isShow ? venue.remove('!') : QString()},
                                {"confirmed", isConfirmed},
                                {"notes", note}};
    }
    return {{"tourPlan", Json::List{JsonObject{{"createdAt", "2026-01-01"}, {"itinerary", itinerary}}}}};
}

} // namespace

TEST(TourJoin, WhatIsWrittenOfADayFollowsItWhereItWasMoved) {
    const struct {
        const char *what, *known, *mine, *theirs, *joined;
    } all[] = {
        {"moved here, written and confirmed there", "1 Hall, 2 -, 3 Club", "1 -, 2 Hall, 3 Club",
         "1 Hall (Keys), 2 - (Sleep), 3 Club!", "1 - (Sleep), 2 Hall (Keys), 3 Club!"},
        {"two pairs changed places, and a third day got another venue", "1 Hall, 2 -, 3 Club, 4 Barn, 5 Pub",
         "1 -, 2 Hall, 3 Club, 4 Barn, 5 Loft", "1 Hall, 2 -, 3 Barn, 4 Club, 5 Pub (Late)",
         "1 -, 2 Hall, 3 Barn, 4 Club, 5 Loft (Late)"},
        {"one show moved to two places is where it was put here, and no other is lost", "1 Hall, 2 Club, 3 Barn",
         "1 Club, 2 Hall, 3 Barn", "1 Barn, 2 Club, 3 Hall", "1 Club, 2 Hall, 3 Barn"},
        {"replaced here, confirmed there: the new venue is not confirmed", "1 Hall", "1 Club", "1 Hall!", "1 Club"},
        {"a longer tour here, a shorter one there, and a note on a day that went", "1 Hall, 2 -, 3 -",
         "1 Hall, 2 -, 3 - (Sleep), 4 -", "1 Hall (Keys)", "1 Hall (Keys), 3 - (Sleep), 4 -"},
    };
    for (const auto &[what, known, mine, theirs, joined] : all)
        EXPECT_EQ(joinTours({KnownTour{planned(known)}}, planned(mine), planned(theirs))[u"tourPlan"].toUtf8(),
                  planned(joined)[u"tourPlan"].toUtf8())
            << what;
}

TEST(TourJoin, OneSidedChangesPassWhole) {
    for (const auto &c : cases) {
        const JsonObject kept = tour(c.kept), mine = tour(c.mine), theirs = tour(c.theirs);
        for (const auto &member : mine) {
            if (member.key == "discoveredVenues") continue; // never shrink
            EXPECT_TRUE(sameContent(joinTours({KnownTour{kept}}, mine, kept)[member.key], member.value))
                << "only here: " << c.what;
            EXPECT_TRUE(sameContent(joinTours({KnownTour{kept}}, kept, theirs)[member.key], theirs[member.key]) ||
                        member.key == "documents")
                << "only there: " << c.what;
        }
    }
}

// Somebody may build on a state that an upload from here has replaced since.
TEST(TourJoin, KnowsWhoHasSeenWhatWasSent) {
    const JsonObject none = tour(R"({"reminders":[]})"), one = tour(R"({"reminders":[{"id":"a","text":"1"}]})"),
                     changed = tour(R"({"reminders":[{"id":"a","text":"2"}]})");
    const auto reminders = [](const QList<KnownTour> &common, const JsonObject &mine, const JsonObject &theirs) {
        return QString::fromUtf8(joinTours(common, mine, theirs)[u"reminders"].toUtf8());
    };
    const QString kept = R"([{"id":"a","text":"1"}])", gone = "[]";
    EXPECT_EQ(reminders({{none}, {one, KnownTour::Ours}}, none, one), gone) << "arrived, and removed here since";
    EXPECT_EQ(reminders({{none}, {one, KnownTour::Ours}}, one, none), kept)
        << "not arrived, or overwritten by who didn't see it";
    EXPECT_EQ(reminders({{one}}, one, none), gone) << "removed there";
    EXPECT_EQ(reminders({{none}, {one}}, one, none), gone) << "removed there by who had made it";
    EXPECT_EQ(reminders({{one}, {changed, KnownTour::Ours}}, changed, none), R"([{"id":"a","text":"2"}])")
        << "removed there by who may not have seen the change";

    const JsonObject a = tour(R"({"name":"A"})"), b = tour(R"({"name":"B"})"), c = tour(R"({"name":"C"})");
    EXPECT_EQ(joinTours({{a}, {b, KnownTour::Ours}}, b, a)[u"name"], Json("B")) << "overwritten by who didn't see it";
    const KnownTour sent{b, KnownTour::Ours};
    EXPECT_EQ(joinTours({{a}, sent, {a}, sent}, b, a)[u"name"], Json("B")) << "overwritten once more";
    EXPECT_EQ(joinTours({{a}, sent, {a}, sent, {a}, sent}, b, a)[u"name"], Json("A")) << "put back by who has seen it";
    EXPECT_EQ(joinTours({{a}, {b, KnownTour::Ours}}, b, c)[u"name"], Json("C"))
        << "changed there, before or after it arrived";
    EXPECT_EQ(joinTours({{a}, {b, KnownTour::Ours}}, c, tour(R"({"name":"D"})"))[u"name"], Json("C"))
        << "changed on both sides";
}

TEST(TourJoin, AnInvoiceChangedThereRightAfterItsUploadIsOne) {
    const JsonObject none = tour(R"({"invoices":[]})"),
                     mine = tour(R"({"invoices":[{"invoiceNumber":"7","timestamp":"2026-02-01","notes":""}]})"),
                     theirs = tour(R"({"invoices":[{"invoiceNumber":"7","timestamp":"2026-02-01","notes":"Thanks"}]})");
    EXPECT_TRUE(
        sameContent(joinTours({{none}, {mine, KnownTour::Ours}}, mine, theirs)[u"invoices"], theirs[u"invoices"]));
}

TEST(TourJoin, ABatchOfInvoicesMadeOnTwoMachinesIsOne) {
    // "7 Hall 100 @1 paid": number, client, price, when it was made and its status
    const auto invoices = [](const QString &texts) {
        Json::List list;
        for (const QString &text : texts.split(", ", Qt::SkipEmptyParts)) {
            const QStringList words = text.split(' ');
            list << JsonObject{{"invoiceNumber", words[0]},
                               {"toName", words[1]},
                               {"clientId", words[1] + "-Leeds"},
                               {"items", Json::List{JsonObject{{"unitPrice", words[2].toDouble()}}}},
                               {"timestamp", words[3]},
                               {"issuedStatus", words.value(4, "not_issued")}};
        }
        return JsonObject{{"invoices", list}};
    };
    const auto told = [](const JsonObject &tour) {
        QStringList texts;
        for (const Json &each : tour[u"invoices"].list()) {
            const QString status = each[u"issuedStatus"].toString();
            texts << each[u"invoiceNumber"].toString() + ' ' + each[u"toName"].toString() + ' ' +
                         each[u"items"].list().first()[u"unitPrice"].text().section('.', 0, 0) + ' ' +
                         each[u"timestamp"].toString() + (status == "not_issued" ? QString() : ' ' + status);
        }
        texts.sort();
        return texts.join(", ");
    };
    const struct {
        const char *what, *mine, *theirs, *joined;
    } all[] = {
        {"one from each", "7 Hall 100 @1, 8 Club 50 @1", "7 Hall 100 @2, 8 Club 50 @2", "7 Hall 100 @1, 8 Club 50 @1"},
        {"issued or paid wins", "7 Hall 100 @1, 8 Club 50 @1 paid", "7 Hall 100 @2 issued, 8 Club 50 @2 issued",
         "7 Hall 100 @2 issued, 8 Club 50 @1 paid"},
        {"another price", "7 Hall 100 @1", "7 Hall 120 @2", "7 Hall 100 @1, 7 Hall 120 @2"},
        {"two of one machine", "7 Hall 100 @1, 7 Hall 100 @2", "", "7 Hall 100 @1, 7 Hall 100 @2"},
        {"and one of the other", "7 Hall 100 @1, 7 Hall 100 @2", "7 Hall 100 @3", "7 Hall 100 @1, 7 Hall 100 @2"},
        {"one that both have, and one that came there", "7 Hall 100 @1", "7 Hall 100 @1, 7 Hall 100 @2",
         "7 Hall 100 @1, 7 Hall 100 @2"},
    };
    for (const auto &[what, mine, theirs, joined] : all) {
        const JsonObject here = invoices(mine), there = invoices(theirs), none = invoices("");
        EXPECT_EQ(told(joinTours({{none}}, here, there)), joined) << what;
        EXPECT_EQ(told(joinTours({{none}}, there, here)), joined) << what << ", joined there";
        EXPECT_EQ(told(joinTours({{none}, {here, KnownTour::Ours}}, here, there)), joined)
            << what << ", by who doesn't say what he knew";
        EXPECT_EQ(told(joinTours({{there}}, there, invoices(joined))), joined) << what << ", read there";
    }
}

namespace {

// "Fee: 500/Doors: 7!" is signed, "Fee: 500/Doors: 7 issued" was sent, "Fee: 500! issued" both; nobody has this contract
// when it is empty.
JsonObject withContract(const QString &told) {
    if (told.isEmpty()) return {{"documents", Json::List()}};
    const bool isIssued = told.endsWith(" issued");
    const QString text = told.chopped(isIssued ? 7 : 0);
    const bool isSigned = text.endsWith('!');
    const JsonObject contract{{"id", 1LL << 50},
                              {"documentName", "Deal"},
                              {"content", text.chopped(isSigned).replace('/', '\n')},
                              {"isSigned", isSigned},
                              {"issuedStatus", isIssued ? "issued" : "not_issued"}};
    return {{"documents", Json::List{contract}}};
}

QString contractsIn(const JsonObject &tour) {
    QStringList texts;
    QSet<qint64> ids;
    for (const Json &each : tour[u"documents"].list()) {
        const QString status = each[u"issuedStatus"] == Json("issued") ? " issued" : "";
        texts << each[u"content"].toString().replace('\n', '/') + (each[u"isSigned"].toBool() ? "!" : "") + status;
        ids << each[u"id"].toInteger();
    }
    EXPECT_EQ(ids.size(), texts.size());
    return texts.join(", ");
}

} // namespace

TEST(TourJoin, ATextThatWasChangedWhileItWasSignedOrSentStandsBesideThatOne) {
    const struct {
        const char *what, *known, *mine, *theirs, *joined;
    } all[] = {
        {"signed there", "Fee: 5", "Fee: 6", "Fee: 5!", "Fee: 5!, Fee: 6"},
        {"signed there in another text", "Fee: 5", "Fee: 6", "Fee: 7!", "Fee: 7!, Fee: 6"},
        {"sent and changed here", "Fee: 5", "Fee: 6 issued", "Fee: 5!", "Fee: 5!, Fee: 6 issued"},
        {"sent before it was changed", "Fee: 5 issued", "Fee: 6 issued", "Fee: 5!", "Fee: 5!, Fee: 6"},
        {"made on both", "", "Fee: 6", "Fee: 5!", "Fee: 5!, Fee: 6"},
        {"both signed one text", "Fee: 5", "Fee: 5!", "Fee: 5!", "Fee: 5!"},
        {"both changed it alike", "Fee: 5", "Fee: 6", "Fee: 6!", "Fee: 6!"},
        {"deleted here", "Fee: 5", "", "Fee: 5!", "Fee: 5!"},
        {"signed before", "Fee: 5!", "Fee: 6", "Fee: 5!", "Fee: 6"},
        {"both signed a text of their own", "Fee: 5", "Fee: 6!", "Fee: 7!", "Fee: 6!, Fee: 7!"},
        {"signed once more here", "Fee: 5!", "Fee: 6!", "Fee: 7", "Fee: 6!, Fee: 7"},
        {"sent here and signed there", "Fee: 5", "Fee: 5 issued", "Fee: 5!", "Fee: 5! issued"},
        {"sent on both and signed there", "Fee: 5", "Fee: 5 issued", "Fee: 5! issued", "Fee: 5! issued"},
        {"sent there", "Fee: 5", "Fee: 6", "Fee: 5 issued", "Fee: 5 issued, Fee: 6"},
        {"signed, then sent there", "Fee: 5!", "Fee: 6", "Fee: 5! issued", "Fee: 5! issued, Fee: 6"},
        {"sent before", "Fee: 5 issued", "Fee: 6 issued", "Fee: 5 issued", "Fee: 6 issued"},
        {"not sent after all", "Fee: 5 issued", "Fee: 6 issued", "Fee: 5", "Fee: 6"},
        {"signed in another text, and taken back there", "Fee: 5!", "Fee: 6!", "Fee: 5", "Fee: 6!"},
        {"changed here, and sent no longer there", "Fee: 5! issued", "Fee: 6 issued", "Fee: 5!", "Fee: 6"},
    };
    for (const auto &[what, known, mine, theirs, joined] : all) {
        const KnownTour common{withContract(known)};
        const JsonObject here = withContract(mine);
        JsonObject there = withContract(theirs);
        there.set("name", "North");
        const JsonObject both = joinTours({common}, here, there);
        EXPECT_EQ(contractsIn(both), joined) << what;
        EXPECT_TRUE(sameTour(joinTours({common}, there, here), both)) << what << ", joined there";
        EXPECT_TRUE(sameTour(joinTours({common, {here, KnownTour::Ours}}, here, there), both))
            << what << ", by who doesn't say what he knew";
        EXPECT_TRUE(sameTour(joinTours({common}, both, here), both)) << what << ", and an old copy came once more";
        EXPECT_TRUE(sameTour(joinTours({{there}}, both, there), both)) << what << ", read before it went up";
    }
}

TEST(TourJoin, OfTwoTextsThatWereSentNoneIsLost) {
    const KnownTour known{withContract("Fee: 5")};
    const JsonObject six = withContract("Fee: 6 issued"), seven = withContract("Fee: 7 issued");
    const JsonObject both = joinTours({known}, six, seven);
    EXPECT_EQ(contractsIn(both), "Fee: 6 issued, Fee: 7 issued");
    for (const JsonObject &old : {six, seven}) EXPECT_TRUE(sameTour(joinTours({known}, old, both), both));
    EXPECT_TRUE(sameTour(joinTours({known}, seven, six), both));
}

TEST(TourJoin, ThreeComputersMakeOneSecondContractWhoeverJoinsFirst) {
    const KnownTour known{withContract("Fee: 5/Doors: 7/Hotel")};
    const JsonObject agreed = withContract("Fee: 5/Doors: 7/Hotel!"), fee = withContract("Fee: 6/Doors: 7/Hotel"),
                     doors = withContract("Fee: 5/Doors: 8/Hotel");
    const QString expected = "Fee: 5/Doors: 7/Hotel!, Fee: 6/Doors: 8/Hotel";
    QList<const JsonObject *> order{&agreed, &fee, &doors};
    std::ranges::sort(order);
    do {
        const JsonObject two = joinTours({known}, *order[0], *order[1]);
        EXPECT_EQ(contractsIn(joinTours({known}, two, *order[2])), expected);
        EXPECT_EQ(contractsIn(joinTours({known}, *order[2], two)), expected);
    } while (std::ranges::next_permutation(order).found);
    const JsonObject withFee = joinTours({known}, fee, agreed), withDoors = joinTours({known}, doors, agreed);
    EXPECT_EQ(contractsIn(joinTours({{agreed}}, withFee, withDoors)), expected) << "each read the signed one first";
}

TEST(TourJoin, ASecondContractIsChangedAndSignedLikeAnyOther) {
    const auto with = [](JsonObject tour, qsizetype place, const QString &key, const Json &value) {
        Json::List contracts = tour[u"documents"].list();
        JsonObject contract = contracts[place].map();
        contract.set(key, value);
        contracts[place] = contract;
        tour.set("documents", contracts);
        return tour;
    };
    const JsonObject known = withContract("Fee: 5"), written = withContract("Fee: 6"),
                     both = joinTours({{known}}, written, withContract("Fee: 5!"));
    EXPECT_EQ(contractsIn(joinTours({{written}}, withContract("Fee: 7"), both)), "Fee: 5!, Fee: 7")
        << "its writer went on before he saw it";
    EXPECT_EQ(contractsIn(joinTours({{known}}, withContract("Fee: 8"), with(both, 1, "isSigned", true))),
              "Fee: 5!, Fee: 6!, Fee: 8")
        << "signed, too, before a third text came";
    const JsonObject reopened = with(both, 0, "isSigned", false);
    EXPECT_EQ(contractsIn(joinTours({{reopened}}, with(reopened, 0, "content", "Fee: 9"), both)),
              "Fee: 5!, Fee: 6, Fee: 9")
        << "the first one was signed once more";
}

TEST(TourJoin, AnInvoiceIsKnownByItsClientsId) {
    const JsonObject kept = tour(R"({"invoices":[{"invoiceNumber":"7","toName":"Hall","clientId":"id-1"}]})"),
                     renamed = tour(R"({"invoices":[{"invoiceNumber":"7","toName":"Hall Ltd","clientId":"id-1"}]})"),
                     paid =
                         tour(R"({"invoices":[{"invoiceNumber":"7","toName":"Hall","clientId":"id-1","paid":true}]})");
    EXPECT_TRUE(sameContent(joinTours({{kept}}, renamed, paid)[u"invoices"], paid[u"invoices"]));
}

TEST(TourJoin, NothingIsLostAmongRecordsThatShareAnIdentity) {
    const JsonObject kept = tour(R"({"documents":[{"id":0,"content":"a"},{"id":0,"content":"b"}]})"),
                     mine = tour(R"({"documents":[{"id":0,"content":"a"},{"id":0,"content":"B"}]})"),
                     theirs = tour(R"({"documents":[{"id":0,"content":"a"},{"id":0,"content":"b"},{"id":4}]})");
    EXPECT_EQ(joinTours({KnownTour{kept}}, mine, theirs)[u"documents"].list().size(), 3);
}
