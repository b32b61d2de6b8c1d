/*
 * Draws popups in their typical and their extreme forms: a confirmation, an alert, a form,
 * overlong texts and the avatar cropper. The modal scenes differ in nothing but the options they
 * hand to one helper, which builds and opens the view. The cropper is the exception and puts its
 * template into the page directly.
 */
import samplePicture from '../../../assets/images/icon.png';
import type { GalleryPage } from '../../ui/GalleryPage';
import { CheckboxComponent, CheckboxInputModel } from './controls/checkbox';
import { FieldComponent, FieldModel } from './controls/field';
import { avatarCropperPopupTemplate, type ConfirmModalOptions, ConfirmModalView } from './popup';

const open = (options: ConfirmModalOptions) => void new ConfirmModalView(options).open();

export default {
  scenes: {
    confirm: () =>
      open({
        title: 'Delete the chat with Anna Berg?',
        message: 'Its messages and files will be gone from all your devices. This cannot be undone.',
        subview: {
          template: new CheckboxComponent({ model: new CheckboxInputModel({ viewValue: 'Also delete it for Anna' }) }),
          alignContent: 'flex-start',
        },
        maxWidth: 430,
        cancelBtn: 'Cancel',
        submits: [{ title: 'Delete', isDanger: true }],
      }),
    // Neither a cancel button nor submits are given, so the modal falls back on its own defaults
    // for buttons.
    alert: () => open({ title: 'Error', message: 'The file could not be sent.', infoMessage: 'Code 4000017' }),
    // The submit button starts disabled although the field is filled with a default, which puts
    // both states in one picture.
    form: () =>
      open({
        title: 'New document',
        subview: {
          template: new FieldComponent({ model: new FieldModel({ placeholder: 'Name', fillByDefault: () => 'Plan' }) }),
        },
        maxWidth: 438,
        cancelBtn: 'Cancel',
        submits: [{ title: 'Create', isBtnDisabled: true }],
      }),
    // The sentence has 80 characters, so forty of them make 3200, enough to need scrolling.
    long: () =>
      open({
        title: 'A title that is far too long for one line, as the names of some groups in large organisations are',
        subtitle: 'Terms of use',
        message: 'Every word of a long message stays within reach, and the buttons stay in sight. '.repeat(40),
        cancelBtn: 'Cancel',
        submits: [{ title: 'For me' }, { title: 'For everyone' }],
      }),
    'long name': () =>
      open({
        title: 'Are you sure you want to delete the group?',
        subtitle: `${'مجموعة الكتب '.repeat(12)}${'Reading'.repeat(60)}`,
        message: "If you delete the group, it will disappear from every participant's chat list",
        cancelBtn: 'Cancel',
        submits: [{ title: 'Delete', isDanger: true }],
      }),
    cropper: (place) => {
      // No view stands behind this markup, so the scene itself supplies the picture and strips the
      // inline style from the outermost element.
      place.innerHTML = avatarCropperPopupTemplate({});
      place.querySelector('img')?.setAttribute('src', samplePicture);
      place.firstElementChild?.removeAttribute('style');
    },
  },
} satisfies GalleryPage;
