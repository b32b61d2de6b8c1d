import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { formatPhoneNumber } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { type ChatUser, type ProfileRow, personalInfo } from '../../records/chats';

/** To call an extension, people dial the organisation's one number first. */
function dialling({ extensionNumber }: ChatUser): ChatUser['attributes'] {
  if (!extensionNumber) return [];
  const phone = appStateManager.getVeskoConfig()?.applicationPhoneNumber;
  const extension = {
    name: localizationManager.get('extension-number'),
    value: extensionNumber,
    code: 'extension-number',
  };
  if (appStateManager.isTelephonyOff()) return [extension];
  const title = localizationManager.get('application-phone-number');
  return [extension, { name: title, value: formatPhoneNumber(phone) ?? '', code: 'phone' }];
}

/** What the organisation holds about the signed-in user: the rows that others see, without the name above them. */
export function getPersonalUser(): ProfileRow[] {
  const me: ChatUser = { ...loginUserManager.getUserJSON() };
  const attributes = [...(dialling(me) ?? []), ...(me.attributes ?? [])];
  const organization = loginUserManager.getOrganization() ?? undefined;
  const [, login, ...others] = personalInfo({ ...me, attributes, organization }).list ?? [];
  return login?.description ? [login, ...others] : others;
}
