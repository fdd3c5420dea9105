import { getSalePageSettings, type SalePageSettings, setSalePageSettings } from '#/api/promotion/sale_pages';
import { t } from '#/base/texts';
import { goBackTo, open, page, PageLogic } from '#/navigation';
import { action, Draft, orReload, Rules } from '#/state';
import {
  ask,
  Card,
  ChoiceRow,
  Choose,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  LoadedView,
  say,
  Tag,
  type TagTone,
  toast,
} from '#/ui';
import { Explanation } from '#/views/explanation';
import { salePageEdit, salePageList } from './routes';

const STATES: Readonly<Record<number, readonly [text: string, tone: TagTone]>> = {
  0: ['未开通', 'content'],
  1: ['正常运行', 'success'],
  2: ['已关闭', 'error'],
};

export class SalePageSettingsLogic extends PageLogic {
  readonly settings = new Draft({
    load: async (manner) => {
      const settings = await getSalePageSettings.with(manner)();
      return { ...settings, mbid: templateOf(settings) };
    },
    until: this.closed,
    freshFor: 0, // templates are made on pages that open from here
  });
  readonly rules = new Rules({ mbid: () => !this.settings.now?.mbid && t('请选择出售页模板') });

  @action async submit(): Promise<void> {
    const { settings } = this;
    if (!settings.now) return;
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const { now } = settings;
    if (!(await this.own(ask)(t('确定操作吗？')))) return;
    const answer = await orReload(this.own(setSalePageSettings)(now), () => settings.refresh());
    say(answer);
    settings.took(now);
    await settings.refresh();
  }
}

/** One that is gone makes room for the first. */
const templateOf = ({ mbid, csy }: SalePageSettings): string =>
  csy.length === 0 || csy.some(({ id }) => id === mbid) ? mbid : csy[0]!.id;

/** How visitors of the user's domains reach their seller. */
export default page(SalePageSettingsLogic, function SalePageSettingsPage({ logic }) {
  const { value, now } = logic.settings;
  return (
    <FormPage
      title={t('出售页设置')}
      action={{ text: t('管理'), onTap: () => open(salePageList) }}
      submit={{
        text: value?.zt === 0 ? t('开通') : t('修改'),
        onTap: () => logic.submit(),
        disabled: !now,
      }}
    >
      <LoadedView of={logic.settings} still fields={[4, 2, 2, 1, 2]}>
        {() => <Settings logic={logic} now={now!} />}
      </LoadedView>
    </FormPage>
  );
});

interface SettingsProps {
  readonly logic: SalePageSettingsLogic;
  readonly now: SalePageSettings;
}

function Settings({ logic: { settings, rules }, now }: SettingsProps) {
  const [text, tone] = STATES[now.zt] ?? ['--', 'content'];
  return (
    <>
      <Card>
        <FormRow name={t('出售页状态')}>
          <Tag tone={tone}>{t(text)}</Tag>
        </FormRow>
        <FieldRow of={settings} by="qqhm" name={t('出售页QQ号')} hint={t('请输入您的QQ号')} />
        <FieldRow
          of={settings}
          by="tel"
          name={t('出售页手机号码')}
          hint={t('请输入您的手机号码')}
          kind="phone"
          max={11}
        />
        <FieldRow of={settings} by="email" name={t('出售页邮箱')} hint={t('请输入邮箱')} kind="email" />
      </Card>
      <Card>
        <FormRow name={t('选择出售页模板')}>
          <Link onTap={() => goBackTo(salePageList)}>{t('模板管理')}</Link>
        </FormRow>
        <ChoiceRow
          choices={now.csy.map(({ id, mc }) => ({ value: id, label: mc }))}
          value={now.mbid}
          onChoose={(mbid) => settings.change({ mbid })}
          wrong={rules.wrong('mbid')}
        />
      </Card>
      <Card>
        <FormRow
          name={t('是否跳转至一口价')}
          below={t('如果域名存在一口价列表中，将自动跳转至一口价详情页，如果不想跳转，请设置为否。')}
        >
          <Choose
            choices={{ 是: 1, 否: 0 }}
            value={Number(now.tma)}
            onChoose={(tma) => settings.change({ tma: tma === 1 })}
          />
        </FormRow>
      </Card>
      <Card>
        <FormRow name={t('上次更新时间')}>{now.gxsj}</FormRow>
      </Card>
      <Explanation of="csysz" titled onLink={(link) => link === NEW_TEMPLATE && open(salePageEdit, {})} />
    </>
  );
}

/** How the server's text names that page. */
const NEW_TEMPLATE = '/user/#/chushouye_add';
