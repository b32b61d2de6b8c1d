export { forceNavigate, isSignInFragment, navigate, pageAddress } from './navigate';
export { pendingCorporateSignIn } from './pendingCorporateSignIn';
export { getRedirectUrl, setRedirectUrl, takeRedirectUrl } from './redirectUrl';
export { type PageRouter, router } from './router';
