/*
 * Describes the info panel's row for a room's link and the actions that go with it. Removal is
 * handed on together with the count of waiting requests, which decides whether the user is asked
 * first.
 */
import Backbone from 'backbone';
import { View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { describeValidity } from '../../records/chats';
import { type AccessActions, type AccessRow, AccessRowView } from './AccessRowView';
import { removeLink } from './removeLink';

@View({ tagName: 'a', className: 'access-row' })
export class InfoPanelLinkView extends AccessRowView<{ getRequestsCount?(): unknown }> {
  protected describe(): AccessRow | undefined {
    const address = this.model.getExternalLink();
    if (!address) return undefined;
    const end = this.model.getLinkEnd();
    const validity = describeValidity(end);
    // A link without an end shows the bare validity text; "until" is put before it only when there
    // is a date to follow.
    return {
      icon: 'link',
      value: address,
      status: `${localizationManager.get('validity')}: ${validity}`,
      shortStatus: end === undefined ? validity : `${localizationManager.get('until')} ${validity}`,
    };
  }

  protected getActions(): AccessActions {
    return {
      subject: 'link',
      copyKey: 'link-context-menu-item-copy-link',
      removeKey: 'link-context-menu-item-remove-link',
      text: this.model.getExternalLink() ?? '',
      remove: () => this.removeLink(),
    };
  }

  private removeLink(): void {
    // Fetched at the click, so the count is current. Without a counter model the removal treats
    // the room as having nobody waiting.
    const counter = this.options.getRequestsCount?.();
    removeLink(this.model, counter instanceof Backbone.Model ? counter : undefined);
  }
}
