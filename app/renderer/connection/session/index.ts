export { CurrentUserModel } from './CurrentUserModel';
export { endWithSession } from './endWithSession';
export { type LoginUserManager, loginUserManager, type SignInProof } from './loginUserManager';
export { mediaCheck } from './mediaCheck';
export * from './records';
