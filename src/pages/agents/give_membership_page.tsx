import { getMembershipTerms, giveMembership } from '#/api/agents/agents';
import { hkChoice, t } from '#/base/texts';
import { page } from '#/navigation';
import { Loaded } from '#/state';
import { GiftForm, GiftLogic } from './gift_form';

export class GiveMembershipLogic extends GiftLogic {
  protected override readonly gift = {
    load: new Loaded({ load: async (manner) => (await getMembershipTerms.with(manner)()).map(hkChoice) }),
    missing: t('请选择赠送期限！'),
    send: giveMembership,
    done: t('赠送成功'),
  };
}

export default page(GiveMembershipLogic, function GiveMembershipPage({ logic }) {
  return (
    <GiftForm
      of={logic}
      title={t('赠送会员')}
      name={t('赠送期限')}
      payWays={{ 使用资金: '1', 使用积分: '11' }}
    />
  );
});
