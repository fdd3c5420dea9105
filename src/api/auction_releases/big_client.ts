import { text } from '#/base/record';
import { call } from '../call';
import { answerWith } from '../replies';

// A user who puts many domains up for auction can upgrade to a "big client", who pays lower fees.

/**
 * `data` is the price of the upgrade, `yqm` an invitation code, and `tsuid` the Tessly account that is already bound.
 * Tessly runs the auctions.
 */
export const BigClientFee = answerWith(text, { yqm: text, tsuid: text });

export const getBigClientFee = call('user_agent/tsagent_kaiqian', {
  fields: () => ({ yqm: '' }),
  reply: BigClientFee.parse,
});

/** `qian1` is the price of the upgrade, and `yqm` the invitation code. */
interface BigClientUpgrade {
  readonly qian1: string;
  readonly yqm: string;
  /** The Tessly account that is already bound. */
  readonly tsuid?: string;
  /** The name and password of a Tessly account that the upgrade should bind. */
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
