#pragma once

#include <cstdint>

// The times of all that the simulated people do, in seconds, and in one place so that they add up to an
// evening: in five minutes a newcomer sees an introduction, gifts and a couple, and is never crowded.
namespace Server::Rhythm
{
// By the dice: once in so many seconds, on average.
struct About
{
    uint32_t every;
};
// At fixed times, counted from when a client enters a room without other clients. Without `every`, only once.
struct At
{
    int64_t first;
    int64_t every = 0;
};

// The crowd
inline constexpr int64_t headStart = 60; // seconds that are played at once when the crowd is made
inline constexpr About arrival{3};
inline constexpr About arrivalWhenFull{12};
inline constexpr About departure{8};

// Profiles
inline constexpr About like{10};
inline constexpr int64_t likeBack = 4;
inline constexpr At peerArrival{.first = 35, .every = 300};
inline constexpr At peerRise{.first = 170, .every = 600};

// The audience
inline constexpr At strayVoice{.first = 15, .every = 45};

// Chat
inline constexpr About smallTalk{3};
inline constexpr int64_t chatWelcome = 3; // after the entry, as is chatHint
inline constexpr int64_t chatHint = 12;
inline constexpr int64_t muting = 30; // of whoever advertises
inline constexpr int64_t cheerAfterCouple = 2;

// Gifts
inline constexpr About smallGift{6};
inline constexpr About flowers{25};
inline constexpr About combo{50};
inline constexpr At greatGift{.first = 25, .every = 60}; // only these bring a movie

// The date
inline constexpr About bringUp{3};
inline constexpr int64_t opening = 10;
inline constexpr int64_t openingWithFreeSeats = 90;
inline constexpr int64_t choosing = 30;
inline constexpr About choice{8};
inline constexpr About changeOfHeart{100};
inline constexpr int64_t result = 25;
inline constexpr int64_t parting = 15; // after the result has come

// The big screen
inline constexpr int64_t introduction = 8; // of each guest
inline constexpr int64_t wordOfTheHost = 4;
inline constexpr int64_t dialogue = 10; // of two guests
inline constexpr At showerOfGifts{.first = 15, .every = 100};

// The truth game
inline constexpr int64_t auction = 30;
inline constexpr About bid{4};
inline constexpr int64_t lastCall = 2; // no more bids, and not sold yet
inline constexpr int64_t question = 6;
inline constexpr int64_t questionOfAClient = 60; // at most
inline constexpr int64_t answer = 5;
inline constexpr int64_t answerOfAClient = 20;
inline constexpr int64_t applause = 5; // before the question is marked as finished, and after

// Emotion faces
inline constexpr About emotionFace{7};

// Activities
inline constexpr At banner{.first = 20};
inline constexpr int64_t congratulation = 5; // for each couple

// Movies
inline constexpr At movingHat{.first = 6, .every = 60}; // unless a hat moves already
inline constexpr int64_t wings = 600;                   // of a guest who had none

// The contest
inline constexpr At contest{.first = 30, .every = 600}; // its result stays for five minutes
inline constexpr int64_t contestLength = 180;
inline constexpr About rivalGift{7}; // in the other room

// The lottery
inline constexpr At lotteryWin{.first = 45, .every = 60};
inline constexpr At lotteryCall{.first = 10, .every = 200};

// The notice
inline constexpr At newNotice{.first = 240, .every = 240};
} // namespace Server::Rhythm
