import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, onTestFinished, test, vi } from 'vitest';
import { hearDialogs, stageEachTest } from '../../testing';
import { config } from '../config';
import { decrypt, decryptText, encrypt, encryptForSending, encryptText } from '.';

stageEachTest();

const PASSWORD = '0123456789abcdefghij';
const KNOWN_RECORD =
  '03010001020304050607010203040506070802030405060708090a0b0c0d0e0f00017de0840a9c774e8e60472173c15db817070d92109c6309eb1c3b3249b5e262f7af942801ffd52b2744df058bb127b3fe';

test('writes and reads the record that other clients write and read', () => {
  const record = encrypt(PASSWORD, new TextEncoder().encode('abc'), {
    encryptionSalt: hexToBytes('0001020304050607'),
    hmacSalt: hexToBytes('0102030405060708'),
    iv: hexToBytes('02030405060708090a0b0c0d0e0f0001'),
  });

  expect(bytesToHex(record)).toBe(KNOWN_RECORD);
  expect(new TextDecoder().decode(decrypt(PASSWORD, record))).toBe('abc');
  expect(() => decrypt('another', record)).toThrow('HMAC mismatch or bad password.');
});

test.each(['a', 'exactly 16 bytes', 'Привет 👋🏽', '\uFEFFmarked'])(
  '"%s" survives, in a new record each time',
  (text) => {
    const record = encryptText(text);
    expect(decryptText(record)).toBe(text);
    expect(decryptText(record.toUpperCase())).toBe(text);
    expect(encryptText(text)).not.toBe(record);
  },
);

test('whatever is no sound record of ours is shown as it came', () => {
  const record = encryptText('secret');
  const tampered = [...record].map(
    (digit, at) => `${record.slice(0, at)}${digit === '0' ? 1 : 0}${record.slice(at + 1)}`,
  );
  const notText = bytesToHex(encrypt(config.AESPassword, Uint8Array.of(0xff, 0xfe)));

  for (const text of [
    '',
    'plain words',
    'cafe',
    record.slice(1),
    record.slice(0, 100),
    KNOWN_RECORD,
    notText,
    ...tampered,
  ]) {
    expect(decryptText(text)).toBe(text);
  }
});

test('a sender gets nothing to send when enciphering fails, and the user is told', () => {
  const alert = vi.fn();
  hearDialogs(alert);
  expect(encryptForSending('')).toBe('');
  expect(decryptText(encryptForSending('hello') ?? '')).toBe('hello');
  expect(alert).not.toHaveBeenCalled();

  const randomSource = vi.spyOn(crypto, 'getRandomValues').mockImplementation(() => {
    throw new Error('no entropy');
  });
  onTestFinished(() => randomSource.mockRestore());

  expect(encryptText('hello')).toBe('');
  expect(encryptForSending('hello')).toBeNull();
  expect(alert.mock.calls).toMatchObject([[{ title: 'Something went wrong', cancelBtn: 'Close' }]]);
});
