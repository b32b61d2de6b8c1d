import type { ServerState } from '../core';
import { encipher } from '../messages/cipher';
import { type Content, MESSAGE_TYPE } from '../messages/content';
import { withIds } from '../messages/posting';
import { picture } from '../samples/attachments';

const LINK_EVERY = 7;
const PICTURE_EVERY = 11;

/** What stands among the phrases of a lively chat. Each link leads to a page of its own, so that none is known yet. */
export function livelyTalk(state: ServerState): (index: number) => Content | undefined {
  const pictures = [picture(state, 'lake'), picture(state, 'cover')];
  return (index) => {
    if (index % LINK_EVERY === 0) {
      const message = encipher(`Stand ${index}: https://example.com/fair/badges?stand=${index}`);
      return { type: MESSAGE_TYPE.text, message };
    }
    const { file } = (index % PICTURE_EVERY === 0 && pictures[index % pictures.length]) || {};
    return file && { type: MESSAGE_TYPE.file, file: withIds(file) };
  };
}
