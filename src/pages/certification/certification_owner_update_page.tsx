import {
  changeOwner,
  getPossibleOwners,
  ownerName,
  type PossibleOwner,
} from '#/api/certification/certification';
import { t, tLines } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { page, PageLogic } from '#/navigation';
import { action, Resource, state, Validator } from '#/state';
import {
  Card,
  closeIfUnknown,
  Consent,
  ConsentCheckbox,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  ResourceView,
  Row,
  SafeHtml,
  showActionSheet,
  showAnswer,
  Text,
  toast,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { certificationAdd } from './routes';

/**
 * Changes the owner of the account to another certified person or company. Closes with true if the owner has changed,
 * or may have changed because no reply came.
 */
export class CertificationOwnerUpdateLogic extends PageLogic<void, boolean> {
  readonly info = new Resource({ load: getPossibleOwners });
  @state accessor owner: PossibleOwner | undefined = undefined;
  @state accessor reason = '';
  readonly consent = new Consent(
    () => [{ text: t('《账户所有者变更服务协议》'), url: webLink('accountOwnerUpdateServiceProtocolLink') }],
    () => t('请同意《账户所有者变更服务协议》，否则无法变更！'),
  );
  readonly rules = new Validator({
    owner: () => !this.owner && t('请选择变更者！'),
    reason: () => !this.reason.trim() && t('请输入变更原因！'),
    consent: () => this.consent.missing,
  });

  /**
   * Lets the user select the new owner. Several owners can have the same name, so the value of a choice is the whole
   * owner record, not the name.
   */
  async chooseOwner(): Promise<void> {
    const known = this.info.value?.data ?? [];
    if (known.length === 0) return toast(t('当前暂无可选数据！'));
    const choices = known.map((owner) => ({ value: owner, label: ownerName(owner) }));
    const owner = await this.whileOpen(showActionSheet)(choices, {
      title: t('变更账户所有者'),
      chosen: this.owner,
    });
    if (owner?.is_gq === 1) return toast(t('您选择的用户身份信息已过期，请更新后再使用'));
    if (owner) this.owner = owner;
  }

  /**
   * Opens the form for a new certification. Then reloads the owners, because a newly certified person can be selected.
   */
  async certify(): Promise<void> {
    await this.open(certificationAdd, {});
    await this.info.refresh();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const change = this.whileOpen(changeOwner)(this.owner!.id, this.reason.trim(), this.consent.isGiven);
    showAnswer(await closeIfUnknown(change, this));
    this.close(true);
  }
}

export default page(CertificationOwnerUpdateLogic, function CertificationOwnerUpdatePage({ logic }) {
  const { info, owner, rules } = logic;
  return (
    <FormPage
      title={t('在线变更账户所有者')}
      action={{ text: t('说明'), onTap: () => showNotes({ bt: t('关于《账户所有者》'), sm: about() }) }}
      consent={<ConsentCheckbox of={logic.consent} />}
      submit={{ text: t('变更'), onTap: () => logic.submit(), disabled: !info.value }}
    >
      <ResourceView of={info} noPull fields={[3, 1, 3]}>
        {({ sm, bgcs }) => (
          <>
            <Card>
              <FormRow label={t('账户当前所有者')}>{sm}</FormRow>
              <FormRow
                label={t('变更账户所有者')}
                error={rules.error('owner')}
                onTap={() => logic.chooseOwner()}
              >
                {owner?.xm || <Text tone="hint">{t('请选择')}</Text>}
              </FormRow>
              <Row gap={8} padding={[10, 0]}>
                <Link onTap={() => logic.certify()}>{t('[提交认证]')}</Link>
                <Text size={12} tone="content">
                  {t('变更前需要先提交认证')}
                </Text>
              </Row>
            </Card>
            <Card>
              <FieldRow of={logic} field="reason" kind="text" label={t('变更原因')} />
            </Card>
            <Card title={t('注意')}>
              <SafeHtml size={12} tone="content" text={notice(bgcs)} />
            </Card>
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

/** `times` is how often the owner can still be changed. */
function notice(times: number): string {
  const left = t('您的账户只有（{times}）次变更账户所有者的机会，一旦变更无法再次变更，请务必谨慎操作！', {
    times: `<font color="blue">${times}</font>`,
  });
  if (currentBrand() === 'sorvi') return `1. ${left}`;
  const lines = [
    t('申请提现，只能提现到账户所有者对应的账户，此外申请发票，发票抬头也只能是账户所有者。'),
    left,
    `${t('其它说明，请查看：')}<a href="help/90.htm">${t('关于《账户所有者》相关说明')}</a>`,
  ];
  return lines.map((line, at) => `${at + 1}. ${line}`).join('<br>');
}

const about = () =>
  tLines([
    '1、账户所有者，指的是账户的户主，对账户里的资金和域名，拥有所有权的人，账户所有者可以是组织或个人。',
    '2、申请提现，只能提现到账户所有者对应的账户；申请发票，对应的发票抬头也只能是账户所有者。',
    '3、您申请开票或提现成功后，将不能变更账户所有者，请知悉！',
    '4、如您已经签约个人，在申请变更账户所有者成功后，需要重新绑定对应主体的汉罗账户进行结算！',
  ]);
