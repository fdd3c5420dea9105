/*
 * Manages the user's account group: a header card with the group's totals, and below it a paged
 * list of members with the actions each one allows. The logic holds two separately loaded sources,
 * the overview and the members. An action asks the user first, sends its request, and then brings
 * the affected data up to date. If a request gets no reply, its outcome is unknown, so data is
 * loaded again or a history page is opened instead of assuming success or failure.
 */
import {
  canLock,
  canLookupDomain,
  canReInvite,
  canResendInvite,
  canTransfer,
  canUnlock,
  canViewDetail,
  displayJoinTime,
  displayRemark,
  getSubAccountOverview,
  getSubAccounts,
  inviteSubAccount,
  lockSubAccount,
  moveMoneyToSubAccount,
  movePointsToSubAccount,
  setSubAccountRemark,
  type SubAccount,
} from '#/api/account/sub_accounts';
import { t, tLines, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown, Resource } from '#/state';
import {
  Artwork,
  askAmount,
  askText,
  Button,
  Card,
  Column,
  escapeHtml,
  Icon,
  inTone,
  Link,
  List,
  Page,
  RecordCard,
  Row,
  sendAndReload,
  showAnswer,
  showConfirm,
  Statistics,
  Tag,
  Text,
  type Tone,
  useAutoLoad,
} from '#/ui';
import { avatar, icRemarkEdit } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { fundsHistory, pointsHistory } from '../funds/routes';
import { subAccountDetail, subAccountDomainLookup, subAccountInvite } from './routes';

/** The accounts in the user's account group, and the actions for each account. */
export class SubAccountLogic extends PageLogic {
  readonly overview = new Resource({ load: getSubAccountOverview });
  /**
   * Rows are identified by `id`, while requests about an account use `uid`. Don't mix them:
   * `patch` finds a row by the key given here.
   */
  readonly members = new PagedList({ load: getSubAccounts, key: ({ id }) => id });

  /**
   * Loads both sources at the same time, because an invitation or a lock can change the totals as
   * well as the rows. If one load fails, the returned promise rejects, but the other load still
   * runs on.
   */
  async refresh(): Promise<void> {
    await Promise.all([this.overview.refresh(), this.members.refresh()]);
  }

  /** Opens the invitation form. By default the form is empty. Pass a row to invite its account again. */
  async invite({ uid, bz }: Pick<SubAccount, 'uid' | 'bz'> = { uid: '', bz: '' }): Promise<void> {
    // The form returns true if the list may have changed. If the user just goes back, nothing is
    // loaded again.
    if (await this.open(subAccountInvite, { uid, bz })) await this.refresh();
  }

  /**
   * Sends the same request as the invitation form, but with the `resend` flag and without a
   * remark.
   */
  @action async resendInvite({ uid }: SubAccount): Promise<void> {
    const question = t('确定要给账户：{uid}重新发送邀请站内信吗？', { uid: escapeHtml(uid) });
    if (await this.whileOpen(showConfirm)(question, { title: t('重发邀请') }))
      await sendAndReload(this.whileOpen(inviteSubAccount)(uid, { resend: true }), () => this.refresh());
  }

  /**
   * `isLocked` is the state to set, not the present one: the lock button passes true and the
   * unlock button passes false. Only locking shows the extra warning.
   */
  @action async updateLock({ uid }: SubAccount, isLocked: boolean): Promise<void> {
    const warning = t('封锁后，该子账户将被立即停用，无法登录账户或进行任何操作。');
    // The question is built as markup, since inTone adds the coloured warning to it. The id is
    // therefore escaped before it is inserted.
    const agreed = isLocked
      ? await this.whileOpen(showConfirm)(
          `${t('是否确认封锁子账户 {uid}？', { uid: escapeHtml(uid) })} ${inTone('error-text', warning)}`,
          { title: t('封锁提示'), ok: t('封锁') },
        )
      : await this.whileOpen(showConfirm)(t('是否确认解封子账户 {uid}？', { uid: escapeHtml(uid) }), {
          title: t('解封提示'),
          ok: t('解封'),
        });
    if (agreed) await sendAndReload(this.whileOpen(lockSubAccount)(uid, { isLocked }), () => this.refresh());
  }

  /**
   * Moves balance or points to a member. `what` is both the switch between the two and the word
   * shown in the title. Example: '积分' asks for a number of points without a currency sign, calls
   * movePointsToSubAccount, and opens the history of points if no reply comes.
   */
  @action async transfer({ uid }: SubAccount, what: '余额' | '积分'): Promise<void> {
    const isMoney = what === '余额';
    const hint = isMoney ? t('请输入金额') : t('请输入积分数量');
    const qian = await this.whileOpen(askAmount)({
      title: t('向账户{uid}转移账户{what}', { uid, what: t(what) }),
      placeholder: hint,
      unit: isMoney ? '¥' : '',
      maxLength: 10,
      validate: (typed) => (typed ? undefined : hint),
    });
    // Undefined means that the user has closed the dialog without an amount, so nothing is sent.
    if (qian === undefined) return;
    // Called if no reply comes. Only the list of movements then shows whether the server has made the transfer.
    const showMovements = () => (isMoney ? this.open(fundsHistory, { index: 0 }) : this.open(pointsHistory));
    // Both functions take the id and the amount in the same order, so one call below serves either
    // of them.
    const move = isMoney ? moveMoneyToSubAccount : movePointsToSubAccount;
    showAnswer(await reloadIfUnknown(this.whileOpen(move)(uid, qian), showMovements));
    // Comes after the answer has been dealt with, so the page shows the state after the transfer.
    await this.refresh();
  }

  @action async updateRemark({ id, bz }: SubAccount): Promise<void> {
    const typed = await this.whileOpen(askText)({
      kind: 'text',
      title: t('修改备注'),
      placeholder: t('请输入备注'),
      value: bz,
      maxLength: 50,
    });
    // Compared with undefined and not tested for being falsy, so that an emptied text still goes
    // on as a request to clear the remark.
    if (typed === undefined) return;
    const remark = typed.trim();
    showAnswer(
      await reloadIfUnknown(this.whileOpen(setSubAccountRemark)(id, remark), () => this.members.refresh()),
    );
    // Changes the one row in place, so the list keeps its loaded pages. The value is the trimmed
    // text that was sent, not the raw input. The overview has no remark and stays as it is.
    this.members.patch(id, { bz: remark });
  }
}

export default page(SubAccountLogic, function SubAccountPage({ logic }) {
  // The header card only reads the value of the overview, so its loading is started here.
  useAutoLoad(logic.overview);
  return (
    <Page
      title={t('子账户')}
      action={{ text: t('说明'), onTap: () => showNotes({ bt: t('子账户说明'), sm: notes() }) }}
      background={<Artwork variant="paper" height={200} />}
    >
      <List
        of={logic.members}
        header={<SubAccountOverviewCard of={logic} />}
        row={(member) => <SubAccountCard of={member} logic={logic} />}
      />
    </Page>
  );
});

/**
 * Draws the totals of the group. The invite button depends on `yqok` in the extra data of the
 * member list, not on the overview, so it appears only after that list has delivered the flag.
 */
function SubAccountOverviewCard({ of: logic }: { readonly of: SubAccountLogic }) {
  // Before the overview has loaded, the empty object makes each figure undefined, and '--' is
  // shown. The text '0' is truthy, so a real zero stays visible.
  const { zuid, tjsj, oksl, yqsl } = logic.overview.value ?? {};
  const figure = (value: string | undefined) => (
    <Text size={20} bold font="figures">
      {value || '--'}
    </Text>
  );
  return (
    <Card>
      <Column gap={12}>
        <Row gap={12}>
          <Icon of={avatar} size={48} />
          <Column gap={4} grow>
            <Text bold>
              {t('账户组ID:')} {zuid || '--'}
            </Text>
            <Row wrap>
              <Text size={12} tone="subtitle">
                {t('创建时间：')}
              </Text>
              <Text size={12} tone="subtitle">
                {tjsj || '--'}
              </Text>
            </Row>
          </Column>
          {logic.members.extra?.yqok === 1 && (
            <Button size="small" onTap={() => logic.invite()}>
              {t('邀请账户')}
            </Button>
          )}
        </Row>
        <Statistics
          of={[
            { name: t('账户组成员数'), value: figure(oksl) },
            { name: t('邀请中的成员数'), value: figure(yqsl) },
          ]}
        />
      </Column>
    </Card>
  );
}

/** The colours for the state `zt` of an account. States that are missing here have the colour 'success'. */
const TONES: Readonly<Record<number, Tone>> = { 0: 'warning', 2: 'error', 99: 'error' };

interface ItemProps {
  readonly of: SubAccount;
  readonly logic: SubAccountLogic;
}

/**
 * Draws one member. The flags in the row decide what the user can do: `qxok` makes the remark
 * editable, and the `can…` checks choose the buttons. A check that fails leaves false in the list
 * of actions in place of a button. The card opens the detail page only if canViewDetail allows it.
 */
function SubAccountCard({ of: member, logic }: ItemProps) {
  const { uid, ziji, iszhu, zt, zttxt, qxok } = member;
  const remark = displayRemark(member);
  return (
    <RecordCard
      title={
        <>
          <Text size={15} bold ellipsis>
            {uid}
            {ziji === 1 && t('(您)')}
          </Text>
          {iszhu === 1 ? <Tag tone="warning">{t('主账户')}</Tag> : <Tag>{t('子账户')}</Tag>}
        </>
      }
      state={{ text: tServer(zttxt) || '--', tone: TONES[zt] ?? 'success' }}
      onTap={canViewDetail(member) ? () => open(subAccountDetail, { uid }) : undefined}
      facts={[
        { name: t('加入时间'), value: displayJoinTime(member), wide: true },
        {
          name: t('备注信息'),
          value:
            qxok === 1 ? (
              <Link onTap={() => logic.updateRemark(member)}>
                {remark} <Icon of={icRemarkEdit} size={14} />
              </Link>
            ) : (
              remark
            ),
          wide: true,
        },
      ]}
      actions={[
        canResendInvite(member) && { text: t('重发邀请站内信'), onTap: () => logic.resendInvite(member) },
        canReInvite(member) && { text: t('重新邀请'), onTap: () => logic.invite(member) },
        canLookupDomain(member) && {
          text: t('查域名账户'),
          primary: true,
          // The link takes no parameters, so the lookup isn't limited to the member whose button
          // was tapped.
          onTap: () => open(subAccountDomainLookup),
        },
        canTransfer(member) && { text: t('划转余额'), onTap: () => logic.transfer(member, '余额') },
        canTransfer(member) && { text: t('划转积分'), onTap: () => logic.transfer(member, '积分') },
        canLock(member) && { text: t('封锁'), primary: true, onTap: () => logic.updateLock(member, true) },
        canUnlock(member) && { text: t('解封'), primary: true, onTap: () => logic.updateLock(member, false) },
      ]}
    />
  );
}

/**
 * A function, so the texts are translated when the user opens the notes and not when the module
 * loads.
 */
const notes = () =>
  tLines([
    '1、由金牌账户创建账户组，并成为主账户。成为主账户后，作为邀请账户，可以邀请其他账户成为子账户。',
    '2、主账户与子账户关联成功后，同实名账户组成员可以划转账户余额或积分（由转出账户操作），划转余额仅限本站消费。不同实名的则不支持划转。',
    '3、一旦绑定账户组，默认不支持解除，如修改账户所有者等操作，并不解除已绑定的账户组关系。',
    '4、当主账户邀请子账户加入时，被邀请的子账户会收到一封站内信。确认同意后方可成为子账户，每个账户只能同时属于一个账户组。',
    '5、主账户拥有管理权限：如邀请子账户、授权登录子账户、封锁与解封子账户(包括不限于限制登录等），请谨慎操作。',
    '6、更多功能，敬请期待。',
  ]);
