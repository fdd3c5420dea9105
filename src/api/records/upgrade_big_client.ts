import { type Of, text } from '#/base/record';
import { resp } from '../replies';

/** What the upgrade costs, in `data`, with an invitation code `yqm` and the account `tsuid` that is bound already. */
export const RespUpgradeBigClientData = resp(text, { yqm: text, tsuid: text });
export type RespUpgradeBigClientData = Of<typeof RespUpgradeBigClientData>;
