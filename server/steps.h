// What a drive script can do beside the steps of a finger, a step a line:
//   enter                   the city, from the start of the game on
//   train                   as many soldiers as site 6 takes, at once
//   push COMMAND JSON      tell the player that through the push channel
//   reply MESSAGE JSON     put these members into every answer to that message from now on
//   go SITE                 bring that site of the city into the middle
//   open NAME [JSON LIST]   open that screen or popup of ui/doors, with these arguments
//   home                    close all that lies over the city or the world
//   guide STEP              the tutorial goes on with that step of model/guide.h
//   led SECONDS [away]      the player follows the tutorial from now on, reads each page for so long, and hears of the
//                           server, or loses the line, before each touch; 0 ends it
//   raid scout | attack [troops]    a lord of the neighbourhood sets out for the player's city, or his troops abroad
//   raid knight             the Black Knight comes
//   event CODE SECONDS      that event of the calendar begins or ends in so many
//   later SECONDS           so much time passes at once
//   away SECONDS           be gone for so long: all connections break, new ones are refused
// Times are written as in server/replies: "now+90".
#pragma once

class GameServer;

void addDriveSteps(GameServer& server);
