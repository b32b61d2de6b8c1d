/*
 * Fills gallery pages with sample controls, so that their looks can be compared side by side. The
 * helpers at the top build a control from a few attributes, and `stack` renders the views into one
 * column inside the element an entry receives. Entries under `states` show controls as they are
 * first drawn or with an error set, while the one under `scenes` also acts on its control. The
 * samples lean towards awkward cases: long labels, empty lists, disabled controls and deep paths.
 */
import Backbone from 'backbone';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { GroupButtonsView } from '../popup';
import { BreadCrumbsModel, BreadcrumbComponent } from './breadcrumbs';
import { CheckboxComponent, CheckboxInputModel, CheckboxListComponent, CheckboxListModel } from './checkbox';
import { ChipListComponent, ChipModel } from './chips';
import { FieldComponent, FieldModel } from './field';
import { listPreloaderItemTemplate } from './list-loader';
import { RadioComponent, RadioInputModel } from './radio';
import { SearchComponent, SearchInputModel } from './search';
import { SelectComponent, SelectInputModel } from './select';
import { SliderRangeComponent, SliderRangeModel } from './slider';
import { SwitchComponent, SwitchInputModel } from './switch';
import { TabsComponent, TabsModel } from './tabs';
import { ToolbarComponent, ToolbarModel } from './toolbar';

/**
 * Renders the views itself, so callers pass them unrendered. Whatever needs a control's drawn
 * elements has to come after this call.
 */
function stack(place: HTMLElement, ...views: { render(): { el: Element } }[]): void {
  const column = place.appendChild(document.createElement('div'));
  // The column is 360 pixels wide at most and shrinks with a narrower place.
  column.style.cssText = 'display: grid; gap: var(--space-12); width: min(100%, 360px)';
  column.append(...views.map((view) => view.render().el));
}

/**
 * `isLikeRadio` is an option of the view, not an attribute of the model, and is therefore passed
 * separately.
 */
const checkbox = (attributes: object, isLikeRadio = false) =>
  new CheckboxComponent({ model: new CheckboxInputModel(attributes), isLikeRadio });

/**
 * The attributes are spread last, so a caller can replace the items or the chosen value.
 */
const radios = (attributes: object) =>
  new RadioComponent({ model: new RadioInputModel({ items: ['Call', 'Conference'], value: 'Call', ...attributes }) });

/**
 * The first item is preselected. An empty list, as for the camera below, leaves `value` undefined.
 */
const select = (title: string, items: string[]) =>
  new SelectComponent({ model: new SelectInputModel({ title, items, value: items[0] }) });

function tabs(attributes: object): TabsComponent {
  // The title doubles as the key, which is why `activeKey` is 'Members'. `isAllowed` must be set,
  // or the component would leave the tab out.
  const items = ['Members', 'Requests (3)', 'Hands'].map((title) => ({ key: title, title, isAllowed: true }));
  return new TabsComponent({ model: new TabsModel({ items, activeKey: 'Members', ...attributes }) });
}

function path(names: string): BreadcrumbComponent {
  // The position serves as the id: 'Files/Projects/2025' gives the ids 0, 1 and 2.
  const items = names.split('/').map((value, id) => ({ id, value }));
  return new BreadcrumbComponent({ model: new BreadCrumbsModel({ items }) });
}

export default {
  states: {
    // Covers a label long enough to wrap, a box that is both checked and disabled, the round form,
    // and a horizontal list. In that list the index is the value, so `value === 1` checks 'Noise'
    // alone.
    Checkboxes: (place) =>
      stack(
        place,
        checkbox({ viewValue: 'Send me an e-mail about every new message, mention and missed call in this group' }),
        checkbox({ viewValue: 'Disabled', isChecked: true, isDisabled: true }),
        checkbox({ viewValue: 'Round, for rows', isChecked: true }, true),
        new CheckboxListComponent({
          model: new CheckboxListModel({
            items: ['Echo', 'Noise', 'No sound'].map((viewValue, value) => ({
              viewValue,
              value,
              isChecked: value === 1,
            })),
            isHorizontally: true,
          }),
        }),
      ),
    Radios: (place) => stack(place, radios({}), radios({ isHorizontally: true, isLikeCheckbox: true })),
    Switches: (place) =>
      stack(
        place,
        ...[
          { title: 'Notifications', checked: true },
          { title: 'Select several chats' },
          { title: 'Do not disturb', checked: true, classEl: 'slide--red' },
        ].map((attributes) => new SwitchComponent({ model: new SwitchInputModel(attributes) })),
      ),
    // The two rows differ in font size, and the underline is on the first one only.
    Tabs: (place) => stack(place, tabs({ withUnderline: true, fontSize: 'medium' }), tabs({ fontSize: 'small' })),
    'Selects and slider': (place) =>
      stack(
        place,
        select('Language:', ['English', 'Русский']),
        select('Microphone:', ['Default – Built-in microphone array of the docking station']),
        select('Camera:', []),
        new SliderRangeComponent({ model: new SliderRangeModel({ title: 'Transparency', min: 20, value: 70 }) }),
      ),
    Fields: (place) => {
      const invalid = new FieldComponent({ model: new FieldModel({ value: 'Plan/2025', placeholder: 'Name' }) });
      const model = new FieldModel({ placeholder: 'Name', description: 'Saved in Ombra', fillByDefault: () => 'Plan' });
      stack(place, new FieldComponent({ model }), invalid, new SearchComponent({ model: new SearchInputModel() }));
      // The error is set once `stack` has rendered the field, which is why this field has a
      // variable of its own.
      invalid.toggleError('A name cannot contain a slash');
    },
    // A path of three levels stands above one of six, to compare a short trail with a long one.
    Breadcrumbs: (place) => stack(place, path('Files/Projects/2025'), path('Files/Projects/2025/Spring/Drafts/Plan')),
    Chips: (place) => {
      // The last name is much longer than the others and shows what a chip does with it.
      const names = ['Anna Berg', 'Ben Okafor', 'Maximiliane von Hohenberg-Lindqvist'];
      const items = new Backbone.Collection(names.map((name) => ({ name, isSelected: true })));
      stack(place, new ChipListComponent({ model: new ChipModel({ items }), tagName: 'ul' }));
    },
    Toolbar: (place) => {
      const model = new ToolbarModel({
        items: [{ option: 'search', title: 'Search', icon: { iconType: 'search', iconNamespace: 'actions' } }],
        selectedCollection: new Backbone.Collection([{}, {}, {}]),
        // The callback reads `model` when it is called, and by then the constant is assigned.
        // Resetting the collection fires the event that makes the toolbar hide its count and
        // buttons.
        resetSelected: () => model.selectedCollection.reset(),
        getPluralValue: () => 'photos',
      });
      stack(place, new ToolbarComponent({ model }));
    },
    Buttons: (place) =>
      stack(place, new GroupButtonsView({ text: { close: 'Cancel', submit: 'Add' }, disabled: true })),
    'Loading row': (place) => {
      // The row comes as markup and not as a view, so it goes into a list of its own without
      // `stack`.
      place.innerHTML = `<ul>${listPreloaderItemTemplate()}</ul>`;
    },
  },
  scenes: {
    select: (place) => {
      const view = select('Time format:', ['24 hours', '12 hours', 'As in the system']);
      stack(place, view);
      // Opens the list the way a user would. The click needs the drawn value element, so it
      // follows `stack`.
      view.$('.select__value').trigger('click');
    },
  },
} satisfies GalleryPage;
