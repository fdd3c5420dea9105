import { t } from '#/base/i18n';
import { inTone } from '#/ui';

/** Returns the rules for buyers who make an offer, as HTML. Rules 1, 2 and 4 have a different text on each page. */
export const buyerRules = (deposit: string, way: string, payment: string): string =>
  [
    deposit,
    way,
    t('3、若砍价未成功，保证金将自动解冻并返还至您的账户。'),
    inTone('error', payment),
    inTone(
      'error',
      t(
        '5、双方确认过程中，是否会被拦截（包括360、QQ、微信拦截）、被墙、在备案黑名单等情况本站无法保证，如介意请勿提交。',
      ),
    ),
  ].join('<br>');
