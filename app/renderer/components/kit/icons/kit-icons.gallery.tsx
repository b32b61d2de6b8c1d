/*
 * Shows the icons in the gallery on two pages. The first lists whatever `Icon` holds, so a new
 * icon turns up without an edit here, and the second sets out variants, directions and file sheets
 * by hand.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { FileTypeIcon } from '../resources';
import { Row } from '../samples';
import { CHEVRON_DIRECTION, ICON_TYPE, Icon } from '.';

/**
 * Tested against any part of a name. Matching icons get the accent colour, against which their
 * white parts can be seen.
 */
const CARRIES_WHITE = /Play|Pause|CallStart|Extension/;
const ACCENT = { color: 'var(--main-color-btn)' };

/**
 * File names mapped to MIME types. The last two have an empty type, and README has no extension
 * either, which shows the sheet without a label.
 */
const FILES = {
  'a.docx': 'application/msword',
  'a.csv': 'text/csv',
  'a.ppt': 'application/vnd.ms-powerpoint',
  'a.PDF': 'application/pdf',
  'a.markdown': '',
  README: '',
};

export default {
  states: {
    All: () => (
      <Row gap={4} alignItems="start">
        {Object.entries(Icon).map(([name, Picture]) => (
          <Row key={name} flexFlow="column nowrap" gap={2} width={58} fontSize={8} overflow="hidden">
            <Picture size={28} style={CARRIES_WHITE.test(name) ? ACCENT : undefined} />
            {name}
          </Row>
        ))}
      </Row>
    ),
    'Variants, directions and files': () => (
      <Row fontSize={24}>
        <Icon.Admin type={ICON_TYPE.FILLED} />
        <Icon.Close type={ICON_TYPE.FILLED} />
        <Icon.Bookmark type={ICON_TYPE.FILLED} />
        <Icon.Bookmark type={ICON_TYPE.DOUBLE_COLOR} size={44} />
        <Icon.DoubleCheckmark style={ACCENT} />
        <Icon.Chevron direction={CHEVRON_DIRECTION.LEFT} />
        <Icon.Chevron direction={CHEVRON_DIRECTION.UP} />
        <Icon.Play size={31} style={ACCENT} />
        <Icon.FallbackPhoto style={{ width: 110, height: 60, borderRadius: 8 }} />
        {Object.entries(FILES).map(([name, type]) => (
          <FileTypeIcon key={name} fileName={name} mimeType={type} />
        ))}
      </Row>
    ),
  },
} satisfies GalleryPage;
