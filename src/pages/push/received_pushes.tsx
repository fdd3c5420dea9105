import { reportAlipayPayment } from '#/api/account/bindings';
import {
  ASKS_FOR_TEMPLATE,
  canChoose,
  getReceivedPushes,
  type PushQuery,
  type ReceivedPush,
  receivePushes,
  refusePushes,
  setPushRemark,
} from '#/api/push/push';
import { ServerAnswer } from '#/api/replies';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic, stack } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import {
  action,
  BatchRun,
  type LoadOptions,
  type BatchOptions,
  PagedList,
  perItem,
  reloadIfUnknown,
} from '#/state';
import type { Pagination } from '#/state/page_loader';
import { paidPushes } from '#/storage';
import {
  Amount,
  askText,
  confirmAndSend,
  inTone,
  Link,
  List,
  ListFilter,
  ListHeader,
  RecordCard,
  showActionSheet,
  showAlert,
  showAnswer,
  showConfirm,
  withLoading,
} from '#/ui';
import { iconEdit } from '#/ui/pictures';
import { registrantTemplateAdd } from '../registrants/routes';
import { acceptPush, paymentWarning } from './accept_push';
import { domainsAnd, namesIn, Packs, PUSH_STATES, PUSH_TONES } from './pack';

type Answer = Pick<ServerAnswer, 'code' | 'msg'>;

type Send = (push: ReceivedPush, options: BatchOptions) => Promise<Answer>;

/** The batch operations for received pushes. With "0", the server decides whether to clear the DNS records. */
const ANSWERS: Readonly<Record<string, { readonly verb: string; readonly send: Send }>> = {
  批量接受: {
    verb: '接受',
    send: ({ id }, options) => receivePushes.with({ ...options, quiet: true })(id, '0'),
  },
  批量拒绝: {
    verb: '拒绝',
    send: ({ id }, options) => refusePushes.with({ ...options, quiet: true, returnRefusal: true })(id),
  },
};

/** Loads the pushes. If a push has ended, its stored payment is deleted, because it is no longer needed. */
async function loadPushes(paging: Pagination, query: PushQuery, options: LoadOptions) {
  const pushes = await getReceivedPushes.with(options)(paging, query);
  const ended = pushes.rows.filter(({ zt }) => zt !== 0).map(({ id }) => String(id));
  if ((await paidPushes.all()).some(({ id }) => ended.includes(id))) await paidPushes.forget(...ended);
  return pushes;
}

export class DomainPushReceivedLogic extends PageLogic<{ readonly sou?: string } | void> {
  readonly packs = new Packs(this);
  readonly pushes = new PagedList({
    load: loadPushes,
    key: ({ id }) => String(id),
    query: { sou: this.args?.sou ?? '', zt: '' },
    canSelect: canChoose,
    reloadOn: [myDomainsChanged],
  });

  /** Reports the stored payments to the server again, because an earlier report may have been lost. */
  override async onOpen(): Promise<void> {
    const paid = (await paidPushes.all()).flatMap(({ receipt }) => (receipt ? [receipt] : []));
    const report = this.whileOpen(reportAlipayPayment.with({ quiet: true }));
    const notices = await Promise.allSettled(paid.map((receipt) => report(receipt)));
    if (notices.some(({ status }) => status === 'fulfilled')) await domainsAnd(this.pushes).refresh();
  }

  /**
   * Accepts a push. If the user has paid for it, the page closes, because the server needs some time to transfer the
   * domains.
   */
  @action async accept(push: ReceivedPush): Promise<void> {
    const end = await acceptPush(this, push, () => domainsAnd(this.pushes).refresh());
    if (end === 'refused' || end === 'failed') return;
    myDomainsChanged.publish();
    if (end !== 'accepted' && !this.closeSignal.aborted && !this.hidden) stack.page!.close();
  }

  @action async refuse({ id }: ReceivedPush): Promise<void> {
    const warning = await paymentWarning(id);
    await this.whileOpen(confirmAndSend)(
      warning + t('确定拒绝该PUSH吗？'),
      () => this.whileOpen(refusePushes)(id),
      this.pushes,
    );
  }

  @action async remark({ id, ymlb, pbz }: ReceivedPush): Promise<void> {
    const [first = '', ...others] = namesIn(ymlb);
    const name = toDisplayDomain(first);
    const title = others.length
      ? t('设置"{name}"等{count}个域名备注', { name, count: others.length + 1 })
      : t('设置"{name}"备注', { name });
    const text = await this.whileOpen(askText)({
      kind: 'text',
      title,
      placeholder: t('请输入备注'),
      value: pbz,
      maxLength: 50,
    });
    if (text === undefined) return;
    showAnswer(await reloadIfUnknown(this.whileOpen(setPushRemark)(id, text), () => this.pushes.refresh()));
    this.pushes.patch(String(id), { pbz: text });
  }

  @action async answerSelected(selected: readonly ReceivedPush[]): Promise<void> {
    const answer = await this.whileOpen(showActionSheet)(ANSWERS);
    if (!answer) return;
    const question = t('确定要进行批量{verb}操作吗？', { verb: t(answer.verb) });
    const warning = await paymentWarning(...selected.map(({ id }) => id));
    if (!(await this.whileOpen(showConfirm)(warning + question))) return;
    await requireUnprotected(this);
    const run = new BatchRun<ReceivedPush, Answer>({
      items: selected.map((push) => ({ ...push, ym: namesIn(push.ymlb)[0] })),
      send: perItem(answer.send),
      idempotentCall: receivePushes,
      signal: this.closeSignal,
      onFinished: () => myDomainsChanged.publish(),
    });
    await withLoading(t('处理中...'), run.send());
    if (!run.isUnsent) await this.whileOpen(tellOf)(run);
  }
}

/**
 * Shows how many pushes were processed. If the account has no registrant template, the dialog offers to add one,
 * because no push can be accepted without it.
 */
async function tellOf({ outcomes, succeeded, unknown }: BatchRun<ReceivedPush, Answer>): Promise<void> {
  const bad = outcomes.length - succeeded.length - unknown.length;
  const lines = [
    t('处理完毕，处理成功{good}条，失败{bad}条。', {
      good: inTone('error', succeeded.length),
      bad: inTone('error', bad),
    }),
    unknown.length > 0 &&
      t('{count}{unit}的结果未知，请先查看是否已成功', { count: unknown.length, unit: t('条') }),
  ];
  const text = lines.filter(Boolean).join('<br>');
  if (!outcomes.some(({ result }) => result?.code === ASKS_FOR_TEMPLATE)) return showAlert(text);
  const needed = t('PUSH操作失败，请先添加一个域名模板！');
  if (await showConfirm(`${text}<br>${needed}`, { ok: t('立即添加') })) await open(registrantTemplateAdd);
}

export function ReceivedPushes({ logic }: { readonly logic: DomainPushReceivedLogic }) {
  const { pushes } = logic;
  return (
    <>
      <ListHeader of={pushes}>
        <ListFilter of={pushes} field="zt" allText={t('状态')} choices={PUSH_STATES} />
      </ListHeader>
      <List
        of={pushes}
        row={(push) => <ReceivedPushCard push={push} logic={logic} />}
        batch={{
          text: t('批量操作'),
          onTap: (selected) => logic.answerSelected(selected),
          emptyText: t('请至少选择一条数据'),
        }}
      />
    </>
  );
}

export default page(DomainPushReceivedLogic, ReceivedPushes);

interface ReceivedPushCardProps {
  readonly push: ReceivedPush;
  readonly logic: DomainPushReceivedLogic;
}

function ReceivedPushCard({ push, logic }: ReceivedPushCardProps) {
  const { id, zt, zt_txt, ymlb, ymsl, uid, qian, sj, zffs_txt, pbz } = push;
  const isOpen = zt === 0;
  return (
    <RecordCard
      of={logic.pushes}
      row={push}
      domain={namesIn(ymlb)[0]}
      tag={ymsl > 1 && String(ymsl)}
      state={{ text: tServer(zt_txt), tone: PUSH_TONES[zt] ?? 'content' }}
      facts={[
        { name: t('数量'), value: <Link onTap={() => logic.packs.show(id)}>{ymsl}</Link> },
        { name: t('来自ID'), value: uid },
        { name: t('索要金额'), value: <Amount value={qian} size={13} /> },
        { name: t('支付方式'), value: tServer(zffs_txt) },
        { name: t('发起时间'), value: sj, wide: true },
        { name: t('备注'), value: pbz, wide: true },
      ]}
      actions={[
        { text: t('设置备注'), picture: iconEdit, onTap: () => logic.remark(push) },
        isOpen && { text: t('拒绝'), onTap: () => logic.refuse(push) },
        isOpen && { text: t('接受'), onTap: () => logic.accept(push), primary: true },
      ]}
    />
  );
}
