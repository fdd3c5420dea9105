import { buyListing, getListingsForOffers, inFifties, type ListingForOffer } from '#/api/market/buying';
import { makeOffers } from '#/api/offers';
import { checkNotProtected } from '#/api/security/protection';
import { toDisplayDomain } from '#/base/domain_names';
import { eachOnce } from '#/base/each_once';
import { ungrouped } from '#/base/money';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { confirmPurchases } from '#/services/buying';
import { whenDone, action, PagedList } from '#/state';
import {
  Amount,
  ask,
  askAmount,
  askText,
  Divider,
  Link,
  List,
  ListHead,
  needChosen,
  Page,
  RecordCard,
  Row,
  toast,
} from '#/ui';
import { LeftOut } from '#/views/left_out';
import type { PurchaseParams } from '../market/params';
import { shopHome } from '../shops/routes';
import { batchOfferResult } from './routes';

const LONGEST_REMARK = 200;

/** Offers are whole yuan. */
const isOffer = (text: string): boolean => /^\d*[1-9]\d*(?:\.0*)?$/.test(ungrouped(text));

export class BatchOfferLogic extends PageLogic<PurchaseParams | undefined> {
  /** The listings that the lines name. Their offers and remarks are the user's: nothing loads them again. */
  readonly listings = new PagedList({
    load: async (_, __: void, manner) => {
      const wanted = this.args?.list ?? [];
      const rows = eachOnce(await inFifties(wanted, getListingsForOffers.with(manner)), ({ id }) => id);
      return { rows, total: rows.length, extra: wanted.length - rows.length };
    },
    key: ({ id }) => id,
    ticked: () => true,
  });

  override opened(): void {
    whenDone([this, makeOffers, buyListing], (listings) => {
      this.listings.change((rows) => rows.filter(({ id }) => !listings.has(id)));
    });
  }

  @action async offer({ id, qianlb }: ListingForOffer): Promise<void> {
    const offer = await this.own(askOffer)(t('我的报价'), qianlb);
    if (offer) this.listings.patch(id, { qianlb: offer });
  }

  @action async offerForChosen(): Promise<void> {
    const chosen = needChosen(this.listings);
    const qianlb = await this.own(askOffer)(t('批量设置报价'));
    if (qianlb) for (const { id } of chosen) this.listings.patch(id, { qianlb });
  }

  @action async remark({ id, ym, bz }: ListingForOffer): Promise<void> {
    const text = await this.own(askText)({
      title: t('设置"{name}"备注', { name: toDisplayDomain(ym) }),
      hint: t('请输入域名备注'),
      value: bz,
      max: LONGEST_REMARK,
    });
    if (text !== undefined) this.listings.patch(id, { bz: text });
  }

  @action async remove({ id }: ListingForOffer): Promise<void> {
    if (await this.own(ask)(t('确定删除此条记录吗？'))) this.listings.drop(id);
  }

  @action async submit(chosen: readonly ListingForOffer[]): Promise<void> {
    const without = chosen.find(({ qianlb }) => !isOffer(qianlb));
    if (without) return toast(t('请输入您{name}的报价金额', { name: toDisplayDomain(without.ym) }));
    if (!(await confirmPurchases())) return;
    await this.own(checkNotProtected.with({ loading: '' }))();
    await this.own(open)(batchOfferResult, {
      list: chosen.map(({ id, ym: domain, qianlb: price, bz: remark }) => ({ id, domain, price, remark })),
    });
  }
}

const askOffer = (title: string, value?: string): Promise<string | undefined> =>
  askAmount({
    title,
    hint: t('请输入您的报价'),
    value,
    ok: t('保存'),
    check: (text) => (text ? undefined : t('请输入您的报价金额')),
  });

/** What the user offers for each listing, before it goes to the sellers. */
export default page(BatchOfferLogic, function BatchOfferPage({ logic }) {
  const { listings } = logic;
  return (
    <Page title={t('批量购买域名')} action={{ text: t('批量报价'), onTap: () => logic.offerForChosen() }}>
      <LeftOut count={listings.extra} />
      <ListHead of={listings}>{t('操作')}</ListHead>
      <List
        cards
        still
        of={listings}
        row={(listing) => <OfferCard logic={logic} listing={listing} />}
        batch={{ text: t('提交'), onTap: (chosen) => logic.submit(chosen) }}
      />
    </Page>
  );
});

interface OfferCardProps {
  readonly logic: BatchOfferLogic;
  readonly listing: ListingForOffer;
}

function OfferCard({ logic, listing }: OfferCardProps) {
  const { ym, jg, qianlb, dqsj, mjid, bz, last_qian } = listing;
  const amount = (value: string) => <Amount value={value} size={13} />;
  return (
    <RecordCard
      of={logic.listings}
      row={listing}
      domain={ym}
      state={
        <Row gap={8}>
          <Link onTap={() => logic.offer(listing)}>{t('修改')}</Link>
          <Divider />
          <Link onTap={() => logic.remove(listing)}>{t('删除')}</Link>
        </Row>
      }
      facts={[
        { name: t('原售价'), value: amount(jg) },
        { name: t('我的报价'), value: qianlb ? amount(qianlb) : t('未设置') },
        { name: t('过期时间'), value: dqsj },
        {
          name: t('卖家ID'),
          value: mjid.includes('*') ? (
            mjid
          ) : (
            <Link underlined onTap={() => open(shopHome, { dpid: mjid })}>
              {mjid}
            </Link>
          ),
        },
        { name: t('备注'), value: <Link onTap={() => logic.remark(listing)}>{bz || t('无')}</Link> },
        { name: t('上次报价'), value: lastOffer(last_qian) ?? amount(last_qian) },
      ]}
    />
  );
}

const lastOffer = (text: string): string | undefined => (text ? (text === '0' ? '--' : undefined) : t('无'));
