import type { ReleaseDraft } from '#/api/auction_releases/releases';
import type { Choice } from '#/base/record';

/**
 * The releases that the user sets up. `czfs` is "1" for new releases and "2" for changes to existing ones. `sfsjd`
 * lists the times at which an auction can end.
 */
export interface ReleaseDraftsParams {
  readonly list: readonly ReleaseDraft[];
  readonly czfs: '1' | '2';
  readonly sfsjd: readonly Choice[];
  /** The typed domains that the server has left out, because they can't be released. */
  readonly leftOut: readonly string[];
}

export interface ReleaseCancelParams {
  readonly list: readonly { readonly id: string; readonly ym: string }[];
}
