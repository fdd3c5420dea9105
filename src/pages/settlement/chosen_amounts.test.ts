/*
 * Checks the totals and the balance subsidy that `chosenAmounts` returns, one table row per case.
 */
import { expect, test } from 'vitest';
import { chosenAmounts } from './chosen_amounts';

const order = (lx: string, zqian: string) => ({ lx, zqian });

// First row: 300.6 rounds to 301 and truncates to 300; 2.5% of it is 7.515, raised to 8, which
// makes 308.
test.each([
  [[order('一口价', '100.6'), order('一口价', '200')], '2.5', [301, 300, 8, 308]],
  [[order('一口价', '100')], '7', [100, 100, 7, 107]],
  [[order('一口价', '0.7'), order('域名拍卖', '0.2'), order('PUSH域名', '0.1')], '', [1, 1, 0, 1]],
  [[order('委托出售', '1,000'), order('金牌折扣', '0.5')], '5', [1001, 1000, 0, 1000]],
  [[order('一口价', '--')], '-5', [0, 0, 0, 0]],
])('chosenAmounts() of %j with the subsidy rate "%s" returns the amounts %j', (orders, percent, expected) => {
  const { rounded, whole, subsidy, withSubsidy } = chosenAmounts(orders, percent);
  expect([rounded, whole, subsidy, withSubsidy]).toEqual(expected);
});
