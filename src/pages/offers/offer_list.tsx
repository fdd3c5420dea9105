import type { ComponentChildren } from 'preact';
import { canBeAnswered, getMadeOffers, getReceivedOffers, type Offer, timeToAnswer } from '#/api/offers';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tChoice, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { currentBrand } from '#/base/settings';
import { offersChanged } from '#/base/topics';
import { open } from '#/navigation';
import { PagedList } from '#/state';
import {
  Amount,
  escapeHtml,
  Highlight,
  inTone,
  List,
  ListDateRange,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
  Row,
  Text,
  Tip,
} from '#/ui';
import { listingDetail } from '../market/routes';

const TONES: Readonly<Record<number, 'link' | 'success' | 'warning'>> = {
  0: 'link',
  3: 'link',
  4: 'success',
  5: 'warning',
};
export const offerTone = ({ jyzt }: Pick<Offer, 'jyzt'>) => TONES[jyzt] ?? 'content';

export type { Offer };

/** The differences between the offers that a seller has received and the offers that a buyer has made. */
const SIDES = {
  received: {
    load: getReceivedOffers,
    selectable: canBeAnswered,
    hint: '收到的砍价域名',
    warning: '当您收到砍价请求后，请务必在48小时内完成处理。若超时未处理，系统将自动拒绝该砍价。',
    offered: '买家报价',
    amounts: ({ wtqian, wtqian2 }: Offer) => [wtqian, wtqian2] as const,
  },
  sent: {
    load: getMadeOffers,
    selectable: () => true,
    hint: '提交的砍价域名',
    warning: '提交后，系统将把您提交的报价金额通知给卖家，如卖家超48小时未处理，系统将默认拒绝。',
    offered: '我的报价',
    amounts: ({ qian, qian2 }: Offer) => [qian, qian2] as const,
  },
};
export type Side = keyof typeof SIDES;

/** The rows have the offer's id as their key, not the domain: several buyers can make offers for the same domain. */
export const offerList = (side: Side) =>
  new PagedList({
    load: SIDES[side].load,
    key: ({ id }) => id,
    canSelect: SIDES[side].selectable,
    query: { jyzt: '', from: '', to: '', sou: '' },
    reloadOn: [offersChanged],
  });

/**
 * Returns a text with the amount of the offer. Several buyers can make offers for the same domain, and the amount tells
 * the offers apart.
 */
export const offeredBy = (side: Side, offer: Offer): string => {
  const { offered, amounts } = SIDES[side];
  return `${t(offered)}：¥${amountText(amounts(offer)[0])}`;
};

/** Returns the domain and the amount of the offer as HTML, for a confirmation dialog. */
export const named = (side: Side, offer: Offer): string =>
  `${escapeHtml(toDisplayDomain(offer.ym))}，${inTone('error', escapeHtml(offeredBy(side, offer)))}`;

interface OfferListPageProps {
  readonly side: Side;
  readonly of: ReturnType<typeof offerList>;
  /** An element at the right end of the title bar. */
  readonly end?: ComponentChildren;
  readonly onRules: () => unknown;
  readonly onBatch: (selected: readonly Offer[]) => unknown;
  readonly row: (offer: Offer) => ComponentChildren;
}

export function OfferListPage({ side, of: offers, end, onRules, onBatch, row }: OfferListPageProps) {
  const { hint, warning } = SIDES[side];
  const states = offers.extra?.jyzt.map(tChoice);
  return (
    <Page
      title={
        <ListSearch
          of={offers}
          field="sou"
          placeholder={`${t(hint)} ${t('如：')}${currentBrand().toLowerCase()}`}
          question={{ keepsLines: true }}
        />
      }
      end={end}
    >
      <Tip persistent onLink={onRules}>{`${t(warning)}<a href="more">${t('了解更多规则')}</a>`}</Tip>
      <ListHeader of={offers}>
        <ListDateRange of={offers} fields={['from', 'to']} />
        <ListFilter
          of={offers}
          field="jyzt"
          allText={t('所有状态')}
          choices={states}
          canReselect={side === 'sent'}
        />
      </ListHeader>
      <List of={offers} row={row} batch={{ text: t('批量操作'), onTap: onBatch }} />
    </Page>
  );
}

interface OfferCardProps extends Pick<Parameters<typeof RecordCard<Offer>>[0], 'actions' | 'children'> {
  readonly side: Side;
  readonly of: Pick<PagedList<Offer, unknown>, 'selection'>;
  readonly offer: Offer;
  /** Content that the card shows after the state of the offer. */
  readonly more?: ComponentChildren;
}

/** Shows all details of an offer. A tap opens the listing. */
export function OfferCard({ side, of, offer, more, ...card }: OfferCardProps) {
  const { ym, ymid, jyzt, jyzt_txt, tjsj, gxsj } = offer;
  return (
    <RecordCard
      {...card}
      of={of}
      row={offer}
      domain={ym}
      state={
        <Row gap={4}>
          <Text tone={offerTone(offer)}>{tServer(jyzt_txt)}</Text>
          {more}
        </Row>
      }
      facts={[
        ...amountFacts(side, offer),
        { name: t('提交时间'), value: tjsj, wide: true },
        { name: t('剩余确认时间'), value: <RestTime of={timeToAnswer(offer)} />, wide: true },
        jyzt === 2 && { name: t('取消时间'), value: gxsj, wide: true },
      ]}
      onTap={() => open(listingDetail, { data: ymid })}
    />
  );
}

/** A shorter card, for the pages that process several offers together. */
export const ChosenOfferCard = ({ side, of, offer, ...card }: Omit<OfferCardProps, 'more'>) => (
  <RecordCard
    {...card}
    of={of}
    row={offer}
    domain={offer.ym}
    facts={[
      ...amountFacts(side, offer),
      { name: t('结果'), value: tServer(offer.jyzt_txt) || '--', wide: true },
    ]}
  />
);

function amountFacts(side: Side, offer: Offer) {
  const { offered, amounts } = SIDES[side];
  const [amount, price] = amounts(offer);
  return [
    { name: t(offered), value: <Amount value={amount} size={13} tone="error" /> },
    { name: t('原售价'), value: <Amount value={price} size={13} tone="title" /> },
  ];
}

/** Shows a duration from the server, such as "1天2小时", and highlights its numbers. */
const RestTime = ({ of: time }: { readonly of: string }) => (
  <Highlight
    text={tServer(time)}
    marks={[...time.matchAll(/(\d+)\s*(?:天|小时|分钟|分|秒)/g)].map(([, number]) => ({
      text: number!,
      tone: 'primary',
    }))}
    size={12}
  />
);
