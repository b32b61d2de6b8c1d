/*
 * Draws the icons beside a participant's name: role, temporary speaker and screen sharing only
 * when they apply, microphone and camera in either state. Missing media counts as off, so both
 * crossed icons appear.
 */
import type { RaisedHand } from '../../calls';
import { Icon } from '../../components/kit/icons';
import { useRoleIconByStatus } from '../../records/users';
import styles from './hands.module.css';

const SIZE = 20;

/** What a participant may do, and what they send. */
export function MediaStateWithRole({
  userStatus,
  isTempSpeaker,
  media,
  secondaryMedia,
}: Pick<RaisedHand, 'userStatus' | 'isTempSpeaker' | 'media' | 'secondaryMedia'>) {
  const roleIcon = useRoleIconByStatus(userStatus);
  // The flags may be numbers. A conditional with null is used for them because React would print a
  // 0 left over from `&&`.
  return (
    <span className={styles.status}>
      {roleIcon && <span className={styles.role}>{roleIcon}</span>}
      {isTempSpeaker ? <Icon.TempSpeaker size={SIZE} className={styles.role} /> : null}
      {secondaryMedia?.video ? <Icon.ScreenSharing size={SIZE} className={styles.role} /> : null}
      {media?.audio ? (
        <Icon.Micro size={SIZE} className={styles.mediaOn} />
      ) : (
        <Icon.MicroCrossed size={SIZE} className={styles.mediaOff} />
      )}
      {media?.video ? (
        <Icon.Camera size={SIZE} className={styles.mediaOn} />
      ) : (
        <Icon.CameraCrossed size={SIZE} className={styles.mediaOff} />
      )}
    </span>
  );
}
