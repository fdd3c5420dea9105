import { type Infer, optional, record, text } from '#/base/record';

/**
 * The initial values of the sign-in form. A remembered password is never part of them: the form reads it from the
 * device's secure storage.
 */
export const SignInParams = record({
  account: text,
  /** "1" if the form also fills in the remembered password of the account. */
  isRemember: optional(text),
  /** "sms" opens the form for an SMS code instead of the form for a password. */
  loginType: optional(text),
});
export type SignInParams = Infer<typeof SignInParams>;
