#include "Benchmarks/Endurance/Storm.h"

#include "Platform/Core/Clock.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Peerage/PeerageFeature.h"

using namespace Server;

Storm::Storm(RoomServer& server, Crowd& crowd, Manner manner)
    : m_server(server),
      m_crowd(crowd),
      m_manner(manner),
      m_start(Clock::Now64())
{
    // Invents so many people in advance that the crowd invents nobody during the storm.
    while (crowd.Away().size() < crowd.There().size() * 9 / 4)
        crowd.Invent();
    m_timer.SetInterval(1000 / manner.burstsPerSecond);
}

// Makes up for ticks that came late, so that a slow client gets no less than a fast one.
void Storm::CatchUp()
{
    for (; m_gifts < (Clock::Now64() - m_start) / 20; ++m_gifts)
    {
        for (int line = 0; line < 4; ++line)
            Talk();
        Give();
        ComeAndGo();
        ComeAndGo();
    }
}

void Storm::Talk()
{
    constexpr std::string_view lines[] = {"大家晚上好", "哈哈哈哈 😀", "666",
                                          "这期嘉宾颜值好高，我一定要看到最后", "hello 🌹🌹🌹"};
    m_server.Get<ChatFeature>().Say(*m_crowd.Somebody(),
                                    std::string(m_crowd.Pick(lines)) + std::to_string(m_crowd.Roll(1000)));
}

void Storm::Give()
{
    constexpr uint32_t smallGifts[] = {Shop::candy, Shop::kiss, Shop::balloon};
    const auto guests = m_crowd.Guests();
    const uint32_t gift = m_manner.hasMovies && m_gifts % 50 == 0 ? Shop::teddy : m_crowd.Pick(smallGifts);
    User& receiver = guests.empty() ? m_crowd.Host() : *m_crowd.Pick(guests);
    m_server.Get<GiftFeature>().Treat(*m_crowd.Somebody(), receiver, gift, 1);
}

void Storm::ComeAndGo()
{
    User* leaver = m_crowd.Somebody();
    while (m_crowd.room.SeatOf(leaver->Uid()))
        leaver = m_crowd.Somebody();
    User& comer = *m_crowd.Pick(m_crowd.Away());
    // A peer enters with a movie, unless the title has lapsed.
    if (!m_manner.hasMovies)
        m_server.Get<PeerageFeature>().SetSpent(comer, PeerageFeature::PriceOf(1), true);
    m_server.Enter(comer, m_crowd.room);
    m_server.Leave(*leaver);
}
