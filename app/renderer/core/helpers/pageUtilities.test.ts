import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { afterEach, describe, expect, test, vi } from 'vitest';
import {
  asyncScrollIntoView,
  checkAvailabilityItemInContextMenu,
  checkBitrate,
  checkDelay,
  checkLosses,
  checkRate,
  checkRtt,
  copyToClipBoard,
  createLogFile,
  downloadFile,
  getArrowTooltipOffsetX,
  getDiagnosticReport,
  getRandomString,
  isWasmSupported,
  mergeChat,
  updateChatDI,
} from '.';

afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('a room update', () => {
  const createChat = () =>
    new Backbone.Model({
      chatId: 'r',
      room: { name: 'Old', users: [{ id: 'a' }, { id: 'b' }], usersCount: 2, link: { url: 'x' } },
    });

  test('removes members and the link, and tells the listeners', () => {
    const chat = createChat();
    const changes: string[] = [];
    chat.on('all', (name) => name.includes(':') && changes.push(name));
    mergeChat(chat, { name: 'New', deletedUsers: ['a'], usersCount: 1, linkId: null, readOnly: 1 });
    expect(chat.attributes).toMatchObject({
      isReadOnly: 1,
      room: { name: 'New', users: [{ id: 'b' }], usersCount: 1, link: null },
    });
    expect(changes).toEqual(['change:isReadOnly', 'change:room']);
  });

  test('with a count of 0 keeps the count, and for another chat changes nothing', () => {
    const chat = createChat();
    expect(updateChatDI({ _id: 'other', name: 'New' }, [chat])).toBeNull();
    expect(updateChatDI({ _id: 'r', usersCount: 0 }, [chat])?.get('room')).toMatchObject({
      name: 'Old',
      usersCount: 2,
      link: { url: 'x' },
    });
  });
});

test('menus lose their unavailable items at every depth', () => {
  const items = [{ option: 'a', submenu: [{ option: 'x' }, { option: 'b' }] }, { option: 'x' }];
  expect(checkAvailabilityItemInContextMenu(items, (option) => option !== 'x')).toEqual([
    { option: 'a', submenu: [{ option: 'b' }] },
  ]);
  expect(checkAvailabilityItemInContextMenu(items, undefined)).toBe(false);
});

describe('copying', () => {
  test('puts the text on the clipboard, whatever is selected', async () => {
    document.body.innerHTML = '<button>Copy</button><textarea>selected</textarea>';
    const field = document.querySelector('textarea') as HTMLTextAreaElement;
    document.querySelector('button')?.addEventListener('click', () => {
      field.select();
      copyToClipBoard('two\nlines');
    });
    await page.getByRole('button').click();
    field.focus();
    await userEvent.paste();
    expect(field.value).toBe('two\nlines');
  });

  test('throws when the engine refuses', () => {
    vi.spyOn(document, 'execCommand').mockReturnValue(false);
    expect(() => copyToClipBoard('text')).toThrow();
  });
});

test('a script is not downloaded', () => {
  expect(() => downloadFile(' JavaScript:alert(1)', 'a.txt')).toThrow();
});

describe('scrolling to an element', () => {
  function addFarElement() {
    document.body.innerHTML =
      '<div style="height: 100px; overflow: auto"><div style="height: 5000px"></div><p>End</p></div>';
    return document.querySelector('p') as HTMLElement;
  }

  test('ends only when the element has stood still for three frames', async () => {
    vi.useFakeTimers();
    const element = addFarElement();
    const tops = [30, 20, 20, 20, 10, 10, 10, 10];
    vi.spyOn(element, 'getBoundingClientRect').mockImplementation(() => new DOMRect(0, tops.shift()));
    const scrolled = asyncScrollIntoView(element, { behavior: 'instant' });
    await vi.runAllTimersAsync();
    await scrolled;
    expect(tops).toEqual([]);
    expect(element.parentElement?.scrollTop).toBeGreaterThan(4000);
  });

  test('fails when time runs out, and for what is no element', async () => {
    vi.useFakeTimers();
    const failure = expect(asyncScrollIntoView(addFarElement(), {}, 20)).rejects.toThrow('in time');
    await vi.advanceTimersByTimeAsync(20);
    await failure;
    expect(vi.getTimerCount()).toBe(0);
    await expect(asyncScrollIntoView(null)).rejects.toThrow(TypeError);
  });
});

test.each([
  ['at the left corner', 0, 300, 3, 7],
  ['under the mouse', 0, 300, 40, 40],
  ['at the right corner', 0, 300, 95, 80],
  ['of a narrow target', 0, 40, 30, 7],
  ["of a tooltip moved in from the window's edge", -90, 90, 5, 35],
])('the arrow %s', (_, from, width, offsetX, expected) => {
  const left = from < 0 ? window.innerWidth + from : from;
  expect(getArrowTooltipOffsetX({ clientX: left + offsetX, offsetX }, { left, right: left + width, width }, 100)).toBe(
    expected,
  );
});

test.each<[string, (value: number) => number, number[]]>([
  ['bitrate at 1080 lines', (value) => checkBitrate(value, 1080), [4001, 4000, 1001, 1000]],
  ['bitrate at 720 lines', (value) => checkBitrate(value, 720), [2001, 2000, 501, 500]],
  ['bitrate at 480 lines', (value) => checkBitrate(value, 480), [1201, 1200, 401, 400]],
  ['bitrate of sound', (value) => checkBitrate(value), [701, 700, 201, 200]],
  ['frame rate', checkRate, [21, 20, 11, 10]],
  ['round trip', checkRtt, [99, 100, 500, 501]],
  ['delay', checkDelay, [299, 300, 999, 1000]],
  ['losses', checkLosses, [0.9, 1, 5, 5.1]],
])('the grade of the %s changes at its limits', (_, check, values) => {
  expect(values.map(check)).toEqual([3, 2, 2, 1]);
});

test('the diagnostic report of a video can be saved', async () => {
  const stream = document.createElement('canvas').captureStream();
  const [track] = stream.getTracks();
  const video = Object.assign(document.createElement('video'), {
    srcObject: stream,
    mediaStream: {
      label: 'ben#primary',
      videoSupplier: { session: { conference: { me: { id: 'anna' } } } },
      videoBuffer: { getTrack: () => track },
    },
  });
  expect(JSON.parse(await createLogFile(getDiagnosticReport(video)).text())).toMatchObject({
    type: 'VIDEO',
    receiverId: 'anna',
    receivingMediaStreamId: 'ben#primary',
    paused: true,
    srcObject: { id: stream.id, tracks: [{ id: track?.id, kind: 'video', readyState: 'live' }] },
    mediaStream: { audioBufferTrackId: null, videoBufferTrackId: track?.id },
  });

  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(getDiagnosticReport(document.body)).toBeNull();
});

test('WebAssembly counts as missing when the engine refuses to compile', () => {
  expect(isWasmSupported()).toBe(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(WebAssembly, 'Module').mockImplementation(() => {
    throw new Error('Refused');
  });
  expect(isWasmSupported()).toBe(false);
});

test('random texts have the length asked for and fit into ids', () => {
  const texts = Array.from({ length: 50 }, () => getRandomString(16));
  expect(new Set(texts.filter((text) => /^[a-z\d]{16}$/i.test(text))).size).toBe(50);
});
