import type Backbone from 'backbone';
import { appStateManager } from '../app-state';
import { config } from '../config';
import { CASES, CHAT_TYPES, DATE_FORMAT, TIME_FORMAT } from '../consts';
import { dayjs } from '../formats';
import { createI18nModule, localizationManager } from '../i18n';
import { getFormattedStrWithChatTypeCase } from './chatTexts';
import { formatPhoneNumber } from './phones';
import { getSession } from './session';

interface InvitationLink {
  url: string;
  /** In minutes; 0 means no limit. */
  duration: number;
  createdAt: number | string;
}

interface Invitable {
  name?: string;
  readOnly?: number;
  link?: InvitationLink | null;
  extensionNumber?: string | number | null;
}

/** They follow "invites you to". */
const placeTexts = createI18nModule({
  group: { ru: 'групповой чат в', en: 'a group chat in' },
  channel: { ru: 'канал в', en: 'a channel in' },
});

function describeInviter(name: string | null | undefined, place?: 'group' | 'channel'): string {
  const invites = localizationManager.get('group-create-link-invite');
  const where = [place && placeTexts().t(place), config.AppTitle].filter(Boolean).join(' ');
  return `${localizationManager.get('invitation')}:\n\n${name ?? ''} ${invites} ${where}.\n\n`;
}

/** Nothing without telephony, where no number leads to the extension. */
function describeExtension(extensionNumber: Invitable['extensionNumber']): string {
  if (!extensionNumber || appStateManager.isTelephonyOff()) return '';
  const phone = formatPhoneNumber(appStateManager.getVeskoConfig()?.applicationPhoneNumber);
  return `${localizationManager.getFormatting('extension-number-invitation-message', phone)} *${extensionNumber}*`;
}

function describeValidity({ duration, createdAt }: InvitationLink): string {
  if (!duration) return localizationManager.get('access-to-the-link-no-time-limit');
  const formats = appStateManager.getLocalTimeAndDateFormat();
  const dateFormat = DATE_FORMAT[formats.get('dateFormatID') ?? 1] ?? DATE_FORMAT[1];
  const timeFormat = TIME_FORMAT[formats.get('timeFormatID') ?? 1] ?? TIME_FORMAT[1];
  const end = dayjs(createdAt).add(duration, 'minute').format(`${dateFormat} ${timeFormat}`);
  return `${localizationManager.get('access-to-the-link-until')} ${end}`;
}

function describeLink(link: InvitationLink, isChannel: boolean): string {
  const join = getFormattedStrWithChatTypeCase(isChannel, 'join-the-chat', CASES.ACCUSATIVE);
  return `${describeValidity(link)}\n\n${join}:\n${getSession().getServer()}/#join/${link.url}`;
}

/** The plain text that people copy and send elsewhere. Takes the model of a chat or of a room. */
export function getInvitationByLinkText(chat: Pick<Backbone.Model, 'get' | 'attributes'>): string {
  if (chat.get('chatType') === CHAT_TYPES.PRIVATE) {
    const user: Invitable | undefined = chat.get('userDetail');
    const extension = describeExtension(user?.extensionNumber);
    return extension && describeInviter(user?.name) + extension;
  }
  const { name = '', link, extensionNumber, readOnly }: Invitable = chat.get('room') ?? chat.attributes;
  const isChannel = Boolean(readOnly ?? chat.get('readOnly'));
  const ways = [link && describeLink(link, isChannel), describeExtension(extensionNumber)];
  const subject = `${localizationManager.get('the-subject')}: ${name}\n\n`;
  const opening = describeInviter(getSession().getUserJSON()?.name, isChannel ? 'channel' : 'group');
  return opening + subject + ways.filter(Boolean).join('\n\n');
}
