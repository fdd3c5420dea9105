import { dataParam, json, linkRoute, namedParams, noParams, text } from '#/navigation';

const params = json(() => import('./params'), 'SignInParams');

/**
 * Without arguments, the form contains the account that signed in last. If the arguments can't be read, the form is
 * empty.
 */
export const signIn = linkRoute(
  '/app/sign_in',
  () => import('./sign_in_page'),
  dataParam({
    ...params,
    read: async (found) => (found ? ((await params.read(found)) ?? { account: '' }) : undefined),
  }),
);
export const signInBiometry = linkRoute(
  '/app/sign_in_biometry',
  () => import('./sign_in_biometry_page'),
  namedParams({ userId: text }),
);
export const smsSignIn = linkRoute('/app/sign_sms_login', () => import('./sms_sign_in_page'), noParams);
/** `source` is "biometry" if the biometric sign-in page has opened this page. */
export const signUp = linkRoute(
  '/app/sign_up',
  () => import('./sign_up_page'),
  namedParams({ source: text }),
);
export const forgotPassword = linkRoute(
  '/app/sign_forgot',
  () => import('./forgot_password_page'),
  namedParams({ email: text }),
);
export const accountManage = linkRoute(
  '/app/user/setting/account_manage',
  () => import('./account_manage_page'),
  noParams,
);
