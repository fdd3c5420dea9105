import { app, data, json, keys, link, nothing, text } from '#/navigation';
import { soon } from '../unknown/routes';

const params = () => import('./params');

/** Without arguments it begins with the account that was signed in last. */
export const signIn = link(
  '/app/sign_in',
  () => import('./sign_in_page'),
  data(json(params, 'SignInPageParams')),
);
export const signInBiometry = link('/app/sign_in_biometry', soon, keys({ userId: text }));
export const smsSignIn = link('/app/sign_sms_login', soon, nothing);
/** Signs in with what a link from outside has brought: only after this device has been asked for that proof. */
export const signInVerify = app('/javascript/login_by_verify', soon<void, Readonly<Record<string, string>>>);
/** `source` is "biometry" when the page for fingerprints leads here. */
export const signUp = link('/app/sign_up', soon, keys({ source: text }));
export const forgotPassword = link('/app/sign_forgot', soon, keys({ email: text }));
