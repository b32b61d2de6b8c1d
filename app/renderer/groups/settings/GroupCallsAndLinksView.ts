/*
 * Puts the blocks of this step one under another, each built with the step's own options.
 */
import { View } from '../../components/view';
import { GroupExtNumberView } from '../access/GroupExtNumberView';
import { GroupLinkView } from '../access/GroupLinkView';
import { StepView } from '../StepView';
import { GroupCallTypeView } from './GroupCallTypeView';

/** The second step of a new room. A channel has neither calls nor a number. */
@View({ className: 'group-settings group-settings--flex-column' })
export class GroupCallsAndLinksView extends StepView {
  render(): this {
    // `append` adds to what is there, so without this a second `render` would show the blocks
    // twice.
    this.removeSubviews();
    const Blocks = this.model.get('readOnly')
      ? [GroupLinkView]
      : [GroupExtNumberView, GroupCallTypeView, GroupLinkView];
    for (const Block of Blocks) {
      const block = new Block(this.options);
      // Backbone gives each view its own `cid`, so no block takes another's place among the
      // subviews.
      this.setSubview(block.cid, block);
      this.$el.append(block.render().el);
    }
    return this;
  }
}
