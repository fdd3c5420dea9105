import { type RefundableRecharge, type UnprovenRecharge } from '#/api/funds/history';
import { t, tServer } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { open } from '#/navigation';
import { List, RecordCard, Row, SafeHtml, showAlert, Tag, type TagTone, Text, Tip } from '#/ui';
import { showNotes } from '#/views/notes';
import { SignedAmount } from './account_movements';
import type { FundsHistoryLogic } from './funds_history_page';
import { rechargeVerify } from './routes';

interface LogicProps {
  readonly logic: FundsHistoryLogic;
}

/** Recharges that can be refunded to the original payment method. */
export const RechargeRefunds = ({ logic }: LogicProps) => (
  <>
    <Tip persistent>
      {t('充值退回只支持30天内的申请原路退回！财务会在您申请原路退回后的工作日24小时内处理，请您放心！')}
    </Tip>
    <List of={logic.lists.refund} row={(recharge) => <RefundCard logic={logic} of={recharge} />} />
  </>
);

const REFUND_TONES: Readonly<Record<number, TagTone>> = { 2: 'error', 3: 'warning', 4: 'link' };

interface RefundProps extends LogicProps {
  readonly of: RefundableRecharge;
}

function RefundCard({ logic, of: recharge }: RefundProps) {
  const { sm, did, qian, sj, tui_zt: state, tui_zttxt, tui_sm, yz_zt } = recharge;
  const showReason = () => showAlert(tServer(tui_sm), { title: t('失败原因') });
  const action = () => {
    if (state === 3) return { text: t('取消退回'), onTap: () => logic.cancelRefund(recharge) };
    const text = state === 2 ? t('重新申请') : t('申请退回');
    return { text, onTap: () => logic.applyRefund(recharge) };
  };
  const isOver = [1, 4].includes(state) || (state === 3 && [2, 9].includes(yz_zt));
  return (
    <RecordCard
      title={titled(
        sm,
        tui_zttxt && (
          <Tag tone={REFUND_TONES[state]} onTap={state === 2 ? showReason : undefined}>
            {tServer(tui_zttxt)}
          </Tag>
        ),
      )}
      state={<SignedAmount of={qian} />}
      facts={[
        { name: t('订单号'), value: did, wide: true },
        { name: t('充值时间'), value: sj, wide: true },
      ]}
      actions={[!isOver && action()]}
    />
  );
}

const titled = (title: string, tag: preact.ComponentChildren) => (
  <>
    <Text size={15} bold ellipsis>
      {tServer(title)}
    </Text>
    {tag}
  </>
);

/** Recharges that stay frozen until the user has verified that they made them. */
export const RechargeProofs = ({ logic }: LogicProps) => (
  <>
    <Tip persistent onLink={showRules}>
      {`${t('为保证您充值资金的安全，以下列表中是需要您通过验证确认为本人充值的充值记录！')}<a>${t('了解更多规则')}</a>`}
    </Tip>
    <List of={logic.lists.verify} row={(recharge) => <ProofCard logic={logic} of={recharge} />} />
  </>
);

function showRules(): Promise<void> {
  const last = t('4、如果您在规定期限内未进行验证，充值资金将在3天后自动原路退回');
  const rules = [
    t('1、为保证您充值资金的安全，以下列表中是需要您通过验证确认为本人充值的充值记录！'),
    t('2、请按提示进行验证操作，扫码验证通过后，充值资金自动解冻。'),
    t('3、验证通过后，您验证的支付平台账号在之后充值无需再次验证（特殊情形除外）。'),
    `${last}${currentBrand() === 'korvan' ? t('，您也可以自行操作原路退回') : ''}。`,
  ];
  return showNotes({ bt: t('充值验证说明'), sm: rules.join('\n\n') });
}

const PROOF_TONES: Readonly<Record<number, TagTone>> = {
  0: 'content',
  1: 'success',
  2: 'error',
  3: 'content',
  4: 'content',
};

interface ProofProps extends LogicProps {
  readonly of: UnprovenRecharge;
}

function ProofCard({ logic, of: recharge }: ProofProps) {
  const { sm, did, qian, sj, tui_zt, tui_zttxt, yz_zt, yz_zttxt } = recharge;
  const waits = yz_zt === 9;
  const isFree = waits && tui_zt === 0;
  const days = recharge.yz_sysj;
  return (
    <RecordCard
      title={titled(sm, yz_zttxt && <Tag tone={PROOF_TONES[yz_zt] ?? 'link'}>{tServer(yz_zttxt)}</Tag>)}
      state={<SignedAmount of={qian} />}
      facts={[
        { name: t('订单号'), value: did, wide: true },
        { name: t('充值时间'), value: sj, wide: true },
        {
          name: t('验证期限'),
          value:
            days > 0 ? (
              t('剩余{days}天', { days })
            ) : (
              <Text size={13} tone="error-text">
                {t('即将到期')}
              </Text>
            ),
          wide: true,
        },
      ]}
      actions={[
        isFree &&
          currentBrand() === 'korvan' && {
            text: t('申请退回'),
            onTap: () => logic.applyRefundUnproven(recharge),
          },
        isFree && { text: t('扫码验证'), primary: true, onTap: () => open(rechargeVerify, recharge) },
      ]}
    >
      {waits && !isFree && (
        <Row justify="end">
          <SafeHtml
            text={tServer(tui_zttxt)}
            size={12}
            onLink={(_, attributes) => attributes['lay-event'] === 'chakan' && showWays(recharge)}
          />
        </Row>
      )}
    </RecordCard>
  );
}

/** Shows the payment methods of the recharges, and the number of recharges. */
const showWays = ({ lb2, pttxt, sl }: UnprovenRecharge): Promise<void> =>
  showAlert(tServer(lb2.join('\n')), {
    title: `${t('查看充值方式：')}${tServer(pttxt)}${t(' (共{count}笔充值)', { count: sl })}`,
  });
