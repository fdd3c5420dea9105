import { call } from '../call';
import { RespUpgradeBigClientData } from '../records/upgrade_big_client';

// Who has many domains auctioned pays less for it after an upgrade.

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
