/*
 * Gallery scenes that open the group settings at a chosen step, the invitation and the avatar
 * cropper over sample data. The user and the server version are set at load, and `step` turns a
 * mode and a step number into the function that opens a scene. The room is shared by the scenes,
 * while the collection of members is built for each opening.
 */
import samplePicture from '../../../assets/images/icon.png';
import type { GalleryPage } from '../../ui/GalleryPage';
import { AvatarCropperView } from '../components/cropper';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { EDIT_GROUP_STEPS, NEW_GROUP_STEPS } from '../core/consts';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { RoomUsersCollection } from '../records/rooms';
import { showInvitation } from './access/InvitationDialogView';
import { GroupSettingsModalView } from './modal/GroupSettingsModalView';

loginUserManager.setUser({ _id: 'anna', name: 'Anna Berg', type: 1 });
runServerVersion('1.11.0');

/**
 * The link's createdAt is taken at load, so the link is new on whichever day the gallery runs.
 */
const room = {
  _id: 'release',
  name: 'Spring release',
  description: 'Everything about the next release.',
  supportedCallTypes: ['conference'],
  link: { url: 'h7Kq2mXw9Lp4', duration: 10_080, createdAt: Date.now() },
  extensionNumber: '4321',
};

/**
 * The first id is that of the signed-in user, so one row is the user's own. The last member has no
 * status and a name of 136 characters, to strain the row.
 */
const members = [
  { _id: 'anna', name: 'Anna Berg', status: 3, onlineStatus: 1 },
  { _id: 'ben', name: 'Ben Okafor', status: 4, onlineStatus: 1, doNotDisturb: true },
  { _id: 'vera', name: 'A very long name '.repeat(8), lastSeen: Date.now() },
];

const step = (isCreate: boolean, initialStep: number) => () => {
  // Set before the modal is built, so that the modal finds telephony enabled.
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
  // A new collection keeps changes to the members within one scene; the spread is shallow, so the
  // link object is still shared.
  const model = { ...room, userModels: new RoomUsersCollection(members) };
  new GroupSettingsModalView({ isCreate, initialStep, model }).open();
};

export default {
  scenes: {
    new: step(true, NEW_GROUP_STEPS.BASE),
    'calls and link': step(true, NEW_GROUP_STEPS.DETAILS),
    overview: step(false, EDIT_GROUP_STEPS.BASE),
    link: step(false, EDIT_GROUP_STEPS.EXTERNAL_LINK),
    number: step(false, EDIT_GROUP_STEPS.EXTENSION_NUMBER),
    permissions: step(false, EDIT_GROUP_STEPS.PERMISSIONS),
    members: step(false, EDIT_GROUP_STEPS.GROUP_MEMBERS),
    invitation: () => showInvitation(room),
    async cropper() {
      // The cropper takes a File, while fetch yields a nameless Blob, hence the wrapping with a
      // name and a type.
      const file = new File([await (await fetch(samplePicture)).blob()], 'icon.png', { type: 'image/png' });
      await new AvatarCropperView({ file, onCrop() {} }).open();
    },
  },
} satisfies GalleryPage;
