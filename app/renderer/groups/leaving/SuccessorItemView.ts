import type Backbone from 'backbone';
import { View } from '../../components/view';
import { PersonRowView } from '../rows/PersonRowView';
import template from './successorRowEnd.hbs';

interface Options {
  /** Raises "choice". */
  list: Backbone.View;
  isChosen(): boolean;
  toggleSelectAdmin(): void;
}

/** Keeps no choice of its own, so that a row built later shows the one that holds. */
@View({ tagName: 'li', className: 'js-select-admin', attributes: { role: 'option' } })
export class SuccessorItemView extends PersonRowView<Options> {
  initialize(): void {
    super.initialize();
    this.listenTo(this.model, 'change:isHighLighted', this.showRole);
    this.listenTo(this.options.list, 'choice', this.showRole);
  }

  protected activate(): void {
    this.options.toggleSelectAdmin();
  }

  protected drawEnd(): string {
    return template({ id: this.model.id });
  }

  protected showRole(): void {
    const isChosen = this.options.isChosen();
    this.$el
      .attr('aria-selected', String(isChosen))
      .toggleClass('group-user__item--hover', Boolean(this.model.get('isHighLighted')));
    const $toggle = this.$('.contact-list__admin').attr('data-checked', String(isChosen));
    $toggle.children('svg').toggleClass('svg-icon__admin--active', isChosen);
  }
}
