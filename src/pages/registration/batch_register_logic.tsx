import { getRegistrationDiscount } from '#/api/contents';
import { getGroupChoices } from '#/api/options';
import {
  getDefaultRegistrantTemplate,
  getRegistrationCoupons,
  getRegistrationStart,
  registerDomain,
} from '#/api/registration';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { firstLines } from '#/base/lines';
import { amountText } from '#/base/money';
import { nonBlankLines } from '#/base/plain_text';
import type { Infer } from '#/base/record';
import { groupsChanged, myDomainsChanged, registrantTemplatesChanged } from '#/base/topics';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { webLink } from '#/base/web_links';
import { PageLogic } from '#/navigation';
import { action, derived, DomainLines, mustBeDomain, Resource, state, Validator } from '#/state';
import { Aside, Column, Consent, escapeHtml, Icon, inTone, Row, SafeHtml, showConfirm, toast } from '#/ui';
import { iconCaution } from '#/ui/pictures';
import { unpricedNote } from '#/views/unpriced_note';
import { type CouponKind, couponKinds } from './coupons';
import { calculateFee, type RegistrationFee } from './fee';
import type { BatchRegisterParams } from './params';
import { findPremium } from './premium_prices';
import { registerCart } from './registration_cart';
import { registerResult } from './routes';

export const MOST = 500;
/** The discount rate until the server has sent the current rate. */
const USUAL_DISCOUNT = 0.2;

export class BatchRegisterLogic extends PageLogic<Infer<typeof BatchRegisterParams> | undefined> {
  readonly domains = new DomainLines({
    clearOn: [this, registerDomain],
    domains: nonBlankLines(firstLines(this.args?.domains.join('\n') ?? '', MOST)),
    max: MOST,
    rule: mustBeDomain,
  });
  readonly template = new Resource({
    load: getDefaultRegistrantTemplate,
    reloadOn: [registrantTemplatesChanged],
  });
  readonly groups = new Resource({ load: getGroupChoices, reloadOn: [groupsChanged] });
  @state accessor group = '';
  readonly coupons = new Resource({ load: getRegistrationCoupons, reloadOn: [myDomainsChanged] });
  /**
   * The kind of coupon that pays for the names. If a kind is set, the names are never paid with money. If it is 0 or
   * undefined, the registration can cost money.
   */
  @state accessor couponKind: number | undefined = undefined;
  readonly prices = new Resource({ load: getRegistrationStart });
  readonly discount = new Resource({ load: getRegistrationDiscount });
  readonly consent = new Consent(
    () => [{ text: t('《域名注册服务条款》'), url: webLink('domainRegisterServeLink') }],
    () => t('请先阅读并同意《域名注册服务条款》！'),
  );

  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('域名不能为空！')),
    consent: () => this.consent.missing,
    fee: () => {
      if (!this.fee) return t('请等待费用计算完成，再提交注册！');
      return this.fee.count === 0 && t('请输入正确格式的域名');
    },
  });

  /** The names without duplicates. Two spellings of the same domain count as one name. */
  @derived get names(): readonly string[] {
    return uniqueByDomain(this.domains.all, (name) => name);
  }
  /** The fee for the registration of all names. Undefined until the prices are loaded. */
  @derived get fee(): RegistrationFee | undefined {
    const { value: prices } = this.prices;
    const rate = this.discount.value ?? USUAL_DISCOUNT;
    return prices && calculateFee(this.names.filter(isDomainName), prices.ymjg, rate, findPremium);
  }
  /**
   * The kinds of coupons that the account has. The selected kind stays in the list after its last coupon is used.
   * Otherwise the next registration would cost money, although the user hasn't chosen this.
   */
  @derived get couponKinds(): readonly CouponKind[] {
    const kinds = this.coupons.value ? couponKinds(this.coupons.value) : [];
    return kinds.filter(({ couponKind, count }) => count > 0 || couponKind === this.couponKind);
  }

  /** The ID of the selected group. Empty if no group is selected, or if the selected group was deleted. */
  get fzid(): string {
    return this.groups.value?.find(({ value }) => value === this.group)?.value ?? '';
  }

  override async onOpen(): Promise<void> {
    if (!this.args?.isCartEnter) await this.offerCart();
  }

  private async offerCart(): Promise<void> {
    const here = new Set(this.names.map(toCompareKey));
    const others = registerCart().domains.all.filter(({ ym }) => !here.has(toCompareKey(ym)));
    if (others.length === 0) return;
    const question = t('发现您的注册清单中存在{count}个域名，是否加入到本次注册队列中？', {
      count: others.length,
    });
    if (!(await this.whileOpen(showConfirm)(question, { cancel: t('我再想想'), ok: t('确定加入') }))) return;
    this.domains.setText([...this.domains.all, ...others.map(({ ym }) => toDisplayDomain(ym))].join('\n'));
  }

  @action async submit(): Promise<void> {
    if (!this.prices.value) void this.prices.refreshIfIdle();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { names, fzid, couponKind = 0 } = this;
    const { unpriced, total } = this.fee!;
    const domains = names.filter((name) => !unpriced.includes(name));
    if (!(await this.whileOpen(agreesToRegister)(domains.length, total, unpriced))) return;
    await this.open(registerResult, { domains, couponKind, fzid });
  }
}

const agreesToRegister = (count: number, total: number, unpriced: readonly string[]): Promise<boolean> =>
  showConfirm(
    <Column gap={10}>
      <SafeHtml
        text={
          t('一旦注册成功将无法删除') +
          t('当前共提交{count}个域名，全部注册成功预计需要{total}，是否确定注册？', {
            count: inTone('error', count),
            total: inTone('error', amountText(total) + t('元')),
          })
        }
      />
      <SafeHtml text={inTone('error', escapeHtml(unpricedNote(unpriced)))} />
      <Aside>
        <Row gap={4}>
          <Icon of={iconCaution} size={16} color="var(--warning)" />
          <b>{t('警告:')}</b>
        </Row>
        <p>{t('1、本站禁止注册有ICP备案的域名，请您务必遵守！')}</p>
        <p>
          {t(
            '2、注册域名请勿用于制作钓鱼诈骗色情等非法网站，发现一律封锁域名，封锁账户，费用不退，并且将违法账户信息上报公安部门，后果自负，谢谢合作！',
          )}
        </p>
      </Aside>
    </Column>,
    { title: t('是否确定注册！') },
  );
