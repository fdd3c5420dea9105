/*
 * Draws the form for requesting an invoice, which differs by brand and, in Korvan, also by whether
 * the invoice is for the account's owner or for a company that has authorised the user.
 * ApplyInvoiceLogic holds the state, the rules and the request, while the components here read
 * from it and pass the user's input back. The cards are rendered inside ResourceView and assert
 * that form.value or form.current exists, so they must not be moved out to a place that is drawn
 * before the form has loaded.
 */
import { t, tServer } from '#/base/i18n';
import { normalizePhone } from '#/base/input_kinds';
import { type Brand, byBrand, currentBrand, settings } from '#/base/settings';
import { open, openWebPage, page } from '#/navigation';
import {
  Amount,
  Card,
  ChoiceRow,
  FieldRow,
  FormPage,
  FormRow,
  inTone,
  Link,
  PhoneArea,
  RadioGroup,
  ResourceView,
  Text,
  Tip,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { ApplyInvoiceLogic } from './apply_invoice_logic';
import { applyInvoice, invoiceEntrustmentAdd } from './routes';

interface LogicProps {
  readonly logic: ApplyInvoiceLogic;
}

/** The texts that differ between the brands: Sorvi doesn't use the Chinese word for an invoice. */
const WORDS: Readonly<Record<Brand, Words>> = {
  korvan: {
    title: '申请发票',
    list: '发票列表',
    amount: '开票金额',
    total: '您目前可索取发票总额：',
    header: '发票抬头',
    owner: '发票抬头只能是账户所有者名称，如需更改，请进行',
    content: '发票内容',
    about: '申请发票说明',
  },
  sorvi: {
    title: '申请INVOICE',
    list: 'INVOICE列表',
    amount: '申请金额',
    total: '您目前可申请总额：',
    header: '申请人',
    owner: '申请人只能是账户所有者名称，如需更改，请进行',
    content: '申请内容',
    about: '申请INVOICE说明',
  },
};
/**
 * WORDS needs an entry of this type for each brand, so a text that is added for one brand only
 * doesn't compile.
 */
type Words = Readonly<
  Record<'title' | 'list' | 'amount' | 'total' | 'header' | 'owner' | 'content' | 'about', string>
>;
/**
 * Looks up and translates the text at each call. A constant would keep the language from the time
 * when the module was loaded. For example, word('amount') looks up 开票金额 in Korvan and 申请金额 in
 * Sorvi.
 */
const word = (name: keyof Words): string => t(byBrand(WORDS)[name]);

/**
 * The submit button is disabled as long as form.value is missing, which is so before the first
 * load and again after changeOwner has cleared it. The tip opens the invoice route with the
 * argument "1", which turns on isEntrusted in Korvan, so the tip is left out in Sorvi and in the
 * entrusted variant itself.
 */
export default page(ApplyInvoiceLogic, function ApplyInvoicePage({ logic }) {
  const { isEntrusted, form } = logic;
  return (
    <FormPage
      title={isEntrusted ? t('委托申请') : word('title')}
      action={{ text: word('list'), onTap: () => logic.showList() }}
      submit={{ text: t('确定'), onTap: () => logic.submit(), disabled: !form.value }}
    >
      {currentBrand() === 'korvan' && !isEntrusted && (
        <Tip onLink={() => open(applyInvoice, '1')}>
          {`${t('温馨提醒：如果您需要代为其他主体执行有关域名、企业增值服务所涉款项结算。您可以进行')}<a>${t('委托申请发票')}</a>`}
        </Tip>
      )}
      <ResourceView of={form} noPull fields={[2, 5, 2, 4]}>
        {() => (
          <>
            <Total logic={logic} />
            <What logic={logic} />
            <Header logic={logic} />
            <Contact logic={logic} />
            <Notes />
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

/**
 * Reads the loaded form.value and not the draft, because the user can't edit these fields. The
 * user type is left out for an entrusted request, where loadCompanies sets lx_txt to an empty
 * text.
 */
function Total({ logic: { form, isEntrusted } }: LogicProps) {
  const { zong, lx_txt } = form.value!;
  return (
    <Card>
      <FormRow label={t('当前合计可开票')}>
        <Amount value={zong} unit="元" tone="error" />
      </FormRow>
      {!isEntrusted && <FormRow label={t('用户类型')}>{tServer(lx_txt)}</FormRow>}
    </Card>
  );
}

/**
 * Lets the user enter the amount and, in Korvan, choose the kind of invoice. The amount is a field
 * of the logic and not of the form draft, so its row is bound to logic, whose rules also check it.
 */
function What({ logic }: LogicProps) {
  const { form, hasNumber, isSpecial } = logic;
  // The values correspond to Number(isSpecial): 0 is the ordinary invoice and 1 the special one.
  // If lx isn't 1, hasNumber is false and only the first kind is offered. isSpecial is then false
  // too, so the selected value 0 is still among the choices, even if the user chose 1 before.
  const kinds = [
    { value: 0, text: '增值税普通发票' },
    { value: 1, text: '增值税专用发票' },
  ];
  return (
    <Card>
      {currentBrand() === 'korvan' ? (
        <>
          <FormRow
            label={t('发票类型')}
            below={
              <RadioGroup
                choices={hasNumber ? kinds : kinds.slice(0, 1)}
                value={Number(isSpecial)}
                onChoose={(kind) => logic.chooseKind(kind === 1)}
              />
            }
          />
          <FormRow label={t('开票方式')}>{t('电子发票')}</FormRow>
        </>
      ) : (
        <FormRow label={t('申请类型')}>{t('INVOICE电子凭证')}</FormRow>
      )}
      <FieldRow
        of={logic}
        field="money"
        label={word('amount')}
        placeholder={t('请输入申请金额')}
        kind="yuan"
        maxLength={8}
        before="¥"
        large
      >
        <Text size={12} tone="subtitle">
          {word('total')}
          <Amount value={form.value!.zong} size={12} tone="error" />
        </Text>
      </FieldRow>
    </Card>
  );
}

/**
 * Shows in whose name the invoice is issued. For an entrusted request the user selects a company,
 * and chooseCompany copies its tax number and bank data into the draft, which is why this reads
 * form.current. Otherwise the name is fixed, and the link leads to changing the account's owner,
 * after which the logic reloads the form.
 */
function Header({ logic }: LogicProps) {
  const { companies, company, tt } = logic.form.current!;
  const note = (text: string, link: string, onTap: () => unknown) => (
    <Text size={12} tone="subtitle">
      {text}
      <Link underlined onTap={onTap}>
        {link}
      </Link>
    </Text>
  );
  return (
    <Card>
      {logic.isEntrusted ? (
        <>
          <ChoiceRow
            label={word('header')}
            choices={companies.map((value) => ({ value, label: value.gsmc }))}
            value={company}
            shown={company?.gsmc}
            onChoose={(chosen) => logic.chooseCompany(chosen)}
            error={logic.rules.error('company')}
          />
          {note(t('如需添加发票抬头，请进行'), t('授权委托申请'), () => open(invoiceEntrustmentAdd))}
        </>
      ) : (
        <>
          <FormRow label={word('header')}>{tt}</FormRow>
          {note(word('owner'), t('变更账户所有者'), () => logic.changeOwner())}
        </>
      )}
    </Card>
  );
}

/**
 * The tax number is shown under hasNumber and the bank data under isSpecial. The rules for these
 * fields include the same conditions, so a field that isn't shown can't block the request. An
 * entrusted request locks the tax number, bank name and bank account, which come from the selected
 * company, but the company's address and phone stay editable. The area is empty in Korvan and is
 * passed on as undefined. In Sorvi, choosing another area also normalizes the typed number again
 * for that area.
 */
function Contact({ logic }: LogicProps) {
  const { form, rules, isEntrusted, hasNumber, isSpecial } = logic;
  // Shared by the rows below. Their field names are keys of the form and of the rules alike, so
  // renaming one means renaming it in both places.
  const of = { of: form, rules };
  return (
    <Card>
      {hasNumber && (
        <FieldRow
          {...of}
          field="gssbh"
          kind="code"
          label={t('纳税人识别号')}
          placeholder={
            isEntrusted
              ? t("请先完成上方的'授权委托申请'")
              : byBrand({ korvan: t('请先输入纳税人识别号'), sorvi: t('请输入纳税人识别号') })
          }
          disabled={isEntrusted}
        />
      )}
      <FormRow label={word('content')}>{t('信息服务费')}</FormRow>
      <FieldRow {...of} field="emaildz" kind="email" label={t('电子邮箱地址')} />
      <FieldRow
        {...of}
        field="dh"
        kind="phone"
        area={form.current!.area || undefined}
        label={t('联系电话')}
        before={
          currentBrand() === 'sorvi' && (
            <PhoneArea
              value={form.current!.area}
              onChoose={(area) => form.change({ area, dh: normalizePhone(form.current!.dh, area) })}
            />
          )
        }
      />
      {isSpecial && (
        <>
          <FieldRow {...of} field="yinhang" kind="text" label={t('开户银行名称')} disabled={isEntrusted} />
          <FieldRow
            {...of}
            field="yinhangzh"
            kind="code"
            label={t('开户银行账号')}
            placeholder={t('请输入开户账号')}
            disabled={isEntrusted}
          />
          <FieldRow {...of} field="gsdizhi" kind="text" label={t('公司注册地址')} />
          <FieldRow {...of} field="gsdh" kind="phone" label={t('公司固定电话')} />
        </>
      )}
    </Card>
  );
}

/**
 * The explanation is built only when its row is tapped, so this component can refer to ABOUT
 * before the line that defines it. The warning about selling invoices is shown in Korvan only.
 */
const Notes = () => (
  <Card>
    <FormRow label={word('about')} onTap={() => showNotes({ bt: word('about'), sm: byBrand(ABOUT)() })} />
    {currentBrand() === 'korvan' && (
      <FormRow
        label={t('温馨提示')}
        below={
          <Text size={12} tone="error-text">
            {t('非法出售发票犯罪，请勿非法买卖发票，否则后果自负，查看相关司法解释！')}
            <Link underlined onTap={() => openWebPage(settings.INVOICE_ARTICLE_URL)}>
              {t('查看')}
            </Link>
          </Text>
        }
      />
    )}
  </Card>
);

/**
 * The entries are functions so that their texts are translated when the notes are opened. The
 * paragraphs are joined with HTML line breaks, so the result is markup and not plain text.
 */
const ABOUT = {
  korvan: () =>
    [
      t(
        '根据我公司财务管理制度要求及系统限制，本平台自主申请开具发票时间最迟不能超过业务发生的次月。 您当月（1号至31号）的发票，最迟请在次月26号前提交申请索取发票，过期后相关款项额度将不再支持平台自主申请发票。',
      ),
      inTone('error', t('请您在每月1日至25日期间提交索取发票，26日至月底为账务处理时间，您将不能索取发票。')),
      t('请您抓紧时间申请发票，感谢您的支持！'),
      inTone('error', t('您申请开票成功后，您将不能变更账户所有者，请知悉！')),
    ].join('<br>'),
  sorvi: () =>
    [
      t(
        '根据我公司财务管理制度要求及系统限制，本平台自主申请开具INVOICE。在您准备开具INVOICE之前，请务必注意以下事项：',
      ),
      t(
        '1、请仔细核对确认信息，确保与您的公司名称或个人姓名完全一致。对于公司客户，还需关注注册地址和联系邮箱的准确性。',
      ),
      t(
        '2、我们将严格遵守所在地区的法律法规和税务要求，确保本平台自主申请开具INVOICE的合规性。同时，也请您配合提供所需的相关信息和文件',
      ),
      inTone('error', t('3、本平台INVOICE文件由系统生成，不需要签名。')),
    ].join('<br>'),
};
