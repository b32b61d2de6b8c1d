/**
 * Holds the made-up pages and their drawings. A page names its drawing by a key of `PICTURES`, so
 * a misspelt key fails to compile. The preview route puts that key into an image address, and a
 * request for it comes back to `drawPreviewPicture`.
 */
interface KnownPage {
  picture: keyof typeof PICTURES;
  ogType: string;
  /**
   * Optional, like the two after it: the photo page has none of them, which gives a preview of a
   * bare picture.
   */
  ogTitle?: string;
  ogDescription?: string;
  ogSiteName?: string;
}

/** All the web that this server knows. */
export const KNOWN_PAGES = new Map<string, KnownPage>(
  Object.entries({
    'https://example.com/fair/badges': {
      picture: 'badge',
      ogType: 'article',
      ogSiteName: 'Spring Book Fair',
      ogTitle: 'Badges for exhibitors',
      ogDescription:
        'Every stand has four badges free of charge. Order them by Friday and pick them up at the north gate.',
    },
    'https://example.com/films/paper': {
      picture: 'film',
      ogType: 'video.movie',
      ogSiteName: 'Workshop Films',
      ogTitle: 'How paper is made',
      ogDescription: 'From the log to the roll in twelve minutes.',
    },
    'https://example.com/photos/hills': { picture: 'hills', ogType: 'photo' },
  } as const),
);

/**
 * Only the inner shapes, drawn for an area of 640 by 360; `drawPreviewPicture` adds the frame. The
 * keys are also the names in the picture addresses.
 */
const PICTURES = {
  badge: `<rect width="640" height="360" fill="#dfe9ff"/><path d="M270 0l50 110 50-110" fill="none" stroke="#5b8def" stroke-width="18"/>
    <rect x="235" y="100" width="170" height="220" rx="18" fill="#fff"/><circle cx="320" cy="180" r="38" fill="#e8825a"/>
    <path d="M270 252h100M288 282h64" stroke="#6f86a8" stroke-width="14" stroke-linecap="round"/>`,
  film: `<rect width="640" height="360" fill="#27324a"/><path d="M0 290h470" stroke="#f3ecdc" stroke-width="20"/>
    <circle cx="470" cy="200" r="100" fill="#f3ecdc"/><circle cx="470" cy="200" r="26" fill="#d9a03f"/>
    <path d="M150 105v120l104-60z" fill="#fff"/>`,
  hills: `<rect width="640" height="360" fill="#ffe3c2"/><circle cx="450" cy="130" r="56" fill="#f5a15c"/>
    <path d="M0 250q160-150 330-20t310-30v160H0z" fill="#7cc4a0"/><path d="M0 320q200-90 380-20t260-20v80H0z" fill="#3f9673"/>`,
};

export function drawPreviewPicture(name: string): string | undefined {
  // `name` comes from the address. Asking for own keys alone keeps inherited ones such as
  // `toString` from passing as a picture.
  if (!Object.hasOwn(PICTURES, name)) return undefined;
  const shapes = PICTURES[name as keyof typeof PICTURES];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360" viewBox="0 0 640 360">${shapes}</svg>`;
}
