/*
 * Shows how an operation on several items ended, with a tab for each kind of result.
 * `OperateResultLogic` supplies the sorted items, `ENDS` their wording and colors, and `OPERATED`
 * the title and the button for the type of operation. The cards can lead on to a next step, such
 * as a recharge, a reminder or the confirmation of a purchase.
 */
import { needsRecharge } from '#/api/replies';
import { t, tServer } from '#/base/i18n';
import { open, page } from '#/navigation';
import {
  Amount,
  BatchSummary,
  Card,
  Column,
  DomainName,
  followLink,
  inTone,
  Link,
  Page,
  ResultTabs,
  Row,
  SafeHtml,
  SharedMessages,
  Tag,
  Text,
} from '#/ui';
import { reminderAdd } from '../backorders/routes';
import { recharge } from '../funds/routes';
import { registrantChange } from '../registrants/routes';
import { type End, type OperateResultItem, OperateResultLogic } from './operate_result_logic';
import { OPERATED } from './operate_result_types';

/** For each kind of result: the title of its tab, and the text and colors of its items. */
const ENDS = {
  good: { title: '成功', state: '操作成功', tone: 'success', text: 'success' },
  bad: { title: '失败', state: '操作失败', tone: 'error', text: 'error-text' },
  booked: { title: '已预订过', state: '', tone: 'warning', text: 'warning-text' },
  unknown: { title: '未知', state: '结果未知', tone: 'warning', text: 'warning-text' },
} as const;

export default page(OperateResultLogic, function OperateResultPage({ logic }) {
  const { verb, next } = OPERATED[logic.args.type];
  // The tabs follow the order of the keys in `ENDS`, and kinds without items get no tab. Three
  // good items and one unknown item, for example, give the tabs 成功 and 未知.
  const tabs = (Object.keys(ENDS) as End[])
    .map((end) => ({ title: t(ENDS[end].title), items: logic.ended[end] }))
    .filter(({ items }) => items.length > 0);
  // Without any items, one untitled empty tab is passed, so `ResultTabs` still has a tab to show
  // below the messages and the summary.
  return (
    <Page title={t(verb) + t('结果')} action={next && { text: t(next.text), onTap: next.onTap }}>
      <ResultTabs
        of={tabs.length > 0 ? tabs : [{ title: '', items: [] }]}
        head={() => (
          <>
            <SharedMessages of={logic.args.said ?? []} />
            <Summary of={logic} />
          </>
        )}
        keyOf={({ id }) => id}
        row={(item) => <ResultCard item={item} />}
      />
    </Page>
  );
});

/**
 * The counts come from `ended`, which is filled once when the logic is created. A purchase that is
 * confirmed later doesn't change them.
 */
function Summary({ of: { items, ended } }: { readonly of: OperateResultLogic }) {
  const { good, bad, booked, unknown } = ended;
  const before = t('已预订{count}个域名，', { count: inTone('warning', booked.length) });
  return (
    <BatchSummary
      all={items.length}
      good={good.length}
      bad={bad.length}
      unknown={unknown.length}
      more={booked.length > 0 ? [before] : []}
    />
  );
}

/**
 * `end` is worked out from the current answer, unlike the tab. After a successful `buy()`, a card
 * in the tab for failures therefore carries the tag for success.
 */
function ResultCard({ item }: { readonly item: OperateResultItem }) {
  const { answer, domain, end, asks } = item;
  const { state, tone, text } = ENDS[end];
  // A condition that doesn't hold leaves `false` in the array, which the filter drops. Several
  // links can appear together.
  const links = [
    needsRecharge(answer) && { text: t('立即充值'), onTap: () => open(recharge, {}) },
    answer.code === -201 && { text: t('添加提醒'), onTap: () => open(reminderAdd, [domain]) },
    asks && { text: t('确认'), onTap: () => item.buy() },
  ].filter((link) => link !== false);
  /**
   * Opens a link in the server's message. If the link leads to the form for registrant changes, the domain of this
   * result is filled in there.
   */
  const follow = (address: string) =>
    address === '/user/#/ym_mbguohu' ? open(registrantChange, [domain]) : followLink(address);
  // A message equal to the tag, such as 操作成功 on a good item, is left out so that it doesn't appear
  // twice. Both texts are compared before translation. `booked` has an empty `state`, so it has no
  // tag and the message stands alone.
  return (
    <Card padding={[12, 14]}>
      <Column gap={4}>
        <DomainName name={domain} selectable />
        <Row gap={8} align="start">
          {state && <Tag tone={tone}>{t(state)}</Tag>}
          <Column grow>
            {answer.msg !== state && (
              <SafeHtml
                text={tServer(answer.msg)}
                domains={answer.ym}
                size={13}
                lineHeight={18}
                tone={text}
                onLink={follow}
              />
            )}
            {asks && (
              <Text size={13}>
                {t('购买价格')}：<Amount value={answer.qian} size={13} tone="error" />
              </Text>
            )}
            <Row gap={16}>
              {links.map((link) => (
                <Text key={link.text} size={13}>
                  <Link onTap={link.onTap}>{link.text}</Link>
                </Text>
              ))}
            </Row>
          </Column>
        </Row>
      </Column>
    </Card>
  );
}
