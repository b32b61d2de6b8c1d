/*
 * Puts the mood editor and the in-call switch on a gallery page, 380 pixels wide, both reading the
 * one user that is set before either is built.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { loginUserManager } from '../../connection/session';
import { InCallStatusSwitchView } from './InCallStatusSwitchView';
import { UserMoodModalView } from './UserMoodModalView';

loginUserManager.setUser({ _id: 'anna', mood: { type: 2, text: 'until Monday' }, showCallStatus: 1 });

export default {
  states: {
    editor: (place) => void new UserMoodModalView().render().$el.width(380).appendTo(place),
    'in-call status': (place) => void new InCallStatusSwitchView().render().$el.width(380).appendTo(place),
  },
} satisfies GalleryPage;
