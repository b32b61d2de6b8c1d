import { randomBytes } from 'node:crypto';
import type { MessageMode } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import { Emitter } from '../../common/Emitter';
import { messageOf } from '../../common/promises';
import type { Link } from '../engine/Pipe';
import { KEY_LENGTH, SYNC_PATH } from '../origin/AppOrigin';
import { type BridgeSettings, type FromPage, type Outcome, openBridgeEnd, type ToPage } from './inPage/bridgeEnd';
import { createCodec } from './inPage/codec';
import { sourceOf } from './sourceOf';

/** The page keeps what it has said until it is confirmed; this much may gather. */
const CONFIRM_AFTER_CHARACTERS = 16_384;
const codec = createCodec();

type TransportEvents = {
  windowCommand: [name: string, args: unknown[]];
  trouble: [sentence: string];
};

/**
 * The host's end of one page's bridge. One-way messages and requests come over the debugging pipe, synchronous calls
 * over the loopback server. The latter bring along what the page said before them instead of waiting for it: once a
 * navigation has begun, the browser holds the pipe's events back until the page answers, which a blocked page cannot.
 */
export class BridgeTransport extends Emitter<TransportEvents> {
  readonly key = randomBytes(KEY_LENGTH / 2).toString('hex');
  private readonly settings: BridgeSettings = {
    origin: APP_ORIGIN,
    key: this.key,
    binding: 'postToHost',
    inbox: `_${randomBytes(8).toString('hex')}`,
    syncUrl: APP_ORIGIN + SYNC_PATH,
    platform: process.platform,
    arch: process.arch,
  };
  private readonly heardCounts = new Map<string, number>();
  private unconfirmedCharacters = 0;

  constructor(
    private readonly link: Link,
    private readonly deliver: (mode: MessageMode, channel: string, args: unknown[]) => unknown,
  ) {
    super();
    link.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === this.settings.binding && payload.startsWith(this.key)) void this.hear(payload.slice(KEY_LENGTH));
    });
  }

  install(bridgeName: string, script: string): Promise<unknown> {
    const pageRuntime = `${sourceOf(openBridgeEnd)}(${JSON.stringify(this.settings)}, ${sourceOf(createCodec)}())`;
    // Strict, so that a function of the page cannot reach the arguments of its callers.
    const source = `'use strict';((pageRuntime) => { if (!pageRuntime) return;\n${script}\n})(${pageRuntime});
//# sourceURL=bridge/${bridgeName}.js`;
    return Promise.all([
      this.link.send('Runtime.addBinding', { name: this.settings.binding }),
      this.link.send('Page.addScriptToEvaluateOnNewDocument', { source }),
    ]);
  }

  post(message: ToPage): void {
    const call = `window.${this.settings.inbox}?.("${this.key}", ${JSON.stringify(codec.encode(message))})`;
    // No other document may see the key, whatever it has defined under the inbox's name.
    this.link.tell('Runtime.evaluate', { expression: `location.origin === "${APP_ORIGIN}" && ${call}`, silent: true });
  }

  private async hear(text: string): Promise<void> {
    try {
      const message = codec.decode(text) as FromPage;
      const [mode, documentId, count, channel, args] = message;
      if (count <= (this.heardCounts.get(documentId) ?? 0)) return;
      this.heardCounts.set(documentId, count);
      this.confirmNowAndThen(documentId, count, text.length);
      if (mode === 'window') this.emit('windowCommand', channel, args);
      else if (mode === 'invoke') this.answer(`${documentId}/${count}`, await this.outcomeOf(mode, message));
      else await this.deliver('send', String(channel), args);
    } catch (error) {
      this.emit('trouble', `A message from a page failed: ${messageOf(error)}`);
    }
  }

  private answer(request: string, outcome: Outcome): void {
    try {
      this.post(['answer', request, outcome]);
    } catch (error) {
      this.post(['answer', request, { error: `The answer is not plain data: ${messageOf(error)}` }]);
    }
  }

  private async outcomeOf(mode: MessageMode, [, , , channel, args]: FromPage): Promise<Outcome> {
    try {
      return { value: await this.deliver(mode, String(channel), args) };
    } catch (error) {
      return { error: messageOf(error) };
    }
  }

  async answerSync(text: string): Promise<string> {
    try {
      const message = codec.decode(text) as FromPage;
      for (const earlier of message[5] ?? []) void this.hear(earlier);
      return codec.encode(await this.outcomeOf('sendSync', message));
    } catch (error) {
      return codec.encode({ error: messageOf(error) });
    }
  }

  private confirmNowAndThen(documentId: string, count: number, characters: number): void {
    this.unconfirmedCharacters += characters;
    if (this.unconfirmedCharacters < CONFIRM_AFTER_CHARACTERS) return;
    this.unconfirmedCharacters = 0;
    this.post(['heard', documentId, count]);
  }
}
