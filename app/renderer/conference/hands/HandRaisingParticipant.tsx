/*
 * Draws one raised hand as a row with its media state, and opens a menu for that participant on a
 * click. The row is memoised, so it is drawn again only when its entry, its menu function or the
 * flag for the user's own row changes.
 */
import { type MouseEvent, memo } from 'react';
import type { RaisedHand } from '../../calls';
import { type MenuEntry, openMenu } from '../../components/kit/context-menu';
import { PersonPlaceholder, PersonRow } from '../../contacts';
import { handRaisingTranslations } from './handRaisingTranslations';
import { MediaStateWithRole } from './MediaStateWithRole';

interface Props {
  attributes: RaisedHand;
  isMe: boolean;
  getMenu(participant: RaisedHand): MenuEntry[];
}

/** The pointer's place; from the keyboard, that of the row. */
function placeOf({ detail, clientX, clientY, currentTarget }: MouseEvent) {
  const { left, bottom } = currentTarget.getBoundingClientRect();
  // A click made with the keyboard has a detail of 0 and no useful pointer position.
  return detail > 0 ? { x: clientX, y: clientY } : { x: left, y: bottom };
}

function Row({ attributes, isMe, getMenu }: Props) {
  const { t } = handRaisingTranslations();
  const handleClick = (event: MouseEvent) => {
    // Built at the click, from the entry last drawn; without items no menu opens.
    const items = getMenu(attributes);
    if (items.length > 0) openMenu({ ...placeOf(event), items });
  };
  return (
    <PersonRow
      person={attributes}
      title={isMe ? `(${t('me')}) ${attributes.name}` : undefined}
      badge={<MediaStateWithRole {...attributes} />}
      isCompact
      onClick={handleClick}
    />
  );
}

export const HandRaisingParticipant = Object.assign(memo(Row), { Skeleton: PersonPlaceholder });
