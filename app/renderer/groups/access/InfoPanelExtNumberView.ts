/*
 * Describes the info panel's row for a room's extension number and the actions that go with it.
 * Both methods read the model when they are called, so they give the number of that moment.
 */
import { View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { formatPhoneNumber } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { groupTexts } from '../groupTexts';
import { type AccessActions, type AccessRow, AccessRowView } from './AccessRowView';

const applicationPhone = () => appStateManager.getVeskoConfig()?.applicationPhoneNumber ?? '';

@View({ tagName: 'a', className: 'access-row' })
export class InfoPanelExtNumberView extends AccessRowView {
  protected describe(): AccessRow | undefined {
    const number = this.model.getExtNumber();
    // A room without a number has no row.
    if (!number) return undefined;
    const phone = formatPhoneNumber(applicationPhone()) ?? '';
    const status = `${localizationManager.get('application-phone-number')}:`;
    return { icon: 'ext-number', value: number, status, phone, shortStatus: phone, hint: phone };
  }

  protected getActions(): AccessActions {
    // The row shows the application phone formatted, while the copied text takes it as configured:
    // phone 74950001122 and number 123 give "74950001122, 123" in English.
    return {
      subject: 'number',
      copyKey: 'extension-number-context-menu-item-copy-short',
      removeKey: 'extension-number-context-menu-item-remove-short',
      text: groupTexts().t('dialling', { phone: applicationPhone(), number: String(this.model.getExtNumber()) }),
      remove: () => this.model.removeExtNumber(),
    };
  }
}
