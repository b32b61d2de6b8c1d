/*
 * Lays the icon templates out on sheets for the gallery. sheetOf takes namespaces and returns a
 * function that fills a given place: it walks the icons of iconList, calls each template once
 * without parameters and once for each context listed in VARIANTS, and hands the markup to
 * drawCell with a title from caption. The states show one namespace each, the scenes several
 * together. The helpers at the top only shorten the writing of contexts.
 */
import type { GalleryPage } from '../GalleryPage';
import { type IconContext, type IconMap, type IconNamespace, iconList } from '.';
import './template-icons.gallery.css';

/**
 * One context for each value, and so one cell: modified('small', 'large') gives [{ modification:
 * 'small' }, { modification: 'large' }].
 */
const modified = (...values: string[]) => values.map((modification) => ({ modification }));
/**
 * classed('svg-icon__edit', 'stroke') gives [{ class: 'svg-icon__edit--stroke' }].
 */
const classed = (block: string, ...modifiers: string[]) => modifiers.map((name) => ({ class: `${block}--${name}` }));

const KINDS = { TEXT: 'TEXT', TABLE: 'TABLE', PRESENTATION: 'PRESENTATION', SCHEME: 'SCHEME' };
/**
 * The kind sits under options, which caption takes apart from the other parameters, so that
 * docType alone reaches the title and not the table of kinds.
 */
const ofKind = (docType: string) => ({ options: { docType, NERLODOCUMENT_TYPES: KINDS } });
/**
 * The key is a part of the icon's name, the value a part of its flag: micro leads to
 * conferenceTools/micro-on with isMicroSettingAvailable. Screen sharing does not follow this
 * pattern and has its own entry.
 */
const toolFlags = { micro: 'Micro', camera: 'Camera', audio: 'Audio' };

/** What is shown beside the icon as it comes without parameters. */
const VARIANTS: Readonly<Record<string, readonly IconContext[]>> = {
  ...Object.fromEntries(
    ['on', 'off'].flatMap((state) => [
      ...Object.entries(toolFlags).map(([tool, flag]) => [
        `conferenceTools/${tool}-${state}`,
        [{ [`is${flag}SettingAvailable`]: true }],
      ]),
      [`conferenceTools/screen-shared-${state}`, [{ isSharingSettingsAvailable: true }]],
    ]),
  ),
  'actions/edit': classed('svg-icon__edit', 'stroke'),
  'actions/copy-invite': modified('stroke'),
  'actions/delete': modified('small'),
  'actions/loader': modified('new'),
  'keyboard-panel/send': classed('svg-icon__send', 'active'),
  'dropMenu/delete': classed('svg-icon__delete', 'stroke'),
  'infoPanel/switch': modified('open'),
  'infoPanel/access-requests': modified('empty'),
  'infoPanel/conference-members': modified('active'),
  'infoPanel/conference-requests': modified('active'),
  'media/file-extension': [
    { fileExtensions: 'pdf', colorFileExtensions: 'var(--color-pdf-file)' },
    { fileExtensions: 'mawn', colorFileExtensions: 'var(--color-other-file)' },
  ],
  'settings/return': classed('svg-icon__return', 'stroke'),
  'documents/nerlo-document': [
    ...Object.values(KINDS).map(ofKind),
    ...modified('small', 'large').map((size) => ({ ...size, ...ofKind('TEXT') })),
  ],
  'documents/nerlo-document-extension': modified('stroke'),
  'logo/logo-white': modified('light'),
  'ui/chevron': ['top', 'left', 'right'].map((direction) => ({ direction })),
  'conferenceTools/audio-call': classed('svg-icon__audiocall', 'green'),
  'conferenceTools/recording': classed('svg-icon__recording', 'red'),
  'conferenceTools/switch-to-full-video': modified('stroke'),
  'conferenceTools/remote-control': modified('stroke'),
  'conferenceToolsMini/micro-off-mini': modified('stroke'),
  'conferenceToolsMini/share-screen-mini': modified('stroke'),
  'conferenceToolsMini/hand-rising-on-indicator': modified('stroke'),
  'memberRole/admin': classed('svg-icon__admin', 'active'),
  'callsHistoryTypes/audio-call': modified('gray', 'incoming', 'outgoing'),
  'callsHistoryTypes/video-call': modified('incoming', 'outgoing'),
  'connectionQuality/connection-quality': classed('svg-icon__quality', 'good', 'average', 'bad'),
};

/** No screen shows these without their parameters. */
const NEVER_BARE = ['media/file-extension', 'settings/return'];
/**
 * Tested against the namespace and name together. Only the first alternative is tied to the start,
 * and the last one ends in $ so that user-avatar-close does not match.
 */
const ON_COLOUR =
  /^actions\/(close-gallery|next|prev|info)$|mention-small|file-video|logo-white|check-small|user-avatar$/;
const ON_TINT = /^browsers\//;

/**
 * A parameter that is simply true is shown by its key, any other by its value: micro-on with {
 * isMicroSettingAvailable: true } becomes "micro-on · isMicroSettingAvailable". The filter drops a
 * missing docType.
 */
function caption(name: string, { options, ...parameters }: IconContext): string {
  const values = Object.entries(parameters).map(([key, value]) => (value === true ? key : value));
  return [name, ...values, options?.docType].filter(Boolean).join(' · ');
}

/**
 * The caption is appended after innerHTML is set, which would otherwise wipe it out, and goes in
 * as text, so a title is not parsed as markup.
 */
function drawCell(sheet: HTMLElement, path: string, title: string, markup: string): void {
  const cell = sheet.appendChild(document.createElement('figure'));
  cell.className = 'icon-sheet__cell';
  cell.classList.toggle('icon-sheet__cell--coloured', ON_COLOUR.test(path));
  cell.classList.toggle('icon-sheet__cell--tinted', ON_TINT.test(path));
  cell.innerHTML = `<div class="icon-sheet__pictures"><span>${markup}</span><span>${markup}</span></div>`;
  cell.appendChild(document.createElement('figcaption')).textContent = title;
}

function sheetOf(...namespaces: IconNamespace[]) {
  return (place: HTMLElement) => {
    const sheet = place.appendChild(document.createElement('div'));
    sheet.className = 'icon-sheet';
    for (const namespace of namespaces) {
      for (const [name, template] of Object.entries<IconMap[string]>(iconList[namespace])) {
        const path = `${namespace}/${name}`;
        // The empty context comes first and draws the bare icon. ui/chevron thus gets four cells,
        // media/file-extension only its two variants, and an icon without an entry in VARIANTS a
        // single cell.
        for (const context of [...(NEVER_BARE.includes(path) ? [] : [{}]), ...(VARIANTS[path] ?? [])]) {
          drawCell(sheet, path, caption(namespaces.length > 1 ? path : name, context), template(context));
        }
      }
    }
  };
}

/**
 * The states follow iconList by themselves, but the scenes are listed by hand: a new namespace has
 * to be added to one of them to be seen there.
 */
export default {
  states: Object.fromEntries(Object.keys(iconList).map((name) => [name, sheetOf(name as IconNamespace)])),
  // As many as fit into one picture of the window.
  scenes: {
    actions: sheetOf('actions', 'keyboard-panel', 'select'),
    menus: sheetOf('dropMenu', 'infoPanel', 'emojiCategory'),
    chats: sheetOf('chatDetails', 'sidebar', 'audioPlayer', 'toast', 'moreInfo', 'hintArrow'),
    files: sheetOf('media', 'documents'),
    settings: sheetOf('settings', 'userAvatar', 'ui', 'check', 'ui.radio'),
    logos: sheetOf('logo', 'ombra', 'browsers'),
    'call-tools': sheetOf('conferenceTools'),
    'call-marks': sheetOf(
      'conferenceToolsMini',
      'memberRole',
      'participantMedia',
      'callsHistoryTypes',
      'callDropMenu',
      'dialer',
      'connectionQuality',
      'headingTools',
    ),
  },
} satisfies GalleryPage;
