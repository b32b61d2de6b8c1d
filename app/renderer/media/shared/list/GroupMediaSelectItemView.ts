/*
 * Draws an item for the compact list, where a click replaces the selection instead of adding to
 * it.
 */
import { View } from '../../../components/view';
import { MEDIA_CLASS_MAP } from '../../../core/consts';
import { MediaMessageView } from '../../items/MediaMessageView';

/** An item of the compact list, in which one item at most is chosen and nothing opens. */
@View({ tagName: 'li' })
export class GroupMediaSelectItemView extends MediaMessageView {
  initialize(): void {
    super.initialize();
    const selection = this.options.selectedCollection;
    const activeClass = `${MEDIA_CLASS_MAP[this.mediaType]}--active`;
    // Backbone fires these on a model for any collection it joins or leaves, so the class follows
    // what the selection itself says.
    this.listenTo(this.model, 'add remove', () => this.$el.toggleClass(activeClass, selection?.has(this.model)));
    this.el.addEventListener('click', (event) => this.handleSelectMedia(event), { capture: true });
  }

  private handleSelectMedia(event: MouseEvent): void {
    event.preventDefault();
    event.stopPropagation();
    const selection = this.options.selectedCollection;
    // With A chosen, a click on B sets [B], which drops A and unmarks it; a second click on B sets
    // an empty list.
    selection?.set(selection.has(this.model) ? [] : [this.model]);
  }
}
