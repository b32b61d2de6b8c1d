/*
 * Shows a contact card in a modal as a list of rows: the name first, then the mails, then the
 * phones. Each mail and phone component works out its own title and value and hands them to the
 * shared Row, which gives them one layout. A phone row may also carry a call button.
 */
import type { PropsWithChildren, ReactNode } from 'react';
import { BUTTON_TYPES, Button } from '../../../components/kit/basics';
import { Modal } from '../../../components/kit/frames';
import { DescriptionList } from '../../../components/kit/lists';
import { firstKindOf, MAIL_DESCRIPTIONS, mayCallContacts, usePhoneValidity } from '../../../contacts';
import type { ContactCard } from '../../../core/helpers';
import { messageTexts } from '../messageTexts';
import styles from './contact.module.css';
import { MessageFragmentCallButton } from './MessageFragmentCallButton';

/**
 * action stands beside the content, not inside it; a false or missing one leaves no trace in the
 * row.
 */
function Row({ title, action, children }: PropsWithChildren<{ title: string; action?: ReactNode }>) {
  return (
    <DescriptionList.Item className={styles.row}>
      <DescriptionList.Content title={title}>
        <span className={styles.value}>{children}</span>
      </DescriptionList.Content>
      {action}
    </DescriptionList.Item>
  );
}

function MessageModalContactEmail({ metaTypes, email }: ContactCard['mails'][number]) {
  const { t } = messageTexts();
  // An address can have several kinds, but the title has room for one, which is chosen with the
  // help of MAIL_DESCRIPTIONS.
  const metaType = firstKindOf(metaTypes, MAIL_DESCRIPTIONS);
  return <Row title={t('message-modal-contact-description-email', { metaType })}>{email}</Row>;
}

function MessageModalContactPhone({ metaTypes, number }: ContactCard['phones'][number]) {
  const { t } = messageTexts();
  // The parsed form is only for display; the call button below gets the number as the card holds
  // it.
  const { metaType, isNotCityPhone, parsePhoneNumber } = usePhoneValidity(metaTypes, number);
  return (
    <Row
      title={t('message-modal-contact-description-phone', { metaType })}
      action={isNotCityPhone && mayCallContacts() && <MessageFragmentCallButton number={number} />}
    >
      {parsePhoneNumber}
    </Row>
  );
}

export function MessageModalContact({
  vCard,
  isOpen,
  onClose,
}: {
  vCard: ContactCard;
  isOpen: boolean;
  onClose(): void;
}) {
  const { t } = messageTexts();
  // Keys join the value with its kinds, so one number listed twice under different kinds stays two
  // rows: number 100 with kinds a and b gives 100-a+b. Entries equal in both would share a key.
  return (
    <Modal isOpen={isOpen} onClose={onClose} className={styles.modal}>
      <Modal.Header>{t('message-modal-contact-title')}</Modal.Header>
      <Modal.Body>
        <DescriptionList>
          <Row title={t('message-modal-contact-description-name')}>{vCard.fullName}</Row>
          {vCard.mails.map((mail) => (
            <MessageModalContactEmail key={`${mail.email}-${mail.metaTypes.join('+')}`} {...mail} />
          ))}
          {vCard.phones.map((phone) => (
            <MessageModalContactPhone key={`${phone.number}-${phone.metaTypes.join('+')}`} {...phone} />
          ))}
        </DescriptionList>
      </Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={onClose}>
          {t('modal-close')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
