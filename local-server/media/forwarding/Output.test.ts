/*
 * Checks what a viewer receives from an Output when the packets behind it switch layers, wrap
 * their numbers or make no sense. Fake senders cut small VP8 frames into packets and publish them
 * to a real Source. Delivery is synchronous, so each expectation can follow directly on the
 * sending.
 */
import { expect, test, vi } from 'vitest';
import { Output } from './Output';
import { Layer, type Numbered, Source } from './Source';
import { cutVp8Frame } from './vp8';

const UNLIMITED = { bitrate: Infinity, area: Infinity };

/** A sender's layer, whose numbers begin just before they wrap. A picture's last byte tells its width. */
function layerOf(source: Source, width: number, bitrate: number) {
  const askedForKeyFrame = vi.fn();
  const layer = new Layer(bitrate, askedForKeyFrame);
  // The layers start at different numbers, 65533 for width 320 and 65532 for 640, so numbers
  // passed on unchanged would show at a switch.
  let [sequenceNumber, pictureId] = [65_534 - width / 320, 32_766];
  const publish = (payload: Buffer) =>
    source.publish({
      layer,
      sequenceNumber: sequenceNumber++ % 65_536,
      timestamp: pictureId * width,
      marker: true,
      payload,
    });
  return {
    askedForKeyFrame,
    pad: () => publish(Buffer.alloc(0)),
    send(kind: 'key' | 'delta') {
      const frame = Buffer.alloc(11, kind === 'key' ? 0 : 1);
      frame.writeUInt16LE(width, 6);
      frame.writeUInt16LE(width / 2, 8);
      // Gives 32 or 64, by which the test below tells the layers apart.
      frame[10] = width / 10;
      cutVp8Frame(frame, pictureId++).forEach(publish);
    },
  };
}

test('a viewer gets one unbroken run that begins, and changes layers, at key frames', () => {
  const source = new Source();
  const [small, large] = [layerOf(source, 320, 200_000), layerOf(source, 640, 1_000_000)];
  const sendBoth = (kind: 'key' | 'delta') => [small, large].map((layer) => layer.send(kind));
  sendBoth('key');
  const got: Numbered[] = [];
  const output = new Output(source, 'video', UNLIMITED, (packet) => got.push(packet));
  sendBoth('delta');
  // The large layer is asked twice or more, but Layer lets only one request through in 300 ms.
  expect([got.length, large.askedForKeyFrame.mock.calls.length]).toEqual([0, 1]);

  // The large layer's key frame starts the run. Its padding takes no number away, and the small
  // layer's is ignored. After the new limit the large layer still delivers one more delta, until
  // the small one's key frame takes over: three packets of 64, then two of 32.
  sendBoth('key');
  large.pad();
  small.pad();
  sendBoth('delta');
  output.setLimits({ ...UNLIMITED, area: 320 * 160 });
  expect(small.askedForKeyFrame).toHaveBeenCalledOnce();
  sendBoth('delta');
  sendBoth('key');
  sendBoth('delta');

  expect(got.map(({ payload }) => payload.at(-1))).toEqual([64, 64, 64, 32, 32]);
  expect(got.map(({ sequenceNumber }) => sequenceNumber)).toEqual([1, 2, 3, 4, 5]);
  expect(got.map(({ payload }) => payload.readUInt16BE(2) & 0x7fff)).toEqual([1, 2, 3, 4, 5]);
  const timestamps = got.map(({ timestamp }) => timestamp);
  // The Set drops duplicates, so equal timestamps fail here as well as falling ones.
  expect(timestamps).toEqual([...new Set(timestamps)].sort((a, b) => a - b));
});

test('packets that are cut short or made up break nothing', () => {
  const source = new Source();
  const camera = layerOf(source, 320, 0);
  const send = vi.fn();
  new Output(source, 'video', UNLIMITED, send);
  camera.send('key');
  // The layer already being shown is reused, since packets of any other would not get as far as
  // the renumbering.
  const [layer] = source.layers;
  for (let first = 0; first < 256; first++) {
    for (let length = 1; length < 18; length++) {
      const payload = Buffer.alloc(length, 0xf0).fill(first, 0, 1);
      source.publish({ layer: layer as Layer, sequenceNumber: first, timestamp: 0, marker: false, payload });
    }
  }
  // Forgets the key frame and whatever odd packets were forwarded, so that exactly the one delta
  // counts.
  send.mockClear();
  camera.send('delta');
  expect(send).toHaveBeenCalledOnce();
});
