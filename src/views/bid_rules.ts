import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { askAmount, showAlert } from '#/ui';

// Texts and questions for the auction pages and for the pages with the user's own bids.

/** A notice in every question that the user has to confirm before a bid. */
export const bidRules = (): string =>
  t(
    '注意事项：竞价规则已经更新，出价前请先查看<a href="{link}">《域名竞价规则》</a>，如不同意请勿出价，出价表示同意！',
    { link: webLink('domainBidRuleLink') },
  );

const OFFLINE_RULES = [
  '您可以在此功能里设置你想要离线竞价的域名。',
  '添加域名离线竞价时，您必须有该域名的出价权限方可添加离线竞价。',
  '竞价已结束或结束前3分钟内，您将不能开启离线竞价，请提前设置。',
  '一旦设置成功，系统将按照您的最高预算计算出最多可出的金额，在最多可出金额范围内自动以最低出价帮您出价。',
  '可出金额计算方法：如您是金牌账户，假设您的预算为1000元，外部价固定后，以您的预算得出折扣与补贴合计500元，那么系统将最多给您出到1500元。',
  '开启离线竞价后，请保证您的账户有足够的余额，否则在离线竞价时会因为余额不足导致出价失败。',
  '当您和其他用户设置的预算并且可出金额一致时，系统会优先给先设置的用户出价。',
  '离线竞价和代理出价互不影响。比如离线竞价您的预算最多给您出到1500元，您同时又设置了代理价2000元，假设出价实付金额超过1500元，代理出价依然会继续给您出价。',
  '离线竞价是由程序代为执行出价，如因您账户自身情况，或其他非可控因素，如竞价突发状况、网络负载高、系统繁忙等引起程序未正常执行出价而导致您域名竞价失败的，本站不承担任何经济及法律责任。',
];

/**
 * Explains offline bids, which the server makes while the user is away. Every third rule is red, because it is the most
 * important.
 */
export function tellOfflineRules(): Promise<void> {
  const lines = OFFLINE_RULES.map((rule, at) => {
    const line = `${at + 1}、${t(rule)}`;
    return at % 3 === 2 ? `<font color="#ff5722">${line}</font>` : line;
  });
  return showAlert(lines.join('<br>'), { title: t('说明'), align: 'start', ok: t('我知道了') });
}

/** Asks for the highest amount that the server may bid while the user is away. */
export const askBudget = (question: Omit<Parameters<typeof askAmount>[0], 'placeholder'>) =>
  askAmount({ placeholder: t('请输入最高预算'), ...question });
