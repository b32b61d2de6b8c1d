import type { MenuItem } from '../../../runtime/api';
import { IpcI18nMessageType } from '../../../shared/channels';
import { container, TYPES } from '../../shell/container';
import { command, t } from './menuItems';

/** The mark stays with the language of this run: a choice holds from the next start. */
export function getServiceMenu(): MenuItem {
  const translations = container.get(TYPES.I18n);
  return {
    label: t('menu-service-language'),
    submenu: translations.languages.map((language) => {
      const isRunning = language.code === translations.i18n.language;
      return command(
        `menu-service-language-${language.code}`,
        () => isRunning || translations.changeTranslation(language, IpcI18nMessageType.LanguageChanged),
        { type: 'radio', checked: isRunning },
      );
    }),
  };
}
