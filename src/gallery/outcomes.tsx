/*
 * Draws OutcomeCard in fixed sample states, first at full size above a batch retry button, then in
 * the compact form. The samples cover a received reply, one still being sent, an unknown result
 * and a failure. No request is made: replies are written as partial objects, and `RespBase.of`
 * turns them into the results the cards read.
 */
import { RespBase } from '#/api/replies';
import { Failure, Unanswered } from '#/base/failure';
import { t } from '#/base/texts';
import { Button, OutcomeCard, Page } from '#/ui';
import { nothing } from './nothing';

const taps = { onDelete: nothing, onRetry: nothing, onCertify: nothing };
/**
 * The value is fixed and input goes to `nothing`, so typing or stepping does not change the amount
 * passed in. Cards without an `amount` get no such field data.
 */
const amount = (value: string) => ({ value, onInput: nothing, onStep: nothing });
/**
 * `as const` keeps `state` as the literal 'answered'. It would otherwise widen to string and no
 * longer single out one member of a union.
 */
const answered = (answer: Partial<RespBase>) => ({ state: 'answered' as const, result: RespBase.of(answer) });

export const Outcomes = () => (
  <Page title={t('批量出价结果')} bottom={<Button wide>{t('批量重试')}</Button>}>
    <OutcomeCard
      {...taps}
      domain="hui-yi.example"
      of={answered({ code: -1, msg: '出价不能低于当前最低出价 10,060 元' })}
      amount={amount('9860')}
    />
    <OutcomeCard
      {...taps}
      domain="international-logistics.example"
      of={{ state: 'sending' }}
      amount={amount('1280000')}
    />
    <OutcomeCard
      {...taps}
      domain="xn--fiq228c.example"
      of={answered({ code: -110, msg: '可用余额不足，本次出价需冻结 <b>8,600</b> 元，请充值后再试' })}
    />
    <OutcomeCard
      {...taps}
      domain="8848.example"
      of={answered({ code: 1, msg: '出价成功，当前领先', qian: '200' })}
    />
    <OutcomeCard
      {...taps}
      domain="a.example"
      of={{ state: 'unknown', failure: new Unanswered(t('响应超时，请稍后重试！')) }}
    />
    <OutcomeCard
      {...taps}
      domain="b.example"
      of={{ state: 'failed', failure: new Failure(t('当前网络异常，请检查网络状态')) }}
    />
  </Page>
);

export const Compact = () => (
  <Page title={t('批量续费结果')}>
    <OutcomeCard compact domain="hui-yi.example" of={answered({ code: 1, msg: '续费成功' })} />
    <OutcomeCard
      compact
      {...taps}
      domain="hui-yi.example"
      of={answered({ code: -1, cz: 'sm', msg: '域名还没有实名认证，不能转入，请先完成实名认证' })}
    />
  </Page>
);
