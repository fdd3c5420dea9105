import { type Of, text } from '#/base/record';
import { call } from '../call';
import { resp } from '../replies';

// Who has many domains auctioned pays less for it after an upgrade.

/** What the upgrade costs, in `data`, with an invitation code `yqm` and the account `tsuid` that is bound already. */
export const RespUpgradeBigClientData = resp(text, { yqm: text, tsuid: text });
export type RespUpgradeBigClientData = Of<typeof RespUpgradeBigClientData>;

export const getBigClientUpgradeFee = call('user_agent/tsagent_kaiqian', {
  fields: () => ({ yqm: '' }),
  reply: RespUpgradeBigClientData.of,
});

/** For the fee `qian1`, with an invitation code `yqm`. */
interface ReqUpgradeBigClient {
  readonly qian1: string;
  readonly yqm: string;
  /** The account at the auctioneer that is bound already. */
  readonly tsuid?: string;
  /** Such an account to be bound with the upgrade. */
  readonly account?: { readonly user: string; readonly pass: string };
}

export const upgradeBigClient = call('user_agent/tsagent_kai', {
  binding: true,
  fields: ({ qian1, yqm, tsuid, account }: ReqUpgradeBigClient) => ({
    xieyi: '1',
    tsuid,
    ...(account && { ists: '1', user: account.user, pass: account.pass }),
    qian1,
    yqm,
  }),
});
