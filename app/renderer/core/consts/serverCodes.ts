/**
 * Gives names to numeric result codes and maps some codes to dictionary keys for the text shown to
 * the user. The constants serve comparisons, while ErrorCodes is looked up with the number itself.
 * The table repeats the numbers as literals, so changing a constant does not move its row, and a
 * code without a row, such as 4000052, yields undefined.
 */
export const responsecodeSucceed = 1;
export const responsecodeUnknownError = 4000000;
export const responsecodeTokenInvalid = 4000007;
/**
 * Same number as responsecodeCallAnswerFailed: a comparison with either name holds for both, so
 * the code alone cannot tell the two cases apart.
 */
export const responsecodeProccessIdEmpty = 4000052;
export const responsecodeCallAnswerFailed = 4000052;
export const responsecodeAcsessToken = 4100053;
export const linkNotValidError = 4100038;
export const linkExpiredError = 4100039;

/**
 * Of the run from 4100000 to 4100011 only 4100002 has a row in ErrorCodes; for the others a caller
 * has to be ready for undefined.
 */
export const socketInternalError = 4100000;
export const socketUnauthorized = 4100001;
export const socketForbidden = 4100002;
export const socketNotFound = 4100003;
export const socketInvalidInputData = 4100004;
export const socketInvalidRoomID = 4100005;
export const socketInvalidId = 4100006;
export const socketInvalidMessageType = 4100007;
export const socketInvalidMessageLocalID = 4100008;
export const socketInvalidMessageSenderID = 4100009;
export const socketInvalidSendMessageParams = 4100010;
export const socketTelephonyParticipantLimit = 4100011;

/** The dictionary key of a failure's text. With no key, or an empty one, the caller shows its general text. */
export const ErrorCodes: Readonly<Record<number, string>> = {
  4000000: 'unknown-error',
  4000001: 'input-user-id',
  4000002: 'input-password',
  4000003: 'wrong-organization-id',
  4000004: 'wrong-secret',
  4000005: 'wrong-organization-id',
  4000006: 'wrong-user-id-or-password',
  4000007: 'invalid-token',
  4000008: 'invalid-name',
  4000009: 'invalid-file',
  4000010: 'wrong-current-password',
  4000011: 'invalid-new-password',
  4000012: 'wrong-room-id',
  4000013: 'wrong-room-name',
  4000014: 'wrong-file-type',
  4000015: 'invalid-room-id',
  4000016: 'invalid-user-id',
  4000017: 'invalid-user-id',
  4000018: 'invalid-group-id',
  4000019: 'invalid-room-id',
  4000020: 'invalid-message-id',
  4000021: 'invalid-message-id',
  4000022: 'message-already-in-favorite',
  4000023: 'invalid-message-id',
  4000024: 'invalid-message-id',
  4000025: 'wrong-room-id',
  4000026: 'wrong-user-id',
  4000027: 'wrong-room-id',
  4000028: 'wrong-user-id',
  4000029: 'invalid-chat-id',
  4000030: 'invalid-message-id',
  4000057: 'you-cant-add-more-rooms',
  4000062: 'you-must-enter-organization-name',
  4000064: 'you-entered-invalid-activation-code',
  4000067: 'you-have-no-permission',
  4000087: 'you-dont-have-account-yet',
  4100002: 'resource-not-available',
  4100014: 'chat-links-not-found',
  4100038: 'link-not-found',
  4100039: 'validity-link-expired',
  4999999: '',
};
