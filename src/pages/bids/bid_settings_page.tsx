import {
  getExcludedAccounts,
  getHighestBid,
  getIdVisibility,
  setExcludedAccounts,
  setHighestBid,
  setIdVisibility,
} from '#/api/bids/settings';
import { wholeYuan } from '#/base/bids';
import { filledLines } from '#/base/lines';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { action, Draft, Loaded, orReload } from '#/state';
import {
  Button,
  Card,
  covered,
  Field,
  FormPage,
  FormRow,
  inTone,
  LoadedPart,
  Picture,
  Row,
  say,
  Switch,
  Text,
  LineCount,
} from '#/ui';
import { iconDelete } from '#/ui/pictures';
import { showNotes } from '#/views/notes';

/** So many accounts can be left out of the hiding. */
const MOST_UIDS = 20;

/** What a user wants of all auctions. Only what was loaded can be saved, as the rest would be emptied. */
export class BidSettingsLogic extends PageLogic {
  readonly hides = new Loaded({
    load: async (manner) => (await getIdVisibility.with(manner)()).yin === 1,
  });
  readonly price = new Draft({
    load: async (manner) => {
      const most = await getHighestBid.with(manner)();
      return { most: most && String(wholeYuan(most)) }; // the field would make 50000 of "500.00"
    },
  });
  readonly excluded = new Draft({
    load: async (manner) => ({ uids: (await getExcludedAccounts.with(manner)()).replaceAll(',', '\n') }),
  });

  typeUids(text: string): void {
    const uids = filledLines(text);
    this.excluded.change({ uids: uids.length > MOST_UIDS ? uids.slice(0, MOST_UIDS).join('\n') : text });
  }

  @action async turnHiding(): Promise<void> {
    const wanted = !this.hides.value;
    say(await orReload(this.own(setIdVisibility)(wanted), () => this.hides.refresh()));
    this.hides.value = wanted;
  }

  @action async save(): Promise<void> {
    const { price, excluded } = this;
    const saved = await covered('', this.send(price.now?.most, excluded.now?.uids));
    if (!saved) return;
    say(saved, t('保存成功'));
    this.close();
  }

  private async send(most: string | undefined, uids: string | undefined) {
    const answer = most === undefined ? undefined : await this.own(setHighestBid)(most.trim());
    // One tap saves both, also when the page is left in between.
    return uids === undefined ? answer : setExcludedAccounts.with({ signal: undefined })(filledLines(uids));
  }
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
        <LoadedPart of={hides}>
          {(isHidden) => (
            <FormRow
              name={t('隐藏竞价ID')}
              advice={
                t(
                  '开启后，在竞价中对方看到的是tmp开头的临时ID，如果想针对特定用户排除该规则，请在下面的排除',
                ) +
                'UID' +
                t('里面设置')
              }
            >
              <Switch on={isHidden} onTap={() => logic.turnHiding()} label={t('隐藏竞价ID')} />
            </FormRow>
          )}
        </LoadedPart>
      </Card>
      <Card>
        <LoadedPart of={excluded}>{() => <ExcludedUids logic={logic} />}</LoadedPart>
      </Card>
      <Card>
        <LoadedPart of={price}>
          {() => (
            <FormRow
              name={t('最大出价金额')}
              below={
                <Field
                  kind="yuan"
                  max={8}
                  value={price.now!.most}
                  onInput={(most) => price.change({ most })}
                  hint={t('请输入最大出价金额')}
                  label={t('最大出价金额')}
                  after={<span>{t('元')}</span>}
                />
              }
              advice={t(
                '设置后，在出价时如果出价金额大于设置金额则会出价失败，防输错金额，如果想取消限制，设置为空即可。',
              )}
            />
          )}
        </LoadedPart>
      </Card>
    </FormPage>
  );
});

function ExcludedUids({ logic }: { readonly logic: BidSettingsLogic }) {
  const { uids } = logic.excluded.now!;
  return (
    <FormRow
      name={t('排除UID（最多20个）')}
      below={
        <>
          <Field
            lines={5}
            value={uids}
            onInput={(text) => logic.typeUids(text)}
            hint={t('请输入UID')}
            label="UID"
          />
          <Row at="both ends" pad={[8, 0]}>
            <Button look="link" onTap={() => logic.typeUids('')}>
              <Row gap={4}>
                <Picture of={iconDelete} size={16} />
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
