import { loginUserManager } from '../../connection/session';
import { encryptForSending } from '../../core/cipher';
import { OutComingMessageBuilder } from './OutComingMessageBuilder';
import { OutComingMessageDirector, type Written } from './OutComingMessageDirector';
import type { OutgoingMessage } from './OutgoingMessage';

const director = new OutComingMessageDirector(loginUserManager, { encryptText: encryptForSending });

/** Null when the text could not be enciphered. The user has then been told: leave the text where it is. */
export function buildMessage(recipe: keyof OutComingMessageDirector, data: Written): OutgoingMessage | null {
  return director[recipe](new OutComingMessageBuilder(), data)?.getMessage() ?? null;
}
