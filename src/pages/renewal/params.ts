import type { RenewTerms } from '#/api/renewal';
import type { ServerAnswer } from '#/api/replies';
import { flag, type Infer, int, optional, record, text, texts } from '#/base/record';

/** The domains to check before they are transferred out (`isOut`) or renewed for `nian` years. */
export const RenewCheckParams = record({
  isOut: flag,
  /** Only for a transfer out: the way `fs`, the registrar `zcs` that gets the domains, and the `reasons`. */
  fs: optional(text),
  zcs: optional(text),
  fzid: optional(text),
  nian: optional(int),
  jk: optional(text),
  reasons: optional(texts),
  domains: texts,
});
export type RenewCheckParams = Infer<typeof RenewCheckParams>;

export interface RenewResultParams {
  /**
   * The domains to renew. If `yijia` is "1", the renewal of the domain costs more than usual. `qr` is the price that
   * the user has accepted.
   */
  readonly list: readonly Pick<ServerAnswer, 'ym' | 'yijia' | 'qr'>[];
  readonly terms: RenewTerms;
}
