import defaultAvatar from '../../../../assets/images/default-avatar.svg';
import { IpcConferenceEvent } from '../../../shared/channels/names';
import type { ConferenceData } from '../../../shared/records';
import { loseVastPictures } from '../../core/pictures';
import { bridgeMember } from '../common/bridge';
import { find, nameGlyphButtons } from '../common/dom';

/** Each call has buttons of its own, so that a press which began on those of another hits none. */
function offerAnswers({ confId }: ConferenceData): void {
  const earlier = find('.calls-modal__buttons');
  const buttons = earlier.cloneNode(true) as HTMLElement;
  const send = (answer: 'answerVoice' | 'discard') => () =>
    bridgeMember('ipc').send(IpcConferenceEvent[answer], 'true', confId);
  buttons.querySelector('.js-start-audio-call')?.addEventListener('click', send('answerVoice'));
  buttons.querySelector('.js-finish-call')?.addEventListener('click', send('discard'));
  earlier.replaceWith(buttons);
}

/** The window may have shown another call before. What is not given stays as the host writes it. */
function show(data: ConferenceData): void {
  document.body.inert = false;
  offerAnswers(data);
  find('.calls-modal__name').textContent = data.confName ?? '';
  if (data.callName) find('#incoming_call_title').textContent = data.callName;
  find<HTMLImageElement>('.calls-modal__avatar').src = data.confAvatar || defaultAvatar;
  if (data.callParticipants) find('#participants_title').textContent = data.callParticipants;
  find('#participants_title').hidden = Boolean(data.confIsPrivate);
}

export function startCallRequestPage(): void {
  loseVastPictures();
  const avatar = find<HTMLImageElement>('.calls-modal__avatar');
  avatar.src = defaultAvatar;
  avatar.addEventListener('error', () => {
    if (avatar.getAttribute('src') !== defaultAvatar) avatar.src = defaultAvatar;
  });
  nameGlyphButtons();
  bridgeMember('ipc').on(IpcConferenceEvent.setConferenceData, (_event, data) => show(data));
}
