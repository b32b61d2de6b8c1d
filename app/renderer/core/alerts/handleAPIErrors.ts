import { ErrorCodes, responsecodeAcsessToken, socketUnauthorized } from '../consts';
import { tell } from './tell';

const HTTP_UNAUTHORIZED = 401;

/** A token refresh or a logout answers these, and the user sees that. */
const SILENT_CODES = [HTTP_UNAUTHORIZED, responsecodeAcsessToken, socketUnauthorized];

/** Shows the text of a server's failure code or an HTTP status; the general text for any it doesn't know. */
export function handleAPIErrors(code?: number | string): void {
  if (!SILENT_CODES.includes(Number(code))) void tell(ErrorCodes[Number(code)] || 'something-went-wrong');
}
