/*
 * Builds the form that adds a payout account: currency and payee type first, then names, payee and
 * bank fields, the bank's address and the uploads. The values live in `logic.payee`; rows read
 * `payee.current` and write back through `payee.change`, `bindField` or a method of the logic,
 * while error texts come from `rules`. The cards are drawn inside the ResourceView callback, so
 * they assume that `payee` is loaded. `logic.shows` decides which payee fields appear, and
 * `isFixed` locks the inputs but isn't consulted for the uploads.
 */
import type { ComponentChildren } from 'preact';
import { t, tChoice, tLines, tServer } from '#/base/i18n';
import type { Choice } from '#/base/record';
import { openWebPage, page } from '#/navigation';
import {
  bindField,
  Card,
  ChoiceRow,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  RadioGroup,
  ResourceView,
  Row,
  SafeHtml,
} from '#/ui';
import { AttachmentRows, AttachmentTiles } from '#/views/attachments';
import { showNotes } from '#/views/notes';
import { PlaceAbroadRows } from '#/views/place_abroad';
import { BankAccountEditLogic } from './bank_account_edit_logic';
import { PAYEE_FIELDS, type PayeeField, receiverTitle } from './payee_fields';

interface LogicProps {
  readonly logic: BankAccountEditLogic;
}

/** Adds a bank account for payouts. The registrar has to approve it. */
export default page(BankAccountEditLogic, function BankAccountEditPage({ logic }) {
  // The frame with its submit button is drawn even before `payee` is there, so the button stays
  // disabled until there is a value to submit.
  return (
    <FormPage
      title={t('添加收款信息')}
      action={{ text: t('温馨提示'), onTap: () => showNotes({ bt: t('温馨提示'), sm: tLines(TIPS) }) }}
      submit={{ text: t('提交'), onTap: () => logic.submit(), disabled: !logic.payee.value }}
    >
      <ResourceView of={logic.payee} noPull>
        {() => (
          <>
            <Kind logic={logic} />
            <Name logic={logic} />
            <Fields logic={logic} of={['sfzhm', 'sjh']} />
            <Fields logic={logic} of={['gsmc', 'gshm']} />
            <Fields logic={logic} of={['yhzhhm', 'yhmc']} />
            <Fields logic={logic} of={['swift_code', 'aba', 'bic']}>
              <Country logic={logic} by="yhgj" name={t('收款银行国家')} title={t('请选择收款银行所属国家')} />
            </Fields>
            <Place logic={logic} />
            <Fields logic={logic} of={['skrdz']}>
              <Country logic={logic} by="skrgj" name={t('收款人国家')} title={t('请选择收款人国家')} />
            </Fields>
            <Fields logic={logic} of={['youbian']} />
            <Files logic={logic} />
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

/**
 * Returns `code` if no choice has this value, because the server no longer offers it. The row then shows the code
 * instead of a label. Otherwise returns undefined.
 */
const unoffered = (choices: readonly Choice[], code: string): string | undefined =>
  choices.some(({ value }) => value === code) ? undefined : code || undefined;

interface FieldsProps extends LogicProps {
  readonly of: readonly PayeeField[];
  /**
   * Rows that stand above the fields, such as a country choice. They keep the card visible even if
   * none of the fields is shown.
   */
  readonly children?: ComponentChildren;
}

/**
 * A card with the `children`, and below them a row for each field that the form shows. Nothing if the card would be
 * empty.
 */
function Fields({ logic, of: fields, children }: FieldsProps) {
  const { payee, rules, isFixed } = logic;
  // The `!` relies on being rendered below the ResourceView. Used outside it, `current` could
  // still be missing.
  const now = payee.current!;
  const shown = fields.filter((by) => logic.shows(by));
  // The test looks at whether children were passed, not at what they draw. With `swift_code`,
  // `aba` and `bic` all hidden, the card still appears with its country row, whereas a card with
  // only `youbian` disappears.
  if (shown.length === 0 && !children) return null;
  return (
    <Card>
      {children}
      {shown.map((by) => {
        // Label and hint are functions of the current payee, so their text can change while the
        // user edits other fields. A field without a `name` gets no label, and one without a
        // `kind` is plain text.
        const { name, hint, kind = 'text', lines } = PAYEE_FIELDS[by];
        return (
          <FieldRow
            key={by}
            {...{ of: payee, field: by, rules, kind, lines }}
            label={name?.(now)}
            placeholder={hint(now)}
            disabled={isFixed}
          />
        );
      })}
    </Card>
  );
}

/**
 * The number keys become the strings '1' and '2' in `Object.entries`, and those strings are what
 * the radio group writes to `yhlx`.
 */
const KINDS = { 1: '个人', 2: '企业' } as const;

/**
 * The currency goes through `logic.chooseCurrency`, while the type is written straight to the
 * payee. With `isFixed` the type is plain text instead of a radio group. A currency code missing
 * from `js_yhkbz` is shown as the bare code, and an empty code leaves `shown` undefined.
 */
function Kind({ logic }: LogicProps) {
  const { payee, config, rules, isFixed, isCompany } = logic;
  return (
    <Card>
      <ChoiceRow
        label={t('收款币种')}
        title={t('请选择收款币种')}
        placeholder={t('请选择收款币种')}
        choices={config.js_yhkbz.map(tChoice)}
        value={payee.current!.yhbz}
        shown={unoffered(config.js_yhkbz, payee.current!.yhbz)}
        onChoose={(yhbz) => logic.chooseCurrency(yhbz)}
        error={rules.error('yhbz')}
        disabled={isFixed}
      />
      <FormRow label={t('主体类型')}>
        {isFixed ? (
          t(KINDS[isCompany ? 2 : 1])
        ) : (
          <RadioGroup
            choices={Object.entries(KINDS).map(([value, text]) => ({ value, text }))}
            value={isCompany ? '2' : '1'}
            onChoose={(yhlx) => payee.change({ yhlx })}
          />
        )}
      </FormRow>
    </Card>
  );
}

/**
 * Two inputs share one label and one error line. If both are wrong, the line shows only the
 * message for `yhzhxing`; the one for `yhzhming` follows once the first is solved.
 */
function Name({ logic: { payee, rules, isFixed } }: LogicProps) {
  const now = payee.current!;
  // The input gets its error only as a boolean, because the row around it already prints the
  // message.
  const part = (by: 'yhzhxing' | 'yhzhming') => (
    <Field
      {...bindField(payee, by)}
      kind="text"
      placeholder={PAYEE_FIELDS[by].hint(now)}
      error={!!rules.error(by)}
      disabled={isFixed}
    />
  );
  return (
    <Card>
      <FormRow
        label={receiverTitle(now)}
        error={rules.error('yhzhxing') ?? rules.error('yhzhming')}
        below={
          <Row gap={10}>
            {part('yhzhxing')}
            {part('yhzhming')}
          </Row>
        }
      />
    </Card>
  );
}

interface CountryProps extends LogicProps {
  /**
   * Both are fields of the payee that hold a country code, and both choose from the same list,
   * `js_yhgj`. The union keeps the computed key in `payee.change` to these two.
   */
  readonly by: 'yhgj' | 'skrgj';
  readonly name: string;
  readonly title: string;
}

const Country = ({ logic: { payee, config, rules, isFixed }, by, name, title }: CountryProps) => (
  <ChoiceRow
    {...{ label: name, title }}
    placeholder={title}
    choices={config.js_yhgj.map(tChoice)}
    value={payee.current![by]}
    shown={unoffered(config.js_yhgj, payee.current![by])}
    onChoose={(country) => payee.change({ [by]: country })}
    error={rules.error(by)}
    disabled={isFixed}
  />
);

/**
 * The children are passed in both modes, so this card is drawn even if `dizhi` is hidden. A fixed
 * account shows its place as one line of text; otherwise the label row stays empty and the choice
 * rows follow it.
 */
function Place({ logic: { bankPlace: place, rules, isFixed }, logic }: LogicProps) {
  const text = [0, 1, 2].map((step) => place.textAt(step)).join(' ');
  return (
    <Fields logic={logic} of={['dizhi']}>
      <FormRow label={t('开户行地址')}>{isFixed && tServer(text)}</FormRow>
      {!isFixed && <PlaceAbroadRows of={place} error={rules.error('place')} />}
    </Fields>
  );
}

/**
 * The certificate list and the rule for its error must be switched together by `isCompany`, or the
 * message would belong to the list that isn't on screen. The agreements apply to both types.
 */
function Files({ logic: { isCompany, personCerts, companyCerts, agreements, rules } }: LogicProps) {
  return (
    <>
      <Card>
        <FormRow
          label={isCompany ? t('商业登记证书') : t('收款人有效证件')}
          error={rules.error(isCompany ? 'companyCerts' : 'personCerts')}
          below={<AttachmentTiles of={isCompany ? companyCerts : personCerts} hint={t('上传图片')} />}
        />
      </Card>
      <Card>
        <FormRow
          label={t('在线协议上传')}
          error={rules.error('agreements')}
          below={<AttachmentRows of={agreements} hint={t('上传文件')} />}
          help={t('请上传按模板填写并加盖公章的协议文件，支持 PDF、DOC、DOCX 格式，大小不超过 8MB')}
        >
          <Link onTap={() => openWebPage(TEMPLATE, { openDocumentExternally: true })}>{t('下载模板')}</Link>
        </FormRow>
      </Card>
      <Card title={t('注意事项')}>
        <SafeHtml size={12} text={tLines(NOTICE)} />
      </Card>
    </>
  );
}

const TEMPLATE = 'user/style/res/服务协议.docx';

const TIPS = [
  '1、收款人信息需与有效身份证件信息完全一致，绑定成功后不可修改，请务必谨慎填写。',
  '2、收款人信息认证需提供收款人有效证件照片及签字确认的协议，审核周期为2个工作日。',
  '3、绑定人民币币种银行账户时，需为银联（UnionPay）合规账户。',
  '4、支持添加多个不同国家、不同币种的银行账户，除特殊国家限制外，我们将按对应汇率将资金转入您的账户。',
  '5、请仔细核对银行账户信息，务必确保准确无误。若因信息错误、遗漏导致资金问题，平台不承担责任。',
];
/**
 * Always visible at the bottom of the form, unlike `TIPS`, which open from the header action.
 */
const NOTICE = [
  '1、请提供收款人有效证件的高清照片或扫描件，单张图片大小不得超过2M，允许上传的图片类型：jpg/jpeg/gif/png。',
  '2、平台支持结算法币 USD，无需担心汇率波动；若结算非 USD 货币，将按 XE 市场一般汇率折算后转入指定银行账户，该过程可能产生相关费用。',
  '3、请务必使用收款人的有效证件进行认证，如因盗用他人证件进行认证导致的一切后果，责任自负！',
];
