import { expect, test } from 'vitest';
import { parseServerAddress } from './serverAddress';

test.each([
  ['https://im.example', 'https://im.example'],
  [' HTTPS://Anna:secret@IM.Example:443/?from=mail#chats', 'https://im.example'],
  ['https://im.example:8443/Messenger//', 'https://im.example:8443/Messenger'],
  ['im.example', undefined],
  ['im.example:8443', undefined],
  ['file:///im', undefined],
])('"%s" is the server %s', (text, address) => expect(parseServerAddress(text)).toBe(address));
