import { addCaptchaProof, type CaptchaUi, readProofReply, solveCaptcha } from './captcha';
import { checkConsent } from './consent';
import { Session } from './cookies';
import { dedupe } from './dedupe';
import { encrypt } from './encryption';
import { httpLog } from './http_log';
import { appHeaders, commonFields } from './identity';
import { type LoadingUi, showLoadingMask } from './loading_mask';
import type { OrderGuard } from './order_guard';
import { liftProtection, type ProtectionUi } from './protection';
import { followRedirect } from './redirect';
import { type ReplyUi, reportErrors } from './reply';
import { type Interceptor, isOrder, type Send } from './request';
import { retry } from './retry';
import { sign } from './sign';
import { transport } from './transport';

/** The messages and dialogs that the HTTP client can show. Tests pass their own. */
export type RequestUi = ReplyUi & ProtectionUi & CaptchaUi & LoadingUi;

/** Sends a request through all interceptors. */
export let send: Send;
export let session: Session;
/** Loads the code for orders when it is needed for the first time. The start of the app doesn't need it. */
export let orderGuard: () => Promise<OrderGuard>;

/**
 * Creates the HTTP client. Every request passes these interceptors from top to bottom, and its reply from bottom to
 * top.
 */
export function startClient(screen: RequestUi): void {
  session = new Session();
  let guard: Promise<OrderGuard> | undefined;
  orderGuard = () => (guard ??= import('./order_guard').then((code) => new code.OrderGuard(screen)));
  const interceptors = [
    reportErrors(screen),
    checkConsent(screen),
    dedupe(),
    liftProtection(screen),
    solveCaptcha(screen),
    // When an interceptor above sends a request again, all interceptors below run again.
    guardOrders,
    showLoadingMask(screen),
    retry,
    commonFields(),
    sign,
    addCaptchaProof,
    followRedirect,
    session.interceptor,
    appHeaders,
    encrypt(),
    readProofReply,
    httpLog,
  ];
  send = interceptors.reduceRight<Send>((next, step) => (request) => step(request, next), transport);
}

const guardOrders: Interceptor = async (request, next) =>
  isOrder(request) ? (await orderGuard()).preventDuplicates(request, next) : next(request);
