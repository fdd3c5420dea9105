/*
 * Loads the listings for the domains the user has chosen and lets the user set an offer and a
 * remark for each before they are submitted together. Offers and remarks live only in the rows of
 * `listings`, where the dialogs patch them, until `submit` hands them to the result page. The
 * rules in `rules` are checked on submit and also mark wrong amounts on the cards. Listings that
 * were bought or got an offer leave the list through the handler in `onOpen`.
 */
import { buyListing, getListingsForOffers, inFifties, type ListingForOffer } from '#/api/market/buying';
import { makeOffers } from '#/api/offers';
import { missingFrom, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { removeGrouping } from '#/base/money';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { open, page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, onSuccess, PagedList, RowValidator } from '#/state';
import {
  Amount,
  askAmount,
  Divider,
  Link,
  List,
  ListHeader,
  Page,
  RecordCard,
  requireSelection,
  Row,
  showConfirm,
  toast,
} from '#/ui';
import { askRemark } from '#/views/ask_remark';
import { SkippedDomainsNotice } from '#/views/skipped_domains_notice';
import type { PurchaseParams } from '../market/params';
import { shopHome } from '../shops/routes';
import { confirmPurchases } from './buying';
import { batchOfferResult } from './routes';

const LONGEST_REMARK = 200;

/** Whether the text is a valid offer: whole yuan, and more than 0. */
const isOffer = (text: string): boolean => /^\d*[1-9]\d*(?:\.0*)?$/.test(removeGrouping(text));

export class BatchOfferLogic extends PageLogic<PurchaseParams> {
  /**
   * The listings for the entered domains. They are loaded only once: a reload would overwrite the user's offers and
   * remarks.
   */
  readonly listings = new PagedList({
    // Ignores the page and the query, because all wanted domains are loaded at once.
    load: async (_, __: void, options) => {
      const wanted = this.args.list;
      const rows = uniqueByDomain(
        await inFifties(wanted, getListingsForOffers.with(options)),
        ({ id }) => id,
      );
      // The total equals the number of rows, so there is no further page to load. `extra` holds
      // the wanted domains for which no listing came back; the header of the list shows them.
      return { rows, total: rows.length, extra: missingFrom(rows, wanted) };
    },
    key: ({ id }) => id,
    // The user has chosen these domains already, so each listing starts selected.
    preselect: () => true,
  });
  /**
   * The rule gives false for a valid offer and a text otherwise. By `isOffer`, "100" and "100.00"
   * are valid, while "0", "10.5" and an empty text are not.
   */
  readonly rules = new RowValidator(this.listings, {
    offer: ({ ym, qianlb }) =>
      !isOffer(qianlb) && t('请输入您{name}的报价金额', { name: toDisplayDomain(ym) }),
  });

  override onOpen(): void {
    // The list stays open below the result page, so listings that are done must be removed here.
    // Those that failed remain and can be submitted again with their offers and remarks.
    onSuccess([this, makeOffers, buyListing], ({ targets }) => {
      this.listings.change((rows) => rows.filter(({ id }) => !targets.has(id)));
    });
  }

  @action async offer({ id, qianlb }: ListingForOffer): Promise<void> {
    const offer = await this.whileOpen(askOffer)(t('我的报价'), qianlb);
    // A closed dialog gives no offer, and the row then keeps the one it had.
    if (offer) this.listings.patch(id, { qianlb: offer });
  }

  @action async offerForSelected(): Promise<void> {
    // The selection is read before the dialog opens, so the amount goes to the rows that were
    // selected at that moment.
    const selected = requireSelection(this.listings);
    const qianlb = await this.whileOpen(askOffer)(t('批量设置报价'));
    // The one amount replaces offers that were set for single rows before.
    if (qianlb) for (const { id } of selected) this.listings.patch(id, { qianlb });
  }

  @action async remark({ id, ym, bz }: ListingForOffer): Promise<void> {
    const question = { value: bz, maxLength: LONGEST_REMARK };
    const text = await this.whileOpen(askRemark)(toDisplayDomain(ym), question);
    // Compared with undefined and not just tested for being empty: the user can clear a remark,
    // and this empty text must be saved. Only a closed dialog leaves the remark as it was.
    if (text !== undefined) this.listings.patch(id, { bz: text });
  }

  @action async remove({ id }: ListingForOffer): Promise<void> {
    // Removes the row from this list only; no request is sent.
    if (await this.whileOpen(showConfirm)(t('确定删除此条记录吗？'))) this.listings.remove(id);
  }

  /**
   * The steps go from cheap to final: the amounts are checked first, so the user isn't asked to
   * confirm offers that can't be sent. The result page opens only after the confirmation and
   * `requireUnprotected` have both passed.
   */
  @action async submit(selected: readonly ListingForOffer[]): Promise<void> {
    const wrong = this.rules.validate(selected);
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(confirmPurchases)())) return;
    await requireUnprotected(this);
    // The server's field names are changed to the ones the result page expects. A row with `ym`
    // "a.com" and `qianlb` "100" becomes `domain` "a.com" and `price` "100", still as text.
    await this.open(batchOfferResult, {
      list: selected.map(({ id, ym: domain, qianlb: price, bz: remark }) => ({ id, domain, price, remark })),
    });
  }
}

const askOffer = (title: string, value?: string): Promise<string | undefined> =>
  askAmount({
    title,
    placeholder: t('请输入您的报价'),
    value,
    ok: t('保存'),
    // Refuses only an empty input. Whether the amount is whole and more than 0 is checked by
    // `rules` when the user submits.
    validate: (text) => (text ? undefined : t('请输入您的报价金额')),
  });

/** Lets the user set the amount of each offer before the offers are sent. */
export default page(BatchOfferLogic, function BatchOfferPage({ logic }) {
  const { listings } = logic;
  return (
    <Page title={t('批量购买域名')} action={{ text: t('批量报价'), onTap: () => logic.offerForSelected() }}>
      <ListHeader of={listings}>{t('操作')}</ListHeader>
      <List
        noPull
        of={listings}
        header={<SkippedDomainsNotice of={listings.extra} />}
        row={(listing) => <OfferCard logic={logic} listing={listing} />}
        batch={{ text: t('提交'), onTap: (selected) => logic.submit(selected) }}
      />
    </Page>
  );
});

interface OfferCardProps {
  readonly logic: BatchOfferLogic;
  readonly listing: ListingForOffer;
}

/**
 * A seller ID that contains an asterisk is shown as plain text, while another ID links to the
 * seller's shop. An offer that isn't set yet has a text in place of an amount.
 */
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
        {
          name: t('我的报价'),
          value: qianlb ? amount(qianlb) : t('未设置'),
          error: logic.rules.isWrong('offer', listing),
        },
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

/**
 * Returns a text for the cases without an amount: an empty value gives "无" and "0" gives "--". For
 * a value such as "300" it returns undefined, and the card then shows the amount itself.
 */
const lastOffer = (text: string): string | undefined => (text ? (text === '0' ? '--' : undefined) : t('无'));
