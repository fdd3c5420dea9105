import type { RenewTerms } from '#/api/renewal';
import type { ServerAnswer } from '#/api/replies';
import { flag, type Infer, int, optional, record, text, texts } from '#/base/record';

/** Domains to be checked before they leave, or are renewed for `nian` years. */
export const RenewCheckParams = record({
  isOut: flag,
  /** How they leave and for which registrar, and below why. */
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
  /** With `yijia` "1" a domain costs more than usual: the price `qr`, to which the user has agreed. */
  readonly list: readonly Pick<ServerAnswer, 'ym' | 'yijia' | 'qr'>[];
  readonly terms: RenewTerms;
}
