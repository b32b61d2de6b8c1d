import { SelectComponent, SelectInputModel } from '../../components/controls/select';
import { isLetterKey, takeFocus, usersTurn } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { config } from '../../core/config';
import { MIN_SERVER_VERSION, USER_MOOD_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures, cutText } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import userStatusFieldTemplate from './userStatusFieldTemplate.hbs';
import './UserMoodModalView.css';

const { NOT_SET, OTHER } = USER_MOOD_TYPES;

interface MoodKind {
  type: number;
  label: string;
}

interface Mood {
  type: number;
  text?: string;
}

const MOOD_LIST: MoodKind[] = [
  { type: NOT_SET, label: 'user-status-not-set' },
  { type: USER_MOOD_TYPES.VACATION, label: 'user-status-vacation' },
  { type: USER_MOOD_TYPES.BUSINESS_TRIP, label: 'user-status-business-trip' },
  { type: USER_MOOD_TYPES.SICK, label: 'user-status-sick' },
  { type: USER_MOOD_TYPES.WEEKEND, label: 'user-status-weekend' },
  { type: USER_MOOD_TYPES.BUSY, label: 'user-status-busy' },
  { type: OTHER, label: 'user-status-other' },
];

/** The own mood, as far as this editor could have made it. */
export function storedMood(): Required<Mood> {
  const { mood } = loginUserManager.getUserJSON();
  if (!mood?.type || !MOOD_LIST.some(({ type }) => type === mood.type)) return { type: NOT_SET, text: '' };
  return { type: mood.type, text: mood.text ?? '' };
}

/** The mood editor: a kind, and the user's own words. */
@View({ className: 'user-mood' })
export class UserMoodModalView extends BaseView<undefined, { isPartOfForm?: boolean }> {
  declare private type: number;
  /** What the editor began with, until it has handed out something to send. */
  declare private shown?: Required<Mood>;

  get isUserMoodChanged(): boolean {
    if (this.type === OTHER && !this.text) return false;
    // Left alone here, it takes back no change that was made elsewhere meanwhile.
    return [storedMood(), this.shown].every((mood) => this.type !== mood?.type || this.text !== mood.text.trim());
  }

  render(): this {
    const { type, text } = storedMood();
    this.shown = { type, text };
    this.removeSubviews();
    this.$el.html(userStatusFieldTemplate());
    // Set this way, and not by the markup, it has the caret behind it.
    this.field.value = text;
    const select = new SelectComponent({
      model: new SelectInputModel<MoodKind>({
        title: `${localizationManager.get('user-status')}:`,
        items: MOOD_LIST,
        value: MOOD_LIST.find((kind) => kind.type === type),
        displayFn: ({ label }) => localizationManager.get(label),
        compareWith: (one, other) => one.type === other.type,
        onSelect: (kind) => {
          this.choose(kind.type);
          // The words come next. By keys, Tab leads there.
          if (kind.type !== NOT_SET && usersTurn() !== 'key') takeFocus(this.field);
        },
      }),
    });
    this.setSubview('select', select);
    this.$('.mood-select').append(select.render().el);
    this.choose(type);
    // A form that it is part of begins elsewhere.
    if (!this.options.isPartOfForm) this.$('.select__value').attr('data-autofocus', '');
    return this;
  }

  /** The record to send. Null clears the mood on an older server; nothing means that there is nothing to send. */
  submit(): Mood | null | undefined {
    if (!this.isUserMoodChanged) return undefined;
    this.shown = undefined;
    const { type, text } = this;
    if (type === NOT_SET && !compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_USER_MOOD_NEW)) return null;
    return text ? { type, text } : { type };
  }

  /** Or one begins to write at once. */
  @Event('keydown .select__value')
  goOnToText({ originalEvent }: JQuery.KeyDownEvent): void {
    if (!this.field.readOnly && isLetterKey(originalEvent as KeyboardEvent)) takeFocus(this.field);
  }

  @Event('input .js-mood-text')
  cutText(): void {
    const { field } = this;
    if (field.value.length > config.profileMoodMaxLength) {
      field.value = cutText(field.value, config.profileMoodMaxLength);
    }
  }

  private get field(): HTMLInputElement {
    return this.$('.js-mood-text')[0] as HTMLInputElement;
  }

  private get text(): string {
    return this.field.value.trim();
  }

  private choose(type: number): void {
    this.type = type;
    this.field.readOnly = type === NOT_SET;
    if (type === NOT_SET) this.field.value = '';
  }
}
