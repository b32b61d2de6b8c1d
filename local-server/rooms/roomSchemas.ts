/*
 * Describes what a client may send to create or change a room. Both schemas extend the same
 * optional settings, but creation comes as a form, whose lists and objects are text that has to be
 * unpacked first.
 */
import { z } from 'zod';
import { DrawableText, Id, IdList, PlainName, Switch, WholeNumber } from '../core';
import { PhoneSchema } from './phones';

/** A number in JSON, a digit in a form. */
const FormSwitch = WholeNumber.pipe(Switch);

const CallTypes = z.array(z.enum(['regular_call', 'conference']));

/**
 * Fields left out get their defaults in makeLink when a link is created.
 */
const LinkSettings = z
  .object({ duration: WholeNumber.pipe(z.number().min(0)), byApproveAccess: Switch, useOneTimePassword: Switch })
  .partial();

const SettingsSchema = z
  .object({
    name: PlainName.min(1).max(100),
    description: DrawableText.max(220).nullable(),
    readOnly: FormSwitch,
    /** Whether the room shall have one. */
    extensionNumber: FormSwitch,
    safeChat: FormSwitch,
    mobileOnlyMessageAccess: FormSwitch,
    guestMessageAccessForbidden: FormSwitch,
    showHandRaisedUsersToAll: FormSwitch,
    showCallStatisticsAdminsOnly: FormSwitch,
    allowReactions: FormSwitch,
    hideUsersWithoutAudioVideo: FormSwitch,
  })
  .partial();

/**
 * Of several link actions sent together the first that fits counts, in the order create, update,
 * delete.
 */
export const RoomUpdateSchema = SettingsSchema.extend({
  supportedCallTypes: CallTypes.min(1).optional(),
  link: z
    .union([
      z.object({ create: LinkSettings }),
      z.object({ update: LinkSettings.extend({ url: Id }) }),
      z.object({ delete: Id }),
    ])
    .optional(),
});

export type RoomUpdate = z.infer<typeof RoomUpdateSchema>;

/**
 * Call types may be empty here, and createRoom then leaves them out, whereas an update must name
 * at least one.
 */
export const NewRoomSchema = SettingsSchema.required({ name: true }).extend({
  supportedCallTypes: IdList.pipe(CallTypes),
  users: IdList,
  administrators: IdList,
  speakers: IdList,
  extPhones: jsonText(z.array(PhoneSchema)).default([]),
  extLnk: jsonText(LinkSettings).optional(),
  file: z.unknown().optional(),
});

export type NewRoom = Omit<z.infer<typeof NewRoomSchema>, 'file'>;

/**
 * Text that is not JSON goes on unchanged, so the schema reports it as invalid input and no syntax
 * error escapes.
 */
function jsonText<Value>(schema: z.ZodType<Value>) {
  return z.preprocess((text) => {
    try {
      return JSON.parse(String(text));
    } catch {
      return text;
    }
  }, schema);
}
