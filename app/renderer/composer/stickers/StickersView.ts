/*
 * Joins an emoji page and a sticker page under two tabs, and passes what is picked in them to the
 * parent before storing it as recent. Render draws only the loader until StickersCollection has
 * its packs, and its sync event then brings the full panel. From there showKind switches pages,
 * and onShow refreshes the recent items at an opening. The selected kind and the disabled flag
 * live here and reach the markup through toggleStickPanel.
 */
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, channel } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { CategoriesView } from './CategoriesView';
import { emojiCategories, recentEmoji, stickerCategories } from './categories';
import { EnlargedSticker } from './EnlargedSticker';
import { type PanelKind, saveRecent } from './recentItems';
import { StickersCollection } from './StickersCollection';
import template from './StickersView.hbs';
import { stickerTexts } from './stickerTexts';
import './StickersView.css';

export interface StickersParent {
  sendEmoji(emoji: string): void;
  sendStickerMessage(path: string): void;
}

/** The emoji and sticker panel. It shows only its loader until the packs have come. */
@View({ className: 'stickers js-stickers' })
export class StickersView extends BaseView<undefined, { parent: StickersParent }> {
  declare private selectedTabType: PanelKind;
  declare private areStickersDisabled: boolean;
  declare private pages: Record<PanelKind, CategoriesView>;
  declare private enlarged: EnlargedSticker;

  initialize(): void {
    this.selectedTabType = 'emoji';
    this.areStickersDisabled = false;
    this.enlarged = new EnlargedSticker(this.el);
    const [smiles, stickers] = [localizationManager.get('smiles'), localizationManager.get('stickers')];
    this.pages = {
      emoji: new CategoriesView({ label: smiles, columns: 8, onPick: (emoji) => this.sendEmoji(emoji) }),
      sticker: new CategoriesView({ label: stickers, columns: 4, onPick: (path) => this.sendSticker(path) }),
    };
    this.subviews = Object.values(this.pages);
    this.$el.attr({ role: 'dialog', tabindex: -1, 'aria-label': stickerTexts().t('panel') });
    // A sync may also bring a refusal, after which fetched is still false and the loader is drawn
    // again. Once the pages stand, later syncs are ignored.
    this.listenTo(StickersCollection, 'sync', () => this.isLoading && this.render());
    this.listenTo(channel('chats-channel'), APP_EVENTS.SELECT_EMOJI_TAB, () => this.showKind('emoji'));
  }

  render(): this {
    const { fetched, packs } = StickersCollection;
    this.el.classList.toggle('stickers__loading', !fetched);
    this.el.innerHTML = template({ fetched });
    if (!fetched) return this;

    // The pages are made once and moved into each new markup, so they keep their selected tab
    // across renders.
    this.el.append(this.pages.emoji.el, this.pages.sticker.el, this.enlarged.el);
    this.pages.emoji.show([recentEmoji(), ...emojiCategories()]);
    this.pages.sticker.show(stickerCategories(packs));
    this.toggleStickPanel();
    // Someone who came by keyboard while the packs were loading holds the focus on the panel
    // itself, and is now led to the first button of the selected section.
    if (document.activeElement === this.el) this.enter(this.el);
    return this;
  }

  /** What was used meanwhile joins the recent items now, and not under the pointer. */
  onShow(): void {
    if (this.isLoading) return;
    this.enlarged.hide();
    this.pages.emoji.showCategory(recentEmoji());
    // Sticker ids are positions in the list, so the first recent sticker shifts each pack by one
    // and the whole page is drawn anew. The ids of the emoji are fixed, and there one section is
    // enough.
    this.pages.sticker.show(stickerCategories(StickersCollection.packs));
    this.pages[this.selectedTabType].scrollToSelected();
  }

  /** Lets a user of the keyboard in who waits there. */
  enter(from: Element): void {
    if (this.isLoading) takeFocus(this.el, { from });
    else this.pages[this.selectedTabType].enter(from);
  }

  setStickersDisabled(areDisabled: boolean): void {
    // The flag is kept because render draws the tabs anew and has to apply it again.
    this.areStickersDisabled = areDisabled;
    this.toggleStickPanel();
  }

  @Event('click .js-tab-type')
  openTapType(event: JQuery.TriggeredEvent): void {
    this.showKind(event.currentTarget.dataset.kind);
  }

  /** The caret stays in the field. */
  @Event('mousedown')
  keepFocus(event: JQuery.TriggeredEvent): void {
    // Preventing the default of mousedown stops the browser from moving the focus, while the click
    // still follows.
    event.preventDefault();
  }

  /** Enter presses the button that has the focus, and must not also send the message. */
  @Event('keydown')
  keepEnter(event: JQuery.TriggeredEvent): void {
    if (event.key === 'Enter') event.stopPropagation();
  }

  @Event('mouseenter .js-item img')
  showEnlargedImage(event: JQuery.TriggeredEvent): void {
    this.enlarged.showSoon(event.currentTarget);
  }

  @Event('mouseleave .js-item img')
  @Event('mouseleave .stickers__preview')
  hideEnlargedImage(event: JQuery.MouseLeaveEvent): void {
    // The large picture is an image too, so moving onto it from its sticker leaves it in place.
    // Leaving it passes null, which hides it wherever the pointer goes.
    this.enlarged.leave(event.currentTarget === this.enlarged.el ? null : event.relatedTarget);
  }

  remove(): this {
    // Hiding also stops the timer, which could otherwise show a picture after the view is gone.
    this.enlarged.hide();
    return super.remove();
  }

  private get isLoading(): boolean {
    return this.el.classList.contains('stickers__loading');
  }

  private sendEmoji(emoji: string): void {
    this.options.parent.sendEmoji(emoji);
    saveRecent(emoji, 'emoji');
  }

  private sendSticker(path: string): void {
    this.options.parent.sendStickerMessage(path);
    saveRecent(path, 'sticker');
  }

  private showKind(kind: PanelKind): void {
    if (kind === this.selectedTabType) return;
    this.selectedTabType = kind;
    this.toggleStickPanel();
    // The page has to be visible before it can scroll, so this follows the toggling.
    this.pages[kind].scrollToSelected();
  }

  private toggleStickPanel(): void {
    for (const tab of this.el.querySelectorAll<HTMLButtonElement>('.js-tab-type')) {
      const kind = tab.dataset.kind as PanelKind;
      const isSelected = kind === this.selectedTabType;
      // Disabling the tab does not leave its page. That takes the SELECT_EMOJI_TAB event, which
      // leads to showKind.
      tab.disabled = kind === 'sticker' && this.areStickersDisabled;
      tab.ariaSelected = String(isSelected);
      tab.classList.toggle('stickers-tab--disabled', tab.disabled);
      tab.classList.toggle('stickers-tab--selected', isSelected);
      this.pages[kind].el.hidden = !isSelected;
    }
  }
}
