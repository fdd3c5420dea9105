import { text } from '#/base/record';
import { call } from '../call';
import { answerWith } from '../replies';

// Who has many domains auctioned pays less for it after an upgrade.

/** What the upgrade costs, in `data`, with an invitation code `yqm` and the account `tsuid` that is bound already. */
export const BigClientFee = answerWith(text, { yqm: text, tsuid: text });

export const getBigClientFee = call('user_agent/tsagent_kaiqian', {
  fields: () => ({ yqm: '' }),
  reply: BigClientFee.parse,
});

/** For the fee `qian1`, with an invitation code `yqm`. */
interface BigClientUpgrade {
  readonly qian1: string;
  readonly yqm: string;
  /** The account at the auctioneer that is bound already. */
  readonly tsuid?: string;
  /** Such an account to be bound with the upgrade. */
  readonly account?: { readonly user: string; readonly pass: string };
}

export const upgradeToBigClient = call('user_agent/tsagent_kai', {
  idempotencyKey: [],
  fields: ({ qian1, yqm, tsuid, account }: BigClientUpgrade) => ({
    xieyi: '1',
    tsuid,
    ...(account && { ists: '1', user: account.user, pass: account.pass }),
    qian1,
    yqm,
  }),
});
