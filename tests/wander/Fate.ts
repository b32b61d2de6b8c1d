/*
 * Disturbs a running application while somebody uses it. `choose` draws a blow, and `strike` plays
 * it through the server's knobs and state, often with an undo that follows by timer. A blow
 * carries its own seed, so the same one can be struck again with the same draws. `interrupt` is
 * the other way in: it reloads, restarts or kills the application or ends its session, then brings
 * back line and login. Two public fields note the chats and the moment at which something unsent
 * or unsaved may have been lost.
 */
import type { LocalServer } from '../../local-server';
import { findConference, findPlace, isInCall, placesIn, runningConferences } from '../../local-server/calls/Conference';
import { CODE } from '../../local-server/core';
import { Dice } from '../../local-server/large-account/Dice';
import { encipher } from '../../local-server/messages/cipher';
import { selectMessages, visibleMessages } from '../../local-server/messages/Message';
import { changeMembers } from '../../local-server/rooms/membership';
import { findRoom, membersOf, ROLE } from '../../local-server/rooms/Room';
import type { RunningApp } from '../support/RunningApp';
import { chatsOf } from './chatsOf';
import type { Blow, Break } from './Deed';
import { lookAtWriting } from './eyes';

/**
 * An event hands its undo to `later`, which runs it after a drawn delay. An event that never calls
 * it leaves its effect in place.
 */
type Event = (dice: Dice, later: (undo: () => unknown) => void) => unknown;

/**
 * The least time between two expiries: after one at 0 s, a blow at 6 s does nothing and one at 11
 * s expires the tokens again.
 */
const TOKEN_LIFE_MS = 10_000;

/** What others, the server and the line do to somebody who knows nothing of it. */
export class Fate {
  /** What waited there to be sent went with the chat. */
  readonly closedChats = new Set<string>();
  /** A killed program has not yet written the last second. */
  crashedAt = 0;
  /**
   * The keys are both the text in the log and what a blow is looked up by. A blow that names a key
   * no longer here is logged but does nothing.
   */
  private readonly events: Record<string, Event>;
  /**
   * Zero lets the first expiry through.
   */
  private expiredAt = 0;

  constructor(
    private readonly server: LocalServer,
    private readonly app: RunningApp,
    private readonly log: (what: string) => void,
  ) {
    // The three groups share one set of names: of two equal names only the later event would
    // remain. `choose` picks from these keys, so adding or moving one can change what the same
    // dice give.
    this.events = { ...this.peoplesDoings(), ...this.ownDoingsElsewhere(), ...this.mishaps() };
  }

  /** Mostly something small, and at any moment of what she is doing. */
  choose(dice: Dice): Blow {
    // The event gets a seed instead of these dice, so however many draws it makes, the caller's
    // next choices stay the same.
    return { what: dice.pick(Object.keys(this.events)), afterMs: dice.below(600), luck: dice.below(2 ** 31) };
  }

  /**
   * Resolves once the event itself is over. Its undo may still be waiting then, and can fall into
   * a later step.
   */
  async strike({ what, afterMs, luck }: Blow): Promise<void> {
    const dice = new Dice(luck);
    // The undo comes 300 ms or more after the event asks for it, within about 3.3 seconds. The
    // server may have closed by then, so that is checked when the timer fires, not when it is set.
    // An undo that fails is only logged, like the event.
    const later = (undo: () => unknown) =>
      void setTimeout(() => !this.server.state.isClosed && this.attempt(undo), 300 + dice.below(3000));
    await new Promise((resolve) => setTimeout(resolve, afterMs));
    this.log(`  (${what})`);
    await this.attempt(() => this.events[what]?.(dice, later));
  }

  /** The message or the chat may have gone meanwhile. */
  private async attempt(event: () => unknown): Promise<void> {
    try {
      // Without `await`, a rejected promise would escape the `catch`.
      await event();
    } catch (error) {
      this.log(`  (it could not be: ${error})`);
    }
  }

  /** Ends well: the line is whole, and she is signed in. */
  async interrupt(what: Break): Promise<void> {
    const { app, server } = this;
    const [account] = server.accounts;
    this.log(`  (${what})`);
    // Typed text is kept 400 ms after the last key.
    await app.page.waitForTimeout(600);
    // Noted before the kill, so that the time it takes to start again does not count.
    if (what === 'crash') this.crashedAt = Date.now();
    if (what === 'crash') await app.kill();
    if (what === 'crash') await app.start();
    if (what === 'quit') await app.restart();
    // The page may be loading anew by itself.
    if (what === 'reload') await app.page.reload().catch(() => app.page.waitForLoadState());
    if (what === 'end of the session') server.knobs.revokeTokens(account.id);
    // An earlier blow may have left the line cut. This has to come before the wait below, since
    // signing in needs the server.
    server.knobs.behave();
    server.knobs.restoreLine();
    // The same name stands beside what she has written.
    const isIn = app.page.locator('#header').getByRole('button', { name: account.name });
    // Waits for whichever shows, as not every break signs her out. `first` is needed because
    // Playwright refuses a locator that matches two elements, and both could be there for a
    // moment.
    await isIn.or(app.button('Sign in')).first().waitFor();
    if (await isIn.isVisible()) return;
    await app.submitSignIn(account);
    await isIn.waitFor();
  }

  private peoplesDoings(): Record<string, Event> {
    const { server } = this;
    const { knobs, roomId, state } = server;
    const [anna, ...others] = server.accounts;
    // One of at most five accounts that follow hers in the list.
    const someone = (dice: Dice) => dice.pick(others.slice(0, 5)).id;
    // Messages address the group with this prefix, while the calls and the renaming below take the
    // bare id.
    const room = `3-${roomId}`;
    return {
      'somebody writes to her': (dice) => knobs.write(someone(dice), anna.id, 'Have you got a minute?'),
      'somebody writes in the open chat': async () => {
        const { roomID, other } = await this.openChat();
        knobs.write(other, roomID, 'And one more thing');
      },
      'somebody reacts in the open chat': async (dice, later) => {
        const { other, lastIds } = await this.openChat();
        const id = dice.pick(lastIds);
        knobs.react(other, id, '👍');
        later(() => knobs.react(other, id, '👍', false));
      },
      'somebody pins in the open chat': async (dice, later) => {
        const { other, lastIds } = await this.openChat();
        const id = dice.pick(lastIds);
        knobs.emitAs(other, 'pinMessages', { ids: [id], pinForAll: true, notifyOthers: true });
        later(() => knobs.emitAs(other, 'unpinMessage', { messageId: id }));
      },
      'somebody deletes in the open chat': async (dice) => {
        const { other, lastIds } = await this.openChat();
        // Only this person's own messages among the last ones shown qualify. With 7, 8 and 9 shown
        // and 8 and 12 their own, 8 is deleted; with no match nothing happens.
        const own = selectMessages(state, 'WHERE authorId = ? AND NOT isDeleted', other).map(({ id }) => id);
        const ids = lastIds.filter((id) => own.includes(id));
        if (ids.length > 0) knobs.emitAs(other, 'deleteMessage', { messageID: [dice.pick(ids)], delForAll: true });
      },
      'somebody writes to the group': (dice) => knobs.write(someone(dice), room, 'News for all of you'),
      'somebody writes and takes it back': (dice, later) => {
        const id = someone(dice);
        const { _id } = knobs.write(id, anna.id, 'Never mind');
        later(() => knobs.emitAs(id, 'deleteMessage', { messageID: [_id], delForAll: true }));
      },
      'somebody writes and corrects it': (dice, later) => {
        const id = someone(dice);
        const { _id } = knobs.write(id, room, 'At tne');
        later(() => knobs.requestAs(id, `POST /message/update/${_id}`, { message: encipher('At ten') }));
      },
      'she is taken out of a group, and comes back': (dice, later) => {
        // Leaves out the groups in which her status has the admin bit.
        const groups = state.store.all<{ roomId: string }>(
          'SELECT roomId FROM members WHERE userId = ? AND NOT status & ?',
          anna.id,
          ROLE.admin,
        );
        const group = findRoom(state, dice.pick(groups)?.roomId ?? '');
        if (!group) return;
        // Kept by name, and not removed when she comes back: her return does not bring back what
        // was waiting.
        this.closedChats.add(group.name);
        state.store.change(() => changeMembers(state, group, { removedIds: [anna.id] }));
        later(() => state.store.change(() => changeMembers(state, group, { added: [{ id: anna.id, status: 0 }] })));
      },
      'a photo comes': (dice) => knobs.sendSample(someone(dice), room, 'photo'),
      'somebody writes a text to her': (dice) => knobs.type(someone(dice), anna.id),
      'somebody calls': (dice, later) => {
        const { confId } = knobs.ringAs(someone(dice), anna.id);
        // The call may have ended by itself or through another blow, so it is looked up again when
        // the timer fires.
        later(() => findConference(state, confId) && knobs.endCall(confId));
      },
      'the group calls': (dice, later) => {
        const { confId } = knobs.ringAs(someone(dice), roomId);
        later(() => findConference(state, confId) && knobs.endCall(confId));
      },
      'somebody calls, and she answers elsewhere': (dice, later) => {
        const { confId } = knobs.ringAs(someone(dice), anna.id);
        // Both delays are drawn separately, so the end can come before her answer. The lookup then
        // turns the answer into nothing.
        later(() => findConference(state, confId) && knobs.joinCall(confId, anna.id));
        later(() => findConference(state, confId) && knobs.endCall(confId));
      },
      'somebody comes into her call, or leaves it': (dice) => {
        for (const { id } of runningConferences(state)) {
          // Having a place does not mean being in the call at present: that decides below whether
          // this person leaves or joins.
          const others = placesIn(state, id).filter(({ userId }) => userId !== anna.id);
          const place = dice.pick(others);
          if (isInCall(place)) knobs.leaveCall(id, place.userId);
          else knobs.joinCall(id, place.userId, { sharesScreen: dice.oneIn(2) });
        }
      },
      'her call ends': () => {
        // Calls in which she has no place go on.
        for (const { id } of runningConferences(state)) if (findPlace(state, id, anna.id)) knobs.endCall(id);
      },
      'the group is renamed': (dice) => knobs.renameRoom(anna.id, roomId, `Weekly sync ${dice.below(100)}`),
    };
  }

  /** On another device of hers. */
  private ownDoingsElsewhere(): Record<string, Event> {
    const { server } = this;
    const { knobs, state } = server;
    const [anna] = server.accounts;
    // A function, so that each event reads the chats as they are at that moment.
    const chats = () => chatsOf(server, anna.id);
    return {
      'she reads a chat elsewhere': (dice) => knobs.read(anna.id, dice.pick(chats()).roomID),
      'she reacts elsewhere': async (dice, later) => {
        const id = dice.pick((await this.openChat()).lastIds);
        knobs.react(anna.id, id, '🎉');
        later(() => knobs.react(anna.id, id, '🎉', false));
      },
      'she hides a message elsewhere': async (dice) => {
        const { lastIds } = await this.openChat();
        // Takes only what others wrote. The request below leaves out `delForAll`, unlike the
        // deletions by other people above.
        const others = selectMessages(state, 'WHERE authorId <> ?', anna.id).map(({ id }) => id);
        const ids = lastIds.filter((id) => others.includes(id));
        if (ids.length > 0) knobs.emitAs(anna.id, 'deleteMessage', { messageID: [dice.pick(ids)] });
      },
      // A text or a file would end the chat's draft on all devices: it counts as sent.
      'she sends a sticker elsewhere': async () => {
        const { roomID } = await this.openChat();
        knobs.sendSample(anna.id, roomID, 'sticker');
      },
      'she pins a chat elsewhere': (dice, later) => {
        const { id: chatId } = dice.pick(chats().filter(({ isListed }) => isListed));
        knobs.emitAs(anna.id, 'pinned', { chatId, state: 1 });
        later(() => knobs.emitAs(anna.id, 'pinned', { chatId, state: 0 }));
      },
    };
  }

  /** Where she is looking, and who else is there. */
  private async openChat() {
    // The page tells only the name of the open chat, and the server's list turns that into ids. If
    // no chat has this name, the group is taken, so events always have a target.
    const { state, accounts, roomId } = this.server;
    const { id: userId } = accounts[0];
    const { chat: name } = await this.app.page.evaluate(lookAtWriting);
    const group = { roomID: `3-${roomId}`, chatId: roomId };
    const { roomID, chatId } = chatsOf(this.server, userId).find((chat) => chat.name === name) ?? group;
    // The chat's id is that of a user when two people talk, and that of a room otherwise.
    const people = state.users.get(chatId) ? [chatId] : membersOf(state, chatId).map(({ id }) => id);
    // The limit applies before service messages are dropped, so there may be fewer than five ids,
    // or none: two service messages among the last five leave three.
    const last = visibleMessages(state, userId, roomID, 'ORDER BY messages.id DESC LIMIT 5');
    const lastIds = last.filter(({ content }) => !content.serviceMessage).map(({ id }) => id);
    // In a group this is the first member found who is not her. If there is none, the second
    // account steps in.
    return { roomID, other: people.find((id) => id !== userId) ?? accounts[1].id, lastIds };
  }

  private mishaps(): Record<string, Event> {
    const { knobs } = this.server;
    return {
      'all answers come late': (_, later) => {
        knobs.hold('');
        later(() => knobs.release());
      },
      'the next answers are errors': (dice) => knobs.answerWith({ path: '', status: 500, times: 1 + dice.below(3) }),
      'the next request is lost': () => knobs.dropRequest({ path: '' }),
      'the next text is lost on its way': () => knobs.swallowNext('sendMessage'),
      'the line is cut': (_, later) => {
        knobs.cutLine();
        later(() => knobs.restoreLine());
      },
      'the server closes the sockets': () => knobs.dismissSockets(),
      'the server starts anew, and does not take the next login': (dice) => {
        // The login's failure is arranged before the sockets close, because the page may connect
        // again at once.
        if (dice.oneIn(2)) knobs.swallowNext('login');
        else knobs.refuseSocketLogins(CODE.internal);
        knobs.dismissSockets();
      },
      'the token expires': () => {
        // Whoever is refused with a new one at once is signed out.
        if (Date.now() - this.expiredAt < TOKEN_LIFE_MS) return;
        // Set before the tokens expire, so that another blow right after this one already sees it.
        this.expiredAt = Date.now();
        knobs.expireTokens();
      },
    };
  }
}
