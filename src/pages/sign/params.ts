import { record, text } from '#/base/record';

/** How the form begins. The password of a known account comes from the device's safe, never from here. */
export interface SignInPageParams {
  readonly account: string;
  /** "1" to stay signed in. */
  readonly isRemember?: string;
  /** "sms" for a code in place of the password. */
  readonly loginType?: string;
  /** "1" from the page for fingerprints, which would else be opened again. */
  readonly skipBiometry?: string;
}
export const SignInPageParams = record<SignInPageParams>({
  account: text,
  isRemember: text,
  loginType: text,
  skipBiometry: text,
});
