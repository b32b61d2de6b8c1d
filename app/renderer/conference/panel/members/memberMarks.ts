/*
 * Turns the attributes of a participant into the marks that a row draws, from the raised hand to
 * the camera. Every possible mark is first built together with its condition; the last step drops
 * those that do not apply and fills in the icon namespace. The order of the array is the order of
 * the result.
 */
import type { ConferenceParticipantAttributes } from '../../../call-engine';
import { checkStatusAdmin, checkStatusSpeaker } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { panelTexts } from '../panelTexts';

interface Mark {
  /**
   * Holds whatever value the condition yields, such as the time in handRaisedAt; what counts is
   * whether it is truthy.
   */
  isShown: unknown;
  /** Ends the mark's class: "group-member__micro". */
  name: string;
  title: string;
  icon: string;
  namespace?: string;
  isOff?: boolean;
}

/** What a row tells of somebody: the role in the call and, while they are connected, what they do and send. */
export function memberMarks(member: ConferenceParticipantAttributes, isConnected: boolean): Mark[] {
  const { userStatus, isTempSpeaker, handRaisedAt, media, screenShared, docSharingId } = member;
  const { t } = panelTexts();
  // Whoever is no administrator gets "speaker" here, but the mark below also asks
  // checkStatusSpeaker, so a plain member shows no role.
  const role = checkStatusAdmin(userStatus) ? 'admin' : 'speaker';

  // For example, "micro" with audio 1 gives "micro-on" and the icon "micro-on-indicator". Missing
  // media counts as off.
  const device = (name: 'micro' | 'camera', isSent: unknown): Mark => {
    const state = `${name}-${isSent ? 'on' : 'off'}` as const;
    return { isShown: isConnected, name, title: t(state), icon: `${state}-indicator`, isOff: !isSent };
  };
  const marks: Mark[] = [
    {
      isShown: isConnected && handRaisedAt,
      name: 'hand',
      title: localizationManager.get('hand-raised'),
      icon: 'hand-rising-on-indicator',
    },
    {
      isShown: isConnected && isTempSpeaker,
      name: 'temp-speaker',
      title: t('has-floor'),
      icon: 'temp-speaker-indicator',
      namespace: 'memberRole',
    },
    {
      isShown: role === 'admin' || checkStatusSpeaker(userStatus),
      name: `role--${role}`,
      title: localizationManager.get(`${role}-role`),
      icon: `${role}-indicator`,
      namespace: 'memberRole',
    },
    {
      isShown: isConnected && docSharingId,
      name: 'share-document',
      title: t('shares-document'),
      icon: 'nerlo-document',
      namespace: 'documents',
    },
    {
      isShown: isConnected && screenShared,
      name: 'share-screen',
      title: t('shares-screen'),
      icon: 'share-screen-on-indicator',
    },
    device('micro', media?.audio),
    device('camera', media?.video),
  ];
  // The mark is spread last, so its own namespace wins over the default. For somebody who is not
  // connected, the role is the one mark that can remain.
  return marks.flatMap((mark) => (mark.isShown ? [{ namespace: 'conferenceToolsMini', ...mark }] : []));
}
