import defaultAvatar from '../../../../assets/images/default-avatar.svg';
import { IpcConferenceEvent } from '../../../shared/channels/names';
import type { ConferenceData } from '../../../shared/records';
import { loseVastPictures } from '../../core/pictures';
import { bridgeMember } from '../common/bridge';
import { find, nameGlyphButtons } from '../common/dom';

function show(data: ConferenceData): void {
  if (data.confName) find('.calls-modal__name').textContent = data.confName;
  if (data.callName) find('#incoming_call_title').textContent = data.callName;
  if (data.confAvatar) find<HTMLImageElement>('.calls-modal__avatar').src = data.confAvatar;
  if (data.callParticipants) find('#participants_title').textContent = data.callParticipants;
  if (data.confIsPrivate) find('#participants_title').hidden = true;
}

export function startCallRequestPage(): void {
  loseVastPictures();
  const ipc = bridgeMember('ipc');
  const avatar = find<HTMLImageElement>('.calls-modal__avatar');
  avatar.src = defaultAvatar;
  avatar.addEventListener('error', () => {
    if (avatar.getAttribute('src') !== defaultAvatar) avatar.src = defaultAvatar;
  });
  nameGlyphButtons();
  ipc.on(IpcConferenceEvent.setConferenceData, (_event, data) => show(data));
  find('.js-start-audio-call').addEventListener('click', () => ipc.send(IpcConferenceEvent.answerVoice, 'true'));
  find('.js-finish-call').addEventListener('click', () => ipc.send(IpcConferenceEvent.discard, 'true'));
}
