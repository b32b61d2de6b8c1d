export { decrypt, encrypt } from './record';
export { decipherText, encipherText } from './text';
