/*
 * Shows the theme's custom properties and control classes as rows of small samples. Each state is
 * a function made by row, which writes its joined HTML strings into the place it is given.
 */
import type { GalleryPage } from '../GalleryPage';

const surfaces = ['basic-color', 'main-header-bg-color', 'surface-raised', 'drop-menu-bg-hover', 'surface-selected'];
const texts = ['default', 'service', 'descr', 'mute', 'active', 'danger', 'success', 'warning'];

/**
 * Pieces go in unescaped, so they must be finished markup.
 */
const row = (pieces: string[]) => (place: HTMLElement) => {
  place.innerHTML = `<div style="display: flex; flex-wrap: wrap; align-items: center; gap: 12px">${pieces.join('')}</div>`;
};

/**
 * In Marks, each kind closes the quote of the type attribute and opens that of class, so the
 * template's last quote ends the class.
 */
export default {
  states: {
    'Text on surfaces': row(
      surfaces.map((surface) => {
        // Each of the five surfaces carries all eight text colours.
        const lines = texts.map((text) => `<p style="color: var(--color-${text})">${text} · Текст</p>`).join('');
        return `<div style="padding: 12px; border-radius: 8px; background: var(--${surface})">${lines}</div>`;
      }),
    ),
    'Avatar colours': row(
      Array.from({ length: 18 }, (_, index) => {
        // The index counts from 0 but the variables from 1, hence the + 1 below.
        const disc = `width: 28px; line-height: 28px; border-radius: 50%; text-align: center; color: var(--white)`;
        return `<b style="${disc}; background: var(--contact-avatar-icon-${index + 1})">${index + 1}</b>`;
      }),
    ),
    Buttons: row(
      ['', 'disabled'].flatMap((state) =>
        ['primary', 'secondary', 'tertiary', 'danger'].map(
          (kind) => `<button class="ui-button ui-button--${kind}" ${state}>${kind}</button>`,
        ),
      ),
    ),
    Fields: row(
      ['placeholder="Empty"', 'value="Refused" aria-invalid="true"', 'value="Disabled" disabled'].map(
        (state) => `<input class="ui-field" ${state}>`,
      ),
    ),
    Marks: row(
      ['checkbox" class="ui-check', 'radio" class="ui-radio', 'checkbox" class="ui-switch'].flatMap((kind) =>
        ['', 'checked', 'checked disabled'].map((state) => `<input type="${kind}" ${state}>`),
      ),
    ),
  },
} satisfies GalleryPage;
