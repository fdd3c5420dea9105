/*
 * Lets the user give a coupon to another user. The class supplies only the `gift` settings; the
 * inherited `submit` checks the fields, sends the request and shows the answer, and `GiftForm`
 * draws the fields.
 */
import { getCouponKinds, giveCoupon } from '#/api/agents/agents';
import { t, tLines, tServer } from '#/base/i18n';
import { page } from '#/navigation';
import { Resource } from '#/state';
import { showNotes } from '#/views/notes';
import { GiftForm, GiftLogic } from './gift_form';

export class GiveCouponLogic extends GiftLogic {
  /**
   * `asks` makes `submit` wait for a confirmation. The base class uses `send` twice: `submit`
   * calls it, and `onOpen` watches it to empty the form after a success.
   */
  override readonly gift = {
    load: new Resource({
      load: async (options) =>
        (await getCouponKinds.with(options)()).map(({ lx, title }) => ({
          value: lx,
          label: tServer(title),
        })),
    }),
    missing: t('请选择优惠券类型！'),
    none: t('暂无可赠送优惠券'),
    send: this.whileOpen(giveCoupon),
    asks: true,
    done: t('成功'),
  };
}

export default page(GiveCouponLogic, function GiveCouponPage({ logic }) {
  // The single way to pay has to be "1", because that is the initial value of `xffs`.
  return (
    <GiftForm
      of={logic}
      title={t('赠送优惠券')}
      action={{ text: t('说明'), onTap: () => showNotes({ bt: t('赠送优惠券说明'), sm: notes() }) }}
      name={t('优惠券类型')}
      payWays={{ 使用资金: '1' }}
    />
  );
});

const notes = () =>
  tLines([
    '1、您赠送的优惠券仅支持填写已在本站注册的用户UID。',
    '2、.COM域名新注册券金额随域名后缀价格动态变化，具体以提交时页面显示为准。',
    '3、一旦赠送成功，系统将按所选优惠券金额从您的资金余额中扣款，暂不支持积分支付。',
    '4、一旦赠送成功，优惠券将直接发放至对方账户，有效期为90天，请确认UID无误后再提交。',
  ]);
