import { data, json, keys, link, nothing, text } from '#/navigation';

const params = json(() => import('./params'), 'SignInParams');

/** Without arguments it begins with the account that was signed in last; with any, even unreadable ones, it doesn't. */
export const signIn = link(
  '/app/sign_in',
  () => import('./sign_in_page'),
  data({
    ...params,
    read: async (found) => (found ? ((await params.read(found)) ?? { account: '' }) : undefined),
  }),
);
export const signInBiometry = link(
  '/app/sign_in_biometry',
  () => import('./sign_in_biometry_page'),
  keys({ userId: text }),
);
export const smsSignIn = link('/app/sign_sms_login', () => import('./sms_sign_in_page'), nothing);
/** `source` is "biometry" when the page for fingerprints leads here. */
export const signUp = link('/app/sign_up', () => import('./sign_up_page'), keys({ source: text }));
export const forgotPassword = link(
  '/app/sign_forgot',
  () => import('./forgot_password_page'),
  keys({ email: text }),
);
export const accountManage = link(
  '/app/user/setting/account_manage',
  () => import('./account_manage_page'),
  nothing,
);
