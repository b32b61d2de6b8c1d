import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { USER_TYPES } from '../../core/consts';
import { createI18nModule } from '../../core/i18n';

const dialTexts = createI18nModule({ dial: { ru: 'Тел.: {phone}, доб. {extension}', en: '{phone}, {extension}' } });

/** `title` and `copiedNote` are dictionary keys. */
interface ProfileRow {
  title: string;
  value?: string;
  copiedNote: string;
  /** What a click copies, where that is more than the value. */
  copied?: string;
}

/** Without a number to dial first, the extension is all there is to tell. */
function dialText(extension: string | undefined): string | undefined {
  const phone = appStateManager.getVeskoConfig()?.applicationPhoneNumber;
  return phone && extension ? dialTexts().t('dial', { phone: String(phone), extension }) : undefined;
}

/** What the menu tells of the signed-in user. */
export function profileRows(): ProfileRow[] {
  const { userid, position, extensionNumber } = loginUserManager.getUserJSON();
  const organization = appStateManager.getSingleOrgInfo()?.enabled ? undefined : loginUserManager.getOrganization();
  const rows: ProfileRow[] = [
    { title: 'login', value: userid, copiedNote: 'copy-userId-short' },
    { title: 'organization', value: organization?.name, copiedNote: 'copy-organization-short' },
    { title: 'position', value: position, copiedNote: 'copy-position-short' },
    {
      title: 'extension-number',
      value: extensionNumber,
      copiedNote: 'copy-extension-number-short',
      copied: dialText(extensionNumber),
    },
  ];
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  return (isGuest ? rows.slice(0, 1) : rows).filter(({ value }) => value);
}
