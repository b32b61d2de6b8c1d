import type { CallDevice, DeviceProvider, DeviceRecord } from '../../call-engine';
import { SelectComponent, SelectInputModel } from '../../components/controls/select';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';

const LIST_WIDTH_PX = 350;

const SOURCES = {
  camera: { list: 'videoInput', choose: 'getVideoInput', setting: 'videoInputId' },
  microphone: { list: 'audioInput', choose: 'getAudioInput', setting: 'audioInputId' },
  speaker: { list: 'audioOutput', choose: 'getAudioOutput', setting: 'audioOutputId' },
} as const satisfies Record<CallDevice, { list: keyof DeviceProvider; choose: keyof DeviceProvider; setting: string }>;

/** The devices of one kind. A choice goes into the settings, which the call's window follows. */
export class DeviceList {
  readonly model = new SelectInputModel<DeviceRecord>({
    isNeedPreview: false,
    minWidth: LIST_WIDTH_PX,
    displayFn: ({ label }) => label,
    compareWith: (one, other) => one.deviceId === other.deviceId,
    // Only what the user picks. The list also shows what stands in for a device that is gone for a moment.
    onSelect: (device) => void this.store(device),
  });
  readonly select = new SelectComponent<DeviceRecord>({ model: this.model });

  constructor(private readonly kind: CallDevice) {}

  /**
   * Without cameras or microphones the last list stays, and so does the stored choice. A list may take seconds: it must not
   * bring back what the user has changed meanwhile.
   */
  async update(): Promise<void> {
    const { list, choose } = SOURCES[this.kind];
    try {
      const provider = injector.get('device.provider');
      const { storedId } = this;
      const [devices, chosen] = await Promise.all([provider[list](), provider[choose](storedId)]);
      if (storedId !== this.storedId) return await this.update();
      this.model.value = chosen;
      if (devices.length > 0 || this.kind === 'speaker') this.model.items = devices;
    } catch (error) {
      log.error(`The devices of the ${this.kind} cannot be listed:`, error);
    }
  }

  /** Opens at the clicked element; a second click there closes. */
  toggle(anchor: Element): void {
    if (this.select.getSubview('panel')?.el.isConnected) {
      this.select.removeSubview('panel');
      return;
    }
    this.model.set({ keyElem: anchor });
    this.select.showOverlay();
  }

  private get storedId(): string | null | undefined {
    return injector.get('settings.model').media.toJSON()[SOURCES[this.kind].setting];
  }

  /** A device has no name, and may have no id, until its use is allowed. */
  private async store(device: DeviceRecord): Promise<void> {
    if (!device.label) await this.update();
    const isStored = (this.storedId || 'default') === device.deviceId;
    if (!device.deviceId || isStored) return;
    const settings = injector.get('settings.model');
    settings.media.set({ [SOURCES[this.kind].setting]: device.deviceId }, { silent: true });
    settings.save();
  }
}
