import {
  getProtection,
  isBound,
  isChecked,
  ProtectionWay,
  setProtectionWays,
} from '#/api/security/protection';
import { isProfileComplete } from '#/api/security/removal';
import { list } from '#/base/record';
import { flavor } from '#/base/settings';
import { hkString, t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, type LoadManner, PagedList } from '#/state';
import { ask, Button, Card, Check, Column, List, Page, say, Text, toast } from '#/ui';
import { completeProfile } from '../account/routes';
import { certificationPhone } from '../certification/routes';
import { authenticatorChange, protectionQuestion } from './routes';

export class ProtectionEditLogic extends PageLogic<{ readonly fs: '1' | '2' }> {
  /** Those in force begin ticked; whatever is set up elsewhere leaves the user's ticks. */
  readonly ways = new PagedList({
    load: (_page, _query, manner) => this.load(manner),
    key: ({ cs }) => cs,
    ticked: isChecked,
    keepTicks: true,
    freshFor: 0, // they are set up on other pages
  });
  private isProfileComplete = false;

  private async load(manner: LoadManner): Promise<{ readonly rows: readonly ProtectionWay[] }> {
    const answer = await getProtection.with({ ...manner, mayRefuse: false })({ isEdit: true });
    if (answer.code !== 2) return { rows: this.ways.all };
    this.isProfileComplete = isProfileComplete(answer);
    return { rows: list(ProtectionWay)(answer.data) };
  }

  async check(way: ProtectionWay): Promise<void> {
    if (isBound(way)) this.ways.ticks.toggle(way);
    else await this.save(way);
  }

  private async save({ lx }: ProtectionWay): Promise<void> {
    if (!this.isProfileComplete) await this.own(open)(completeProfile);
    else if (lx === 'mb') await this.own(open)(protectionQuestion);
    else if (lx === 'sj') await this.own(open)(certificationPhone);
    else if (lx === 'lb') await this.bindMfa();
  }

  private async bindMfa(): Promise<void> {
    const needsPhone = flavor() === 'koRvan' && !this.ways.all.some(({ lx }) => lx === 'sj');
    const text = t('当前账户未完成手机认证，请您完成手机认证后进行操作！');
    if (!needsPhone) await this.own(open)(authenticatorChange);
    else if (await this.own(ask)(text, { ok: t('手机认证') })) await this.own(open)(certificationPhone);
  }

  @action async submit(): Promise<void> {
    const { chosen } = this.ways.ticks;
    if (chosen.length === 0) return toast(t('请选择您要设置的验证方式！'));
    const names = hkString(chosen.map(({ mc }) => mc).join(','));
    if (!(await this.own(ask)(t('您确认要修改当前的认证方式为{names}吗？', { names })))) return;
    const answer = await this.own(setProtectionWays)(
      this.args.fs,
      chosen.map(({ cs }) => cs),
    );
    say(answer, t('修改成功！'));
    this.close();
  }
}

/** Lets the user choose what lifts the operation protection. */
export default page(ProtectionEditLogic, function ProtectionEditPage({ logic }) {
  return (
    <Page
      title={t('选择验证方式')}
      bottom={
        <Button wide onTap={() => logic.submit()}>
          {t('确认提交')}
        </Button>
      }
    >
      <List cards of={logic.ways} row={(way) => <WayCard way={way} logic={logic} />} />
    </Page>
  );
});

interface WayCardProps {
  readonly way: ProtectionWay;
  readonly logic: ProtectionEditLogic;
}

const WayCard = ({ way, logic }: WayCardProps) => (
  <Card>
    <Check on={logic.ways.ticks.has(way)} onTap={() => logic.check(way)}>
      <Column grow gap={4} align="start">
        <Text tone="title" size={15}>
          {hkString(way.mc)}
        </Text>
        <Text size={12} tone={isBound(way) ? 'subtitle' : 'primary'}>
          {isBound(way) ? hkString(way.title) : t('前往设置')}
        </Text>
      </Column>
    </Check>
  </Card>
);
