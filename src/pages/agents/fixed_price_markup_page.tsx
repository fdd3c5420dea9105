import { getMarkupSettings, Markup, setMarkup } from '#/api/agents/markup';
import { Failure } from '#/base/failure';
import { t, tLines } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, Draft, Validator } from '#/state';
import {
  Button,
  Card,
  ChoiceRow,
  Collapse,
  Field,
  FormPage,
  FormRow,
  inTone,
  LineCount,
  ResourceView,
  Row,
  SafeHtml,
  showAnswer,
  toast,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { fixedPriceMarkupOpen } from './routes';

/** "1" is a percentage of the price, "2" an amount in yuan. */
type MarkUpType = '1' | '2';
const UNITS: Readonly<Record<MarkUpType, string>> = { 1: '%', 2: '元' };
const isType = (fs: string): fs is MarkUpType => fs in UNITS;

interface ChosenMarkup {
  readonly type: MarkUpType | undefined;
  /** The typed value for each type. Both values are kept, so that the user can switch between the types. */
  readonly 1: string;
  readonly 2: string;
  /** The ids of the shops without a markup, one per line. */
  readonly excluded: string;
  /** Whether the user has paid for the markup service. */
  readonly isOpened: boolean;
}

/** The `code` of the markup settings if the user hasn't paid for the service. */
const NONE = -1;
/**
 * Replies with a code from -99 to 0 only mean that the user hasn't paid for the service. Replies with a lower code are
 * errors.
 */
const NO_SERVICE = -99;

async function loadMarkup(...[options]: Parameters<typeof getMarkupSettings.with>): Promise<ChosenMarkup> {
  const { code, msg, data } = await getMarkupSettings.with(options)();
  if (code < NO_SERVICE) throw new Failure(msg);
  const { fs, qian, code: service } = data.mr ?? Markup.parse({ code: NONE });
  return {
    type: code < 1 ? '1' : isType(fs) ? fs : undefined,
    1: fs === '1' ? qian : '',
    2: fs === '2' ? qian : '',
    excluded: data.pcuid.join('\n'),
    isOpened: code >= 1 && service !== NONE,
  };
}

/**
 * The markup that an agent adds to the fixed prices on their resale site. It can't be saved until the current settings
 * are loaded.
 */
export class FixedPriceMarkupLogic extends PageLogic {
  readonly markup = new Draft({ load: loadMarkup });
  readonly rules = new Validator({
    type: () => !this.markup.current?.type && t('请选择加价方式'),
    amount: () => !this.amount && t('请输入加价幅度'),
  });

  /** The typed value for the selected type. */
  private get amount(): string {
    const { current } = this.markup;
    return current?.type ? current[current.type].trim() : '';
  }

  @action async save(): Promise<void> {
    const markup = this.markup.current;
    if (!markup) return this.markup.refresh();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { type, excluded } = markup;
    const lines = excluded.trim().split('\n');
    const shops = lines.map((id) => id.trim());
    showAnswer(await this.whileOpen(setMarkup)({ qian: this.amount, fs: type! }, shops), t('设置成功'));
    this.markup.markSaved(markup);
  }
}

export default page(FixedPriceMarkupLogic, function FixedPriceMarkupPage({ logic }) {
  const { markup } = logic;
  return (
    <FormPage
      title={t('一口价加价')}
      action={{ text: t('说明'), onTap: () => showNotes({ bt: t('说明'), sm: notes() }) }}
      secondary={{
        text: markup.value?.isOpened ? t('续费一口价加价') : t('开通一口价加价'),
        onTap: () => open(fixedPriceMarkupOpen),
      }}
      submit={{ text: t('保存'), onTap: () => logic.save(), disabled: !markup.value }}
    >
      <Collapse title={t('温馨提示')} open>
        <SafeHtml size={12} text={hints()} />
      </Collapse>
      <ResourceView of={markup} noPull fields={[2, 6]}>
        {() => <MarkupForm of={logic} />}
      </ResourceView>
    </FormPage>
  );
});

function MarkupForm({ of: { markup, rules } }: { readonly of: FixedPriceMarkupLogic }) {
  const { type, excluded, ...values } = markup.current!;
  return (
    <>
      <Card>
        <ChoiceRow<MarkUpType | ''>
          label={t('加价方式')}
          error={rules.error('type')}
          choices={{ 请选择: '', '百分比(建议)': '1', 固定金额: '2' }}
          value={type ?? ''}
          onChoose={(chosen) => markup.change({ type: chosen || undefined })}
        />
        {type && (
          <FormRow label={t('加价幅度')} error={rules.error('amount')}>
            <Field
              variant="bare"
              align="end"
              kind={type === '1' ? 'exactPercent' : 'amount'}
              value={values[type]}
              onInput={(text) => markup.change({ [type]: text })}
              placeholder={t('请输入加价幅度')}
              ariaLabel={t('加价幅度')}
              after={<span>{t(UNITS[type])}</span>}
            />
          </FormRow>
        )}
      </Card>
      <Card>
        <FormRow
          label={t('排除店铺ID')}
          below={
            <>
              <Field
                lines={8}
                kind="code"
                value={excluded}
                onInput={(text) => markup.change({ excluded: text })}
                placeholder={t('请输入想要排除的店铺ID 每行一条')}
                ariaLabel={t('排除店铺ID')}
              />
              <Row justify="space-between" padding={[8, 0]}>
                <Button variant="link" onTap={() => markup.change({ excluded: '' })}>
                  {t('清空')}
                </Button>
                <LineCount of={excluded} />
              </Row>
            </>
          }
        />
      </Card>
    </>
  );
}

const notes = () =>
  tLines([
    '1、这些设置仅在您的金牌账户平台上生效。',
    '2、您必须开通一口价加价才能使用这些功能，一旦到期，设置将不再生效。',
    '3、因为是提升您金牌账户平台的收益！所以只要用户在您的金牌账户平台操作即可！无论该用户是否是您的下属。',
    '4、当你设置成功后，您金牌账户平台的数据展示会发生相应的改变（比如域名的价格），请谨慎操作！',
  ]);

const hints = () =>
  [
    t('1、您可以在此设置您的一口价加价幅度。您可以选择百分比或者固定金额两种方式。'),
    t(
      '·当您选择百分比时，我们将按域名当前价格的百分比加价，比如一个域名目前100元，您选择加价10%，那么加价后就是110元。',
    ),
    t(
      '·当您选择固定金额时，我们将按此固定金额加价，比如一个域名目前100元，您选择加价10元，那么加价后就是110元。',
    ),
    inTone(
      'error-text',
      t(
        '2、用户在您的金牌账户平台购买后，支付的金额扣除原价后将作为折扣返还给您(平台会收取3%的手续费，不足1元按1元收取)。大大提高了您的收益！',
      ),
    ),
    t('3、我们建议您使用百分比方式，比较灵活。加价幅度不是越高越好，请根据您的实际情况进行设置。'),
    t('4、系统会对您输入的幅度有一定的限制，请理解！'),
    inTone(
      'error-text',
      t(
        '5、用户在您的金牌账户平台发布出售和上架的域名、您自己出售的域名以及您主动设置排除的店铺不参与加价，请知悉。',
      ),
    ),
  ].join('<br>');
