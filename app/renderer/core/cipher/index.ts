export { decrypt, encrypt } from '../../../shared/cipher';
export { CryptographyProvider } from './CryptographyProvider';
export { encryptForSending } from './encryptForSending';
export { decryptContent, decryptFile, type EncryptedFile, encryptContent, encryptFile } from './fileContent';
export { decryptText, encryptText } from './messageText';
