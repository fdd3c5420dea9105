import {
  getExcludedAccounts,
  getHighestBid,
  getIdVisibility,
  setExcludedAccounts,
  setHighestBid,
  setIdVisibility,
} from '#/api/bids/settings';
import { roundUpToYuan } from '#/base/bids';
import { t } from '#/base/i18n';
import { nonBlankLines } from '#/base/plain_text';
import { page, PageLogic } from '#/navigation';
import { action, Draft, reloadIfUnknown, Resource } from '#/state';
import {
  Button,
  Card,
  Field,
  FieldRow,
  FormPage,
  FormRow,
  Icon,
  inTone,
  LineCount,
  ResourcePart,
  Row,
  showAnswer,
  Switch,
  Text,
  withLoading,
} from '#/ui';
import { iconDelete } from '#/ui/pictures';
import { showNotes } from '#/views/notes';

/**
 * If the user hides their id, a temporary id replaces it in auctions. Up to this number of accounts can still see the
 * real id.
 */
const MOST_UIDS = 20;

/**
 * The user's settings for all auctions. Only the settings that the user has changed are sent. The server may have left
 * out the value of a setting. Its field is then empty, and sending the empty field would delete the value.
 */
export class BidSettingsLogic extends PageLogic {
  readonly hides = new Resource({
    load: async (options) => (await getIdVisibility.with(options)()).yin === 1,
  });
  readonly price = new Draft({
    load: async (options) => {
      const most = await getHighestBid.with(options)();
      return { most: String(roundUpToYuan(most) ?? '') }; // the field is for whole yuan
    },
  });
  readonly excluded = new Draft({
    load: async (options) => ({ uids: (await getExcludedAccounts.with(options)()).replaceAll(',', '\n') }),
  });

  @action async turnHiding(): Promise<void> {
    const wanted = !this.hides.value;
    showAnswer(await reloadIfUnknown(this.whileOpen(setIdVisibility)(wanted), () => this.hides.refresh()));
    this.hides.value = wanted;
  }

  @action async save(): Promise<void> {
    const { price, excluded } = this;
    const saved = await withLoading('', this.send(changeOf(price, 'most'), changeOf(excluded, 'uids')));
    showAnswer(saved ?? { msg: '' }, t('保存成功'));
    this.close();
  }

  private async send(most: string | undefined, uids: string | undefined) {
    const answer = most === undefined ? undefined : await this.whileOpen(setHighestBid)(most.trim());
    // The user saves both settings with one tap. So the second request is sent even if the page was closed during the
    // first one.
    return uids === undefined ? answer : setExcludedAccounts.with({ signal: undefined })(nonBlankLines(uids));
  }
}

/** Returns the new value of the field. Undefined if the user hasn't changed the field, or if it isn't loaded. */
function changeOf<Value extends object, Key extends keyof Value>(
  { value, current }: Draft<Value>,
  key: Key,
): Value[Key] | undefined {
  return current?.[key] === value?.[key] ? undefined : current?.[key];
}

export default page(BidSettingsLogic, function BidSettingsPage({ logic }) {
  const { hides, price, excluded } = logic;
  return (
    <FormPage
      title={t('竞价域名设置')}
      action={{ text: t('温馨提示'), onTap: () => showNotes({ bt: t('温馨提示'), sm: notice() }) }}
      submit={{
        text: t('保存设置'),
        onTap: () => logic.save(),
        disabled: !price.value && !excluded.value,
      }}
    >
      <Card>
        <ResourcePart of={hides} height={70}>
          {(isHidden) => (
            <FormRow
              label={t('隐藏竞价ID')}
              help={
                t(
                  '开启后，在竞价中对方看到的是tmp开头的临时ID，如果想针对特定用户排除该规则，请在下面的排除',
                ) +
                'UID' +
                t('里面设置')
              }
            >
              <Switch checked={isHidden} onTap={() => logic.turnHiding()} label={t('隐藏竞价ID')} />
            </FormRow>
          )}
        </ResourcePart>
      </Card>
      <Card>
        <ResourcePart of={excluded} height={200}>
          {() => <ExcludedUids logic={logic} />}
        </ResourcePart>
      </Card>
      <Card>
        <ResourcePart of={price} height={118}>
          {() => (
            <FieldRow
              of={price}
              field="most"
              kind="yuan"
              maxLength={8}
              label={t('最大出价金额')}
              after={<span>{t('元')}</span>}
              ownLine
              help={t(
                '设置后，在出价时如果出价金额大于设置金额则会出价失败，防输错金额，如果想取消限制，设置为空即可。',
              )}
            />
          )}
        </ResourcePart>
      </Card>
    </FormPage>
  );
});

function ExcludedUids({ logic: { excluded } }: { readonly logic: BidSettingsLogic }) {
  const { uids } = excluded.current!;
  return (
    <FormRow
      label={t('排除UID（最多20个）')}
      below={
        <>
          <Field
            lines={5}
            kind="code"
            value={uids}
            onInput={(text) => excluded.change({ uids: text })}
            lineLimit={MOST_UIDS}
            placeholder={t('请输入UID')}
            ariaLabel="UID"
          />
          <Row justify="space-between" padding={[8, 0]}>
            <Button variant="link" onTap={() => excluded.change({ uids: '' })}>
              <Row gap={4}>
                <Icon of={iconDelete} size={16} />
                <Text size={12}>{t('清空内容')}</Text>
              </Row>
            </Button>
            <LineCount of={uids} />
          </Row>
        </>
      }
    />
  );
}

const notice = () =>
  [
    t('1、竞价域名设置是为了满足您在竞价过程的特殊需求。'),
    t(
      '2、最大出价金额，是为了防止人工输错金额，在手动出价的过程中设置的最大可出金额，如果超出，则手动出价不成功。',
    ),
    inTone(
      'error-text',
      t(
        '特别提醒：该功能与代理出价属不同功能，如您需要设置或修改代理出价，请前往域名竞价—设置代理出价页面操作。',
      ),
    ),
    t('3、如有其它需求欢迎随时找我们反馈，我们将在未来扩展更多需求以满足您的更好竞价体验。'),
  ].join('<br>');
