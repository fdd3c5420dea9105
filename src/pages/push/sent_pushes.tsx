import {
  cancelPush,
  changePushAmount,
  getSentPushes,
  isStruckOut,
  payoutText,
  type SentPush,
} from '#/api/push/push';
import { t, tServer } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  Amount,
  answerText,
  askAmount,
  Button,
  Icon,
  Link,
  List,
  ListFilter,
  ListHeader,
  RecordCard,
  showAlert,
  showConfirm,
  Tag,
  type Tone,
} from '#/ui';
import { iconCaution } from '#/ui/pictures';
import { alipaySignUpList } from '../account/routes';
import { domainsAnd, namesIn, Packs, PUSH_STATES, PUSH_TONES } from './pack';
import { domainPush } from './routes';

export class DomainPushSentLogic extends PageLogic<{ readonly sou?: string } | void> {
  readonly packs = new Packs(this);
  readonly pushes = new PagedList({
    load: getSentPushes,
    key: ({ id }) => String(id),
    query: { sou: this.args?.sou ?? '', zt: '' },
    reloadOn: [myDomainsChanged],
  });

  @action async cancel({ id }: SentPush): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确定取消该PUSH吗？')))) return;
    // Reloads also after an error: the other account may have accepted the push in the meantime.
    await this.whileOpen(cancelPush)(id).finally(() => domainsAnd(this.pushes).refresh());
  }

  @action async changeAmount({ id }: SentPush): Promise<void> {
    const amount = await this.whileOpen(askAmount)({
      title: t('修改索要金额'),
      about: t(
        "温馨提醒:该笔PUSH交易款项使用余额收款，<font color='#C50C00'>自买家接受之时起可能限制提现0-30天！</font><br>[具体限制提现天数根据风控规则自动评估][期间款项可以用于账户消费使用]",
      ),
      placeholder: t('请输入金额'),
      validate: (text) => (text ? undefined : t('请输入索要金额')),
    });
    if (amount === undefined) return;
    const answer = await reloadIfUnknown(this.whileOpen(changePushAmount)(amount, id), () =>
      this.pushes.refresh(),
    );
    void this.pushes.refresh();
    if (answer.code < 1) return showAlert(answerText(answer));
    await showAlert(answerText(answer, t('修改成功！')), { title: t('温馨提示') });
  }
}

export function SentPushes({ logic }: { readonly logic: DomainPushSentLogic }) {
  const { pushes } = logic;
  return (
    <>
      <ListHeader of={pushes}>
        <ListFilter of={pushes} field="zt" allText={t('状态')} choices={PUSH_STATES} />
      </ListHeader>
      <List of={pushes} row={(push) => <SentPushCard push={push} logic={logic} />} />
    </>
  );
}

export default page(DomainPushSentLogic, SentPushes);

/**
 * The server checks each push. While the check is running (`ifpd` 1) and after it has failed (2), the row shows this
 * text instead of the state of the push.
 */
const CHECKS: Readonly<Record<number, { readonly text: string; readonly tone: Tone }>> = {
  1: { text: '检测中', tone: 'content' },
  2: { text: '检测失败', tone: 'error' },
};

interface SentPushCardProps {
  readonly push: SentPush;
  readonly logic: DomainPushSentLogic;
}

function SentPushCard({ push, logic }: SentPushCardProps) {
  const { id, zt, zt_txt, ifpd, ymlb, ymsl, puid, qian, sj, sm } = push;
  const { text, tone } = CHECKS[ifpd] ?? { text: zt_txt, tone: PUSH_TONES[zt] ?? 'content' };
  return (
    <RecordCard
      domain={namesIn(ymlb)[0]}
      tag={ymsl > 1 && String(ymsl)}
      state={{ text: tServer(text), tone }}
      facts={[
        { name: t('数量'), value: <Link onTap={() => logic.packs.show(id)}>{ymsl}</Link> },
        { name: t('发往ID'), value: puid },
        { name: t('索要金额'), value: <Amount value={qian} size={13} /> },
        { name: t('收款方式'), value: <TakeWay push={push} />, wide: true },
        { name: t('发起时间'), value: sj, wide: true },
        { name: t('备注'), value: sm, wide: true },
      ]}
      actions={[
        zt === 0 && { text: t('取消'), onTap: () => logic.cancel(push) },
        zt === 0 && { text: t('改金额'), onTap: () => logic.changeAmount(push), primary: true },
        zt === 4 && {
          text: t('重新PUSH'),
          onTap: () => open(domainPush, { ym: '', id: String(id) }),
          primary: true,
        },
      ]}
    />
  );
}

/** How the user gets the money. */
function TakeWay({ push }: { readonly push: SentPush }) {
  const text = tServer(push.zffs_txt);
  if (push.zffs === '1')
    return (
      <Link underlined onTap={() => open(alipaySignUpList)}>
        {text}
      </Link>
    );
  if (push.zffs !== '2' || !isStruckOut(push)) return <>{text}</>;
  return (
    <>
      <Tag gone>{text}</Tag>{' '}
      <Button variant="bare" label={t('提示')} onTap={() => showAlert(payoutText(push))}>
        <Icon of={iconCaution} size={15} color="var(--warning)" />
      </Button>
    </>
  );
}
