import { addCaptchaProof, type CaptchaUi, solveCaptcha } from './captcha';
import { checkConsent } from './consent';
import { Session } from './cookies';
import { dedupe } from './dedupe';
import { encrypt } from './encryption';
import { httpLog } from './http_log';
import { preventDuplicates, rememberSent } from './idempotency';
import { appHeaders, commonFields } from './identity';
import { type LoadingUi, showLoadingMask } from './loading_mask';
import { liftProtection, type ProtectionUi } from './protection';
import { followRedirect } from './redirect';
import { type ReplyUi, reportErrors } from './reply';
import type { Send } from './request';
import { retry } from './retry';
import { sign } from './sign';
import { transport } from './transport';

/** What the HTTP client needs of the screen; tests answer in its place. */
export type RequestUi = ReplyUi & ProtectionUi & CaptchaUi & LoadingUi;

/** Sends a request through all interceptors. */
export let send: Send;
export let session: Session;

/** Every request passes these interceptors from top to bottom, its reply from bottom to top. */
export function startClient(screen: RequestUi): void {
  session = new Session();
  const interceptors = [
    reportErrors(screen),
    checkConsent(screen),
    preventDuplicates(screen),
    dedupe(),
    liftProtection(screen),
    solveCaptcha(screen),
    // What follows is done afresh whenever a request is sent again.
    showLoadingMask(screen),
    retry,
    rememberSent,
    commonFields(),
    sign,
    addCaptchaProof,
    followRedirect,
    session.interceptor,
    appHeaders,
    encrypt(),
    httpLog,
  ];
  send = interceptors.reduceRight<Send>((next, step) => (request) => step(request, next), transport);
}
