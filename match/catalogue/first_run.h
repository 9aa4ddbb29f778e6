// First run: what the settings hold before any screen has written them. Only what is missing is written.
//
// A lost line of the file, too: it could leave a switch on that no screen turns off. But progress that can't be read
// stays as it is until the player earns some: it may be read again one day.
#pragma once

// Full volume, and the campaign's first step open. At every start of the app.
void WriteStartDefaults();

// What screens had asked the host of matches for when the game ended is void. Before the first scene.
void ForgetRequests();

// A match of two people on one device without god powers: what the screens before a match hand over to it.
void WriteMatchDefaults();
