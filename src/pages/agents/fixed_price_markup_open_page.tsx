/*
 * Sells and renews the markup service: the user picks a package, agrees to the terms and confirms
 * the price. The `service` resource holds the balance, the end date and the offered packages, and
 * both the view and the logic read from it. A tap stores a package in `chosen`, but the view and
 * `submitUpgrade` use the `package` getter, which matches that choice against the current offers.
 * A successful purchase marks the resource as stale.
 */
import { getMarkupService, type MarkupPackage, openMarkupService } from '#/api/agents/membership';
import { addDays, nowInChina, parseDayOrTime } from '#/base/dates';
import { t, tLines, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic } from '#/navigation';
import { action, onSuccess, Resource, state } from '#/state';
import {
  Amount,
  Card,
  Collapse,
  Column,
  confirmAndSend,
  Consent,
  ConsentCheckbox,
  escapeHtml,
  FormPage,
  FormRow,
  inTone,
  RadioGroup,
  requirePrice,
  ResourcePart,
  Row,
  SafeHtml,
  Skeleton,
  Tag,
  Text,
  Tip,
  toast,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { recharge } from '../funds/routes';

const SOON_DAYS = 30;

/**
 * Whether the service ends in fewer than 30 full days. Also true if the service has expired. False if the date can't be
 * read.
 */
export const isExpireSoon = (until: string): boolean => {
  const end = parseDayOrTime(until);
  // Example: at 10:00 on 1 March the limit is 10:00 on 31 March. An end at 09:59 that day gives
  // true, an end at exactly 10:00 gives false.
  return !!end && end < addDays(nowInChina(), SOON_DAYS);
};

/** Buys or renews the service that adds a markup to the fixed prices on the agent's resale site. */
export class FixedPriceMarkupOpenLogic extends PageLogic {
  readonly service = new Resource({ load: getMarkupService, reloadOnShow: true }); // shows the balance after a recharge
  readonly consent = new Consent(
    () => [
      { text: t('《一口价加价升级规则》'), onTap: () => this.showRules() },
      { text: t('《金牌账户协议》'), url: webLink('jpzhxyUrl') },
    ],
    () => t('请先阅读并同意相关协议'),
  );
  /**
   * The package as it was when the user tapped it, possibly from an older load than
   * `service.value`. Read `package` instead, because this one may no longer be offered.
   */
  @state private accessor chosen: MarkupPackage | undefined = undefined;

  override onOpen(): void {
    // Consent starts as given, so `submitUpgrade` stops for this reason only after the user has
    // withdrawn it.
    this.consent.isGiven = true;
    // Called after each purchase of the service, even if the page that sent the request is already closed.
    onSuccess([this, openMarkupService], () => {
      // A purchase can change the balance and the end date, so the value loaded before it no
      // longer holds.
      this.service.isStale = true;
    });
  }

  get isOpened(): boolean {
    // The date isn't compared with today, so an end date in the past still counts as opened and
    // the button offers a renewal. The result is also false while nothing is loaded, but the
    // submit button is disabled then.
    return !!this.service.value?.jpdqsj;
  }
  get actionText(): string {
    return this.isOpened ? t('续费') : t('升级');
  }
  /** The selected package. By default the last package whose `lx` is "0". If there is none, the first package. */
  get package(): MarkupPackage | undefined {
    // Example: if nothing is chosen and the `lx` values are "1", "0", "0", the third package is
    // selected; with "1", "1" it is the first. An unset `chosen` matches nothing, because its JSON
    // is undefined and not a string. The result is undefined if no packages are loaded or offered.
    const offered = this.service.value?.agent_info ?? [];
    // Compares all fields, because the price can change when the packages reload. A package with a new price is no
    // longer selected.
    return (
      offered.find((each) => JSON.stringify(each) === JSON.stringify(this.chosen)) ??
      offered.findLast(({ lx }) => lx === '0') ??
      offered[0]
    );
  }

  choose(wanted: MarkupPackage): void {
    this.chosen = wanted;
  }
  showRules(): Promise<void> {
    return this.whileOpen(showNotes)({ bt: t('一口价加价升级规则'), sm: rules() });
  }

  @action async submitUpgrade(): Promise<void> {
    // Both getters are read once, before any waiting. The question, the request and the success
    // text then agree, even if the resource reloads while the question is open.
    const { package: wanted, actionText } = this;
    if (this.consent.missing) return toast(this.consent.missing);
    // Reached if the list of packages is empty: the button is enabled as soon as the resource has
    // a value, even one without packages.
    if (!wanted) return toast(t('未获取到套餐信息'));
    // The result isn't used, so this call can stop the purchase only by throwing. It comes before
    // the question, so that the user isn't asked to confirm a price that fails here.
    requirePrice(wanted.qian);
    // `inTone` builds markup, so the price and the server's text are escaped first. Otherwise a
    // character such as "<" in them could be read as the start of a tag.
    const question = t('您是否确定要花费{price}元，{action}{time}一口价加价吗？', {
      price: inTone('warning-text', escapeHtml(amountText(wanted.qian))),
      action: actionText,
      time: inTone('warning-text', escapeHtml(tServer(wanted.yearText))),
    });
    // The request is passed as a function, so building these arguments sends nothing. The success
    // text uses the word read above: a first purchase reports 升级成功 even though the service counts
    // as opened by then.
    await this.whileOpen(confirmAndSend)(
      question,
      () => this.whileOpen(openMarkupService)(wanted),
      this.service,
      `${actionText}${t('成功')}`,
    );
  }
}

/**
 * The radio group works with positions in `packages`. A tap turns the position back into a
 * package, and `indexOf` finds the position of the selected one. That search compares identity, so
 * it relies on `logic.package` returning an element of the loaded array and not the stored
 * `chosen`.
 */
export default page(FixedPriceMarkupOpenLogic, function FixedPriceMarkupOpenPage({ logic }) {
  // The tip contains a single link, so the handler doesn't need to look at the link's address,
  // `more`.
  const news = () => showNotes({ bt: t('温馨提示'), sm: introduction() });
  return (
    <FormPage
      title={t('开通一口价加价')}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: logic.actionText, onTap: () => logic.submitUpgrade(), disabled: !logic.service.value }}
    >
      <Tip
        onLink={news}
      >{`${t('好消息：一口价加价功能上线啦！')}<a href="more">${t('点击了解更多')}</a>`}</Tip>
      <ResourcePart of={logic.service} height={274} skeleton={<Skeleton of="fields" fields={[2, 3]} />}>
        {({ kqian, jpdqsj, agent_info: packages }) => (
          <>
            <Card>
              <FormRow label={t('当前状态')}>
                {jpdqsj ? (
                  <>
                    <Text tone="warning-text">{t('已开通')}</Text>
                    <Text tone={isExpireSoon(jpdqsj) ? 'error-text' : 'content'}>
                      ({t('到期时间')}:{jpdqsj})
                    </Text>
                  </>
                ) : (
                  t('未开通')
                )}
              </FormRow>
              <FormRow label={t('账户可用余额')} onTap={() => open(recharge, {})} tapLabel={t('点击充值')}>
                <Amount value={kqian} unit="元" tone="title" />
                <Text tone="link">{t('点击充值')}</Text>
              </FormRow>
            </Card>
            <Card title={t('套餐选择')}>
              {packages.length === 0 ? (
                <Text tone="subtitle">{t('暂无套餐')}</Text>
              ) : (
                <RadioGroup
                  variant="rows"
                  choices={packages.map((each, value) => ({ value, label: <Package of={each} /> }))}
                  value={logic.package && packages.indexOf(logic.package)}
                  onChoose={(at) => logic.choose(packages[at]!)}
                />
              )}
            </Card>
          </>
        )}
      </ResourcePart>
      <Collapse title={t('一口价加价升级规则')} open>
        <SafeHtml size={12} text={rules()} />
      </Collapse>
    </FormPage>
  );
});

/**
 * A price made of digits only gets two decimals for display: "88" is shown as "88.00", while
 * "88.5" is passed on as it is. The package itself keeps the original text, which is what the
 * purchase sends.
 */
const Package = ({ of: { yearText, qian, tagText, descText } }: { readonly of: MarkupPackage }) => (
  <Column gap={2}>
    <Row gap={8}>
      <Text size={16} bold>
        {tServer(yearText)}
      </Text>
      <Amount value={/^\d+$/.test(qian) ? `${qian}.00` : qian} />
      {tagText && <Tag tone="warning">{tServer(tagText)}</Tag>}
    </Row>
    {descText && (
      <Text size={12} tone="content">
        {tServer(descText)}
      </Text>
    )}
  </Column>
);

const introduction = () =>
  [
    inTone('warning-text', t('好消息：一口价加价功能上线啦！')),
    t(
      '1、一口价加价主要是针对您的金牌账户平台的一些定制化的功能，如果您想要推广您的金牌账户站或想提高您的收益，请不要犹豫。',
    ),
    t('2、您必须开通金牌账户后才能开通一口价加价。'),
    t('3、一旦到期，所有相关功能将不可使用。'),
  ].join('<br>');

/**
 * Used both in the open section of the page and in the notes behind the consent link. It is a
 * function, so that the text is translated when it is shown and not when the module loads.
 */
const rules = () =>
  tLines([
    '1. 申请本站一口价加价，需要是本站的金牌账户。并且必须支付相应的升级费，此升级费申请后直接扣除，并非预存。',
    '2. 升级一口价加价后，如违反了本站规定，本站有权关闭您的一口价加价权限，并且升级费不退。',
    '3. 升级后，金牌账户平台请勿从事以及放置违反国家法律法规的任何文字图片信息，否则后果自负。',
    '4. 本站有权对任何一口价加价平台内容进行删改，并且一口价加价权限以及提成以后也会随着本站发展变化而变化[并非永久固定]。',
    '5. 本站不承担由一口价加价平台所引起的一切经济及法律责任。',
    '6. 升级一口价加价后，不能做损害本站的事情，也不能损害本站用户的任何事情，一旦发现关闭您的一口价加价权限，并且升级费不退！',
    '7. 如不同意本规则，请勿升级，一旦升级表示您已同意！',
  ]);
