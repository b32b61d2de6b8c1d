/** What the engine reports of a media device, as a plain record. */
export type DeviceRecord = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'kind' | 'label'>;

export type DeviceChoice = Partial<Omit<DeviceRecord, 'kind'>>;

/** Without an id the engine chooses, and the device is called so. */
export function completeChoice(choice: DeviceChoice, defaultLabel: string): Omit<DeviceRecord, 'kind'> {
  const { deviceId = 'default', groupId = '', label } = choice;
  return { deviceId, groupId, label: label ?? (deviceId === 'default' ? defaultLabel : '') };
}
