/*
 * Collects the domains whose publishing date should become today, and whether points may be spent
 * on them. It updates nothing itself: once the input passes the check, the domains and the choice
 * go to the confirm page, which sends the updates. The arguments of the page fill the input at the
 * start.
 */
import { refreshListingDate } from '#/api/selling/sales';
import { t, tLines } from '#/base/i18n';
import { byBrand, settings } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, mustBeDomain, state, Validator } from '#/state';
import { Card, FormPage, FormRow, SafeHtml, Switch, toast } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { MOST_UPDATES } from './listing_updates';
import { refreshDatesConfirm } from './routes';

export class RefreshDatesLogic extends PageLogic<readonly string[]> {
  /**
   * `MOST_UPDATES` is the limit here, but the placeholder of the input spells out 2000 in its
   * text, so a new limit needs a new text too.
   */
  readonly domains = new DomainLines({
    clearOn: [this, refreshListingDate],
    domains: this.args,
    max: MOST_UPDATES,
    rule: mustBeDomain,
  });
  /**
   * Starts as false, so points come into play only after the user turns the switch on.
   */
  @state accessor usesPoints = false;
  readonly rules = new Validator({
    domains: () => this.domains.validate(),
  });

  /**
   * A message from the validator is shown and keeps the user on this page. Otherwise `domains.all`
   * is handed over as it is at this moment.
   */
  @action async next(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    await this.open(refreshDatesConfirm, {
      domains: this.domains.all,
      usesPoints: this.usesPoints,
    });
  }
}

/** Lets the user enter the listings that get today as their publishing date. */
export default page(RefreshDatesLogic, function RefreshDatesPage({ logic }) {
  return (
    <FormPage title={t('更新发布时间')} submit={{ text: t('下一步'), onTap: () => logic.next() }}>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，格式如：{domain}，每行一个，最多2000个', { domain: ownDomain() })}
        error={logic.rules.error('domains')}
      />
      <Card>
        <FormRow
          label={t('是否使用积分更新')}
          below={t(
            '如果选择使用积分更新，发布时间未超过7天的域名，每个域名将扣除1积分；发布时间超过7天的，将不会扣除积分。',
          )}
        >
          <Switch
            checked={logic.usesPoints}
            onTap={() => (logic.usesPoints = !logic.usesPoints)}
            label={t('是否使用积分更新')}
          />
        </FormRow>
      </Card>
      <Card title={t('功能说明')}>
        <SafeHtml
          size={12}
          text={tLines([
            '1、您可以使用此功能为一口价出售中的域名更新为今日发布。',
            '2、更新发布时间仅支持发布时间已超过7天的域名。',
            '3、更新发布时间有什么好处？让更多人通过最新发布的域名筛选项找到您的域名，并且发布时间最新的会优先排序。',
          ])}
        />
      </Card>
    </FormPage>
  );
});

/**
 * The example domain in the placeholder, chosen by brand and read from the settings at each
 * render.
 */
const ownDomain = () => byBrand({ korvan: settings.KORVAN_DOMAIN, sorvi: settings.SORVI_DOMAIN });
