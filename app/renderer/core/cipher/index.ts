export { decrypt, encrypt } from '../../../shared/cipher';
export { CryptographyProvider, CryptographyStore, cryptographyContext } from './CryptographyProvider';
export { encryptForSending } from './encryptForSending';
export { decryptText, encryptionManager, encryptText } from './messageText';
