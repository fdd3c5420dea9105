import type { ListingToBuy } from '#/api/market/buying';
import { t } from '#/base/i18n';
import { amountText, isPriceKnown } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { open, page } from '#/navigation';
import {
  Amount,
  Button,
  Column,
  ConsentCheckbox,
  DomainName,
  ExpandableText,
  FormRow,
  HelpButton,
  Icon,
  Link,
  List,
  ListHeader,
  Page,
  RecordCard,
  ResourceView,
  Row,
  showAlert,
  showSheet,
  Text,
  toast,
} from '#/ui';
import { icListCollapse, icListExpand, iconArrowUp, iconDelete, iconQuestion } from '#/ui/pictures';
import { NoPriceYet } from '#/views/no_price_yet';
import { PaymentMethodLabel, PaymentMethods } from '#/views/payment_methods';
import { SkippedDomainsNotice } from '#/views/skipped_domains_notice';
import { unpricedNote } from '#/views/unpriced_note';
import { shopHome } from '../shops/routes';
import { BuyConfirmLogic } from './buy_confirm_logic';
import { buyPrecautions } from './routes';

interface LogicProps {
  readonly logic: BuyConfirmLogic;
}

/** Shows the listings and the price before the purchase, and lets the user choose a payment method. */
export default page(BuyConfirmLogic, function BuyConfirmPage({ logic }) {
  const { order, listings, priced, expanded } = logic;
  const unpriced = unpricedNote(listings.rows.filter((row) => !priced.includes(row)).map(({ ym }) => ym));
  return (
    <Page
      title={t('确认购买')}
      action={{ text: t('购买注意事项'), picture: iconQuestion, onTap: () => open(buyPrecautions) }}
      bottom={<Paying logic={logic} />}
    >
      <ResourceView of={order} noPull>
        {({ leftOut }) => (
          <>
            <SkippedDomainsNotice of={leftOut} />
            {unpriced && <ExpandableText>{unpriced}</ExpandableText>}
            <ListHeader of={listings}>
              <Button variant="bare" onTap={() => (logic.expanded = !expanded)}>
                <Row gap={4}>
                  <Icon of={expanded ? icListExpand : icListCollapse} size={14} />
                  {expanded ? t('收起') : t('展开')}
                </Row>
              </Button>
            </ListHeader>
            <List of={listings} row={(listing) => <ListingToBuyRow logic={logic} listing={listing} />} />
          </>
        )}
      </ResourceView>
    </Page>
  );
});

function ListingToBuyRow({ logic, listing }: LogicProps & { readonly listing: ListingToBuy }) {
  const { ym, qian, uid, dpurl, dqsj } = listing;
  const { expanded } = logic;
  const waits = isPriceKnown(qian) && (
    <Row gap={4}>
      <Text size={12} tone="warning">
        {t('等待购买')}
      </Text>
      {currentBrand() === 'sorvi' && listing.gnzcstx && (
        <HelpButton label={t('购买说明')} onTap={tellOfRegistrar} />
      )}
    </Row>
  );
  return (
    <RecordCard
      title={
        <>
          <DomainName name={ym} capitalL selectable />
          {!expanded && (waits || <NoPriceYet />)}
        </>
      }
      state={<Amount value={qian} />}
      facts={
        expanded
          ? [
              {
                name: t('卖家ID'),
                value: <Link onTap={() => open(shopHome, { dpid: uid, dpurl })}>{uid}</Link>,
                wide: true,
              },
              { name: t('过期时间'), value: dqsj, wide: true },
            ]
          : []
      }
    >
      {expanded && (
        <Column>
          <Row justify="space-between">
            {waits || <NoPriceYet />}
            <Button variant="bare" onTap={() => logic.remove(listing)}>
              <Row gap={4}>
                <Icon of={iconDelete} size={16} />
                {t('删除')}
              </Row>
            </Button>
          </Row>
        </Column>
      )}
    </RecordCard>
  );
}

const tellOfRegistrar = () =>
  showAlert(
    t('购买需确认：域名是中国大陆注册商，购买后如需解析，须另提交续费操作，转入本站国际注册商。确认购买？'),
    { title: t('购买说明'), align: 'start', ok: t('好的，我已知晓') },
  );

// --- Payment ---

const Paying = ({ logic }: LogicProps) => (
  <Column grow gap={8}>
    <FormRow onTap={() => chooseWay(logic)}>
      <PaymentMethodLabel of={logic.way}>
        {logic.way === 'balance' && <Available logic={logic} />}
      </PaymentMethodLabel>
    </FormRow>
    <ConsentCheckbox of={logic.consent} and={t('与')} />
    <Row gap={10}>
      <Column grow>
        <Text size={12} tone="subtitle">
          {t('应付金额')}:
        </Text>
        <Row gap={8} align="baseline">
          <Amount value={logic.total} size={20} />
          <Button variant="link" disabled={!logic.order.value} onTap={() => showAmountDetail(logic)}>
            {t('明细')} <Icon of={iconArrowUp} size={12} />
          </Button>
        </Row>
      </Column>
      <Button disabled={!logic.order.value} onTap={() => logic.buy()}>
        {t('立即购买')}
      </Button>
    </Row>
  </Column>
);

const Available = ({ logic: { order } }: LogicProps) => (
  <>
    {t('当前可用余额')}：¥{amountText(order.value?.balance)}
  </>
);

const chooseWay = (logic: BuyConfirmLogic) =>
  showSheet(
    t('选择支付方式'),
    (close) => (
      <Column padding={[4, 16]}>
        <PaymentMethods
          of={logic.order.value?.ways ?? ['balance']}
          value={logic.way}
          onChoose={(way) => {
            logic.way = way;
            close();
          }}
          note={(way) => way === 'balance' && <Available logic={logic} />}
        />
      </Column>
    ),
    { height: 'content' },
  );

function showAmountDetail({ priced, total, missing, order }: BuyConfirmLogic): unknown {
  if (total === undefined) return toast(t('暂未获取到价格，请稍后再试！'));
  return showSheet(
    t('金额明细'),
    () => (
      <Column padding={[4, 16]}>
        <FormRow label={t('购买数量')}>
          {priced.length}
          {t('个域名')}
        </FormRow>
        <FormRow label={t('总计金额')}>
          <Amount value={total} tone="title" />
        </FormRow>
        <FormRow label={t('当前可用余额')}>
          <Amount value={order.value!.balance} tone="title" />
        </FormRow>
        <FormRow label={t('应付金额')}>
          <Amount value={missing} size={20} />
        </FormRow>
      </Column>
    ),
    { height: 'content' },
  );
}
