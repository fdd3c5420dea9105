/*
 * Lets the user choose how the operation protection can be lifted. `ways` holds the loaded rows
 * and the selection, which is what `submit` sends. A tap on a row that is already set up toggles
 * it, while a tap on another row opens the page for setting it up. The list reloads when this page
 * shows again, so that a new way becomes selectable. Each accepted load also updates
 * `isProfileComplete`, which decides where such a tap leads.
 */
import {
  getProtection,
  isBound,
  isChecked,
  ProtectionWay,
  setProtectionWays,
} from '#/api/security/protection';
import { isProfileComplete } from '#/api/security/removal';
import { t, tServer } from '#/base/i18n';
import { list } from '#/base/record';
import { currentBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { action, type LoadOptions, PagedList } from '#/state';
import { Button, Card, Checkbox, Column, List, Page, showAnswer, showConfirm, Text, toast } from '#/ui';
import { completeProfile } from '../account/routes';
import { certificationPhone } from '../certification/routes';
import { authenticatorChange, protectionQuestion } from './routes';

export class ProtectionEditLogic extends PageLogic<{ readonly fs: '1' | '2' }> {
  /**
   * The ways to lift the protection. When the page opens, the ways that the account already uses are selected. A later
   * reload keeps the selection of the user.
   */
  readonly ways = new PagedList({
    load: (_page, _query, options) => this.load(options),
    // `submit` sends the same `cs` values, so the key of a row is also its identity for the
    // server.
    key: ({ cs }) => cs,
    preselect: isChecked,
    reloadOnShow: true, // the user can set up more ways on other pages
  });
  /**
   * Stays false until an answer with code 2 has been read, and until then `save` leads to the
   * profile page.
   */
  private isProfileComplete = false;

  /**
   * Ignores the page number and the query, as one answer brings the whole list. With a code other
   * than 2 it returns the rows already held, so a failed reload doesn't empty the list.
   */
  private async load(options: LoadOptions): Promise<{ readonly rows: readonly ProtectionWay[] }> {
    const answer = await getProtection.with({ ...options, returnRefusal: false })({ isEdit: true });
    if (answer.code !== 2) return { rows: this.ways.all };
    this.isProfileComplete = isProfileComplete(answer);
    return { rows: list(ProtectionWay)(answer.data) };
  }

  async check(way: ProtectionWay): Promise<void> {
    if (isBound(way)) this.ways.selection.toggle(way);
    else await this.save(way);
  }

  /**
   * Stores nothing: it opens the page where the way can be set up. The profile comes first,
   * whatever the way is. An `lx` without a branch here opens nothing.
   */
  private async save({ lx }: ProtectionWay): Promise<void> {
    if (!this.isProfileComplete) await this.open(completeProfile);
    else if (lx === 'mb') await this.open(protectionQuestion);
    else if (lx === 'sj') await this.open(certificationPhone);
    else if (lx === 'lb') await this.bindMfa();
  }

  private async bindMfa(): Promise<void> {
    // With the brand 'korvan', rows 'mb' and 'lb' alone lead to the question about the phone,
    // while 'sj' and 'lb' lead straight to the authenticator page.
    const needsPhone = currentBrand() === 'korvan' && !this.ways.all.some(({ lx }) => lx === 'sj');
    const text = t('当前账户未完成手机认证，请您完成手机认证后进行操作！');
    if (!needsPhone) await this.open(authenticatorChange);
    else if (await this.whileOpen(showConfirm)(text, { ok: t('手机认证') }))
      await this.open(certificationPhone);
  }

  @action async submit(): Promise<void> {
    const { selected } = this.ways.selection;
    if (selected.length === 0) return toast(t('请选择您要设置的验证方式！'));
    const names = tServer(selected.map(({ mc }) => mc).join(','));
    if (!(await this.whileOpen(showConfirm)(t('您确认要修改当前的认证方式为{names}吗？', { names })))) return;
    const answer = await this.whileOpen(setProtectionWays)(
      this.args.fs,
      selected.map(({ cs }) => cs),
    );
    // Reached only if the request hasn't thrown, so after an error the page stays open.
    showAnswer(answer, t('修改成功！'));
    this.close();
  }
}

/** Lets the user select the ways to lift the operation protection. */
export default page(ProtectionEditLogic, function ProtectionEditPage({ logic }) {
  return (
    <Page
      title={t('选择验证方式')}
      bottom={
        <Button wide disabled={!logic.ways.isLoaded} onTap={() => logic.submit()}>
          {t('确认提交')}
        </Button>
      }
    >
      <List preview of={logic.ways} row={(way) => <WayCard way={way} logic={logic} />} />
    </Page>
  );
});

interface WayCardProps {
  readonly way: ProtectionWay;
  readonly logic: ProtectionEditLogic;
}

/**
 * A way that isn't set up shows "前往设置" instead of its title, because a tap on it leaves this page
 * rather than ticking the box.
 */
const WayCard = ({ way, logic }: WayCardProps) => (
  <Card>
    <Checkbox checked={logic.ways.selection.has(way)} onTap={() => logic.check(way)}>
      <Column grow gap={4} align="start">
        <Text tone="title" size={15}>
          {tServer(way.mc)}
        </Text>
        <Text size={12} tone={isBound(way) ? 'subtitle' : 'primary'}>
          {isBound(way) ? tServer(way.title) : t('前往设置')}
        </Text>
      </Column>
    </Checkbox>
  </Card>
);
