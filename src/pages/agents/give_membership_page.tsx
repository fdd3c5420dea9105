/*
 * Lets the user give a membership for a chosen term, paid from the balance or with points, by
 * filling in the settings of the shared gift form and its logic.
 */
import { getMembershipTerms, giveMembership } from '#/api/agents/agents';
import { t, tChoice } from '#/base/i18n';
import { page } from '#/navigation';
import { Resource } from '#/state';
import { GiftForm, GiftLogic } from './gift_form';

export class GiveMembershipLogic extends GiftLogic {
  /**
   * Without `asks`, `submit` sends the gift as soon as the fields are valid, with no confirmation.
   */
  override readonly gift = {
    load: new Resource({ load: async (options) => (await getMembershipTerms.with(options)()).map(tChoice) }),
    missing: t('请选择赠送期限！'),
    send: this.whileOpen(giveMembership),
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
