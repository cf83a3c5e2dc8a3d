/*
 * Makes the server's features, one Add for each. The order is part of the behaviour: a feature
 * that asks for another in its constructor must come after it, and one that only asks later, while
 * running, need not. A new feature takes effect only once it has its line here, at a place that
 * suits both rules and the order of events.
 */
#include "Server/Feature.h"
#include "Server/Features/Activity/ActivityFeature.h"
#include "Server/Features/Activity/SignInFeature.h"
#include "Server/Features/Administration/AdministrationFeature.h"
#include "Server/Features/Adore/AdoreFeature.h"
#include "Server/Features/Audience/AudienceFeature.h"
#include "Server/Features/BigScreen/BigScreenFeature.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Contest/ContestFeature.h"
#include "Server/Features/Date/DateFeature.h"
#include "Server/Features/EmotionFace/EmotionFaceFeature.h"
#include "Server/Features/Entry/EntryFeature.h"
#include "Server/Features/Favourite/FavouriteFeature.h"
#include "Server/Features/Feedback/FeedbackFeature.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/LiveApp/LiveAppFeature.h"
#include "Server/Features/Lottery/LotteryFeature.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/Pay/PayFeature.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Server/Features/Profile/ProfileFeature.h"
#include "Server/Features/Ranking/RankingFeature.h"
#include "Server/Features/TruthActGame/TruthActGameFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"

// In this order the features are made, hear what happens, and play.
void Server::AddFeatures(RoomServer& server)
{
    server.Add<EntryFeature>();
    server.Add<AdministrationFeature>();
    server.Add<ProfileFeature>();
    server.Add<AudienceFeature>();
    server.Add<ChatFeature>();
    // Before GiftFeature, whose constructor gets the WalletFeature and keeps a reference to it.
    server.Add<WalletFeature>();
    server.Add<GiftFeature>();
    server.Add<PayFeature>();
    // Plays before BigScreenFeature, so when the simulated host asks whether the stage is held, he
    // gets the answer from before that feature's own turn.
    server.Add<DateFeature>();
    server.Add<BigScreenFeature>();
    server.Add<TruthActGameFeature>();
    server.Add<EmotionFaceFeature>();
    server.Add<ActivityFeature>();
    server.Add<SignInFeature>();
    server.Add<MovieFeature>();
    server.Add<PeerageFeature>();
    server.Add<LiveAppFeature>();
    server.Add<AdoreFeature>();
    server.Add<RankingFeature>();
    server.Add<ContestFeature>();
    server.Add<LotteryFeature>();
    server.Add<NoticeFeature>();
    server.Add<FavouriteFeature>();
    server.Add<FeedbackFeature>();
}
