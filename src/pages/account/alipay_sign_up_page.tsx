import {
  bindAlipay,
  boundAlipayAccount,
  getAccountOwner,
  getBoundAlipay,
  hasCertifiedOwner,
} from '#/api/account/bindings';
import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { openWebPage, page, PageLogic } from '#/navigation';
import { action, type LoadOptions, Resource, state, Validator } from '#/state';
import {
  Button,
  Card,
  escapeHtml,
  FieldRow,
  Link,
  Page,
  ReservedSpace,
  ResourcePart,
  showAnswer,
  Skeleton,
  Tag,
  Text,
  Tip,
  toast,
  useAutoLoad,
} from '#/ui';
import { Explanation } from '#/views/explanation';
import { certificationAdd } from '../certification/routes';

export class AlipaySignUpLogic extends PageLogic {
  /**
   * The certified owner of the account, who must also own the Alipay account. Null if the account has no certified
   * owner.
   */
  readonly owner = new Resource({
    load: async (options: LoadOptions) => {
      const { data } = await getAccountOwner.with(options)();
      return data && hasCertifiedOwner(data) ? data : null;
    },
  });
  /** The Alipay account that was submitted last. Null if there is none. */
  readonly signed = new Resource({
    load: async (options: LoadOptions) => boundAlipayAccount((await getBoundAlipay.with(options)()).data),
    reloadOnShow: true, // the user leaves this page to sign the agreement
  });
  @state accessor account = '';
  readonly rules = new Validator({ account: () => !this.account.trim() && t('请输入支付宝账号') });

  async certify(): Promise<void> {
    await this.open(certificationAdd, {});
    await this.owner.refresh();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const account = this.account.trim();
    // `isChange` tells the server that the user has already signed an agreement for an Alipay account. The old
    // agreement ends when the Alipay account is changed.
    const isChange = (await this.signed.getOrLoad())?.isSigned ?? false;
    showAnswer(await this.whileOpen(bindAlipay)(account, { isChange }).finally(() => this.signed.refresh()));
  }
}

interface LogicProps {
  readonly logic: AlipaySignUpLogic;
}

/** Registers the Alipay account that receives the money for the user's domains. */
export default page(AlipaySignUpLogic, function AlipaySignUpPage({ logic }) {
  useAutoLoad(logic.signed);
  return (
    <Page
      title={t('支付宝签约')}
      bottom={
        logic.owner.value && (
          <Button wide onTap={() => logic.submit()}>
            {t('提交')}
          </Button>
        )
      }
    >
      <ResourcePart of={logic.owner} height={266} skeleton={<Skeleton of="fields" fields={[5]} />}>
        {(owner) =>
          owner ? (
            <>
              <Tip persistent>
                {[
                  t('请您填写与账户所有者'),
                  `<b>【${t('姓名：')}${escapeHtml(owner.xm)}${t('，证件号码：')}${escapeHtml(owner.sfzhm)}】</b>`,
                  t('实名一致的支付宝账号，并确保支付宝账号您可以正常登录使用！'),
                ].join('')}
              </Tip>
              <Account logic={logic} />
            </>
          ) : (
            <Card>
              <Text>
                {t('当前账户未提交实名认证，或证件已过期，请您先完成实名认证后进行操作！')}
                <Link onTap={() => logic.certify()}>{t('[提交认证]')}</Link>
              </Text>
            </Card>
          )
        }
      </ResourcePart>
      <Explanation of="zfbqy" titled />
    </Page>
  );
});

function Account({ logic }: LogicProps) {
  const signed = logic.signed.value;
  return (
    <Card>
      <FieldRow
        of={logic}
        field="account"
        kind="email"
        label={t('支付宝账号')}
        placeholder={t('请输入您的支付宝账号')}
        ownLine
      />
      <ReservedSpace of={logic.signed} name="signed Alipay account" defaultHeight={78}>
        {signed && (
          <Text size={12} lineHeight={22} tone="subtitle">
            {signed.isSigned ? (
              <Tag tone="success">{t('已签约')}</Tag>
            ) : (
              <Tag tone="warning">{t('签约中')}</Tag>
            )}{' '}
            <Text size={12} tone="success-text">
              {t('支付宝账号')}({signed.account})
            </Text>
            ，
            {signed.isSigned ? (
              t('如需修改，请提交新的账号，一旦提交，原同一账户所有者的账号签约都将失效！')
            ) : (
              <Link onTap={() => openWebPage(settings.ALIPAY_GUIDE_URL)}>{t('[签约指引]')}</Link>
            )}
          </Text>
        )}
      </ReservedSpace>
    </Card>
  );
}
