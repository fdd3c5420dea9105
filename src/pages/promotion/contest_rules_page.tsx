/*
 * Shows the rules of the contest as sections with a heading and lines; the texts are constants, so
 * nothing is loaded.
 */
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Card, Column, Page, Text } from '#/ui';

/** The most important rules, which are highlighted. */
const STRONG = [
  '1. 消费金额：指定类型消费金额（消费-折扣）不低于 50,000 元/月；奖励金额 = 月消费额与当月销售额中较小值 × 3%。',
  '将于次月 2 日发放至账户余额，仅用于平台消费不可提现。',
];
/**
 * The headings appear in the order written here, since `Object.entries` keeps the insertion order
 * of such keys. A highlighted line must be taken from STRONG: the page finds it by comparing the
 * whole text, so a copy that differs in one character would lose its tone. The lines are also
 * React keys and must differ within a section.
 */
const RULES: Readonly<Record<string, readonly string[]>> = {
  '一、活动对象': ['本站卖家均可参与；如存在账户组，则以账户组为单位参与本次活动。'],
  '二、活动内容': [
    '在本站长期持续出售域名（包括但不限于：一口价出售、释放拍卖、余额 PUSH），并积极参与以下指定删除类型域名：sorvi-pre、other-pre、delete 部分域名，达标后可获得返款激励及评分加权。',
  ],
  '三、活动规则': [
    STRONG[0]!,
    '2. 评分规则',
    '① 依据当月实际消费金额排名进行综合评定，评分区间 1-10 分，该分数将作为额外权重分，叠加至现有权重评分体系；',
    '② 若账户组下有多个签约账户，均可享受该评分。',
  ],
  '四、奖励发放': [STRONG[1]!],
  '五、其他说明': [
    '1. 合作商性质账户不参与本次活动；',
    '2. 如发现异常操作或其他违规行为，平台有权取消当月评分及奖励资格。',
  ],
};

export default page(PageLogic, function ContestRulesPage() {
  return (
    <Page title={t('至尊活动介绍')}>
      <Card>
        <Column gap={18}>
          {Object.entries(RULES).map(([heading, lines]) => (
            <Column key={heading} gap={6}>
              <Text bold>{t(heading)}</Text>
              {lines.map((line) => (
                <Text
                  key={line}
                  size={13}
                  lineHeight={20}
                  tone={STRONG.includes(line) ? 'warning-text' : 'subtitle'}
                >
                  {t(line)}
                </Text>
              ))}
            </Column>
          ))}
        </Column>
      </Card>
    </Page>
  );
});
