import { formatDate } from '#/base/dates';
import { t } from '#/base/i18n';
import { brandName } from '#/base/settings';
import { open, page, PageLogic } from '#/navigation';
import { HostError } from '#/platform/host';
import { action, PagedList, state } from '#/state';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';
import { getAuthenticatorAccounts } from '#/storage/authenticator/accounts';
import { removeAccount } from '#/storage/authenticator/changes';
import { currentTime, syncClock } from '#/storage/authenticator/clock_sync';
import { generateCodes } from '#/storage/authenticator/codes';
import {
  Button,
  Column,
  escapeHtml,
  ExpandableText,
  Field,
  Icon,
  inTone,
  List,
  ListRow,
  LoadFailed,
  Menu,
  Page,
  Progress,
  Row,
  showActionSheet,
  showConfirm,
  Skeleton,
  Text,
  Tip,
  toast,
} from '#/ui';
import { iconAdd, iconMoreHorizon, iconSearch } from '#/ui/pictures';
import { backUp, importBackup } from './backup';
import { authenticatorAdd, authenticatorScanner } from './routes';

const ADDITIONS = {
  扫码添加: () => open(authenticatorScanner),
  手动添加: () => open(authenticatorAdd),
  备份: backUp,
  导入备份: importBackup,
} as const;
type Addition = keyof typeof ADDITIONS;

class AuthenticatorLogic extends PageLogic {
  readonly services = new PagedList<AuthenticatorAccount>({ rows: [], key: ({ id }) => String(id) });
  /** The result of the last attempt to read the stored accounts. Undefined before the first attempt has ended. */
  @state accessor read: 'done' | 'failed' | undefined = undefined;
  /** The number of accounts that can't be read because this device has lost their key. */
  @state accessor unreadable = 0;
  @state accessor now = currentTime();
  @state accessor word = '';

  override onOpen(): void {
    this.onVisible(() => syncClock(this.closeSignal));
    this.onVisible(() => this.load());
    this.every(1000, () => (this.now = currentTime()));
  }

  async load(): Promise<void> {
    try {
      const { services, unreadable } = await getAuthenticatorAccounts();
      this.services.all = services;
      this.unreadable = unreadable.length;
      this.read = 'done';
    } catch (error) {
      if (!(error instanceof HostError)) throw error;
      this.read = 'failed';
    }
  }

  typeWord(word: string): void {
    this.word = word;
    if (!word.trim()) this.search('');
  }

  search(word = this.word): void {
    const part = word.toLowerCase();
    this.services.transformRows = (all) => all.filter(({ name }) => name.toLowerCase().includes(part));
  }

  @action async add(type: Addition): Promise<void> {
    await ADDITIONS[type](this);
    await this.load();
  }

  @action async edit(service: AuthenticatorAccount): Promise<void> {
    const choice = await this.whileOpen(showActionSheet)({ 修改账号名称: 'edit', 删除账号: 'delete' });
    if (choice === 'edit') await this.open(authenticatorAdd, service);
    if (choice === 'delete') await this.remove(service);
    await this.load();
  }

  /**
   * Asks the user to confirm. Without a backup, the account can't be restored, and the user can't sign in to services
   * that require its codes.
   */
  private async remove({ id, name }: AuthenticatorAccount): Promise<void> {
    const question = t('您确定要删除账号({name})吗？', { name: escapeHtml(name) });
    if (!(await this.whileOpen(showConfirm)(`${question}<br>${inTone('error', t('(删除后不可恢复)'))}`)))
      return;
    if ((await removeAccount(id!)).code !== 200) toast(t('删除失败'));
  }
}

export default page(AuthenticatorLogic, function AuthenticatorPage({ logic }) {
  const types = Object.keys(ADDITIONS) as Addition[];
  return (
    <Page
      title="MFA"
      end={
        <Menu
          label={t('添加')}
          choices={types.map((value) => ({ value, text: value }))}
          onChoose={(type) => logic.add(type)}
        >
          <Icon of={iconAdd} size={24} />
        </Menu>
      }
    >
      <ExpandableText>
        {t(
          '以下 MFA 账号与{brand} APP 是否登录、登录账号均无关。推荐您在私人设备中添加。误删、清缓存、换/丢手机均会导致 MFA 丢失，建议备份 MFA 。您也可以从备份中导入 MFA 。',
          { brand: brandName() },
        )}
      </ExpandableText>
      {logic.unreadable > 0 && (
        <Tip>{t('有{count}个账号无法在此设备上读取，请从备份中导入。', { count: logic.unreadable })}</Tip>
      )}
      <Column padding={[16, 16]}>
        <Field
          kind="text"
          value={logic.word}
          onInput={(word) => logic.typeWord(word)}
          onEnter={() => logic.search()}
          enter="search"
          placeholder={t('搜索')}
          before={<Icon of={iconSearch} size={22} />}
        />
      </Column>
      <List
        kind="rows"
        of={logic.services}
        row={(service) => <AccountRow service={service} logic={logic} />}
        empty={EMPTY[logic.read ?? 'loading'](logic)}
      />
    </Page>
  );
});

const EMPTY = {
  loading: () => <Skeleton />,
  failed: (logic: AuthenticatorLogic) => <LoadFailed onRetry={() => logic.load()} />,
  done: () => undefined,
};

interface AccountRowProps {
  readonly service: AuthenticatorAccount;
  readonly logic: AuthenticatorLogic;
}

const AccountRow = ({ service, logic }: AccountRowProps) => (
  <ListRow row={service} name={service.name}>
    <Column gap={4}>
      <Row gap={16}>
        <Text bold grow>
          {service.name}
        </Text>
        <Button variant="bare" label={t('更多')} onTap={() => logic.edit(service)}>
          <Icon of={iconMoreHorizon} size={22} color="var(--content)" />
        </Button>
      </Row>
      <Text tone="info" size={12}>
        {t('添加时间：')}
        {timestampToString(service.updatedAt)}
      </Text>
      <Code service={service} logic={logic} />
    </Column>
  </ListRow>
);

/** A separate component, so that only the code is rendered again every second. */
function Code({ service, logic }: AccountRowProps) {
  const { current, progress } = generateCodes(service, logic.now);
  return (
    <>
      <Text size={30} lineHeight={52} bold font="figures">
        {current || '——'}
      </Text>
      <Progress part={progress} />
    </>
  );
}

/** Returns a time as text. Older accounts store it in seconds, newer ones in milliseconds. */
const timestampToString = (stamp: number): string =>
  formatDate(new Date(stamp < 10_000_000_000 ? stamp * 1000 : stamp), 'yyyy-MM-dd HH:mm:ss');
