export { CryptographyProvider, CryptographyStore, cryptographyContext } from './CryptographyProvider';
export { encryptForSending } from './encryptForSending';
export { decryptText, encryptionManager, encryptText } from './messageText';
export { decrypt, encrypt } from './record';
