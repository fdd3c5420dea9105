/*
 * Offers the shared gift form for a membership, with choices from `getGiveVipLimit` and payment
 * from the balance or with points. The inherited `submit` sends the gift through `giveVip`.
 */
import { getGiveVipLimit, giveVip } from '#/api/agents/agents';
import { hkChoice, t } from '#/base/texts';
import { page } from '#/navigation';
import { Loaded } from '#/state';
import { GiftForm, GiftLogic } from './gift_form';

export class GiveVipLogic extends GiftLogic {
  /**
   * `asks` isn't set, so there is no question between a valid form and the request.
   */
  protected override readonly gift = {
    load: new Loaded({ load: async (manner) => (await getGiveVipLimit.with(manner)()).map(hkChoice) }),
    missing: t('请选择赠送期限！'),
    send: giveVip,
    done: t('赠送成功'),
  };
}

export default page(GiveVipLogic, function GiveVipPage({ logic }) {
  return (
    <GiftForm
      of={logic}
      title={t('赠送会员')}
      name={t('赠送期限')}
      payWays={[
        { value: '1', label: t('使用资金') },
        { value: '11', label: t('使用积分') },
      ]}
    />
  );
});
