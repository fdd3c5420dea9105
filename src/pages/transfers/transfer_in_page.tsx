/*
 * Collects domains with their transfer codes, either as one pair or as many lines, and passes them
 * on to the check page. Both forms end up as lines of the format "domain|code", so the next pages
 * handle just one format. Nothing is paid or sent from here. When a transfer request succeeds
 * later, the subscription made in `onOpen` removes the sent domains from the form, so the
 * validation must run again on what is left.
 */
import { getPageText } from '#/api/contents';
import { sendTransfersIn } from '#/api/transfers/in';
import { toCompareKey } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { cleanLine, findWrongLine, firstLines, type WrongLine } from '#/base/lines';
import { open, page, PageLogic } from '#/navigation';
import { action, linesWithout, onSuccess, Resource, state, uniqueLines, Validator } from '#/state';
import {
  bindField,
  Card,
  Collapse,
  Field,
  FieldRow,
  FlowPicture,
  FormPage,
  FormRow,
  inTone,
  showAlert,
  Text,
  Tip,
  toast,
  useAutoLoad,
} from '#/ui';
import { bgDomainIntoFlow } from '#/ui/pictures';
import { DomainPriceRow } from '#/views/domain_price_row';
import { showNotes } from '#/views/notes';
import type { TransferInParams } from './params';
import { transferInCheck, transferInList } from './routes';

/**
 * Limits both the lines taken over from the page's parameters and the lines of the input field.
 */
const MOST = 100;

export class TransferInLogic extends PageLogic<TransferInParams> {
  /**
   * The starting text for both forms. It is declared first because the fields below read it while
   * the object is being created.
   */
  private readonly given = this.args.domains;
  /**
   * Whether the user enters many lines with domains and codes, or a single domain. Each form keeps its text while the
   * other one is visible.
   */
  @state accessor isBatch = this.args.isBatch ?? this.given.length > 1;
  /**
   * All given lines go into the batch form, even if the single form is displayed first.
   */
  @state accessor lines = firstLines(this.given.join('\n'), MOST);
  /**
   * The single form starts with the first given line. From "abc.com|123456" it takes "abc.com"
   * here and "123456" as the code below.
   */
  @state accessor domain = this.given[0]?.split('|')[0] ?? '';
  /**
   * Empty if the line has no bar. That happens after opening a link, because the route keeps the
   * codes out of the address.
   */
  @state accessor code = this.given[0]?.split('|')[1] ?? '';
  @state accessor remark = '';
  /**
   * The request is marked as quiet, since the page is usable without this notice and has its own
   * title for it.
   */
  readonly notice = new Resource({
    load: async (options) => (await getPageText.with({ ...options, quiet: true })('plzr')).data,
  });

  /**
   * Each rule first tests `isBatch`, so the hidden form can't block the submission. A rule gives a
   * text if something is wrong and a falsy value otherwise.
   */
  readonly rules = new Validator({
    // A missing first line means that nothing was entered, and the user is asked for input. Only
    // with input is the format of the lines checked.
    lines: () => this.isBatch && (this.batch[0] ? this.wrongLine?.error : t('请输入要转入的域名|转移密码')),
    domain: () => !this.isBatch && !this.domain.trim() && t('请输入要转入的域名|转移密码'),
    code: () => !this.isBatch && !this.code.trim() && t('请输入转移码！'),
  });

  override onOpen(): void {
    // The request itself is sent by the result page, while this page can still be open underneath.
    // The callback must therefore work on the current text and not on the text at the time of
    // submission.
    onSuccess([this, sendTransfersIn], ({ targets }) => {
      const before = this.lines;
      this.lines = linesWithout(before, targets);
      // `targets` contains comparable forms of the domains, so the typed domain is converted in
      // the same way before the lookup.
      const isSingle = targets.has(toCompareKey(this.domain));
      // Domain and code are cleared together, because a code belongs to one domain.
      if (isSingle) [this.domain, this.code] = ['', ''];
      // Tells the caller whether the form has changed. The texts are compared by value, so
      // `before` has to be saved ahead of the assignment.
      return isSingle || this.lines !== before;
    });
  }

  /** The lines with a domain and a transfer code. */
  private get batch(): readonly string[] {
    // Splitting an empty text still gives one empty line, so the result always has a first entry.
    // The rule for `lines` relies on this.
    return this.lines
      .trim()
      .split('\n')
      .map((line) => cleanLine(line, ['code']));
  }

  /** The first line that doesn't have the format "domain|code". A blank line between other lines is wrong, too. */
  get wrongLine(): WrongLine | undefined {
    // Blank lines at the start are accepted, because `batch` trims them away, and `trimEnd` does
    // the same for those at the end. In "a.com|1", blank, "b.com|2", the middle line is reported,
    // since the first one has already set the flag.
    let hasBegun = false;
    return findWrongLine(this.lines.trimEnd(), (line) => {
      hasBegun ||= line !== '';
      return hasBegun && wrongIn(cleanLine(line, ['code']));
    });
  }

  toggleBatch(): void {
    // Only the visible form changes. The texts of both stay in their own fields.
    this.isBatch = !this.isBatch;
    // Old errors belong to the form that is now hidden, so they are removed.
    this.rules.reset();
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // If a domain has two codes, both lines are sent, because only the server knows the right code.
    const domains = this.isBatch
      ? uniqueLines(this.batch.join('\n'), 'exact')
      : [`${this.domain.trim()}|${this.code.trim()}`];
    // A single pair such as "abc.com" and "123456" has been joined to "abc.com|123456" by now,
    // just like a line of the batch form.
    await this.open(transferInCheck, { domains, remark: this.remark.trim() });
  }
}

/** Returns an error text if the line doesn't have the format "domain|code". */
function wrongIn(line: string): string | false {
  // "abc.com" has no second part and lacks the bar, "abc.com|1|2" has one part too many, "|123456"
  // lacks the domain and "abc.com|" lacks the code. The order matters: the test for `undefined`
  // separates a missing bar from an empty code. A correct line gives false.
  const [domain, code, ...more] = line.split('|');
  if (code === undefined) return t('域名输入格式不正确，必须包含“|”');
  if (more.length > 0) return t('域名输入格式不正确，请正确填写！');
  if (!domain) return t('域名输入格式不正确，必须包含域名！');
  return !code && t('域名输入格式不正确，必须包含转移码！');
}

const QUESTIONS =
  '<strong>域名转入需要的时间？</strong><br>域名转入一般需要1-7天，请您耐心等待，您可以在【管理中心】---【域名管理】---【域名转入】转入列表中查看域名的转移状态！<br><br><strong>域名转入期间会影响域名解析吗？</strong><br>请放心，域名转入期间不会影响您的解析，网站一样可以正常访问。<br><br><strong>域名转入中是否可以中途取消转入？</strong><br>您好，转入中本站是不允许中途取消转入的，如果实在要取消您只能联系原注册商拒绝转入本站。';

/**
 * The row with the domain also switches the form when tapped. The code field is shown only for a
 * single domain, as batch lines contain their codes, while the remark applies to both forms.
 */
export default page(TransferInLogic, function TransferInPage({ logic }) {
  const { isBatch, rules, notice } = logic;
  useAutoLoad(notice);
  // Until the notice is loaded there are no texts, and the title below falls back to the built-in
  // one.
  const { bt, sm } = notice.value ?? { bt: '', sm: '' };
  const title = tServer(bt) || t('操作必读');
  return (
    <FormPage
      title={isBatch ? t('批量转入域名') : t('转入域名')}
      action={{ text: t('查看'), onTap: () => open(transferInList) }}
      submit={{ text: t('转入'), onTap: () => logic.submit() }}
    >
      <Tip>
        {t(
          '根据注册局的规定，域名转入成功后，必须续费一年，所以本站转入的费用其实是域名续费的费用。（因注册局成本原因，部分后缀除外）',
        )}
      </Tip>
      <Card>
        <FormRow
          label={t('域名')}
          onTap={() => logic.toggleBatch()}
          error={rules.error(isBatch ? 'lines' : 'domain')}
          below={
            isBatch ? (
              <Field
                key="lines"
                monospace
                kind="domains"
                value={logic.lines}
                onInput={(text) => (logic.lines = text)}
                lineLimit={MOST}
                wrongLine={logic.wrongLine}
                placeholder={[
                  t('请输入域名，每行一个，最多100个'),
                  t('格式：域名|转移密码'),
                  `${t('例如：')}abc.com|123456`,
                ].join('\n')}
                lines={7}
              />
            ) : (
              <Field
                key="domain"
                {...bindField(logic, 'domain')}
                kind="domains"
                placeholder={t('请输入域名')}
              />
            )
          }
        >
          <Text tone="link">{isBatch ? t('单个转入') : t('批量转入')}</Text>
        </FormRow>
      </Card>
      <Card>
        {!isBatch && <FieldRow of={logic} field="code" kind="code" label={t('转移码')} />}
        <FieldRow
          of={logic}
          field="remark"
          kind="text"
          label={t('统一备注')}
          placeholder={t('请输入域名备注')}
        />
        <DomainPriceRow
          name={t('所需费用')}
          note={[
            t('转入前请'),
            inTone('error', t('务必先查看本站转入价格')),
            t('，后缀不同转入价格不同，一旦转入成功无法退款。'),
            `<br>${inTone('error', t('注意：域名成功转入本站后60天内无法继续转出，这是最高注册局的限制，希望理解！'))}`,
          ].join('')}
        />
      </Card>
      <Collapse title={t('转入流程')}>
        <FlowPicture of={bgDomainIntoFlow} label={t('流程')} />
      </Collapse>
      <Card>
        <FormRow label={title} onTap={() => showNotes({ bt: title, sm: tServer(sm) })} />
        <FormRow
          label={t('常见问题')}
          onTap={() => showAlert(t(QUESTIONS), { title: t('常见问题'), ok: t('好的，我已知晓') })}
        />
      </Card>
    </FormPage>
  );
});
