/*
 * Renders the conference header in fixed call situations, so its looks can be compared side by
 * side. The calls at the top run once on import and set up the user, server version and devices
 * before any state is drawn. Each state is a function made by bars(), which gives every look its
 * own container and view.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import type { ConferenceAttributes, ConferenceStateAttributes } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { recordCalls } from '../../testing/recordCalls';
import { toolsCall } from '../testing/toolsCall';
import { ConferenceHeaderView } from '.';
import { plugInDevices } from './devices.fixture';

recordCalls({ onClose() {} });
loginUserManager.setUser({ _id: 'anna', type: 1 });
runServerVersion('1.11.0');
plugInDevices();

/**
 * The placement is told by two flags: full page, docked, and small when neither is set. They are
 * spread first in each look, and the situation is added on top.
 */
const FULL = { fullScreen: true, modal: false };
const DOCKED = { fullScreen: false, modal: true };
const SMALL = { fullScreen: false, modal: false };
const ALL_ON = { camera: true, isScreenShared: true, isRecording: true, isHandRaised: true, raisedHands: 3 };
/**
 * Without "as const" the uses would widen to string and no longer fit the state's attributes.
 */
const OPENING = { camera: true, cameraUse: 'opening', microphoneUse: 'opening' } as const;
const ALL_OFF = { microphone: false, speaker: false };

/**
 * The state comes first because every look has one, while the call's attributes may be left out.
 * toolsCall() takes them the other way round.
 */
type Look = [facts: ConferenceStateAttributes, attributes?: Partial<ConferenceAttributes>];

/** In a container as wide as the window gives it. */
const bars =
  (container: string, width: string, ...looks: Look[]) =>
  async (place: HTMLElement) => {
    place.style.cssText = 'display: flex; flex-wrap: wrap; gap: 16px; width: 100%';
    for (const [facts, attributes] of looks) {
      const holder = document.createElement('div');
      holder.className = `conference ${container}`;
      holder.dataset.theme = 'dark';
      holder.style.cssText = `width: ${width}; background: var(--main-header-bg-color)`;
      place.append(holder);
      holder.append(new ConferenceHeaderView(toolsCall(attributes, facts)).render().el);
    }
    // The state counts as drawn only after 300 ms, which leaves time for work that the views
    // finish after render().
    await new Promise((settled) => setTimeout(settled, 300));
  };

/**
 * The looks aim at the extremes: a name of 306 characters (17 times 18), 120 raised hands beside
 * 3, and widths from 280px to the full page. "satisfies" checks the shape without widening the
 * type.
 */
export default {
  states: {
    'full page': bars(
      'conference--full',
      '100%',
      [{ ...FULL, ...ALL_ON, remoteControl: { status: 'MASTER' } as never }],
      [{ ...FULL, ...ALL_OFF, raisedHands: 120, isFullVideo: true }, { name: 'A very long name '.repeat(18) }],
      [{ ...FULL, ...OPENING }],
      [
        { ...FULL, isRecording: true },
        { callType: 'conference', userStatus: 0 },
      ],
    ),
    'full page of the smallest window': bars('conference--full', '752px', [{ ...FULL, ...ALL_ON }]),
    docked: bars(
      'conference--modal',
      '280px',
      [{ ...DOCKED, ...ALL_ON }],
      [{ ...DOCKED, ...OPENING }],
      [{ ...DOCKED, ...ALL_OFF }, { typeUnion: 1 }],
    ),
    small: bars(
      'conference--small',
      'max-content',
      [{ ...SMALL, ...ALL_ON }],
      [{ ...SMALL, ...OPENING }],
      [{ ...SMALL, ...ALL_OFF }],
    ),
  },
} satisfies GalleryPage;
