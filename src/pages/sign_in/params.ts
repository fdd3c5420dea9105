import { type Infer, optional, record, text } from '#/base/record';

/** How the form begins. The password of a known account comes from the device's safe, never from here. */
export const SignInParams = record({
  account: text,
  /** "1" to stay signed in. */
  isRemember: optional(text),
  /** "sms" for a code in place of the password. */
  loginType: optional(text),
});
export type SignInParams = Infer<typeof SignInParams>;
