/*
 * Describes camera, microphone and speaker in one table, so that the rest of the code handles a
 * device kind without branching. A caller builds the select first, without devices, and fills it
 * with what `findDevices` gives; `settingOf` names the setting in which the choice belongs.
 */
import type { DeviceProvider, DeviceRecord } from '../../call-engine';
import { SelectComponent, SelectInputModel } from '../../components/controls/select';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import type { MediaAttributes } from '../../records/settings';

const LIST_WIDTH_PX = 350;

interface Source {
  title: string;
  /** Stands for a device without a label. */
  unnamed: string;
  list: 'videoInput' | 'audioInput' | 'audioOutput';
  choose: keyof DeviceProvider & `get${string}`;
  setting: 'videoInputId' | 'audioInputId' | 'audioOutputId';
}

/**
 * `as const` keeps the keys and names literal, which `DeviceKind` and the indexed provider calls
 * need, while `satisfies` still checks each entry against `Source`.
 */
const SOURCES = {
  camera: {
    title: 'video-input',
    unnamed: 'Default Camera',
    list: 'videoInput',
    choose: 'getVideoInput',
    setting: 'videoInputId',
  },
  microphone: {
    title: 'audio-input',
    unnamed: 'Default Microphone',
    list: 'audioInput',
    choose: 'getAudioInput',
    setting: 'audioInputId',
  },
  speaker: {
    title: 'audio-output',
    unnamed: 'Default Dynamics',
    list: 'audioOutput',
    choose: 'getAudioOutput',
    setting: 'audioOutputId',
  },
} as const satisfies Record<string, Source>;

export type DeviceKind = keyof typeof SOURCES;

export const DEVICE_KINDS = Object.keys(SOURCES) as DeviceKind[];

export const settingOf = (kind: DeviceKind) => SOURCES[kind].setting;

export function createDeviceSelect(kind: DeviceKind): SelectComponent<DeviceRecord> {
  const { title, unnamed } = SOURCES[kind];
  const model = new SelectInputModel<DeviceRecord>({
    title: localizationManager.get(title),
    minWidth: LIST_WIDTH_PX,
    // An empty label falls back too, so a nameless camera reads "Default Camera".
    displayFn: ({ label }) => label || unnamed,
    // Records with the same id are one device, even if their labels differ.
    compareWith: (one, other) => one.deviceId === other.deviceId,
  });
  return new SelectComponent({ model });
}

/** The devices that there are now, and which of them the settings mean. */
export async function findDevices(kind: DeviceKind, saved: MediaAttributes) {
  const { list, choose, setting } = SOURCES[kind];
  const provider = injector.get('device.provider');
  // Both are asked at once, and if either fails the whole call rejects.
  const [items, value] = await Promise.all([provider[list](), provider[choose](saved[setting])]);
  return { items, value };
}
