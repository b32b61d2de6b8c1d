/*
 * Draws a shared contact as a card with its name, its number and a button that opens the full
 * details in a modal. The open state lives here: the details button sets it, and the modal clears
 * it through onClose.
 */
import { useState } from 'react';
import { IconButton } from '../../../components/kit/basics';
import { CHEVRON_DIRECTION, Icon } from '../../../components/kit/icons';
import { mayCallContacts } from '../../../contacts';
import type { LocalUserMessage } from '../../../records/messages';
import { MessageTemplateDocument as Document } from '../frames/MessageTemplateDocument';
import { messageTexts } from '../messageTexts';
import styles from './contact.module.css';
import { MessageFragmentCallButton } from './MessageFragmentCallButton';
import { MessageModalContact } from './MessageModalContact';

/**
 * The contact's own fields are the props, so a caller spreads the contact instead of passing it as
 * one prop.
 */
export function MessageFragmentContact(contact: LocalUserMessage<'CONTACT'>['contact']) {
  // phoneNumber is what the call button dials, while phoneNumberParse is only shown.
  const { vcard, phoneNumber, phoneNumberParse, isNotCityPhone } = contact;
  const { t } = messageTexts();
  const [isOpen, setOpen] = useState(false);
  // The call button needs all three conditions; if one fails, a person icon takes its place.
  return (
    <Document>
      {isNotCityPhone && phoneNumber && mayCallContacts() ? (
        <MessageFragmentCallButton className={styles.cardButton} number={phoneNumber} />
      ) : (
        <span className={`message-vcrad__item message-vcrad__item--person ${styles.person}`}>
          <Icon.Contact />
        </span>
      )}
      <Document.Content>
        <Document.Title text={vcard.fullName} />
        <div className="message-vcrad__phone">{phoneNumberParse}</div>
      </Document.Content>
      <IconButton
        className="message-vcrad__item message-vcrad__item--details"
        aria-label={t('details')}
        onClick={() => setOpen(true)}
      >
        <Icon.Chevron direction={CHEVRON_DIRECTION.DOWN} />
      </IconButton>
      <MessageModalContact vCard={vcard} isOpen={isOpen} onClose={() => setOpen(false)} />
    </Document>
  );
}
