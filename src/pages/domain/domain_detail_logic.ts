import {
  abandonRenewal,
  loadDomainDetail,
  protectDomain,
  retryRegistration,
  setManagementPanel,
} from '#/api/domain/detail';
import { getGroupChoicesOrNew, getRegistrantTemplateChoices } from '#/api/options';
import { moveToGroup } from '#/api/portfolio/groups';
import { changeRegistrant } from '#/api/registrants';
import { payForDomain } from '#/api/registration';
import { getRedemptionPrice } from '#/api/renewal';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { amountText, sum } from '#/base/money';
import type { Choice } from '#/base/record';
import { settings } from '#/base/settings';
import { groupsChanged, myDomainsChanged } from '#/base/topics';
import { openWebPage, PageLogic } from '#/navigation';
import { action, reloadIfUnknown, Resource, state } from '#/state';
import {
  askText,
  confirmOrToast,
  escapeHtml,
  inTone,
  requirePrice,
  sendAndReload,
  showActionSheet,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';
import { certificationAdd } from '../certification/routes';
import { domainDns } from '../dns/routes';
import { recharge } from '../funds/routes';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';
import { batchSetRemark } from '../portfolio/routes';
import { domainPush } from '../push/routes';
import { renewDomain } from '../renewal/routes';
import { sellDomains } from '../selling/routes';
import { transferOut } from '../transfers/routes';
import type { DomainDetailInlineAction } from './domain_detail_actions';
import { askPanelToggle } from './domain_panel_toggle';
import { ownRow } from './own_row';
import type { DomainDetailParams } from './params';
import { askRegistrantChange } from './registrant_change';

export class DomainDetailLogic extends PageLogic<DomainDetailParams> {
  readonly detail = new Resource({
    load: (options) => loadDomainDetail(this.ym, options),
    reloadOnShow: true, // the user may have changed the domain on another page
  });
  /**
   * The domain's row from the list of domains. Undefined if a link opened the page. Also undefined after the user has
   * resumed an abandoned renewal, because the row is then out of date.
   */
  @state accessor row = this.args.data;

  /** The domain name. Once the details are loaded, it is spelled as the server spells it. */
  get ym(): string {
    return this.detail.value?.ym || this.args.ym;
  }

  /** Called after the domain was changed, or if it may have been changed. */
  private changed(): Promise<void> {
    myDomainsChanged.publish();
    return this.detail.refresh();
  }

  // --- Registration ---

  @action async act(which: DomainDetailInlineAction): Promise<void> {
    if (which === 'resume') return this.resumeRenewal();
    if (which === 'redeem') return this.redeem();
    if (which === 'pay') return this.pay();
    if (which === 'retry') return this.retryRegistration();
    if (which === 'certify') await this.open(certificationAdd, {});
    else await this.open(renewDomain, [this.ym]);
  }

  private async resumeRenewal(): Promise<void> {
    showAnswer(
      await reloadIfUnknown(this.whileOpen(abandonRenewal)([this.ym], { isOff: true }), () => this.changed()),
    );
    this.row = undefined;
    await this.changed();
  }

  /**
   * A domain that expired more than 30 days ago can only be redeemed by the support staff. This opens a ticket that
   * says that the user agrees to the price.
   */
  private async redeem(): Promise<void> {
    const { shjg, xfjg } = await this.whileOpen(getRedemptionPrice.with({ loading: '' }))(this.ym);
    if (shjg === undefined || xfjg === undefined) return toast(t('暂无赎回价格，请稍后再试！'));
    const name = toDisplayDomain(this.ym);
    const content = t(
      '域名已过期超过30天，我要赎回域名：{name}，赎回价格：{shjg}元+{xfjg}元续费1年价格＝共{total}元，我知道并同意此价格赎回，请帮我处理赎回！',
      { name, shjg, xfjg, total: sum([shjg, xfjg]) },
    );
    await this.open(ticketAdd, { title: `${t(TICKETS.redemption)}：${name}`, content });
  }

  private async pay(): Promise<void> {
    const row = await ownRow(this.ym, { ymzt: '100' }, { signal: this.closeSignal });
    if (!row) return toast(t('未找到可付款的项'));
    requirePrice(row.sqian);
    const amount = (yuan: string) => inTone('error', escapeHtml(amountText(yuan)) + t('元'));
    const question = t('您确定要付款吗？总金额 {all}，剩余待付款金额为{left}', {
      all: amount(row.qian),
      left: amount(row.sqian),
    });
    if (!(await this.whileOpen(showConfirm)(question))) return;
    const answer = await reloadIfUnknown(this.whileOpen(payForDomain)(this.ym), () => this.changed());
    if (answer.code === 1) {
      // The open page shows the new state of the domain. So a toast is only needed if the page is closed.
      if (this.closeSignal.aborted) showAnswer(answer, t('支付成功'));
      return this.changed();
    }
    if (await confirmOrToast(this, t('您的余额不足，请充值再继续操作，是否充值？')))
      await this.open(recharge, {});
  }

  private async retryRegistration(): Promise<void> {
    await sendAndReload(this.whileOpen(retryRegistration)(this.ym), () => this.changed());
  }

  @action async toggleProtection(): Promise<void> {
    const turnsOn = this.detail.value?.ifbh !== 1;
    const about = turnsOn
      ? t(
          '点击开启域名保护，表示您不想让域名转移所有权，一旦设置成功，域名将不可转出，转入原注册商交易以及发布出售一口价。',
        )
      : t(
          '点击关闭域名保护，表示您对保护的域名，想要恢复到可转移所有权状态，取消后，方可进行转移和交易等操作。',
        );
    const title = turnsOn ? t('是否确定开启域名保护？') : t('是否确定关闭域名保护？');
    if (!(await this.whileOpen(showConfirm)(about, { title, align: 'start' }))) return;
    const answer = await reloadIfUnknown(this.whileOpen(protectDomain)(this.ym, turnsOn), () =>
      this.changed(),
    );
    if (answer.code === 1) this.detail.patch({ ifbh: turnsOn ? 1 : 0 });
    showAnswer(answer);
    myDomainsChanged.publish();
  }

  // --- Settings ---

  @action async changeTemplate(): Promise<void> {
    const templates = await this.whileOpen(getRegistrantTemplateChoices.with({ loading: '' }))();
    if (templates.length === 0) return toast(t('暂无模板数据！'));
    const { mbxx, ymmb } = this.detail.value ?? {};
    const named = mbxx?.mbmc && templates.find(({ label }) => label === mbxx.mbmc);
    const current = named || templates.find(({ value }) => value === ymmb);
    const change = async ({ value, label }: Choice) => {
      const answer = await reloadIfUnknown(this.whileOpen(changeRegistrant)(value, this.ym), () =>
        this.changed(),
      );
      showAnswer(answer, t('{name}过户已提交', { name: label }));
    };
    if (await this.whileOpen(askRegistrantChange)({ templates, current, change })) await this.changed();
  }

  @action async changeGroup(): Promise<void> {
    const groups = await this.whileOpen(getGroupChoicesOrNew.with({ loading: '' }))();
    if (groups.length === 0) return toast(t('暂无分组，请先前往分组管理添加分组'));
    const group = await this.whileOpen(showActionSheet)(groups);
    if (group === undefined) return;
    const name = group === '0' ? await this.askGroupName() : '';
    if (name === undefined) return;
    const moving = this.whileOpen(moveToGroup)({
      domains: [this.ym],
      choGroupId: group,
      fenzu: name,
      fs: '0',
    });
    const answer = await reloadIfUnknown(moving, () => this.changed());
    const [refused] = answer.err;
    // Without a message for the domain, the message of the reply says why, unless it says that the request has succeeded.
    const reason = answer.msg.includes('成功') ? '' : answer.msg;
    const own = refused ? { ...refused, msg: refused.msg.trim() || reason } : (answer.ok[0] ?? answer);
    showAnswer(own);
    if (own.code < 1) return;
    if (name) groupsChanged.publish();
    await this.changed();
  }

  private async askGroupName(): Promise<string | undefined> {
    const name = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('自定义分组：'),
      placeholder: t('请输入分组名称，长度1-10个字符'),
      maxLength: 10,
      validate: (text) => (text.trim() ? undefined : t('请输入新的分组名！')),
    });
    return name?.trim();
  }

  /** Doesn't tell other pages about the change, because the page for remarks already does this. */
  changeRemark(): Promise<void> {
    return this.open(batchSetRemark, [this.ym]);
  }

  /** `index` is the tab: 0 for the DNS records, 1 for the name servers. */
  async openDns(index: number): Promise<void> {
    await this.open(domainDns, { ym: this.ym, index });
  }

  @action async togglePanel(): Promise<void> {
    const turnsOn = this.detail.value?.ifglmb !== 1;
    const wish = await this.whileOpen(askPanelToggle)(this.ym, turnsOn);
    if (!wish) return;
    const setting = this.whileOpen(setManagementPanel)(this.ym, { isOn: turnsOn, forAll: wish.forAll });
    const answer = await reloadIfUnknown(setting, () => this.changed());
    if (answer.code === 1) this.detail.patch({ ifglmb: turnsOn ? 1 : 0 });
    showAnswer(answer);
  }

  async openPanel(): Promise<void> {
    if (this.detail.value?.ifglmb !== 1) return;
    await this.whileOpen(openWebPage)(`${settings.API_URL}user_ym/ymgl?ym=${encodeURIComponent(this.ym)}`);
  }

  // --- Sale, push and transfer ---

  async sell(): Promise<void> {
    await this.open(sellDomains, { data: [this.ym], saleType: '1' });
  }
  async push(): Promise<void> {
    await this.open(domainPush, { ym: this.ym, id: '' });
  }
  async showMore(): Promise<void> {
    const chosen = await this.whileOpen(showActionSheet)({
      转出域名: () => this.open(transferOut, { index: 0, domains: [this.ym] }),
    });
    await chosen?.();
  }
}
