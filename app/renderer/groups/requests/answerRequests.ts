import { CLIENT_ERROR } from '../../connection/rest';
import { ask, type Ending, tell, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel, createEvents } from '../../core/bus';
import { getChatIdFromRoomID } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type ChatRoom, findListedChat, roomChanges, untilChatGoes } from '../../records/chats';
import {
  type AccessRequestCountModel,
  type AccessRequestModel,
  AccessRequestService,
  type AccessRequestsCollection,
} from '../../records/rooms';
import { questionByCount, questionByNames, type Verdict } from './requestQuestion';

// Each asks first, for as long as `panel` is there. What an answer did comes back as the server's events; a refused one
// leaves its rows.

const chatIdOf = ({ roomID }: AccessRequestsCollection) => getChatIdFromRoomID(roomID) ?? '';

/** Its rows tell what it has done. Only a request that is no longer there needs no word: somebody else was faster. */
function tellIfRefused(answer: PromiseLike<unknown>): void {
  void answer.then(undefined, ({ status }) => status === CLIENT_ERROR.NOT_FOUND || tell());
}

async function confirm(
  verdict: Verdict,
  title: string,
  until: Ending[],
  answerIt: () => PromiseLike<unknown>,
): Promise<void> {
  const answer = { title: localizationManager.get(verdict), isDanger: verdict === 'reject' };
  if (await ask({ title, answers: [answer], until })) tellIfRefused(answerIt());
}

/** Another administrator may be faster. */
export function answerSingle(verdict: Verdict, request: AccessRequestModel, panel: Ending): void {
  const named = { _id: String(request.id), name: request.get('user')?.name };
  const action = () => AccessRequestService[`${verdict}SingleRequest`](named._id);
  confirm(verdict, questionByNames(verdict, [named]), [untilEvent(request, 'remove'), panel], action);
}

/** Other administrators answer requests, too, and more people ask: it goes when it would be worded differently by now. */
function untilReworded(
  question: () => string,
  requests: AccessRequestsCollection,
  counter: AccessRequestCountModel,
): Ending {
  const asked = question();
  return (close) => {
    const listener = createEvents();
    const check = () => question() === asked || close();
    listener.listenTo(requests, 'change:selectedItems', check);
    listener.listenTo(counter, 'change:count', check);
    return () => void listener.stopListening();
  };
}

/** `counter` is that of all the room's requests, loaded or not. */
export function answerSelected(
  verdict: Verdict,
  requests: AccessRequestsCollection,
  counter: AccessRequestCountModel,
  panel: Ending,
): void {
  const ids = requests.selectedModels.map(({ _id }) => _id);
  const question = () => {
    const count = counter.get('count') ?? requests.length;
    if (!requests.isSelectAll) return questionByNames(verdict, requests.selectedModels);
    return questionByCount(verdict, count - requests.selectedModels.length, count);
  };
  const action = () =>
    requests.isSelectAll
      ? AccessRequestService[`${verdict}AllRequests`](chatIdOf(requests), ids)
      : AccessRequestService[`${verdict}MultipleRequests`](ids);
  const until = [untilChatGoes(requests.roomID), panel, untilReworded(question, requests, counter)];
  confirm(verdict, question(), until, action);
}

/** "All" are those who had asked when the question was: it goes when somebody else does. */
function untilAnotherAsks(counter: AccessRequestCountModel): Ending {
  let known = counter.get('count') ?? 0;
  return (close) => {
    const listener = createEvents();
    listener.listenTo(counter, 'change:count', () => {
      const count = counter.get('count') ?? 0;
      if (count > known) close();
      known = count;
    });
    return () => void listener.stopListening();
  };
}

export function answerAll(
  verdict: Verdict,
  requests: AccessRequestsCollection,
  counter: AccessRequestCountModel,
  panel: Ending,
): void {
  const action = () => AccessRequestService[`${verdict}AllRequests`](chatIdOf(requests));
  const title = localizationManager.get(`access-requests-${verdict}-all-modal-title`);
  confirm(verdict, title, [untilChatGoes(requests.roomID), panel, untilAnotherAsks(counter)], action);
}

/** Its requests are not those of the link that has expired. */
function untilNewLink(roomID: string): Ending {
  return (close) => {
    const listener = createEvents();
    listener.listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, (update: ChatRoom) => {
      if (update.roomID === roomID && 'link' in roomChanges({}, update)) close();
    });
    return () => void listener.stopListening();
  };
}

export async function openExpiredLinkModal(requests: AccessRequestsCollection, panel: Ending): Promise<void> {
  const isSure = await ask({
    title: localizationManager.get('access-request-by-link-limited'),
    subtitle: findListedChat(requests.roomID)?.getChatInfo().title,
    message: `${localizationManager.get('validity-link-expired')}.`,
    answers: [{ title: localizationManager.get('access-requests-reject-all'), isDanger: true }],
    cancelBtn: localizationManager.get('close'),
    until: [panel, untilNewLink(requests.roomID)],
  });
  if (isSure) tellIfRefused(AccessRequestService.rejectAllRequests(chatIdOf(requests)));
}
