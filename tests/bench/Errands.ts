/*
 * Does one person's side work in other chats during a long run, and keeps account of what must
 * come of it. `run` draws a kind of work and a chat and hands them to the caller's `insist`, which
 * may try them several times under different names. The works drive the app's page and note their
 * outcome in shared maps once their steps have gone through. Afterwards `faults` holds the noted
 * texts against the server's messages, with `repeatFailed` called between two looks, and
 * `draftFaults` holds the noted drafts against the composers.
 */
import type { Account, LocalServer } from '../../local-server';
import type { Dice } from '../../local-server/large-account/Dice';
import { decipher } from '../../local-server/messages/cipher';
import { selectMessages } from '../../local-server/messages/Message';
import { attach, attachmentRows, fileOf } from '../support/attaching';
import { findChatRow, openChat } from '../support/chats';
import { messageRow, scrollUpTo } from '../support/history';
import type { RunningApp } from '../support/RunningApp';
import { beginWithMessage, messageField, send } from '../support/writing';

const TO_CHANGE_IN_EACH = 10;
/** What was typed or sent is kept after a shorter pause, also through a kill. */
const THOUGHT_MS = 700;

/**
 * Writing and forwarding stand twice, so an even draw takes each of them in two of six cases. Each
 * word is also the name of the member that `run` calls, so the two must agree.
 */
const KINDS = ['write', 'write', 'sendFile', 'forward', 'forward', 'change'] as const;

type Work = (name: string, chat: Account) => Promise<void>;

/** What somebody does in other chats besides, and what must have become of it in the end. */
export class Errands {
  /** By text: the chat in which it must stand, once. Nothing for what must be gone. */
  private readonly expected = new Map<string, Account | undefined>();
  /**
   * What the composer must hold when the chat is opened again. An empty string demands an empty
   * composer, while a chat without an entry is not looked at. The works therefore delete the entry
   * before a step that may break off, and set it anew behind that step.
   */
  private readonly drafts = new Map<Account, string>();
  /**
   * `change` works on the first pair, which leaves the list only once both its messages are dealt
   * with.
   */
  private readonly toChange: { chat: Account; plan: string; mistake: string }[];
  /** In their order, for whoever looks for a fault's cause. */
  readonly deeds: string[] = [];
  private count = 0;

  /** `other` is whose messages are forwarded. */
  constructor(
    private readonly app: RunningApp,
    private readonly own: Account,
    private readonly other: Account,
    private readonly chats: Account[],
    private readonly server: LocalServer,
    private readonly dice: Dice,
  ) {
    // Beforehand: a message from elsewhere ends the draft of its chat.
    this.toChange = chats.flatMap((chat) =>
      Array.from({ length: TO_CHANGE_IN_EACH }, (_, index) => {
        // Index and login tell the texts apart, which they must be: they are keys in `expected`,
        // and rows are found by them.
        const [plan, mistake] = [`Plan ${index} for ${chat.login}.`, `Mistake ${index} for ${chat.login}.`];
        for (const text of [plan, mistake]) server.knobs.write(own.id, chat.id, text);
        return { chat, plan, mistake };
      }),
    );
  }

  /** `insist` repeats what an outage breaks off, under another name. */
  async run(insist: (name: string, work: (name: string) => Promise<void>) => Promise<void>): Promise<void> {
    // Drawn outside the callback, so that a repeat does the same work in the same chat and takes
    // no further draw from the dice.
    const kind = this.dice.pick(KINDS);
    const chat = this.dice.pick(this.chats);
    this.count += 1;
    await insist(`${this.own.login}'s errand ${this.count}`, (name) => {
      // Noted once for each attempt, so a repeated errand stands here several times.
      this.deeds.push(`${kind} ${chat.login}`);
      return this[kind](name, chat);
    });
  }

  private readonly write: Work = async (name, chat) => {
    await openChat(this.app, chat.name);
    const text = `${name}, half written.`;
    // Until the new text is in, the composer may hold the old one or the new one, so nothing is
    // expected of it.
    this.drafts.delete(chat);
    await messageField(this.app).fill(text);
    this.drafts.set(chat, text);
    await this.app.page.waitForTimeout(THOUGHT_MS);
  };

  private readonly sendFile: Work = async (name, chat) => {
    await openChat(this.app, chat.name);
    await attach(this.app, fileOf(this.app, `${name}.txt`, name));
    const caption = `${name}, with a file.`;
    this.drafts.delete(chat);
    await send(this.app, caption);
    await attachmentRows(this.app).first().waitFor({ state: 'detached' });
    await this.app.page.waitForTimeout(THOUGHT_MS);
    this.drafts.set(chat, '');
    // Reached only when the attachment has left the composer. An attempt that breaks off earlier
    // leaves no expectation behind, and the next one has a caption of its own.
    this.expected.set(caption, chat);
  };

  private readonly forward: Work = async (name, chat) => {
    const text = `${name}, to be forwarded.`;
    // Written by `other`, so `faults`, which asks for the own messages only, does not count this
    // original beside the forwarded copy. The chat with `other` must be open for its row to
    // appear.
    this.server.knobs.write(this.other.id, this.own.id, text);
    await messageRow(this.app, text).waitFor();
    await beginWithMessage(this.app, text, 'Forward');
    await (await findChatRow(this.app, chat.name)).click();
    const strip = this.app.page.locator('.dialog-keyboard').getByText(text);
    // Shows that the chosen chat has taken the message up. Before that, the field read below might
    // still be that of the chat just left.
    await strip.waitFor();
    // What was half written there leaves with it.
    const comment = (await messageField(this.app).textContent()) ?? '';
    this.drafts.delete(chat);
    await send(this.app);
    await strip.waitFor({ state: 'detached' });
    this.drafts.set(chat, '');
    this.expected.set(text, chat);
    // The half-written text is expected as a message of its own. If "x, half written." stood
    // there, `expected` gains two entries, and with an empty composer only one.
    if (comment) this.expected.set(comment, chat);
  };

  /**
   * Takes neither name nor chat: the first pair of `toChange` brings its own. With no pair left it
   * does nothing.
   */
  private readonly change: Work = async () => {
    const [next] = this.toChange;
    if (!next) return;
    const { chat, plan, mistake } = next;
    // "Plan 3 for x." becomes "Plan 3 for x has changed.", without the old text in it, so a search
    // for the plan no longer finds the changed message.
    const changed = plan.replace('.', ' has changed.');
    await openChat(this.app, chat.name);
    // In a repeat the plan may have been changed already. Then it is not found, and only the
    // mistake is left to do.
    if (await this.finds(plan)) {
      await beginWithMessage(this.app, plan, 'Edit');
      await send(this.app, changed);
      await messageRow(this.app, changed).waitFor();
    }
    if (await this.finds(mistake)) {
      await beginWithMessage(this.app, mistake, 'Delete');
      await this.app.button('Yes, for everyone').click();
      await messageRow(this.app, mistake).waitFor({ state: 'detached' });
    }
    // Comes last, so that an error further up leaves the pair in front for the next attempt.
    this.toChange.shift();
    this.expected.set(changed, chat).set(plan, undefined).set(mistake, undefined);
  };

  /** An earlier try may have reached the server. */
  private async finds(text: string): Promise<boolean> {
    // A history that has not loaded yet has no rows either. Waiting for any of these messages
    // keeps that from passing for a deleted one.
    await messageRow(this.app, /Plan|Mistake/)
      .last()
      .waitFor();
    // A search that ends in an error counts as not found.
    const row = await scrollUpTo(this.app, text).catch(() => undefined);
    return row !== undefined && (await row.count()) > 0;
  }

  /** Presses "Redo" wherever something has failed. */
  async repeatFailed(): Promise<void> {
    for (const chat of this.chats) {
      await openChat(this.app, chat.name);
      await messageField(this.app).waitFor();
      // The clicks are made within the page, so they reach the buttons of all loaded rows at once,
      // in view or not.
      await this.app.page.evaluate(() => {
        for (const redo of document.querySelectorAll<HTMLElement>('.js-repeat-send')) redo.click();
      });
    }
  }

  /** What is not as it should be on the server. */
  faults(): string[] {
    const { state } = this.server;
    const messages = selectMessages(state, 'WHERE authorId = ? AND NOT isDeleted', this.own.id).map(
      ({ roomID, content }) => ({ roomID, text: decipher(String(content.message ?? '')) }),
    );
    return [...this.expected].flatMap(([text, chat]) => {
      const rooms = messages.filter((message) => message.text === text).map(({ roomID }) => roomID);
      if (!chat) return rooms.length > 0 ? [`Still there: ${text}`] : [];
      // Right is exactly one copy, in a room whose id contains that of the chat. Two copies in the
      // right room are a fault, and so is one copy elsewhere.
      if (rooms.length === 1 && rooms[0]?.includes(chat.id)) return [];
      return [`"${text}" for ${chat.login} is ${rooms.length} times there, in ${rooms}`];
    });
  }

  async draftFaults(): Promise<string[]> {
    const faults: string[] = [];
    for (const [chat, text] of this.drafts) {
      await openChat(this.app, chat.name);
      await messageField(this.app).waitFor();
      // `textContent` reads once and waits for no particular text, so the draft gets this time to
      // appear.
      await this.app.page.waitForTimeout(THOUGHT_MS);
      const shown = await messageField(this.app).textContent();
      if (shown !== text) faults.push(`The draft for ${chat.login} is "${shown}" instead of "${text}"`);
    }
    return faults;
  }
}
