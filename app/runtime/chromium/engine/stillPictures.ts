/** The browser can hold a moving picture still and tell which ones move, but not every version does so unasked. */
export const stillPictures = '--enable-blink-features=CSSImageAnimation';
