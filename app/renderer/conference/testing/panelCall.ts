import { samplePeople } from '../../../../local-server/people/samplePeople';
import { ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { ChatModel } from '../../records/chats';

const HAND = { handRaisedAt: 1_900_000_000_000 };
const SENDING = { media: { audio: 1, video: 1 } };

/** What some of the people do, by their place in the list. */
const DOINGS: object[] = [
  { userStatus: 3, ...SENDING },
  { userStatus: 2, media: { audio: 1, video: 0 }, secondaryMedia: { audio: 0, video: 1 } },
  { userStatus: 4, ...SENDING, docSharingId: 'plan' },
  { isTempSpeaker: true, ...HAND, ...SENDING },
  HAND,
];

/** The server's roster of a call in which every sixth has not joined. */
export function rosterAnswer(count: number, isModerated: boolean) {
  const people = Array.from({ length: count }, (_, index) => {
    const [login, name] = samplePeople[index] ?? [`user${index}`, `Colleague ${index}`];
    const doing = { userStatus: 0, media: { audio: 0, video: 0 }, ...DOINGS[index] };
    return { _id: login, veskoUserId: `p${index}`, userid: login, name, type: 1, onlineStatus: 1, ...doing };
  });
  const isAway = (index: number) => index % 6 === 5;
  const connected = people.filter((_, index) => !isAway(index));
  const [leading, speaking] = isModerated ? [2, 3] : [0, 0];
  const participants = {
    moderators: connected.slice(0, leading),
    speakers: connected.slice(leading, speaking),
    innerOnline: connected.slice(speaking),
    link: [{ _id: 'guest', name: '<b>Guest</b> of Anna', userid: 'guest@example.org', type: 4, userStatus: 0 }],
    phone: [{ _id: 'phone', name: '+7 (912) 345-67-89', type: 2, userStatus: 0, media: { audio: 1, video: 0 } }],
    notConnected: people.filter((_, index) => isAway(index)),
  };
  return { data: { participants, userCount: count + 2, allParticipants: true } };
}

/** A running group call with its whole roster read, for an administrator. No server is needed. */
export function panelCall(count: number, callType = 'conference', attributes: object = {}) {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  const room = { supportedCallTypes: [callType], userStatus: 3, link: { url: 'code', byApproveAccess: 1 } };
  const chatModel = new ChatModel({ chatId: 'team', chatType: 3, roomID: '3-team', room });
  const model = new ConferenceModel({
    ...{ _id: 'call', roomID: '3-team', typeUnion: 3, callType, userStatus: 3, usersCount: count + 2 },
    ...attributes,
  });
  const state = new ConferenceStateModel({ confId: 'call', open: true, raisedHands: 2, chatModel });
  const roster = model.conferenceParticipants;
  roster.set(roster.parse(rosterAnswer(count, callType === 'conference')));
  return { model, state, roster, chatModel };
}
